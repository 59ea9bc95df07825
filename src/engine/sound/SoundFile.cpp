/*
 * Decodes sound files that are already in memory, by giving libsndfile a set of functions that act
 * on a block of bytes instead of a file. SoundReader opens such a block and hands out 16-bit
 * samples in whole frames. SoundFile keeps the bytes and opens a short-lived reader once, to learn
 * the format.
 */
#include "engine/sound/SoundFile.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "engine/base/Format.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

// A sound file in memory, with the functions by which the decoding library reads it.
struct MemoryFile {
  std::string_view bytes;
  sf_count_t at = 0;

  static MemoryFile& Of(void* self) { return *static_cast<MemoryFile*>(self); }
  static sf_count_t Length(void* self) { return std::ssize(Of(self).bytes); }
  static sf_count_t Tell(void* self) { return Of(self).at; }
  static sf_count_t Seek(sf_count_t offset, int whence, void* self) {
    const sf_count_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? Of(self).at : Length(self);
    // In a file of 100 bytes, -10 from the end leads to 90, and 200 from the start to 100. As the
    // position stays within the bytes, Read never gets a negative count.
    return Of(self).at = std::clamp<sf_count_t>(from + offset, 0, Length(self));
  }
  static sf_count_t Read(void* to, sf_count_t count, void* self) {
    count = std::min(count, Length(self) - Of(self).at);
    std::memcpy(to, Of(self).bytes.data() + Of(self).at, static_cast<size_t>(count));
    Of(self).at += count;
    return count;
  }
  static sf_count_t Write(const void*, sf_count_t, void*) { return 0; }
};

}  // namespace

// Lives on the heap because libsndfile keeps the address of `memory` while the file is open, so it
// must not move.
struct SoundReader::State {
  explicit State(std::string_view bytes) : memory{bytes} {}
  ~State() { sf_close(file); }
  MemoryFile memory;
  // Must be zero, as libsndfile expects an empty format when it opens a file for reading.
  SF_INFO info{};
  SNDFILE* file = nullptr;
};

SoundReader::SoundReader(std::string_view bytes) : state_(std::make_unique<State>(bytes)) {
  SF_VIRTUAL_IO access{&MemoryFile::Length, &MemoryFile::Seek, &MemoryFile::Read, &MemoryFile::Write,
                       &MemoryFile::Tell};
  state_->file = sf_open_virtual(&access, SFM_READ, &state_->info, &state_->memory);
  // There is no handle to ask after a failed opening, so the reason comes from the library's
  // global error.
  if (!state_->file) throw std::runtime_error(Format("a damaged sound: {0}", sf_strerror(nullptr)));
  if (GetChannels() > 2) throw std::runtime_error("a sound has one or two channels");
}

// Defined here because State is complete only in this file.
SoundReader::~SoundReader() = default;

int32_t SoundReader::GetChannels() const {
  return state_->info.channels;
}
int32_t SoundReader::GetFrequency() const {
  return state_->info.samplerate;
}
int64_t SoundReader::GetFrames() const {
  return state_->info.frames;
}

size_t SoundReader::Read(std::span<int16_t> samples) {
  // Room for 4096 samples is room for 2048 frames of a stereo sound. A negative result counts as
  // 0, since it would become a huge size.
  const auto room = static_cast<sf_count_t>(samples.size()) / GetChannels();
  return static_cast<size_t>(std::max<sf_count_t>(0, sf_readf_short(state_->file, samples.data(), room)));
}

void SoundReader::Seek(int64_t frame) {
  sf_seek(state_->file, frame, SEEK_SET);
}

const char* SoundReader::GetError() const {
  return sf_error(state_->file) == SF_ERR_NO_ERROR ? nullptr : sf_strerror(state_->file);
}

const SoundFile::Format& SoundFile::GetFormat() const {
  if (format_) return *format_;
  // Set before the attempt, so a damaged file is read and logged only once and keeps this format,
  // with a length of 0. The cache has no lock, hence the limit to one thread.
  format_ = Format{1, 1, 0};
  try {
    const SoundReader reader(bytes_);
    format_ = Format{reader.GetChannels(), reader.GetFrequency(),
                     static_cast<double>(reader.GetFrames()) / reader.GetFrequency()};
  } catch (const std::exception& error) {
    Log::Warning("The sound {0} can't be played: {1}", name_, error.what());
  }
  return *format_;
}

}  // namespace engine

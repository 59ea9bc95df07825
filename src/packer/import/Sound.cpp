#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <memory>

#include "engine/stage/assets/AudioClip.h"
#include "packer/import/Imported.h"

namespace packer {
namespace {

// A file in memory, as the library wants to see it.
struct Memory {
  std::string_view bytes;
  sf_count_t at = 0;

  static Memory& Of(void* self) { return *static_cast<Memory*>(self); }
  static sf_count_t Length(void* self) { return std::ssize(Of(self).bytes); }
  static sf_count_t Tell(void* self) { return Of(self).at; }
  static sf_count_t Seek(sf_count_t offset, int whence, void* self) {
    const sf_count_t from = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? Of(self).at : Length(self);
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

std::vector<ImportedAsset> ImportSound(const std::string& bytes, const std::string& name) {
  Memory memory{bytes};
  SF_VIRTUAL_IO file{&Memory::Length, &Memory::Seek, &Memory::Read, &Memory::Write, &Memory::Tell};
  SF_INFO info{};
  const std::unique_ptr<SNDFILE, decltype(&sf_close)> sound(sf_open_virtual(&file, SFM_READ, &info, &memory),
                                                            &sf_close);
  const auto fail = [&](const char* what) {
    throw std::runtime_error(engine::Format("a damaged sound: {0}", what));
  };
  if (!sound) fail(sf_strerror(nullptr));
  sf_count_t frames = 0;
  std::vector<float> block(static_cast<size_t>(info.channels) * 4096);
  while (const sf_count_t read = sf_readf_float(sound.get(), block.data(), 4096)) frames += read;
  if (sf_error(sound.get()) != SF_ERR_NO_ERROR) fail(sf_strerror(sound.get()));
  if (frames == 0 || frames < info.frames) fail("it ends too early");
  return {MakeRecord(engine::TypeOf<engine::AudioClip>(), name,
                     engine::Json::Object({{"name", name},
                                           {"length", static_cast<double>(frames) / info.samplerate},
                                           {"channels", info.channels},
                                           {"frequency", info.samplerate},
                                           {"file", ReferTo(name + "/file")}})),
          {engine::ContentKind::Text, name + "/file", bytes}};
}

}  // namespace packer

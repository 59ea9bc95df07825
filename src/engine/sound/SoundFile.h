// A WAV or OGG file in memory, and its samples.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace engine {

// Decodes the samples of a sound file in order, from the beginning or from any position.
class SoundReader {
 public:
  // `bytes` must last as long as the reader. Throws when they are no sound, or have more than two channels.
  explicit SoundReader(std::string_view bytes);
  ~SoundReader();

  int32_t GetChannels() const;
  int32_t GetFrequency() const;
  // Number of frames according to the file; a frame has one sample of each channel.
  int64_t GetFrames() const;

  // Fills `samples` with whole frames and returns their number. Only at the end of the sound `samples` isn't
  // filled completely.
  size_t Read(std::span<int16_t> samples);
  void Seek(int64_t frame);
  // Why reading stopped before the end of the sound; null when it didn't.
  const char* GetError() const;

 private:
  struct State;
  std::unique_ptr<State> state_;
};

class SoundFile {
 public:
  explicit SoundFile(std::string bytes);

  const std::string& GetBytes() const { return bytes_; }
  int32_t GetChannels() const { return channels_; }
  int32_t GetFrequency() const { return frequency_; }
  double GetLength() const { return length_; }  // seconds

 private:
  std::string bytes_;
  int32_t channels_;
  int32_t frequency_;
  double length_;
};

}  // namespace engine

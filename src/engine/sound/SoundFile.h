// A WAV or OGG file in memory, and its samples.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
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

// Reads the file's format when it is first needed, as a program loads thousands of sounds at its start.
class SoundFile {
 public:
  SoundFile(std::string name, std::string bytes) : name_(std::move(name)), bytes_(std::move(bytes)) {}

  const std::string& GetBytes() const { return bytes_; }
  // Main thread only.
  int32_t GetChannels() const { return GetFormat().channels; }
  int32_t GetFrequency() const { return GetFormat().frequency; }
  // In seconds; 0 for a damaged file, which is logged once.
  double GetLength() const { return GetFormat().length; }

 private:
  struct Format {
    int32_t channels;
    int32_t frequency;
    double length;
  };
  const Format& GetFormat() const;

  const std::string name_;
  const std::string bytes_;
  mutable std::optional<Format> format_;
};

}  // namespace engine

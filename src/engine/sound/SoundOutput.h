// Mixes sounds and plays them on the machine's sound device, or writes them to memory. The device may vanish
// at any time.
#pragma once

#include <map>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/sound/SoundFile.h"

struct ALCcontext_struct;
struct ALCdevice_struct;

namespace engine {

class SoundOutput {
 public:
  // The machine's default device; null when there is none.
  static std::unique_ptr<SoundOutput> OpenDevice();
  // An output without a device: `Advance` mixes the sound, GetMixed returns it.
  static std::unique_ptr<SoundOutput> OpenMemory();
  ~SoundOutput();
  SoundOutput(const SoundOutput&) = delete;

  bool IsConnected() const;
  void SetPaused(bool paused);
  void SetListener(Vector3 position, Quaternion rotation);

  // Mixes the next `seconds` into memory. Does nothing for a device, which has its own clock.
  void Advance(double seconds);
  // What the last Advance mixed into memory: left, right, left ...
  std::span<const float> GetMixed() const { return mixed_; }

  // Returns the sound library's buffer with the whole sound, which the first call decodes. The caller must
  // keep `sound` while the buffer plays.
  uint32_t GetBuffer(const std::shared_ptr<const SoundFile>& sound);

 private:
  SoundOutput(ALCdevice_struct* device, bool inMemory);
  void DropUnusedBuffers();

  struct Buffer {
    std::weak_ptr<const SoundFile> sound;
    uint32_t name;
  };
  ALCdevice_struct* device_;
  ALCcontext_struct* context_;
  bool inMemory_;
  double rest_ = 0;  // fraction of an audio frame that the next `Advance` must add
  std::vector<float> mixed_;
  std::map<const SoundFile*, Buffer> buffers_;
};

}  // namespace engine

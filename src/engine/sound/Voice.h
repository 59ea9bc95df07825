// One playing sound. Without an output, or when that has no room, it goes on silently and is heard from
// where it would be by then as soon as there is one.
#pragma once

#include <array>
#include <optional>

#include "engine/sound/SoundOutput.h"

namespace engine {

class Voice {
 public:
  Voice(std::shared_ptr<const SoundFile> sound, bool loops);
  ~Voice();

  // Decodes the sound now, unless that is done while it plays.
  static void Prepare(SoundOutput& output, const std::shared_ptr<const SoundFile>& sound);

  // What the next Step takes over.
  struct Place {
    Vector3 position;
    float nearest;   // full volume up to here
    float farthest;  // none from here on
  };
  float gain = 1;
  float pitch = 1;
  bool paused = false;
  std::optional<Place> place;  // none for one that is heard everywhere alike

  // The given time has passed since the last step; the first one starts it.
  void Step(SoundOutput* output, double seconds);
  // The output ends.
  void Leave();
  bool IsOver() const { return over_; }

 private:
  class Stream;
  void Advance(SoundOutput* output, double seconds);
  void Join(SoundOutput& output);
  void Apply() const;

  std::shared_ptr<const SoundFile> sound_;
  bool loops_;
  bool begun_ = false;
  bool over_ = false;
  double position_ = 0;  // seconds into the sound
  uint32_t source_ = 0;  // 0 while it is silent
  std::unique_ptr<Stream> stream_;
};

// Scenes look along z, the sound library against it.
inline std::array<float, 3> MirrorForSound(Vector3 v) {
  return {v.x, v.y, -v.z};
}
void FillBuffer(uint32_t buffer, std::span<const int16_t> samples, const SoundFile& format);

}  // namespace engine

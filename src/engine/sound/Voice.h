// One playing sound. Without an output, or while the output plays too many other sounds, it goes on silently
// and is heard again from its present position.
#pragma once

#include <array>
#include <optional>

#include "engine/sound/SoundOutput.h"

namespace engine {

class Voice {
 public:
  Voice(std::shared_ptr<const SoundFile> sound, bool loops);
  ~Voice();

  // Decodes a short sound before it is played. Does nothing for a long one, which is decoded while it plays.
  static void Prepare(SoundOutput& output, const std::shared_ptr<const SoundFile>& sound);

  // Changes to the members from here to `place` take effect in the next `Step`.
  struct Place {
    Vector3 position;
    float nearest;   // distance up to which the volume is full
    float farthest;  // distance from which the sound is silent
  };
  float gain = 1;
  float pitch = 1;
  bool paused = false;
  std::optional<Place> place;  // none for a sound that is equally loud everywhere

  // Advances the sound by `seconds`; the first step starts it.
  void Step(SoundOutput* output, double seconds);
  // Must be called before the output is destroyed. The sound then goes on silently.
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

// Converts a vector for the sound library, where forward is -z instead of z.
inline std::array<float, 3> MirrorForSound(Vector3 v) {
  return {v.x, v.y, -v.z};
}
void FillBuffer(uint32_t buffer, std::span<const int16_t> samples, const SoundFile& format);

}  // namespace engine

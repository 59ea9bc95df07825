// A recorded sound.
#pragma once

#include "engine/TextAsset.h"

namespace engine {

class AudioClip final : public Object {
 public:
  static void Describe(TypeBuilder<AudioClip>& type);
  std::string name;
  float length = 0;  // seconds
  int32_t channels = 1;
  int32_t frequency = 44100;
  Ref<TextAsset> file;  // WAV or OGG
};

// Plays clips that come from no place in the scene, as those of the interface.
class InterfaceSounds {
 public:
  // Null where nobody listens.
  static inline InterfaceSounds* current = nullptr;
  // Of all of them; the player's settings decide.
  static inline float volume = 1;

  virtual ~InterfaceSounds() = default;
  virtual void Play(const AudioClip& clip, float volume, float pitch) = 0;
};

}  // namespace engine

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

// Plays clips without a position in the scene, such as those of the interface.
class InterfaceSounds {
 public:
  // Null without sound output.
  static inline InterfaceSounds* current = nullptr;
  // Volume of all clips that are played through `current`, from the player's settings.
  static inline float volume = 1;

  virtual ~InterfaceSounds() = default;
  virtual void Play(const AudioClip& clip, float volume, float pitch) = 0;
};

}  // namespace engine

// How the interface sounds. Whoever can play something fills in `play`; until then it is silent.
#pragma once

#include <functional>
#include <string>

namespace engine::ui {

struct InterfaceSound {
  static inline float volume = 1;
  static inline std::function<void(const std::string& clip, float volume, float pitch)> play;

  static void Play(const std::string& clip, float own_volume = 1, float pitch = 1) {
    const float total = volume * own_volume;
    if (play && !clip.empty() && total > 0) play(clip, total, pitch);
  }
};

}  // namespace engine::ui

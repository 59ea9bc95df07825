// What a room shows between and after fights: the victory's camera, the map's pointer. None of it
// is simulated.
#pragma once

#include <functional>

#include "core/GameQuality.h"
#include "lockstep/states/Effects.h"

namespace battle {

class Player;

class WinCamera : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<WinCamera>& type) { type.Base<Component>(); }
  virtual void Play(std::function<void()> completed) = 0;

 protected:
  WinCamera() = default;
};

class MapPointer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<MapPointer>& type) { type.Base<Component>(); }
  virtual void Setup(Player* player) = 0;

 protected:
  MapPointer() = default;
};

// Moves by an animation of its own.
class EntranceCamera : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<EntranceCamera>& type) { type.Base<Component>(); }
  virtual void Play(const std::string& animation, std::function<void()> completed) = 0;

 protected:
  EntranceCamera() = default;
};

// The program's start fills it in: in a room the interface's own ear is closed.
struct RoomHooks {
  static inline std::function<void(bool)> EnableGUIAudioListener;
  // The text of that key in the player's language.
  static inline std::function<std::string(const std::string& key)> GetText;
  // This client shows the arena, and has loaded it.
  static inline std::function<bool()> IsEnteredScene;
  static inline std::function<bool()> IsLoadingCompleted;
  // A level of GameQuality.
  static inline std::function<int32_t()> GetQuality = [] { return GameQuality::High; };
  static inline std::function<void(const AudioEventClip& clip, float volume)> PlayMusic;
  static inline std::function<void()> FadeOutMusic;
  // Effects are kept for reuse unless it says otherwise. Those that aren't are made ready in another way.
  static inline std::function<bool()> IsFXPooled;
  static inline std::function<void(const engine::SceneObject& effect)> PreloadFX;
};

}  // namespace battle

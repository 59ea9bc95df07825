// What a room shows between and after fights: cutscenes, the victory's camera, the map's pointer. None of it
// is simulated.
#pragma once

#include <functional>

#include "engine/Component.h"

namespace battle {

class Player;

class RoomWinCamera : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RoomWinCamera>& type) {
    type.Name("RoomWinCamera").Base<Component>();
  }
  virtual void Play(std::function<void()> completed) = 0;

 protected:
  RoomWinCamera() = default;
};

class Cutscene : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Cutscene>& type) { type.Name("Cutscene").Base<Component>(); }

 protected:
  Cutscene() = default;
};

class CutscenePlayer {
 public:
  // Null where nobody watches.
  static inline CutscenePlayer* current = nullptr;
  virtual ~CutscenePlayer() = default;
  virtual void Play(Cutscene& cutscene) = 0;
  // After the one that plays now; at once when there is none.
  virtual void Wait(std::function<void()> finished) = 0;
};

class MapIndicator : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<MapIndicator>& type) {
    type.Name("MapIndicator").Base<Component>();
  }
  virtual void Setup(Player* player) = 0;

 protected:
  MapIndicator() = default;
};

// The program's start fills it in: in a room the interface's own ear is closed.
struct RoomHooks {
  static inline std::function<void(bool)> EnableGUIAudioListener;
  // Effects are kept for reuse unless it says otherwise.
  static inline std::function<bool()> IsFXPooled;
};

}  // namespace battle

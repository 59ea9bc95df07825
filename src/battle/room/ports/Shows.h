// What a room shows between and after fights: the victory's camera, the map's pointer. None of it
// is simulated.
#pragma once

#include <functional>

#include "engine/Component.h"

namespace battle {

class Player;

class WinCamera : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<WinCamera>& type);
  virtual void Play(std::function<void()> completed) = 0;

 protected:
  WinCamera() = default;
};

class MapPointer : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<MapPointer>& type);
  virtual void Setup(Player* player) = 0;

 protected:
  MapPointer() = default;
};

// Moves by an animation of its own.
class EntranceCamera : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<EntranceCamera>& type);
  virtual void Play(const std::string& animation, std::function<void()> completed) = 0;

 protected:
  EntranceCamera() = default;
};

}  // namespace battle

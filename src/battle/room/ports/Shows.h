// Displays that a room starts: the victory camera, the entrance camera and the pointer on the map. None of
// them is simulated.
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

// A camera moved by an animation clip.
class EntranceCamera : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<EntranceCamera>& type);
  virtual void Play(const std::string& animation, std::function<void()> completed) = 0;

 protected:
  EntranceCamera() = default;
};

}  // namespace battle

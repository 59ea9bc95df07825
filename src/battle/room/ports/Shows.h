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
  // Returns a number for `End`.
  virtual int32_t Play(const std::string& animation, std::function<void()> completed) = 0;
  // Ends that entrance, or drops it if it isn't shown yet. Doesn't call its `completed`.
  virtual void End(int32_t entrance) = 0;
  // Ends all entrances at once, and calls their `completed`.
  virtual void EndAll() = 0;

 protected:
  EntranceCamera() = default;
};

}  // namespace battle

// Hands out places for monsters or food in turn: the positions of a scene object's children.
#pragma once

#include "collision/VTTransform.h"

namespace battle {

class SpawnPoints {
 public:
  using VTTransform = Lockstep::Collision::VTTransform;

  enum class Kind { Monster, Food };
  void Reset(engine::Transform& root, Kind kind);
  // Null if there is no usable place.
  const VTTransform* Take();

 private:
  std::vector<engine::Ref<VTTransform>> points_;
  size_t next_ = 0;
};

}  // namespace battle

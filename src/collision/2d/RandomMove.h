// For demonstrations: moves an object randomly in a square around the origin. Not part of the simulation.
#pragma once

#include "engine/Component.h"

namespace collision {

class RandomMove final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RandomMove>& type);

  engine::Vector3 targetPos;
  float halfworldSize = 0;
  // Base speed; a random factor of up to 2 is applied.
  float spd = 3;
  // Seconds after which a new target is chosen, even if the old one wasn't reached.
  float updateInterval = 50;
  bool isNeedRotate = false;
  // Degrees a second.
  float rotateSpd = 60;

  void UpdateTargetPos();

  void OnStarted() override;
  void OnFrame() override;

 private:
  float timer_ = 0;
};

}  // namespace collision

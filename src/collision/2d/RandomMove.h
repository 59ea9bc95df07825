// Wanders about a square around the origin, for demonstrations. Not part of the simulation.
#pragma once

#include "engine/Component.h"

namespace collision {

class RandomMove final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RandomMove>& type);

  engine::Vector3 targetPos;
  float halfworldSize = 0;
  // Up to twice as fast, by chance.
  float spd = 3;
  // The seconds after which it gives up a target.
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

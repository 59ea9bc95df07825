// An area on the ground, given by four corners, that limits where the main camera follows its target.
#pragma once

#include <array>

#include "engine/Component.h"

namespace battle {

class CameraBonus final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraBonus>& type);

  engine::Vector3 leftUpCorner;
  engine::Vector3 leftDownCorner;
  engine::Vector3 rightDownCorner;
  engine::Vector3 rightUpCorner;
  // Limits of the camera's height while the player pans the camera along its own axes.
  float yMin = 15;
  float yMax = 60;

  // Points on an edge count as outside.
  bool IsBetweenSides(engine::Vector3 point) const;
  bool IsBetweenTopAndBottom(engine::Vector3 point) const;
  void Move(engine::Vector3 by);
  // Restores the designers' corners.
  void ResetBonus();

  void OnEnabled() override { ResetBonus(); }

 private:
  // Order: left up, right up, right down, left down. All at height 0.
  std::array<engine::Vector3, 4> bonuCorners_;
};

}  // namespace battle

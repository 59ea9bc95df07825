// Four corners on the ground beyond which the main camera doesn't follow.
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
  // Heights between which a pan in the camera's own directions may move it.
  float yMin = 15;
  float yMax = 60;

  // Points on an edge count as outside.
  bool IsBetweenSides(engine::Vector3 point) const;
  bool IsBetweenTopAndBottom(engine::Vector3 point) const;
  void Move(engine::Vector3 by);
  // Back to where the designer put it.
  void ResetBonus();

  void OnEnabled() override { ResetBonus(); }

 private:
  // Left up, right up, right down, left down; all at height 0.
  std::array<engine::Vector3, 4> bonuCorners_;
};

}  // namespace battle

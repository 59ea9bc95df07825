// An area on the ground, given by four corners. The main camera follows its target only inside this area.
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
  // The camera's lowest and highest position when the player zooms by moving it forwards or backwards.
  float yMin = 15;
  float yMax = 60;

  // Returns false for points on an edge.
  bool IsBetweenSides(engine::Vector3 point) const;
  bool IsBetweenTopAndBottom(engine::Vector3 point) const;
  void Move(engine::Vector3 by);
  // Moves the area in which the camera follows its target back to the corners that designers have set.
  void ResetBonus();

  void OnEnabled() override { ResetBonus(); }

 private:
  // Corners of the camera's follow area at height 0: left up, right up, right down, left down.
  std::array<engine::Vector3, 4> bonuCorners_;
};

}  // namespace battle

// Small movements that never end: fires, their light, wheels.
#pragma once

#include "engine/Component.h"

namespace battle {

// Gives its object another random size and rotation in each frame, like a flame.
class FireEffect final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FireEffect>& type);
  float localScaleRandomMin = 0.2f;
  float localScaleRandomMax = 1.5f;
  float localEulerAnglesRandomMin = 0;
  float localEulerAnglesRandomMax = 120;
  void OnFrame() override;
};

// Changes the size and rotation of its object a little in each frame.
class ScaleRotation final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ScaleRotation>& type) {
    type.Name("Scale_rotation").Base<Component>();
  }
  void OnFrame() override;
};

// Makes the light on its object flicker like a fire.
class FlickerLight final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FlickerLight>& type);
  float CampfireIntensityBaseValue = 0.3f;
  float CampfireIntensityFlickerValue = 3;
  float CampfireRangeBaseValue = 2;
  float CampfireRangeFlickerValue = 2;
  void OnFrame() override;
};

// Rotates its object continuously.
class Rotate final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Rotate>& type) {
    type.Base<Component>().Fields<&Rotate::axis, &Rotate::rate>();
  }
  engine::Vector3 axis;  // axis of the rotation, in local coordinates
  float rate = 0;        // degrees per second
  void OnFrame() override;
};

}  // namespace battle

// Small things that never stand still: fires, their light, wheels.
#pragma once

#include "engine/Component.h"

namespace battle {

// Gives its object another size and roll in each frame, as flames have.
class FireEffect final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FireEffect>& type);
  float localScaleRandomMin = 0.2f;
  float localScaleRandomMax = 1.5f;
  float localEulerAnglesRandomMin = 0;
  float localEulerAnglesRandomMax = 120;
  void OnFrame() override;
};

// Changes its object's size and turn in each frame, gently.
class ScaleRotation final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ScaleRotation>& type) {
    type.Name("Scale_rotation").Base<Component>();
  }
  void OnFrame() override;
};

// Lets the light beside it flicker as a fire's does.
class FlickerLight final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FlickerLight>& type);
  float CampfireIntensityBaseValue = 0.3f;
  float CampfireIntensityFlickerValue = 3;
  float CampfireRangeBaseValue = 2;
  float CampfireRangeFlickerValue = 2;
  void OnFrame() override;
};

// Turns its object all the time.
class Rotate final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Rotate>& type) {
    type.Base<Component>().Fields<&Rotate::axis, &Rotate::rate>();
  }
  engine::Vector3 axis;  // in its own space
  float rate = 0;        // degrees a second
  void OnFrame() override;
};

}  // namespace battle

// Small things that never stand still: fires, their light, wheels.
#pragma once

#include "engine/Component.h"

namespace battle {

// Another size and roll in each frame.
class FireEffect final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FireEffect>& type);
  float localScaleRandomMin = 0.2f;
  float localScaleRandomMax = 1.5f;
  float localEulerAnglesRandomMin = 0;
  float localEulerAnglesRandomMax = 120;
  void OnFrame() override;
};

// The same, gentler.
class ScaleRotation final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<ScaleRotation>& type) {
    type.Name("Scale_rotation").Base<Component>();
  }
  void OnFrame() override;
};

class FlickerLight final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<FlickerLight>& type);
  float CampfireIntensityBaseValue = 0.3f;
  float CampfireIntensityFlickerValue = 3;
  float CampfireRangeBaseValue = 2;
  float CampfireRangeFlickerValue = 2;
  void OnFrame() override;
};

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

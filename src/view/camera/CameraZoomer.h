// Zooms a camera along its line of sight by a pinch of two fingers.
#pragma once

#include <optional>

#include "engine/Component.h"

namespace battle {

class CameraZoomer final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraZoomer>& type);

  float distanceMin = 10;
  float distanceMax = 20;
  float zoomFactor = 0.05f;  // units per pixel
  bool customizeDefaultDistance = false;
  float defaultDistance = 20;
  bool resetOnJustEnabled = false;

  float GetCurrentDistance() const;
  void ApplyCurrentDistance(float dis);

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { pinch_.reset(); }
  void OnStarted() override;
  void OnFrame() override;

 private:
  struct Pinch {
    float fingers;  // pixels between the fingers when the pinch began
    float camera;
  };
  float Clamp(float distance) const;

  engine::Vector3 moveDir_;
  bool initialized_ = false;
  std::optional<Pinch> pinch_;
};

}  // namespace battle

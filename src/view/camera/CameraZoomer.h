// Moves a camera forwards or backwards when the player moves two fingers apart or together.
#pragma once

#include <optional>

#include "engine/Component.h"

namespace battle {

class CameraZoomer final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraZoomer>& type);

  float distanceMin = 10;
  float distanceMax = 20;
  float zoomFactor = 0.05f;  // units that the camera moves per pixel that the fingers move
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
    float fingers;  // distance of the two fingers at the start, in pixels
    float camera;
  };
  float Clamp(float distance) const;

  engine::Vector3 moveDir_;
  bool initialized_ = false;
  std::optional<Pinch> pinch_;
};

}  // namespace battle

// Values for the camera that a room sets instead of the camera's own.
#pragma once

#include "engine/scene/rendering/Camera.h"
#include "view/camera/CameraPositioner.h"

namespace battle {

// Holds a room's replacements for camera values, each group behind its own switch, and writes the
// switched-on groups into a camera. `Apply` leaves the other values as they are and keeps no copy
// of what it replaces, so it can't restore them.
class CameraSettings final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraSettings>& type) {
    using S = CameraSettings;
    type.Base<Component>();
    type.Fields<&S::overrideFov, &S::newFov, &S::overrideClipping, &S::newNear, &S::newFar>()
        .InertFields<&S::overrideStateNormal, &S::newStateNormal, &S::overrideStateBattle,
                     &S::newStateBattle>();
  }

  bool overrideFov = false;
  float newFov = 45;
  // Switches both clip planes together; one can't be replaced alone.
  bool overrideClipping = false;
  float newNear = 0.3f;
  float newFar = 10000;
  bool overrideStateNormal = false;
  CameraPositioner::StateData newStateNormal;
  bool overrideStateBattle = false;
  CameraPositioner::StateData newStateBattle;

  void Apply(engine::Camera& camera) const {
    if (overrideFov) camera.settings.fieldOfView = newFov;
    if (overrideClipping) {
      camera.settings.nearClipPlane = newNear;
      camera.settings.farClipPlane = newFar;
    }
    // Only the two states need a positioner. Field of view and clip planes are already set when it
    // is missing.
    auto* const positioner = camera.GetComponent<CameraPositioner>();
    if (!positioner) return;
    if (overrideStateNormal) positioner->stateNormal = newStateNormal;
    if (overrideStateBattle) positioner->stateBattle = newStateBattle;
  }
};

}  // namespace battle

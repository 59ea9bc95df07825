/*
 * Keeps the camera on a line through its parent's origin and changes only its distance on that
 * line. The direction is taken once from the starting rotation, and a pinch sets the distance.
 */
#include "view/camera/CameraZoomer.h"

#include <algorithm>

#include "engine/Input.h"
#include "engine/Service.h"
#include "engine/Transform.h"

namespace battle {

void CameraZoomer::Describe(engine::TypeBuilder<CameraZoomer>& type) {
  using C = CameraZoomer;
  type.Base<Component>()
      .Fields<&C::distanceMin, &C::distanceMax, &C::zoomFactor, &C::customizeDefaultDistance,
              &C::defaultDistance, &C::resetOnJustEnabled>();
}

float CameraZoomer::Clamp(float distance) const {
  // If the limits are swapped, `distanceMin` wins.
  return std::max(distanceMin, std::min(distance, distanceMax));
}

float CameraZoomer::GetCurrentDistance() const {
  return GetTransform().GetLocalPosition().Length();
}

void CameraZoomer::ApplyCurrentDistance(float dis) {
  GetTransform().SetLocalPosition(moveDir_ * dis);
}

void CameraZoomer::OnCreated() {
  moveDir_ = GetTransform().GetLocalRotation() * engine::Vector3{0, 0, -1};
}

void CameraZoomer::OnStarted() {
  initialized_ = true;
  defaultDistance = Clamp(customizeDefaultDistance ? defaultDistance : GetCurrentDistance());
  ApplyCurrentDistance(defaultDistance);
}

void CameraZoomer::OnEnabled() {
  // Before `OnStarted`, `defaultDistance` isn't final yet.
  if (initialized_ && resetOnJustEnabled) ApplyCurrentDistance(defaultDistance);
}

void CameraZoomer::OnFrame() {
  const auto touches = engine::Service<engine::Input>().GetTouches();
  if (touches.size() < 2) return pinch_.reset();
  const float fingers = (touches[0].position - touches[1].position).Length();
  if (!pinch_) pinch_ = {fingers, GetCurrentDistance()};
  // Measured from the start of the pinch, so errors don't add up: at camera distance 20, spreading
  // the fingers from 100 to 200 pixels gives 20 - 100 * 0.05 = 15.
  if (fingers != pinch_->fingers)
    ApplyCurrentDistance(Clamp(pinch_->camera - (fingers - pinch_->fingers) * zoomFactor));
}

}  // namespace battle

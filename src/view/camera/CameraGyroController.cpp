/*
 * Adds up the device's rotation rate into two angles that stay within a few degrees of the
 * camera's starting angles, and smooths them before they are written to the transform. `OnCreated`
 * must record the starting angles first, because `OnEnabled` goes back to them.
 */
#include "view/camera/CameraGyroController.h"

#include <algorithm>

#include "engine/Input.h"
#include "engine/Service.h"
#include "engine/World.h"

namespace battle {
namespace {

constexpr float kRateFactor = 0.3f;
constexpr float kSmoothTime = 0.1f;

// Returns a value between `current` and `target`. Called in each frame, it reaches the target smoothly,
// without overshooting. `velocity` is kept between the calls.
float SmoothDamp(float current, float target, float& velocity, float seconds) {
  if (seconds <= 0) return current;
  const float omega = 2 / kSmoothTime;
  const float x = omega * seconds;
  // Approximates e^-x, so the movement depends little on the frame rate.
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const float change = current - target;
  const float pull = (velocity + omega * change) * seconds;
  velocity = (velocity - omega * pull) * decay;
  const float next = target + (change + pull) * decay;
  // A step that would pass the target ends on it, and the velocity is dropped.
  if ((target > current) != (next > target)) return next;
  velocity = 0;
  return target;
}

}  // namespace

void CameraGyroController::OnCreated() {
  originRot_ = rot_ = GetTransform().GetLocalEulerAngles();
}

void CameraGyroController::OnEnabled() {
  rot_ = originRot_;
  GetTransform().SetLocalEulerAngles(rot_);
  engine::Service<engine::Input>().gyroscope = true;
}

void CameraGyroController::OnFrame() {
  const engine::Vector3 rate = engine::Service<engine::Input>().GetRotationRate();
  const float seconds = engine::Service<engine::World>().GetTime().delta;
  // From a starting angle of 45, x stays within 42 to 49: a rate of 20 aims for 39 and gets 42.
  const float x = std::clamp(rot_.x - rate.x * kRateFactor, originRot_.x - 3, originRot_.x + 4);
  const float y = std::clamp(rot_.y - rate.y * kRateFactor, originRot_.y - 4, originRot_.y + 4);
  rot_.x = SmoothDamp(rot_.x, x, velX_, seconds);
  rot_.y = SmoothDamp(rot_.y, y, velY_, seconds);
  GetTransform().SetLocalEulerAngles(rot_);
}

}  // namespace battle

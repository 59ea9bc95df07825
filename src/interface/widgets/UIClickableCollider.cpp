/*
 * A tap is a press that begins on the collider and a release that ends on it. OnFrame follows the
 * first finger and keeps the press in `pressed_` between frames, asking RayHit at both ends.
 * Execute then calls `onClick` and broadcasts the object's name.
 */
#include "interface/widgets/UIClickableCollider.h"

#include <algorithm>
#include <array>

#include "core/MessengerEvents.h"
#include "engine/scene/physics/Physics.h"
#include "engine/ui/input/PointerCamera.h"
#include "interface/widgets/FirstFinger.h"
#include "view/camera/GameMainCamera.h"

namespace interface {

namespace {

// Names of widgets that let taps through to the scene, although they lie in front of it.
constexpr std::array<std::string_view, 5> kExceptions = {"GUI", "JoystickArea", "RotationArea", "Trigger",
                                                         "FingerControlArea"};

}  // namespace

void UIClickableCollider::Describe(engine::TypeBuilder<UIClickableCollider>& type) {
  type.Base<Component>().Fields<&UIClickableCollider::collider>();
  type.Properties<&UIClickableCollider::onClick>();
}

void UIClickableCollider::OnStarted() {
  if (!collider) collider = GetComponent<engine::EngineCollider>();
}

// Only the first finger on the screen can tap the object.
void UIClickableCollider::OnFrame() {
  const auto touch = GetFirstFinger();
  if (!touch) {
    pressed_ = false;
    return;
  }
  using engine::TouchPhase;
  if (!pressed_) {
    // A finger that comes down elsewhere and slides onto the object doesn't count as a press.
    pressed_ = touch->phase == TouchPhase::Began && RayHit(touch->position);
  } else if (touch->phase == TouchPhase::Ended || touch->phase == TouchPhase::Cancelled) {
    pressed_ = false;
    // The ray is cast again because the finger may have moved off the object since the press. A
    // cancelled touch clears the press without a tap.
    if (touch->phase == TouchPhase::Ended && RayHit(touch->position)) Execute();
  }
}

bool UIClickableCollider::RayHit(engine::Vector2 screen) const {
  const engine::Camera* const camera = battle::GameMainCamera::Instance->camera();
  if (!collider || !camera) return false;
  const auto before = engine::ui::PointerCamera::PickWidget(screen);
  // The topmost widget found decides: unless its object has one of the listed names, it blocks the
  // tap, and no ray is cast.
  if (before && before->object &&
      std::ranges::find(kExceptions, before->object->GetName()) == kExceptions.end())
    return false;
  return engine::Physics::Raycast(*collider, camera->ScreenPointToRay(screen)).has_value();
}

void UIClickableCollider::Execute() {
  // Copied before the handler runs, so the broadcast needs nothing from this object afterwards.
  const std::string name = GetSceneObject().GetName();
  if (onClick) onClick();
  core::Messenger::Broadcast(MessengerEvents::ON_3D_COLLIDER_CLICKED, name);
}

}  // namespace interface

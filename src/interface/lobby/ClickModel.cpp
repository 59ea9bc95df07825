/*
 * Watches the first finger in every frame and reports presses and clicks on its own object through
 * `Messenger`. `OnFrame` passes the start and end of a touch to `Press` and `Release`, and both
 * ask `IsAt` whether a ray from the main camera hits this object. The material's colour is stored
 * at creation, so that it can be put back after the touch.
 */
#include "interface/lobby/ClickModel.h"

#include "core/MessengerEvents.h"
#include "engine/base/Log.h"
#include "engine/scene/physics/Physics.h"
#include "engine/scene/rendering/Renderer.h"
#include "engine/ui/input/Pointers.h"
#include "interface/widgets/FirstFinger.h"
#include "view/camera/GameMainCamera.h"

namespace interface {

using core::Messenger;
using engine::Log;

namespace {

constexpr engine::Color kPressed{1, 0.92f, 0.016f, 1};

}  // namespace

void ClickModel::Describe(engine::TypeBuilder<ClickModel>& type) {
  type.Base<Component>();
  type.Methods<&ClickModel::OnClick, &ClickModel::OnDrag>();
}

void ClickModel::OnCreated() {
  auto* const renderer = GetComponent<engine::Renderer>();
  if (engine::Material* const material = renderer ? renderer->GetMaterial() : nullptr)
    origColor_ = material->GetColor("_Color");
}

void ClickModel::SetColor(engine::Color color) const {
  auto* const renderer = GetComponent<engine::Renderer>();
  if (engine::Material* const material = renderer ? renderer->GetMaterial() : nullptr)
    material->SetColor("_Color", color);
}

void ClickModel::OnClick() {
  Log::Info("----------- ClickModel");
}

// Cancels the click when the finger is dragged.
void ClickModel::OnDrag(engine::Vector2) {
  auto* const pointer = engine::Service<engine::ui::Pointers>().GetCurrent();
  if (pointer) pointer->notifiesClick = false;
}

bool ClickModel::IsAt(engine::Vector2 position) const {
  const engine::Camera* const camera = battle::GameMainCamera::Instance->camera();
  if (!camera) return false;
  const auto hit = engine::Physics::Raycast(camera->ScreenPointToRay(position));
  // The collider must be on this very object. A hit on a child object or on something else doesn't
  // count.
  return hit && hit->collider && &hit->collider->GetSceneObject() == &GetSceneObject();
}

void ClickModel::OnFrame() {
  // Frames with a drag end before the touch is read, so they cause neither a press nor a click.
  // Comparing with the old value limits the log line to the first frame of a drag.
  const bool wasDragging = std::exchange(isDragging_, engine::Service<engine::ui::Pointers>().IsDragging());
  if (isDragging_) {
    if (!wasDragging) Log::Info("----ClickModel update");
    return;
  }
  const auto touch = GetFirstFinger();
  if (!touch) return;
  using engine::TouchPhase;
  if (touch->phase == TouchPhase::Began) Press(touch->position);
  if (touch->phase == TouchPhase::Ended) Release(touch->position);
  // A touch that the system cancels restores the colour but reports no click.
  if (touch->phase == TouchPhase::Cancelled) SetColor(origColor_);
}

void ClickModel::Press(engine::Vector2 position) {
  if (!IsAt(position)) return;
  Messenger::Broadcast(MessengerEvents::ON_3DOBJECT_PRESSED, &GetSceneObject());
  SetColor(kPressed);
}

void ClickModel::Release(engine::Vector2 position) {
  // Comes before the position test, because the finger may have left the model since it was
  // pressed.
  SetColor(origColor_);
  if (IsAt(position)) Messenger::Broadcast(MessengerEvents::ON_3DOBJECT_CLICKED, &GetSceneObject());
}

}  // namespace interface

/*
 * Projects the target into the viewport of the game camera in each late frame, and from there
 * through the interface camera into the local space of the widget's parent. `UpdateOnce` first
 * makes sure that both cameras are usable, then moves the widget and reports a change of
 * visibility. `PlaceOver` takes the same path for any point, but leaves the visibility alone.
 */
#include "interface/followers/UIFollowTarget.h"

#include "engine/World.h"

namespace interface {

using engine::Camera;
using engine::Vector3;

namespace {

// Moves the projection of a point behind the camera off the screen. Such points are projected mirrored,
// perhaps into the middle of the screen.
Vector3 PutOutside(Vector3 viewport) {
  // Goes 2 units from the centre of the viewport, whose corners are only about 0.71 away, so the
  // result is outside in any direction. For example, (0.8, 0.5) gives the direction (-1, 0) and
  // the place (-1.5, 0.5). A point exactly at the centre has no direction and goes below the
  // screen.
  const engine::Vector2 away = engine::Vector2{0.5f - viewport.x, 0.5f - viewport.y}.Normalized();
  const bool known = std::isfinite(away.x) && std::isfinite(away.y) && away.SquaredLength() > 0;
  return known ? Vector3{0.5f + 2 * away.x, 0.5f + 2 * away.y, 0} : Vector3{0.5f, -1.5f, 0};
}

}  // namespace

void UIFollowTarget::Describe(engine::TypeBuilder<UIFollowTarget>& type) {
  using Self = UIFollowTarget;
  type.Base<Component>();
  type.Fields<&Self::target, &Self::gameCamera, &Self::uiCamera, &Self::disableIfInvisible,
              &Self::enableUpdate, &Self::destroyWithTarget, &Self::followInitDir>();
  type.Properties<&Self::onChange, &Self::target, &Self::gameCamera, &Self::uiCamera,
                  &Self::disableIfInvisible, &Self::enableUpdate, &Self::destroyWithTarget,
                  &Self::visibleStatusHandler, &Self::offset, &Self::followInitDir, &Self::isVisible>();
  type.Methods<&Self::UpdateOnce, &Self::GetNowTargetPos, &Self::CalcTargetPosition,
               &Self::GetLocalPosition>();
}

void UIFollowTarget::OnStarted() {
  if (target) {
    UpdateOnce(false);
  } else if (destroyWithTarget) {
    engine::Service<engine::World>().Destroy(GetSceneObject());
  } else {
    // Without a target there is nothing to do in late frames until a script enables the component
    // again.
    SetEnabled(false);
  }
}

void UIFollowTarget::OnLateFrame() {
  if (enableUpdate) UpdateOnce(false);
}

Camera* UIFollowTarget::UseCamera(engine::Ref<Camera>& camera, FoundCamera& found,
                                  const engine::SceneObject& seen) {
  const bool isUsable = camera && camera->IsActiveAndEnabled();
  // Only a camera found by layer is replaced for drawing into a texture; one that a script has set
  // stays as long as it is enabled.
  if (!isUsable || (camera == found && camera->settings.targetTexture))
    camera = found = Camera::FindForLayer(seen.GetLayer());
  return camera.Get();
}

bool UIFollowTarget::FindCameras() {
  // `PlaceOver` may run without a target; the game camera must then be known already.
  if (target) UseCamera(gameCamera, foundGameCamera_, target->GetSceneObject());
  return gameCamera && UseCamera(uiCamera, foundUiCamera_, GetSceneObject());
}

Vector3 UIFollowTarget::GetNowTargetPos() const {
  const engine::Transform* const parent = target->GetParent();
  if (!followInitDir || !parent) return target->GetPosition();
  // Adds the local position scaled but not rotated: with the parent at (10, 0, 0), a scale of 2
  // and a local position of (0, 1.5, 0), the result is (10, 3, 0).
  return parent->GetPosition() + target->GetLocalPosition().Scale(parent->GetLossyScale());
}

void UIFollowTarget::UpdateOnce(bool force) {
  if (!target || !FindCameras()) return;
  const Vector3 point = gameCamera->WorldToViewportPoint(GetNowTargetPos());
  const bool before = point.z > 0 || gameCamera->settings.orthographic;
  const bool inside = point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1;
  const bool visible = before && (!disableIfInvisible || inside);
  // The initial -1 differs from both 0 and 1, so the first update always counts as a change.
  const bool changes = mIsVisible_ != static_cast<int32_t>(visible);
  // Also move the widget when its target has just left the view, so that the widget leaves the screen too.
  if (force || visible || changes) UpdatePosition(point);
  if (!changes) return;
  // Stored before the callbacks, so that `isVisible` already gives them the new state.
  mIsVisible_ = visible;
  if (disableIfInvisible) SetVisible(visible);
  if (onChange) onChange(visible);
}

void UIFollowTarget::UpdatePosition(Vector3 viewport) {
  if (!gameCamera->settings.orthographic && !(viewport.z > 0)) viewport = PutOutside(viewport);
  engine::Transform& own = GetTransform();
  const Vector3 world = uiCamera->ViewportToWorldPoint(viewport);
  const engine::Transform* const parent = own.GetParent();
  const Vector3 local = parent ? parent->GetWorldToLocal().Point(world) : world;
  const auto pixel = [](float value) { return static_cast<float>(engine::RoundHalfEven(value)); };
  // Rounds before adding `offset`: 10.6 with an offset of 3 gives 14. A fractional offset would
  // take the widget off whole pixels.
  const Vector3 place{pixel(local.x) + offset.x, pixel(local.y) + offset.y, 0};
  // Setting the same position would cause a redraw.
  if (own.GetLocalPosition() != place) own.SetLocalPosition(place);
}

std::optional<Vector3> UIFollowTarget::PlaceOver(Vector3 position) {
  if (!FindCameras()) return {};
  UpdatePosition(gameCamera->WorldToViewportPoint(position));
  return GetTransform().GetLocalPosition();
}

void UIFollowTarget::SetVisible(bool val) {
  mIsVisible_ = val;
  if (visibleStatusHandler) return visibleStatusHandler(val);
  // Only the children are switched; the widget's own object isn't touched, so that its updates can
  // notice when the target comes back.
  for (size_t i = 0; i < GetTransform().GetChildCount(); ++i)
    GetTransform().GetChild(i).GetSceneObject().SetActive(val);
}

}  // namespace interface

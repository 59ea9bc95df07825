/*
 * Picks a child and glides the scroll view until that child is in the middle. The view's
 * onReleased leads to Recenter, which chooses the nearest child and passes it to CenterOn; callers
 * can also use CenterOn directly. Both compare positions in the space of the panel's parent, where
 * the middle stays put while the content scrolls.
 */
#include "engine/ui/layout/CenterOnChild.h"

#include "engine/ui/SpaceMap.h"

namespace engine::ui {
namespace {

// Matches 1 / kFriction in ScrollView.cpp: content that coasts from 400 pixels a second goes about
// 400 / 4 = 100 pixels in all, which is 400 * 0.25. Change both together.
constexpr float kLookAhead = 0.25f;  // seconds: Recenter looks for the child that will be in the middle then

// Middle of the part that the view shows, in the space of the panel's parent.
Vector3 MiddleOf(const ScrollView& view, const Panel& panel) {
  const Vector4 region = panel.GetFinalClipRegion();
  return Matrix::Pose(view.GetTransform().GetLocalPosition(), view.GetTransform().GetLocalRotation(),
                      view.GetTransform().GetLocalScale())
      .Point({region.x, region.y, 0});
}

Vector3 PlaceOf(const ScrollView& view, const Transform& child) {
  const Transform* const space = view.GetTransform().GetParent();
  return space ? MapSpace(child, *space).t : child.GetPosition();
}

}  // namespace

void CenterOnChild::Describe(TypeBuilder<CenterOnChild>& type) {
  using Self = CenterOnChild;
  type.In("Engine.UI").Base<Component>();
  type.Properties<&Self::onFinished, &Self::onCenter>();
  type.Property("centeredObject", &Self::GetCenteredObject);
  type.Methods<&Self::Recenter, &Self::CenterOn>();
}

void CenterOnChild::OnEnabled() {
  view_ = FindView();
  if (view_) Listen(view_->onReleased, &CenterOnChild::Recenter);
}

void CenterOnChild::OnDisabled() {
  if (view_) StopListening(view_->onReleased, &CenterOnChild::Recenter);
}

void CenterOnChild::Recenter() {
  const Panel* const panel = view_ ? view_->GetComponent<Panel>() : nullptr;
  if (!panel) return;
  const Vector2 momentum = view_->GetCurrentMomentum();
  // The content is still going to move by the momentum's way, so the child to look for is that far
  // back now: with 400 to the right, 100 pixels left of the middle.
  const Vector3 middle = MiddleOf(*view_, *panel) - Vector3{momentum.x, momentum.y, 0} * kLookAhead;
  Transform* nearest = nullptr;
  float shortest = std::numeric_limits<float>::infinity();
  for (Transform* child : GetTransform().GetChildren()) {
    if (!child->GetSceneObject().IsActiveInHierarchy()) continue;
    const float distance = (PlaceOf(*view_, *child) - middle).SquaredLength();
    // Of children at the same distance, the first one wins.
    if (distance >= shortest) continue;
    shortest = distance;
    nearest = child;
  }
  // Without an active child this is null, and CenterOn leaves the view and the centred object as
  // they were.
  CenterOn(nearest);
}

void CenterOnChild::CenterOn(Transform* child) {
  // CenterOn may be called before OnEnabled has looked for the view.
  if (!view_) view_ = FindView();
  const Panel* const panel = view_ ? view_->GetComponent<Panel>() : nullptr;
  if (!panel || !child) return;
  centered_ = &child->GetSceneObject();
  Vector3 way = MiddleOf(*view_, *panel) - PlaceOf(*view_, *child);
  // A direction in which the view can't scroll is left out, so the child may stay off the middle
  // there.
  if (!view_->CanMoveHorizontally()) way.x = 0;
  if (!view_->CanMoveVertically()) way.y = 0;
  way.z = 0;
  // Replaces a glide that is already under way, such as the one back to the content's end that
  // Release has just started. If something else replaces this glide in turn, onFinished isn't
  // called for it.
  view_->GlideTo(view_->GetTransform().GetLocalPosition() + way, Delegate<void()>(this, [this] {
                   if (const auto finished = onFinished) finished();
                 }));
  if (const auto chosen = onCenter) chosen(centered_.Get());
}

}  // namespace engine::ui

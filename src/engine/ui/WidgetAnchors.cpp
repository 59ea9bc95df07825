// The functions of Widget that place it by its anchors.
#include "engine/SceneObject.h"
#include "engine/ui/Panel.h"
#include "engine/ui/SpaceMap.h"

namespace engine::ui {

bool Widget::IsAnchored() const {
  return left_.target || bottom_.target || right_.target || top_.target;
}

void Widget::SetAnchor(Transform* target, int32_t left, int32_t bottom, int32_t right, int32_t top) {
  SetAnchors({target, 0, left}, {target, 0, bottom}, {target, 1, right}, {target, 1, top});
}

void Widget::SetAnchors(Anchor left, Anchor bottom, Anchor right, Anchor top) {
  left_ = std::move(left);
  bottom_ = std::move(bottom);
  right_ = std::move(right);
  top_ = std::move(top);
  UpdateAnchors();
}

void Widget::UpdateAnchors() {
  targetsFoundVersion_ = 0;
  FollowAnchors(++anchorPass_);
}

void Widget::FollowAnchorsBelow(const Transform& content, uint64_t pass) {
  Widget* const widget = content.GetComponent<Widget>();
  if (widget && widget->IsAnchored()) widget->FollowAnchors(pass);
  for (const Transform* const child : content.GetChildren()) FollowAnchorsBelow(*child, pass);
}

// First updates the widget above and the targets of the anchors, then this widget. Updates each widget only
// once a pass, so that two widgets anchored to each other don't loop for ever.
void Widget::FollowAnchors(uint64_t pass) {
  if (followedPass_ == pass) return;
  followedPass_ = pass;
  Link();
  if (Widget* const above = links_.above.Get()) above->FollowAnchors(pass);
  if (!IsAnchored()) return;
  const uint64_t rect = FindTargets();
  for (const Target& target : targets_) {
    if (Widget* const widget = target.widget.Get()) widget->FollowAnchors(pass);
  }
  // Versions of poses and of rectangles only rise, so the highest belongs to the latest change.
  const auto newestPose = [&] {
    uint64_t newest = GetTransform().GetPoseVersion();
    for (const Anchor* side : {&left_, &bottom_, &right_, &top_}) {
      if (side->target) newest = std::max(newest, side->target->GetPoseVersion());
    }
    return newest;
  };
  if (newestPose() == anchorPoseVersion_ && std::max(rect, FindTargets()) == anchorRectVersion_) return;
  HoldSides();
  anchorPoseVersion_ = newestPose();
  anchorRectVersion_ = FindTargets();
}

// Finds the anchors' targets again if the hierarchy has changed. Returns the version of the latest change to
// the widget's own rectangle or to those of the targets.
uint64_t Widget::FindTargets() {
  const Anchor* const sides[] = {&left_, &bottom_, &right_, &top_};
  if (targetsFoundVersion_ != structureVersion_) {
    targetsFoundVersion_ = structureVersion_;
    anchorPoseVersion_ = 0;
    for (size_t i = 0; i < targets_.size(); ++i) {
      const Transform* const target = sides[i]->target.Get();
      targets_[i].widget = target ? target->GetSceneObject().GetComponent<Widget>() : nullptr;
      targets_[i].panel = target ? target->GetSceneObject().GetComponent<Panel>() : nullptr;
    }
  }
  uint64_t newest = rectVersion_;
  for (const Target& target : targets_) {
    if (const Widget* const widget = target.widget.Get()) newest = std::max(newest, widget->rectVersion_);
    if (const Panel* const panel = target.panel.Get()) newest = std::max(newest, panel->region_);
  }
  return newest;
}

// Moves the anchored sides to their places. Ignores the widget's own scale, so that a button may pulse and a
// window may open by growing.
void Widget::HoldSides() {
  Transform& own = GetTransform();
  const Transform* const parent = own.GetParent();
  // The widget's corners in the parent's space. A side without an anchor keeps its place.
  const auto corners = GetLocalCorners();
  const Vector3 place = own.GetLocalPosition();
  Vector3 low = place + corners[0], high = place + corners[2];

  const auto hold = [&](const Anchor& side, const Target& target, float Vector3::*axis, float& value) {
    const Transform* const object = side.target.Get();
    if (!object) return;
    Vector3 first, last;
    if (target.widget) {
      const auto of = target.widget->GetLocalCorners();
      first = of[0];
      last = of[2];
    } else if (target.panel) {
      const auto [from, to] = target.panel->GetClipRectangle();
      first = {from.x, from.y, 0};
      last = {to.x, to.y, 0};
    }
    const Matrix map = parent ? MapSpace(*object, *parent) : object->GetLocalToWorld();
    const float from = map.Point(first).*axis, to = map.Point(last).*axis;
    const float place = from + (to - from) * side.relative + static_cast<float>(side.absolute);
    // On a page that is scaled to nearly 0 the place may be infinite: keep the old one.
    if (std::isfinite(place)) value = place;
  };
  hold(left_, targets_[0], &Vector3::x, low.x);
  hold(bottom_, targets_[1], &Vector3::y, low.y);
  hold(right_, targets_[2], &Vector3::x, high.x);
  hold(top_, targets_[3], &Vector3::y, high.y);

  const auto size = [](float length) { return static_cast<int32_t>(std::lround(length)); };
  SetSize(size(high.x - low.x), size(high.y - low.y));
  const Vector2 pivot = GetPivotOffset();
  const Vector3 moved{low.x + (high.x - low.x) * pivot.x, low.y + (high.y - low.y) * pivot.y, place.z};
  if (moved.x != place.x || moved.y != place.y) own.SetLocalPosition(moved);
}

}  // namespace engine::ui

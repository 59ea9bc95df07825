/*
 * Scrolls a panel's content by finger, wheel, scroll bar or code. The panel itself moves, and
 * MoveBy shifts its clipping the other way, so the window stays in place. OnLateFrame lets one
 * source drive the content per frame: the finger in `finger_` first, then a glide to `target_`,
 * then `momentum_`. Press and Release begin and end a finger's hold, and Release decides whether
 * the content coasts or springs back. Bounds are measured in the panel's own space, but movement
 * happens in its parent's, so offsets are scaled and rotated in between.
 */
#include "engine/ui/layout/ScrollView.h"

#include "engine/Service.h"
#include "engine/World.h"
#include "engine/ui/input/PlanePoint.h"

namespace engine::ui {
namespace {

// Content that coasts covers its momentum divided by this rate: 100 pixels from 400 pixels a
// second.
constexpr float kFriction = 4;       // decay rate of the momentum, per second
constexpr float kSpring = 13;        // decay rate of the distance to `target_`, per second
constexpr float kStill = 5;          // pixels a second that count as standing still
constexpr float kThere = 0.5f;       // pixels from `target_` that count as arrived
constexpr float kSlow = 30;          // pixels a second at which people take the content for standing still
constexpr float kSmoothing = 0.05f;  // seconds over which a finger's speed is averaged

// The part of a decaying value that is left after `seconds`, whatever the frame rate.
float Remains(float rate, float seconds) {
  return std::exp(-rate * seconds);
}

}  // namespace

void ScrollView::Describe(TypeBuilder<ScrollView>& type) {
  using Self = ScrollView;
  type.In("Engine.UI").Base<Component>().Base<DraggedView>();
  type.Fields<&Self::movement, &Self::dragEffect, &Self::restrictWithinPanel, &Self::disableDragIfFits,
              &Self::scrollWheelFactor, &Self::contentPivot, &Self::horizontalScrollBar_,
              &Self::verticalScrollBar_>();
  type.Properties<&Self::movement, &Self::contentPivot>();
  type.Property("horizontalScrollBar", &Self::GetHorizontalScrollBar, &Self::SetHorizontalScrollBar);
  type.Property("verticalScrollBar", &Self::GetVerticalScrollBar, &Self::SetVerticalScrollBar);
  type.Property("currentMomentum", &Self::GetCurrentMomentum);
  type.Properties<&Self::onDragStarted, &Self::onDragFinished>();
  type.Methods<&Self::SetDragAmount, &Self::ResetPosition, &Self::RestrictWithinBounds>();
  type.Method("UpdateScrollbars", &Self::UpdateScrollBars).Method("MoveRelative", &Self::MoveBy);
}

void DescribeType(TypeBuilder<ScrollView::Movement>& type) {
  type.In("Engine.UI.ScrollView");
}

void DescribeType(TypeBuilder<ScrollView::DragEffect>& type) {
  type.In("Engine.UI.ScrollView");
}

void ScrollView::OnCreated() {
  // Bars that are already in the fields never went through SetBar, so they are connected here.
  for (ScrollBar* bar : {GetHorizontalScrollBar(), GetVerticalScrollBar()}) {
    if (bar) bar->onChange.Add(Delegate<void(ProgressBar*)>(this, &ScrollView::BarMoved));
  }
}

void ScrollView::SetBar(Ref<ScrollBar>& place, ScrollBar* bar) {
  // Setting the same bar again must not add BarMoved to it a second time.
  if (place == bar) return;
  place = bar;
  if (!bar) return;
  // The former bar keeps its connection, but BarMoved ignores bars that are no longer in use.
  bar->onChange.Add(Delegate<void(ProgressBar*)>(this, &ScrollView::BarMoved));
  UpdateScrollBars();
}

// ---- Position of the content

Bounds ScrollView::ContentBounds() const {
  return BoundsOf(GetTransform(), GetTransform());
}

bool ScrollView::Fits() const {
  const Panel* const panel = GetComponent<Panel>();
  // Without a panel there is no window that the content could exceed.
  if (!panel) return true;
  const Vector3 size = ContentBounds().size;
  const Vector4 region = panel->GetFinalClipRegion();
  // A direction that can't scroll doesn't count, however far the content reaches there.
  return (!CanMoveHorizontally() || size.x <= region.z) && (!CanMoveVertically() || size.y <= region.w);
}

// Takes an offset in the space of the panel's parent. The scroll bars aren't updated, so callers
// do that when it is needed.
void ScrollView::MoveBy(Vector3 offset) {
  GetTransform().SetLocalPosition(GetTransform().GetLocalPosition() + offset);
  Panel* const panel = GetComponent<Panel>();
  if (!panel) return;
  const Vector3 scale = GetTransform().GetLocalScale();
  // The clip offset is in the panel's own space, so rotation and scale are undone: at scale 2,
  // moving by 10 shifts the clipping by -5.
  const Vector3 own = GetTransform().GetLocalRotation().Inverse() * offset;
  panel->SetClipOffset(panel->GetClipOffset() -
                       Vector2{scale.x != 0 ? own.x / scale.x : 0, scale.y != 0 ? own.y / scale.y : 0});
}

// Both amounts run from 0 to 1, x from the left end to the right and y from the top to the bottom.
void ScrollView::SetDragAmount(float x, float y, bool updateScrollBars) {
  MoveTo(ContentBounds(), x, y);
  if (updateScrollBars) UpdateScrollBars();
}

void ScrollView::MoveTo(const Bounds& content, float x, float y) {
  const Panel* const panel = GetComponent<Panel>();
  if (!panel) return;
  // Otherwise the next frame would carry the content away from the place that is set here.
  target_.reset();
  StopMomentum();
  const Vector3 low = content.GetMin(), high = content.GetMax();
  const auto [region_low, region_high] = panel->GetClipRectangle();
  const Vector2 pivot = Widget::PartOf(contentPivot);
  // Content that is no larger than the window has nothing to scroll, so the pivot decides where it
  // lies. The pivot's y counts from the bottom and the amount from the top, hence the 1 - below.
  if (high.x - low.x <= region_high.x - region_low.x) x = pivot.x;
  if (high.y - low.y <= region_high.y - region_low.y) y = 1 - pivot.y;
  // 0 aligns the starts and 1 the ends. With a window from 0 to 100 and content from 0 to 300, x =
  // 0.5 moves the content by half of -200, to -100.
  const Vector3 shift{CanMoveHorizontally() ? Lerp(region_low.x - low.x, region_high.x - high.x, x) : 0,
                      CanMoveVertically() ? Lerp(region_high.y - high.y, region_low.y - low.y, y) : 0, 0};
  MoveBy(GetTransform().GetLocalRotation() * shift.Scale(GetTransform().GetLocalScale()));
}

void ScrollView::ResetPosition() {
  const Vector2 pivot = Widget::PartOf(contentPivot);
  SetDragAmount(pivot.x, 1 - pivot.y, true);
}

void ScrollView::ShowStart(const Bounds& part) {
  const Vector2 pivot = Widget::PartOf(contentPivot);
  MoveTo(part, pivot.x, 1 - pivot.y);
  UpdateScrollBars();
}

void ScrollView::KeepInside(const Bounds& part) {
  MoveBy(WayBack(part));
}

// Finds how far content must move, in the panel's own space, to obey the clipping; zero in a
// direction that can't scroll.
Vector3 ScrollView::FindWayBack(const Bounds& content) const {
  const Panel* const panel = GetComponent<Panel>();
  if (!panel) return {};
  const Vector3 low = content.GetMin(), high = content.GetMax();
  Vector3 back = panel->CalculateConstrainOffset({low.x, low.y}, {high.x, high.y});
  if (!CanMoveHorizontally()) back.x = 0;
  if (!CanMoveVertically()) back.y = 0;
  return back;
}

// Returns the same way in the space of the panel's parent, in which the panel moves.
Vector3 ScrollView::WayBack(const Bounds& content) const {
  const Vector3 back = FindWayBack(content);
  // Less than 0.1 counts as being in place. RestrictWithinBounds compares with an exact zero, so
  // rounding errors would otherwise start new glides.
  if (back.SquaredLength() < 0.01f) return {};
  return GetTransform().GetLocalRotation() * back.Scale(GetTransform().GetLocalScale());
}

// Returns whether the content had to be moved. Without `atOnce` it goes through GlideTo, which
// also stops the momentum and clears `movedByFinger_`; callers that need the latter must keep it
// themselves.
bool ScrollView::RestrictWithinBounds(bool atOnce) {
  const Vector3 back = WayBack(ContentBounds());
  if (back == Vector3()) return false;
  if (atOnce) {
    MoveBy(back);
  } else {
    GlideTo(GetTransform().GetLocalPosition() + back);
  }
  return true;
}

void ScrollView::UpdateScrollBars() {
  const Panel* const panel = GetComponent<Panel>();
  if (!panel || (!horizontalScrollBar_ && !verticalScrollBar_)) return;
  const Bounds content = ContentBounds();
  const Vector3 low = content.GetMin(), high = content.GetMax();
  const auto [region_low, region_high] = panel->GetClipRectangle();
  const auto show = [](const Ref<ScrollBar>& bar, float before, float region, float behind) {
    if (!bar) return;
    // Content that was dragged beyond its end makes the bar shorter.
    const float hidden = std::max(before, 0.0f) + std::max(behind, 0.0f);
    // With a window of 100, 50 hidden before and 150 behind, the size is 100 / 300 and the value
    // 50 / 200 = 0.25. Dragged 50 beyond the start, with 250 behind, the size drops to 100 / 400.
    const float whole = region + std::abs(before) + std::abs(behind);
    bar->SetBarSize(hidden > 0 && whole > 0 ? region / whole : 1);
    // BarMoved must not answer this change, as it would stop the momentum and drop the target.
    bar->Set(hidden > 0 ? std::max(before, 0.0f) / hidden : 0, false);
  };
  // `before` is what lies left of the window or, for the vertical bar, above it.
  show(horizontalScrollBar_, region_low.x - low.x, region_high.x - region_low.x, high.x - region_high.x);
  show(verticalScrollBar_, high.y - region_high.y, region_high.y - region_low.y, region_low.y - low.y);
}

void ScrollView::BarMoved(ProgressBar* bar) {
  if (bar != GetHorizontalScrollBar() && bar != GetVerticalScrollBar()) return;
  // The bars are the source of this movement, so they aren't updated from the content again.
  SetDragAmount(horizontalScrollBar_ ? horizontalScrollBar_->GetValue() : 0,
                verticalScrollBar_ ? verticalScrollBar_->GetValue() : 0, false);
}

// Just sets the goal; OnLateFrame does the moving. An earlier glide that hasn't arrived is dropped
// without a call to its `arrived`.
void ScrollView::GlideTo(Vector3 localPosition, Delegate<void()> arrived) {
  movedByFinger_ = false;
  StopMomentum();
  target_ = localPosition;
  arrived_ = std::move(arrived);
}

// ---- Movement

bool ScrollView::SeemsToMove() const {
  // A glide covers its remaining distance at kSpring times that distance a second: 3 pixels away
  // makes 39, which seems to move, and 2 pixels makes 26, which doesn't.
  const float speed =
      target_ ? (*target_ - GetTransform().GetLocalPosition()).Length() * kSpring : momentum_.Length();
  return speed > kSlow;
}

void ScrollView::Press(bool pressed) {
  Pointer* const pointer = Service<Pointers>().GetCurrent();
  if (!pointer || !IsActiveAndEnabled()) return;
  if (!pressed) {
    // Lifting a finger other than the one that holds the content changes nothing.
    if (finger_ == pointer->id) Release();
    return;
  }
  // While one finger holds the content, a second one is ignored.
  if (finger_ || (disableDragIfFits && Fits())) return;
  finger_ = pointer->id;
  // Must be read before the target and the momentum are cleared below.
  stoppedByFinger_ = IsMoving();
  movedByFinger_ &= stoppedByFinger_;
  // A tap that stops the content isn't meant for what happens to pass below the finger.
  if (movedByFinger_ && SeemsToMove()) pointer->notifiesClick = false;
  // Makes the first Follow of this hold take a new starting point.
  held_.reset();
  target_.reset();
  StopMomentum();
}

void ScrollView::Scroll(float steps) {
  const Panel* const panel = GetComponent<Panel>();
  if (!panel || !IsActiveAndEnabled() || (disableDragIfFits && Fits())) return;
  // A glide that went on would pull the content back from where the wheel puts it.
  target_.reset();
  const Vector4 region = panel->GetFinalClipRegion();
  // One step moves by `scrollWheelFactor` of the window's size: factor 0.25 and height 400 make
  // 100. A view that scrolls both ways takes the wheel vertically.
  MoveBy(CanMoveVertically() ? Vector3{0, -steps * scrollWheelFactor * region.w, 0}
                             : Vector3{steps * scrollWheelFactor * region.z, 0, 0});
  if (restrictWithinPanel) RestrictWithinBounds(true);
  UpdateScrollBars();
}

// Gives the finger's point in the space of the panel's parent. In the panel's own space the point
// would shift whenever the content moves, and Follow would measure its own movement.
std::optional<Vector3> ScrollView::PointAt(const Pointer& pointer) const {
  const auto point = PointOnPlane(pointer, GetTransform());
  if (!point) return {};
  const Matrix out = Matrix::Pose(GetTransform().GetLocalPosition(), GetTransform().GetLocalRotation(),
                                  GetTransform().GetLocalScale());
  return out.Point({point->x, point->y, 0});
}

void ScrollView::OnLateFrame() {
  const auto seconds = static_cast<float>(Service<World>().GetTime().realDelta);
  if (finger_) {
    // Read the state of the finger from Pointers, as the touched object may be gone and get no events.
    const Pointer* const pointer = Service<Pointers>().Find(*finger_);
    // A finger that is down but not dragging yet holds the content still.
    if (pointer && pointer->down && pointer->scrolls) {
      if (pointer->dragging) Follow(*pointer, seconds);
      return;
    }
    // Goes on below, so the content starts to glide or coast in this same frame.
    Release();
  }
  if (target_) {
    Glide(seconds);
  } else if (momentum_ != Vector3()) {
    Coast(seconds);
  }
}

void ScrollView::Follow(const Pointer& pointer, float seconds) {
  const auto point = PointAt(pointer);
  if (!point) return;
  // The first point is just remembered, so the content doesn't jump by the way the finger went
  // before the drag began.
  if (!held_) {
    held_ = point;
    if (const auto started = onDragStarted) started();
    return;
  }
  Vector3 offset = *point - *held_;
  held_ = point;
  if (!CanMoveHorizontally()) offset.x = 0;
  if (!CanMoveVertically()) offset.y = 0;
  offset.z = 0;
  if (seconds > 0) {
    // Newer speeds weigh more: after a frame of 0.05 seconds, e^-1 = 0.37 of the old momentum is
    // left and the new speed counts 0.63. This also runs when the finger rests, so a finger that
    // stops before it lifts doesn't fling the content.
    const float old = Remains(1 / kSmoothing, seconds);
    momentum_ = momentum_ * old + offset * ((1 - old) / seconds);
  }
  if (offset == Vector3()) return;

  MoveBy(offset);
  if (restrictWithinPanel) {
    // With the spring, RestrictWithinBounds(false) mainly tells whether the content is beyond its
    // end. It also stops the momentum, so letting go there doesn't fling the content further out.
    const bool springs = dragEffect == DragEffect::MomentumAndSpring;
    if (!springs) {
      RestrictWithinBounds(true);
    } else if (RestrictWithinBounds(false)) {
      // The content is beyond its end. Undo half of the movement, so that the content follows the finger only
      // half as far.
      target_.reset();
      MoveBy(offset * -0.5f);
    }
  }
  UpdateScrollBars();
}

void ScrollView::Release() {
  finger_.reset();
  const bool dragged = std::exchange(held_, std::nullopt).has_value();
  // Read before the calls below, as a glide that they start clears `movedByFinger_`.
  const bool byFinger = dragged || movedByFinger_;
  if (dragEffect == DragEffect::None) StopMomentum();
  if (restrictWithinPanel) {
    const Vector3 momentum = momentum_;
    if (!RestrictWithinBounds(dragEffect != DragEffect::MomentumAndSpring)) momentum_ = momentum;
  }
  // Comes after the bounds check, so a listener can replace the glide back with its own, as
  // CenterOnChild does. It also runs after a touch that just stopped the content, which may have
  // halted between two children.
  if (dragged || stoppedByFinger_) onReleased();
  if (const auto finished = onDragFinished; finished && dragged) finished();
  // Set last, so that glides started above still count as the finger's doing.
  movedByFinger_ = byFinger;
}

void ScrollView::Coast(float seconds) {
  const float rest = Remains(kFriction, seconds);
  // Move as far as many short frames would in the same time.
  MoveBy(momentum_ * ((1 - rest) / kFriction));
  // Follows the move, which needs the momentum from the start of the frame.
  momentum_ = momentum_ * rest;
  if (momentum_.Length() < kStill) StopMomentum();
  // Springing back after a fling still belongs to the finger, though GlideTo clears the flag.
  const bool byFinger = movedByFinger_;
  if (restrictWithinPanel && RestrictWithinBounds(dragEffect != DragEffect::MomentumAndSpring))
    StopMomentum();
  movedByFinger_ = byFinger;
  UpdateScrollBars();
}

// Needs a `target_`. Each frame covers a share of the remaining way: of 100 pixels, a frame of
// 0.02 seconds covers 1 - e^-0.26, about 23.
void ScrollView::Glide(float seconds) {
  const Vector3 rest = *target_ - GetTransform().GetLocalPosition();
  const bool there = rest.Length() < kThere;
  // The last step takes the whole rest, so the content lands exactly on the target.
  MoveBy(there ? rest : rest * (1 - Remains(kSpring, seconds)));
  UpdateScrollBars();
  if (!there) return;
  // Target and callback are both cleared before the call, so that the callback can start another
  // glide.
  target_.reset();
  if (const auto arrived = std::exchange(arrived_, {})) arrived();
}

}  // namespace engine::ui

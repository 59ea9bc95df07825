// Scrolls the content of its panel: with the finger, on by momentum, and back when it went beyond its end. To
// scroll, it moves the panel one way and the panel's clip region the other way, so that the region keeps its
// place.
#pragma once

#include "engine/SceneObject.h"
#include "engine/ui/Panel.h"
#include "engine/ui/input/ScrollBar.h"

namespace engine::ui {

struct Pointer;

class ScrollView final : public Component, public DraggedView {
 public:
  enum class Movement : int32_t { Horizontal, Vertical, Unrestricted };
  enum class DragEffect : int32_t { None, Momentum, MomentumAndSpring };
  static void Describe(TypeBuilder<ScrollView>& type);

  Movement movement = Movement::Horizontal;
  DragEffect dragEffect = DragEffect::MomentumAndSpring;
  bool restrictWithinPanel = true;
  bool disableDragIfFits = false;
  float scrollWheelFactor = 0.25f;                      // fraction of the region that one wheel step scrolls
  Widget::Pivot contentPivot = Widget::Pivot::TopLeft;  // part of the content that ResetPosition shows
  ScrollBar* GetHorizontalScrollBar() const { return horizontalScrollBar_.Get(); }
  void SetHorizontalScrollBar(ScrollBar* bar) { SetBar(horizontalScrollBar_, bar); }
  ScrollBar* GetVerticalScrollBar() const { return verticalScrollBar_.Get(); }
  void SetVerticalScrollBar(ScrollBar* bar) { SetBar(verticalScrollBar_, bar); }

  bool CanMoveHorizontally() const { return movement != Movement::Vertical; }
  bool CanMoveVertically() const { return movement != Movement::Horizontal; }

  // Scrolls to a place in the content: 0 is its left or upper end, 1 its right or lower end. Content smaller
  // than the clip region is aligned as `contentPivot` says.
  void SetDragAmount(float x, float y, bool updateScrollBars);
  void ResetPosition();
  // Scrolls to `part` of the content, which is in the panel's space: `ShowStart` to its start, `KeepInside`
  // only as far as needed to show it.
  void ShowStart(const Bounds& part);
  void KeepInside(const Bounds& part);
  // Scrolls back content that went beyond its end, at once or gradually. Returns false when there was nothing
  // to do.
  bool RestrictWithinBounds(bool atOnce);
  // How far `content`, in the panel's space, must move to cover the clip region, or to lie inside if it is
  // smaller.
  Vector3 FindWayBack(const Bounds& content) const;
  void UpdateScrollBars();
  // Scrolls gradually until the panel's object is at `localPosition`, then calls `arrived`.
  void GlideTo(Vector3 localPosition, Delegate<void()> arrived = {});
  void MoveBy(Vector3 offset);

  // Speed of the content in interface pixels a second.
  Vector2 GetCurrentMomentum() const { return {momentum_.x, momentum_.y}; }
  void StopMomentum() { momentum_ = {}; }

  // Handles a press or release of the pointer Pointers::GetCurrent. The view follows the first pointer that
  // presses it until that one lets go, and ignores all others.
  void Press(bool pressed);
  void Scroll(float steps);
  bool IsDragging() const override { return held_.has_value(); }
  bool IsPressed() const { return finger_.has_value(); }
  // Whether the content moves by itself.
  bool IsMoving() const { return target_ || momentum_ != Vector3(); }

  Delegate<void()> onDragStarted;
  Delegate<void()> onDragFinished;
  // Raised when the finger that dragged the view or stopped its movement lets go, before onDragFinished.
  // Listeners may change the momentum.
  Event<> onReleased;

  void OnCreated() override;
  void OnStarted() override { UpdateScrollBars(); }
  void OnLateFrame() override;
  // Forgets the finger: its number may belong to another touch when the view is enabled again.
  void OnDisabled() override {
    if (finger_) finger_ = kLost;
  }

 private:
  static constexpr int32_t kLost = -2;  // no finger has this number
  std::optional<Vector3> PointAt(const Pointer& pointer) const;
  Bounds ContentBounds() const;
  bool Fits() const;
  bool SeemsToMove() const;
  void Follow(const Pointer& pointer, float seconds);
  void Coast(float seconds);
  void Glide(float seconds);
  void Release();
  Vector3 WayBack(const Bounds& content) const;
  void MoveTo(const Bounds& content, float x, float y);
  void SetBar(Ref<ScrollBar>& place, ScrollBar* bar);
  void BarMoved(ProgressBar* bar);

  Ref<ScrollBar> horizontalScrollBar_;
  Ref<ScrollBar> verticalScrollBar_;

  std::optional<int32_t> finger_;
  std::optional<Vector3> held_;  // last place of the finger, in the space of the panel's parent
  Vector3 momentum_;
  std::optional<Vector3> target_;
  Delegate<void()> arrived_;
  bool movedByFinger_ = false;    // a finger began the present or last movement, not a script
  bool stoppedByFinger_ = false;  // the press of `finger_` has stopped a movement
};
void DescribeType(TypeBuilder<ScrollView::Movement>& type);
void DescribeType(TypeBuilder<ScrollView::DragEffect>& type);

}  // namespace engine::ui

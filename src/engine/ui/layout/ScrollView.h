// Moves the content of its panel under a finger, with momentum, and back when it went too far. It moves the
// panel and its clip region against each other, so that the region stays where it is.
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

  // Scrolls the content: 0 shows its left or upper end, 1 its right or lower end. Content smaller than the
  // region stands at `contentPivot`.
  void SetDragAmount(float x, float y, bool updateScrollBars);
  void ResetPosition();
  // `ShowStart` scrolls to the start of `part`, `KeepInside` only as far as needed to show `part`. It is a
  // part of the content, in the panel's space.
  void ShowStart(const Bounds& part);
  void KeepInside(const Bounds& part);
  // Brings back content that was scrolled beyond its end, at once or gliding. False when it wasn't.
  bool RestrictWithinBounds(bool atOnce);
  void UpdateScrollBars();
  // Lets the content glide until the panel's object is at this position.
  void GlideTo(Vector3 localPosition, Delegate<void()> arrived = {});
  void MoveBy(Vector3 offset);

  // Interface pixels a second.
  Vector2 GetCurrentMomentum() const { return {momentum_.x, momentum_.y}; }
  void StopMomentum() { momentum_ = {}; }

  // Press or release by the current pointer of Pointers. The view follows the first pointer that pressed
  // until it lets go, and ignores all others.
  void Press(bool pressed);
  void Scroll(float steps);
  bool IsDragging() const override { return held_.has_value(); }
  bool IsPressed() const { return finger_.has_value(); }

  Delegate<void()> onDragStarted;
  Delegate<void()> onDragFinished;
  Event<> onReleased;  // raised before onDragFinished; listeners may change the momentum

  void OnCreated() override;
  void OnStarted() override { UpdateScrollBars(); }
  void OnLateFrame() override;
  // Forget the finger, which may touch something else when the view is enabled again.
  void OnDisabled() override {
    if (finger_) finger_ = kLost;
  }

 private:
  static constexpr int32_t kLost = -2;  // no finger has this number
  std::optional<Vector3> PointAt(const Pointer& pointer) const;
  Bounds ContentBounds() const;
  bool Fits() const;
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
  std::optional<Vector3> held_;  // the finger's last place, in the space the panel moves in
  Vector3 momentum_;
  std::optional<Vector3> target_;
  Delegate<void()> arrived_;
};
void DescribeType(TypeBuilder<ScrollView::Movement>& type);
void DescribeType(TypeBuilder<ScrollView::DragEffect>& type);

}  // namespace engine::ui

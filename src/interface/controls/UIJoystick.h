// An on-screen stick: a pad with a thumb that follows one finger. It turns the finger's place into an axis of
// length 0 to 1 and tells its subclass.
#pragma once

#include <optional>

#include "engine/stage/rendering/Camera.h"
#include "engine/ui/tween/Tweener.h"
#include "interface/toolkit/Plane.h"

namespace interface {

class UIJoystick : public engine::Component {
 public:
  // Where the axis is measured from: the pad where it stands, the place of the press, or a centre that creeps
  // after the finger.
  enum class Mode : int32_t { Fixed, Pinned, Follow };
  static void Describe(engine::TypeBuilder<UIJoystick>& type);

  Mode mode = Mode::Fixed;
  engine::Ref<engine::Transform> joystick;     // the pad
  engine::Ref<engine::Transform> thumb;        // below it
  engine::Ref<engine::Transform> fixedCenter;  // where the pad returns to; may be none
  float joystickRadius = 0.1f;                 // in the interface's units
  float baseFollowSpeed = 1;                   // units a second
  float baseFollowDistance = 0.2f;             // from here on it follows faster

  // It has its parts; else it does nothing.
  bool isValid() const { return isValid_; }
  void SetMode(Mode value);
  // Of the interface, the one that shows it; null when none does.
  engine::Camera* chachedCamera();
  // Ends a press from outside.
  void Stop();
  // The same with all that it began: nobody's finger goes on with it.
  virtual void Cancel() { Stop(); }

  // Messages of the interface. Fingers besides the first change nothing.
  void OnPress(bool pressed);
  void OnDrag(engine::Vector2 delta);

  void OnCreated() override;
  void OnLateFrame() override;
  void OnDisabled() override;

 protected:
  UIJoystick() = default;
  virtual void Init() { SetMode(mode); }
  virtual void OnPressed(bool pressed);
  virtual void OnDragged();
  // A finger that has not left its first place by that part of the stick's radius moves nothing yet.
  virtual float GetTapRadius() const { return 0; }
  // Each time the axis leaves zero, every frame while it is away, and when it is back; the last one with the
  // axis before.
  virtual void OnMoveStart() {}
  virtual void OnMove(engine::Vector2 /*axis*/) {}
  virtual void OnMoveEnd(engine::Vector2 /*axis*/) {}

  // Back at rest, without a word to anybody.
  void Rest();
  bool isStarted() const { return isStarted_; }

 private:
  bool IsOtherFinger(int32_t finger) const;
  void NoticeLostFinger();
  std::optional<engine::Vector3> GetTouchPos();
  void UpdateJoystick();
  void Follow(engine::Vector3 target);
  void SetJoyReleased(bool released);
  void ReturnPad();

  bool isValid_ = false;
  bool isStarted_ = false;   // a press is in progress
  bool isTouching_ = false;  // touchPos_ counts
  std::optional<int32_t> finger_;
  engine::Vector3 joystickVec_;  // the centre in the mode Follow
  engine::Vector3 touchPos_;
  engine::Vector2 axis_;
  Plane plane_;  // in which it moves
  engine::Ref<engine::ui::Tweener> joyTweener_;
  engine::Ref<engine::Camera> camera_;
};

}  // namespace interface

// An on-screen stick: a pad with a thumb that follows one finger. Converts the finger's position to an axis
// of length 0 to 1 and passes it to the subclass.
#pragma once

#include <optional>

#include "engine/scene/rendering/Camera.h"
#include "engine/ui/tween/Tweener.h"
#include "interface/toolkit/Plane.h"

namespace interface {

class UIJoystick : public engine::Component {
 public:
  // The point from which the finger's distance is measured. Fixed: the middle of the pad, which keeps its
  // place. Pinned: the point that the finger touched first. Follow: a point that slowly follows the finger.
  enum class Mode : int32_t { Fixed, Pinned, Follow };
  static void Describe(engine::TypeBuilder<UIJoystick>& type);

  Mode mode = Mode::Fixed;
  engine::Ref<engine::Transform> joystick;     // the pad on which the thumb moves
  engine::Ref<engine::Transform> thumb;        // follows the finger; a child of the pad
  engine::Ref<engine::Transform> fixedCenter;  // the pad returns to this place after a press; may be null
  float joystickRadius = 0.1f;                 // in world units
  // In `Mode::Follow`, the stick's zero point follows the finger at `baseFollowSpeed`, in world units per
  // second, and faster while the finger is more than `baseFollowDistance` outside the radius.
  float baseFollowSpeed = 1;
  float baseFollowDistance = 0.2f;

  // False if parts are missing; the stick then does nothing.
  bool isValid() const { return isValid_; }
  void SetMode(Mode value);
  // The interface camera that draws the stick; null if there is none.
  engine::Camera* chachedCamera();
  // Ends a press, as if the finger was lifted.
  void Stop();
  // Ends a press without casting the skill or the charged attack.
  virtual void Cancel() { Stop(); }

  // The interface calls these for touches on the stick. Only the first finger counts.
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
  // The stick reacts when the finger has moved further than this fraction of the stick's radius.
  virtual float GetTapRadius() const { return 0; }
  // `axis` is the stick's deflection, of length 0 to 1. `OnMoveStart` is called when it leaves zero, and
  // `OnMove` in every frame while it isn't zero. `OnMoveEnd` is called when it is zero again, with its last
  // other value.
  virtual void OnMoveStart() {}
  virtual void OnMove(engine::Vector2 /*axis*/) {}
  virtual void OnMoveEnd(engine::Vector2 /*axis*/) {}

  // Resets the stick without calling `OnMoveEnd`.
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
  bool isTouching_ = false;  // `touchPos_` is valid
  std::optional<int32_t> finger_;
  engine::Vector3 joystickVec_;  // in `Mode::Follow`, the point from which the finger's distance is measured
  engine::Vector3 touchPos_;
  engine::Vector2 axis_;
  Plane plane_;  // the plane in which the thumb moves
  engine::Ref<engine::ui::Tweener> joyTweener_;
  engine::Ref<engine::Camera> camera_;
};

}  // namespace interface

// Turns fingers, mouse and keys into messages to the interface's objects, by name to every component that has
// such a method:
//
//   OnPress(bool), OnClick, OnDoubleClick, OnDragStart, OnDrag(Vector2), OnDragEnd, OnDragOver, OnDragOut,
//   OnDrop(SceneObject), OnHover(bool), OnSelect(bool), OnScroll(float), OnKey(Key), OnSubmit,
//   OnTooltip(bool)
//
// A tap is a press, its end and then the click. The pressed object gets the rest of that touch wherever it
// goes, as long as the object exists and is active. Reached as Service<Pointers>().
#pragma once

#include <functional>
#include <memory>

#include "engine/Input.h"
#include "engine/SceneObject.h"
#include "engine/ui/input/PointerCamera.h"

namespace engine::ui {

// A finger that is down, or the mouse.
struct Pointer {
  static constexpr int32_t kMouse = -1;
  int32_t id = 0;
  Vector2 position;   // pixels from the bottom left
  Vector2 delta;      // movement since the last frame
  Vector2 start;      // position of the press
  int64_t press = 0;  // number of its last press, counted over all pointers
  bool down = false;
  bool dragging = false;
  bool cancelled = false;  // the touch ended without the finger letting go
  // Whether letting go on the pressed object is a click. Objects that follow the finger set it to false.
  bool notifiesClick = true;
  // Whether the first pixel of movement begins a drag. For objects such as joysticks, which can't be clicked.
  bool dragsAtOnce = false;
  // Whether scroll views follow the pointer. A dragged item sets it to false.
  bool scrolls = true;
  Ref<SceneObject> over;     // the object under the pointer
  Ref<SceneObject> pressed;  // gets the events of this touch; may be replaced by another object
  Ref<PointerCamera> camera;
  Vector3 point;  // world position where the pointer last hit an object
};

// Whether any component of the object has a method for what a finger does.
bool HearsTouches(const SceneObject& object);

class Pointers {
 public:
  static std::unique_ptr<Pointers> Make() { return std::make_unique<Pointers>(); }

  // While disabled, nothing is sent. Disabling ends all touches without a click.
  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);

  // The pointer whose event is being sent, else that of the last event; null before any.
  Pointer* GetCurrent() const { return current_.get(); }
  // Position of the current pointer; without one, that of the mouse.
  Vector2 GetPosition() const;
  // The pointer with this id: a finger that is down, or the mouse. Null when there is none.
  Pointer* Find(int32_t id) const;
  bool IsDragging() const;
  bool IsPressed(const SceneObject& object) const;
  // Whether the press with this number has ended in a click in this frame. Also true if the pressed object
  // was destroyed before it could hear the click.
  bool HasClicked(int64_t press) const;
  // Calls `tell` while `GetCurrent` gives the pointer `id` as one whose touch was cancelled. For objects that
  // pass a touch on to others and are hidden before it ends.
  void TellCancelled(int32_t id, const std::function<void()>& tell);

  // The object that receives key presses: the last one pressed, or the one given to `Select`.
  SceneObject* GetSelected() const { return selected_.Get(); }
  void Select(SceneObject* object);

  // Raised for every click, before the clicked object is told.
  Event<SceneObject*> onClick;

  // Handles touches, mouse and keys once a frame, however many PointerCameras call it.
  void Frame();
  // Called by a PointerCamera that is switched off: cancels the touches that began in it.
  void OnHidden(const PointerCamera& camera);

 private:
  using PointerHandle = std::shared_ptr<Pointer>;
  void TakeTouches();
  void ReleaseLost(std::span<const Touch> touches);
  void TakeMouse();
  void TakeKeys();
  void Move(const PointerHandle& pointer, Vector2 position);
  void Press(const PointerHandle& pointer);
  void Drag(const PointerHandle& pointer, const Ref<SceneObject>& before);
  void Release(const PointerHandle& pointer, bool cancelled);
  void Click(const Ref<SceneObject>& object);
  void Hover(const Ref<SceneObject>& object);
  void ShowTooltip();
  void HideTooltip();
  template <class... A>
  void Send(const Ref<SceneObject>& to, std::string_view event, const A&... arguments);

  bool enabled_ = true;
  int64_t frame_ = -1;
  std::vector<PointerHandle> fingers_;
  PointerHandle mouse_;
  PointerHandle current_;
  Ref<SceneObject> selected_;
  Ref<SceneObject> hovered_;
  Ref<SceneObject> tooltip_;
  double restedSince_ = 0;  // when the mouse moved last
  Ref<SceneObject> clicked_;
  double clickedAt_ = 0;
  int64_t lastPress_ = 0;
  std::vector<int64_t> clicks_;  // numbers of the presses that ended in a click in `frame_`
};

}  // namespace engine::ui

/*
 * Follows each finger and the mouse from press to release and sends named messages to the objects
 * they touch. The first PointerCamera to call `Frame` in a frame does the work: fingers first, the
 * mouse only when no finger is left, then keys. For each pointer `Move` finds the object
 * underneath, `Drag` compares it with the one before, and `Release` decides whether the touch was
 * a click. Messages leave through `Send`, which needs `enabled_` to be true. Handlers run in the
 * middle of these steps and may call back into this class, so state is stored and lists are copied
 * before messages go out.
 */
#include "engine/ui/input/Pointers.h"

#include <algorithm>

#include "engine/Guard.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Widget.h"

namespace engine::ui {
namespace {

constexpr double kDoubleClick = 0.35;  // most seconds between two clicks that count as a double click
constexpr double kTooltip = 1;         // seconds that the mouse must rest before a tooltip shows

double PointerTime() {
  return Service<World>().GetTime().realNow;
}

bool IsThere(const Ref<SceneObject>& object) {
  return object && object->IsAlive() && object->IsActiveInHierarchy();
}

std::string_view OwnerOf(const Component* component) {
  return component ? std::string_view(component->GetSceneObject().GetName()) : "none";
}

// Logs what a touch has hit, to find out why a button doesn't react.
void TellReceiver(const Pointer& pointer) {
  // Spares the lookups below when the line wouldn't be logged.
  if (!Log::Accepts(LogLevel::Info)) return;
  const auto x = static_cast<int32_t>(pointer.position.x), y = static_cast<int32_t>(pointer.position.y);
  const SceneObject* const pressed = pointer.pressed.Get();
  if (!pressed) return Log::Info("Touch at {0}, {1}: nothing is there", x, y);
  const auto* const widget = pressed->GetComponent<Widget>();
  Log::Info("Touch at {0}, {1}: object {2}, panel {3}, camera {4}{5}", x, y, pressed->GetName(),
            OwnerOf(widget ? widget->GetPanel() : nullptr), OwnerOf(pointer.camera.Get()),
            HearsTouches(*pressed) ? "" : "; nobody listens");
}

}  // namespace

// Besides the log, `PointerCamera::Pick` asks this in World mode, to let touches pass through
// triggers without a listener. An object that only has methods such as OnHover, OnScroll or OnKey
// doesn't count.
bool HearsTouches(const SceneObject& object) {
  constexpr std::string_view kEvents[] = {"OnPress",     "OnClick", "OnDoubleClick",
                                          "OnDragStart", "OnDrag",  "OnDrop"};
  return std::ranges::any_of(object.GetComponents(), [&](const auto& component) {
    return std::ranges::any_of(kEvents,
                               [&](std::string_view name) { return component->GetType().FindMethod(name); });
  });
}

// Sends nothing to an object that is destroyed or inactive.
template <class... A>
void Pointers::Send(const Ref<SceneObject>& to, std::string_view event, const A&... arguments) {
  if (!enabled_ || !IsThere(to)) return;
  // The extra `Value()` keeps the array from having no elements when an event has no arguments.
  // The length passed on leaves it out.
  const Value values[] = {Value::Of(arguments)..., Value()};
  to->SendMessage(event, {values, sizeof...(A)});
}

void Pointers::Frame() {
  // While World runs the first callbacks of new components, Input is empty: all touches would seem to end.
  if (Service<Input>().IsHidden()) return;
  const int64_t frame = Service<World>().GetTime().frame;
  // With two cameras in frame 7, the first call changes `frame_` from 6 to 7 and goes on; the
  // second finds 7 and returns.
  if (std::exchange(frame_, frame) == frame || !enabled_) return;
  clicks_.clear();
  TakeTouches();
  // Ignore the mouse during touches, as touches often arrive as mouse events too.
  if (fingers_.empty()) TakeMouse();
  // Keys come last, so a key that goes down in the same frame as a press reaches the object which
  // that press has just selected.
  TakeKeys();
}

void Pointers::TakeTouches() {
  const auto touches = Service<Input>().GetTouches();
  // Must come before the loop: a new finger may reuse the id of a lost one, and two pointers with
  // one id would confuse the search below.
  ReleaseLost(touches);
  // Go through a copy, as handlers may switch the input off, which ends every touch.
  for (const Touch& touch : std::vector<Touch>(touches.begin(), touches.end())) {
    const auto known =
        std::ranges::find_if(fingers_, [&](const PointerHandle& one) { return one->id == touch.finger; });
    if (touch.phase == TouchPhase::Began) {
      if (!enabled_) continue;
      const PointerHandle finger = fingers_.emplace_back(std::make_shared<Pointer>());
      finger->id = touch.finger;
      // Set before `Move`, so that the first delta is 0 and not the whole way from the screen's
      // corner.
      finger->position = touch.position;
      Move(finger, touch.position);
      Press(finger);
      continue;
    }
    // Ignore a finger that came down while the input was disabled.
    if (known == fingers_.end()) continue;
    // Keep the handle, not the iterator: a handler called below may disable the input, which
    // empties `fingers_` and makes `known` invalid.
    const PointerHandle finger = *known;
    const Ref<SceneObject> before = finger->over;
    Move(finger, touch.position);
    Drag(finger, before);
    // The last position has already been moved to and dragged to, so the touch ends over the
    // object where the finger left the screen.
    if (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Cancelled) continue;
    Release(finger, touch.phase == TouchPhase::Cancelled);
    std::erase(fingers_, finger);
  }
}

// Ends the touches of fingers that went up in frames without an enabled PointerCamera.
void Pointers::ReleaseLost(std::span<const Touch> touches) {
  for (const PointerHandle& finger : std::vector(fingers_)) {
    const auto touch = std::ranges::find(touches, finger->id, &Touch::finger);
    // A known id that begins again belongs to a new finger, so the old touch is over in that case
    // too.
    if (touch != touches.end() && touch->phase != TouchPhase::Began) continue;
    Release(finger, true);
    std::erase(fingers_, finger);
  }
}

void Pointers::TakeMouse() {
  const Input& input = Service<Input>();
  const Vector2 position = input.GetMousePosition();
  if (!mouse_) {
    // Create no mouse pointer on a phone: without a mouse, the position stays 0.
    if (position == Vector2() && !input.ButtonWentDown(0)) return;
    mouse_ = std::make_shared<Pointer>();
    mouse_->id = Pointer::kMouse;
    mouse_->position = position;
  }
  const PointerHandle mouse = mouse_;
  const Ref<SceneObject> before = mouse->over;
  Move(mouse, position);
  if (mouse->delta != Vector2()) {
    restedSince_ = PointerTime();
    HideTooltip();
  }
  // While the button is held, the hovered object stays the same and no tooltip appears; both are
  // looked at again after the release.
  if (mouse->down) {
    Drag(mouse, before);
  } else {
    Hover(mouse->over);
    ShowTooltip();
  }
  // Read after moving, so a press or release acts on the object at the new position. A button that
  // goes down and up within one frame is pressed here and released in the next frame.
  const bool wentDown = input.ButtonWentDown(0);
  // If the button goes down while its last press hasn't ended here, it was released in a frame without a
  // PointerCamera. Then cancel the last press.
  if (mouse->down && (wentDown || !input.IsButtonHeld(0))) Release(mouse, wentDown);
  if (wentDown) {
    HideTooltip();
    // Pressing counts as moving. After a press at 5.0 s, a mouse that stays still gets no tooltip
    // before 6.0 s.
    restedSince_ = PointerTime();
    Press(mouse);
  }
  if (const float wheel = input.GetWheel().y; wheel != 0) {
    current_ = mouse;
    Send(mouse->over, "OnScroll", wheel);
  }
}

void Pointers::TakeKeys() {
  const Input& input = Service<Input>();
  for (int32_t i = 1; i < static_cast<int32_t>(Key::Count); ++i) {
    const Key key = static_cast<Key>(i);
    if (!input.WentDown(key)) continue;
    // Read anew for each key, as a handler may select another object. The copy makes sure that
    // OnSubmit goes to the same object as its OnKey.
    const Ref<SceneObject> to = selected_;
    Send(to, "OnKey", key);
    if (key == Key::Enter || key == Key::KeypadEnter) Send(to, "OnSubmit");
  }
}

void Pointers::Move(const PointerHandle& pointer, Vector2 position) {
  pointer->delta = position - pointer->position;
  pointer->position = position;
  const auto hit = PointerCamera::PickAny(position);
  pointer->over = hit ? hit->object : nullptr;
  if (!hit) return;
  pointer->point = hit->point;
  // During a touch the camera stays that of the press: `Drag` takes its threshold, and `OnHidden`
  // cancels by it. `point` and `camera` keep their last values when nothing is hit.
  if (!pointer->down) pointer->camera = hit->camera;
}

void Pointers::Press(const PointerHandle& pointer) {
  current_ = pointer;
  pointer->down = true;
  pointer->press = ++lastPress_;
  // The mouse reuses one `Pointer` for all its presses, so the flags are reset here. This must
  // happen before OnPress, whose handlers may change them for this touch.
  pointer->dragging = pointer->cancelled = false;
  pointer->notifiesClick = true;
  pointer->dragsAtOnce = false;
  pointer->scrolls = true;
  pointer->start = pointer->position;
  pointer->pressed = pointer->over;
  TellReceiver(*pointer);
  // A press on nothing clears the selection. The object is selected before it hears OnPress.
  Select(pointer->pressed.Get());
  Send(pointer->pressed, "OnPress", true);
}

void Pointers::Drag(const PointerHandle& pointer, const Ref<SceneObject>& before) {
  // Go on even if the pressed object is gone: a scroll view still follows the finger.
  if (!pointer->down || !pointer->pressed.WasSet()) return;
  current_ = pointer;
  if (!pointer->dragging) {
    const PointerCamera* const camera = pointer->camera.Get();
    const bool mouse = pointer->id == Pointer::kMouse;
    const float threshold = !camera || pointer->dragsAtOnce ? 0
                            : mouse                         ? camera->mouseDragThreshold
                                                            : camera->touchDragThreshold;
    // Compares squares, which needs no root. With a threshold of 4, a movement of 3 and 2 pixels
    // gives 13, not above 16; 4 and 1 give 17 and begin the drag. With 0, any movement begins it.
    if ((pointer->position - pointer->start).SquaredLength() <= threshold * threshold) return;
    pointer->dragging = true;
    Send(pointer->pressed, "OnDragStart");
    if (pointer->pressed) Send(pointer->over, "OnDragOver");
  } else if (pointer->pressed && before != pointer->over) {
    Send(before, "OnDragOut");
    Send(pointer->over, "OnDragOver");
  }
  // Sends only this frame's movement. What the pointer moved before the drag began is not made up
  // for: after two frames of 3 pixels with a threshold of 4, the first OnDrag tells 3, not 6.
  if (pointer->delta != Vector2()) Send(pointer->pressed, "OnDrag", pointer->delta);
}

void Pointers::Release(const PointerHandle& pointer, bool cancelled) {
  // Lets each press end once, even if a handler below disables the input or hides the camera and
  // so gets here again.
  if (!std::exchange(pointer->down, false)) return;
  current_ = pointer;
  pointer->cancelled = cancelled;
  // A cancelled drag drops nothing.
  if (cancelled) pointer->over = nullptr;
  const Ref<SceneObject> over = pointer->over;
  const Ref<SceneObject> pressed = pointer->pressed;
  // Noted before any message goes out, so `HasClicked` already holds in the handlers below. A drag
  // that ends on the pressed object is a click too, unless `notifiesClick` was set to false.
  if (!cancelled && pressed && pressed == over && pointer->notifiesClick) clicks_.push_back(pointer->press);
  if (std::exchange(pointer->dragging, false)) {
    if (pressed) Send(over, "OnDragOut");
    // OnDrop comes before OnDragEnd, which may destroy the dragged object.
    if (pressed && !(pressed == over)) Send(over, "OnDrop", pressed);
    Send(pressed, "OnDragEnd");
  }
  Send(pressed, "OnPress", false);
  pointer->pressed = nullptr;
  // Checked again, as the handlers above may have destroyed the object or changed `notifiesClick`.
  if (!cancelled && pressed && pressed == over && pointer->notifiesClick) Click(pressed);
}

void Pointers::Click(const Ref<SceneObject>& object) {
  if (!enabled_ || !IsThere(object)) return;
  // Clicks on one object at 10.0 and 10.3 s make a double click; at 10.0 and 10.4 s they are two
  // single ones. The second click of a pair sends OnClick as well, then OnDoubleClick.
  const bool twice = clicked_ == object && PointerTime() - clickedAt_ <= kDoubleClick;
  // After a double click, the next click counts as a first one.
  clicked_ = twice ? nullptr : object;
  clickedAt_ = PointerTime();
  // An exception from a listener is logged, so that the clicked object still gets its OnClick.
  try {
    onClick(object.Get());
  } catch (const std::exception& error) {
    Log::Error("Click: {0}", error.what());
  }
  Send(object, "OnClick");
  if (twice) Send(object, "OnDoubleClick");
}

void Pointers::Hover(const Ref<SceneObject>& object) {
  if (hovered_ == object) return;
  current_ = mouse_;
  Send(std::exchange(hovered_, object), "OnHover", false);
  Send(object, "OnHover", true);
}

void Pointers::ShowTooltip() {
  if (tooltip_ || !hovered_ || PointerTime() - restedSince_ < kTooltip) return;
  // Remembered apart from `hovered_`, so that the object which was told to show its tooltip is
  // also the one told to hide it.
  tooltip_ = hovered_;
  Send(tooltip_, "OnTooltip", true);
}

void Pointers::HideTooltip() {
  if (tooltip_.WasSet()) Send(std::exchange(tooltip_, nullptr), "OnTooltip", false);
}

void Pointers::Select(SceneObject* object) {
  const Ref<SceneObject> next(object);
  if (selected_ == next) return;
  // `selected_` changes before the message, so a handler that calls `Select` itself isn't
  // overwritten afterwards.
  Send(std::exchange(selected_, next), "OnSelect", false);
  // The handler of "OnSelect" may have selected another object.
  if (selected_ == next) Send(next, "OnSelect", true);
}

void Pointers::OnHidden(const PointerCamera& camera) {
  for (const PointerHandle& finger : std::vector(fingers_)) {
    if (finger->camera != &camera) continue;
    Release(finger, true);
    std::erase(fingers_, finger);
  }
  // The mouse pointer is kept, unlike fingers; only its press ends. Without a press, `Release`
  // does nothing.
  if (mouse_ && mouse_->camera == &camera) Release(mouse_, true);
}

void Pointers::TellCancelled(int32_t id, const std::function<void()>& tell) {
  const Pointer* const pointer = Find(id);
  // Works on a copy, so that the real touch isn't marked as cancelled and can go on. An unknown id
  // gets a fresh pointer.
  const auto ended = pointer ? std::make_shared<Pointer>(*pointer) : std::make_shared<Pointer>();
  ended->id = id;
  ended->cancelled = true;
  const PointerHandle before = std::exchange(current_, ended);
  Guard("Touches", tell);
  current_ = before;
}

void Pointers::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  if (!enabled) {
    // `enabled_` must stay true until the end of this block, or `Send` would drop the messages
    // that end the touches. The list is emptied first, so a handler that disables the input again
    // finds no fingers.
    for (const PointerHandle& finger : std::exchange(fingers_, {})) Release(finger, true);
    if (mouse_) Release(mouse_, true);
    HideTooltip();
    Hover(nullptr);
  }
  enabled_ = enabled;
}

Vector2 Pointers::GetPosition() const {
  // `current_` shares ownership of its pointer, so the position of a finger is still known after
  // it went up.
  return current_ ? current_->position : Service<Input>().GetMousePosition();
}

Pointer* Pointers::Find(int32_t id) const {
  if (id == Pointer::kMouse) return mouse_.get();
  const auto found =
      std::ranges::find_if(fingers_, [=](const PointerHandle& finger) { return finger->id == id; });
  return found == fingers_.end() ? nullptr : found->get();
}

bool Pointers::IsDragging() const {
  return (mouse_ && mouse_->dragging) ||
         std::ranges::any_of(fingers_, [](const PointerHandle& finger) { return finger->dragging; });
}

bool Pointers::HasClicked(int64_t press) const {
  // Until `Frame` has run in the current frame, `clicks_` holds those of an earlier one. Comparing
  // the frame numbers keeps them from counting.
  return frame_ == Service<World>().GetTime().frame && std::ranges::find(clicks_, press) != clicks_.end();
}

bool Pointers::IsPressed(const SceneObject& object) const {
  // The pointer may have left the object meanwhile; what counts is where its touch belongs.
  // `mouse_` is null until a mouse is noticed.
  const auto presses = [&](const PointerHandle& one) { return one && one->down && one->pressed == &object; };
  return presses(mouse_) || std::ranges::any_of(fingers_, presses);
}

}  // namespace engine::ui

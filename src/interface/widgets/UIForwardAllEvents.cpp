/*
 * Describe registers one method per event name, and each passes the same name and arguments to
 * `target` through Forward. Presses take the way through ForwardPress, which keeps the pointer's
 * id in `finger_`, so that CancelPress can still send a release when the object is hidden.
 * Messages about showing and hiding also use Forward, if `tellsOfItself` is set.
 */
#include "interface/widgets/UIForwardAllEvents.h"

#include "engine/Service.h"
#include "engine/ui/input/Pointers.h"
#include "interface/toolkit/UIUtils.h"

namespace interface {

using engine::SceneObject;
using engine::ui::Pointer;
using engine::ui::Pointers;

// Sends an event to the target. Does nothing if the same event is being forwarded already: two objects with
// each other as target would never stop.
template <class... A>
void UIForwardAllEvents::Forward(std::string_view event, const A&... arguments) {
  // If A and B target each other, A sends OnClick to B, B sends it back, and A finds it in
  // `underway_` and stops. A different event may still pass while the first is being delivered.
  if (!target || target == &GetSceneObject() || std::ranges::find(underway_, event) != underway_.end())
    return;
  // The extra empty value keeps the array from having length zero for events without arguments.
  // The count passed below leaves it out.
  const engine::Value values[] = {engine::Value::Of(arguments)..., engine::Value()};
  // Only a view is stored, so the name must outlive the call; the callers here pass string
  // literals.
  underway_.push_back(event);
  target->SendMessage(event, {values, sizeof...(A)});
  underway_.pop_back();
}

void UIForwardAllEvents::Describe(engine::TypeBuilder<UIForwardAllEvents>& type) {
  using Self = UIForwardAllEvents;
  type.Base<engine::Component>().Fields<&Self::target, &Self::targetRoot, &Self::targetName>();
  type.Methods<&Self::OnEnabled, &Self::OnDisabled>();
  type.Method("OnSubmit", [](Self& self) { self.Forward("OnSubmit"); });
  type.Method("OnClick", [](Self& self) { self.Forward("OnClick"); });
  type.Method("OnDoubleClick", [](Self& self) { self.Forward("OnDoubleClick"); });
  type.Method("OnDragStart", [](Self& self) { self.Forward("OnDragStart"); });
  type.Method("OnDragOver", [](Self& self) { self.Forward("OnDragOver"); });
  type.Method("OnDragOut", [](Self& self) { self.Forward("OnDragOut"); });
  type.Method("OnDragEnd", [](Self& self) { self.Forward("OnDragEnd"); });
  type.Method("OnHover", [](Self& self, bool on) { self.Forward("OnHover", on); });
  type.Method("OnPress", [](Self& self, bool on) { self.ForwardPress(on); });
  type.Method("OnSelect", [](Self& self, bool on) { self.Forward("OnSelect", on); });
  type.Method("OnTooltip", [](Self& self, bool on) { self.Forward("OnTooltip", on); });
  type.Method("OnScroll", [](Self& self, float steps) { self.Forward("OnScroll", steps); });
  type.Method("OnDrag", [](Self& self, engine::Vector2 delta) { self.Forward("OnDrag", delta); });
  type.Method("OnDrop", [](Self& self, SceneObject* dropped) { self.Forward("OnDrop", dropped); });
  type.Method("OnKey", [](Self& self, engine::Key key) { self.Forward("OnKey", key); });
}

void UIForwardAllEvents::OnEnabled() {
  // Must come before Forward, which drops the message while there is no target. A target found
  // here is kept for later showings.
  if (!target && !targetName.empty()) target = UIUtils::FindUIObject(targetRoot, targetName, false, true);
  if (tellsOfItself) Forward("OnEnabled");
}

void UIForwardAllEvents::ForwardPress(bool pressed) {
  const Pointer* const pointer = engine::Service<Pointers>().GetCurrent();
  // Without a current pointer the press is booked under the mouse's id. A release empties
  // `finger_`, so a later CancelPress has nothing to send.
  finger_ = pressed ? std::optional(pointer ? pointer->id : Pointer::kMouse) : std::nullopt;
  Forward("OnPress", pressed);
}

void UIForwardAllEvents::CancelPress() {
  if (finger_) engine::Service<Pointers>().TellCancelled(*finger_, [this] { ForwardPress(false); });
}

void UIForwardAllEvents::OnDisabled() {
  // Goes first, so that the target gets the release before it is told of the hiding.
  CancelPress();
  if (tellsOfItself) Forward("OnDisabled");
}

}  // namespace interface

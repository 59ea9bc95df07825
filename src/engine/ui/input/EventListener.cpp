/*
 * Registers a method for each interface event and forwards it through Call to the delegate for
 * that event. Call puts the listener's own object before the event's arguments and does nothing if
 * no handler is set, so unused events need no setup.
 */
#include "engine/ui/input/EventListener.h"

namespace engine::ui {

void EventListener::Describe(TypeBuilder<EventListener>& type) {
  using Self = EventListener;
  type.In("Engine.UI").Base<Component>();
  type.Method("OnSubmit", [](Self& self) { self.Call(self.onSubmit); });
  type.Method("OnClick", [](Self& self) { self.Call(self.onClick); });
  type.Method("OnDoubleClick", [](Self& self) { self.Call(self.onDoubleClick); });
  type.Method("OnDragStart", [](Self& self) { self.Call(self.onDragStart); });
  type.Method("OnDragOver", [](Self& self) { self.Call(self.onDragOver); });
  type.Method("OnDragOut", [](Self& self) { self.Call(self.onDragOut); });
  type.Method("OnDragEnd", [](Self& self) { self.Call(self.onDragEnd); });
  // The argument's type must match the delegate's exactly, because Call deduces it from both: a
  // `bool` fits a BoolDelegate, an `int` would not compile.
  type.Method("OnHover", [](Self& self, bool on) { self.Call(self.onHover, on); });
  type.Method("OnPress", [](Self& self, bool on) { self.Call(self.onPress, on); });
  type.Method("OnSelect", [](Self& self, bool on) { self.Call(self.onSelect, on); });
  type.Method("OnTooltip", [](Self& self, bool on) { self.Call(self.onTooltip, on); });
  type.Method("OnScroll", [](Self& self, float amount) { self.Call(self.onScroll, amount); });
  type.Method("OnDrag", [](Self& self, Vector2 delta) { self.Call(self.onDrag, delta); });
  // The handler gets two objects: first the one with this listener, then the dropped one.
  type.Method("OnDrop", [](Self& self, SceneObject* dropped) { self.Call(self.onDrop, dropped); });
  type.Method("OnKey", [](Self& self, Key key) { self.Call(self.onKey, key); });

  type.Properties<&Self::onSubmit, &Self::onClick, &Self::onDoubleClick, &Self::onDragStart,
                  &Self::onDragOver, &Self::onDragOut, &Self::onDragEnd, &Self::onHover, &Self::onPress,
                  &Self::onSelect, &Self::onTooltip, &Self::onScroll, &Self::onDrag, &Self::onDrop,
                  &Self::onKey, &Self::parameter>();
  // Null gives null; for an object, Of adds a missing listener, so the result is then not null.
  type.StaticMethod("Get", [](SceneObject* object) { return object ? &Of(*object) : nullptr; });
}

}  // namespace engine::ui

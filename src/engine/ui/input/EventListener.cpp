#include "engine/ui/input/EventListener.h"

namespace engine::ui {

void EventListener::Describe(TypeBuilder<EventListener>& type) {
  using Self = EventListener;
  type.Name("Engine.UI.EventListener").Base<Component>();
  type.Method(
      "OnSubmit", +[](Self& self) { self.Call(self.onSubmit); });
  type.Method(
      "OnClick", +[](Self& self) { self.Call(self.onClick); });
  type.Method(
      "OnDoubleClick", +[](Self& self) { self.Call(self.onDoubleClick); });
  type.Method(
      "OnDragStart", +[](Self& self) { self.Call(self.onDragStart); });
  type.Method(
      "OnDragOver", +[](Self& self) { self.Call(self.onDragOver); });
  type.Method(
      "OnDragOut", +[](Self& self) { self.Call(self.onDragOut); });
  type.Method(
      "OnDragEnd", +[](Self& self) { self.Call(self.onDragEnd); });
  type.Method(
      "OnHover", +[](Self& self, bool on) { self.Call(self.onHover, on); });
  type.Method(
      "OnPress", +[](Self& self, bool on) { self.Call(self.onPress, on); });
  type.Method(
      "OnSelect", +[](Self& self, bool on) { self.Call(self.onSelect, on); });
  type.Method(
      "OnTooltip", +[](Self& self, bool on) { self.Call(self.onTooltip, on); });
  type.Method(
      "OnScroll", +[](Self& self, float amount) { self.Call(self.onScroll, amount); });
  type.Method(
      "OnDrag", +[](Self& self, Vector2 delta) { self.Call(self.onDrag, delta); });
  type.Method(
      "OnDrop", +[](Self& self, SceneObject* dropped) { self.Call(self.onDrop, dropped); });
  type.Method(
      "OnKey", +[](Self& self, Key key) { self.Call(self.onKey, key); });

  type.Property("onSubmit", &Self::onSubmit).Property("onClick", &Self::onClick);
  type.Property("onDoubleClick", &Self::onDoubleClick).Property("onDragStart", &Self::onDragStart);
  type.Property("onDragOver", &Self::onDragOver).Property("onDragOut", &Self::onDragOut);
  type.Property("onDragEnd", &Self::onDragEnd).Property("onHover", &Self::onHover);
  type.Property("onPress", &Self::onPress).Property("onSelect", &Self::onSelect);
  type.Property("onTooltip", &Self::onTooltip).Property("onScroll", &Self::onScroll);
  type.Property("onDrag", &Self::onDrag).Property("onDrop", &Self::onDrop).Property("onKey", &Self::onKey);
  type.Property("parameter", &Self::parameter);
  type.StaticMethod(
      "Get", +[](SceneObject* object) { return object ? &Of(*object) : nullptr; });
}

}  // namespace engine::ui

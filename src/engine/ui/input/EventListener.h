// Passes the interface's events for its object on to handlers: one for each event, with the object as first
// argument. Setting a handler replaces the one before.
#pragma once

#include "engine/Input.h"
#include "engine/SceneObject.h"

namespace engine::ui {

class EventListener final : public Component {
 public:
  static void Describe(TypeBuilder<EventListener>& type);
  // Returns the object's EventListener, added when missing.
  static EventListener& Of(SceneObject& object) { return object.GetOrAddComponent<EventListener>(); }

  using VoidDelegate = Delegate<void(SceneObject*)>;
  using BoolDelegate = Delegate<void(SceneObject*, bool)>;
  using FloatDelegate = Delegate<void(SceneObject*, float)>;
  using VectorDelegate = Delegate<void(SceneObject*, Vector2)>;
  using ObjectDelegate = Delegate<void(SceneObject*, SceneObject*)>;
  using KeyCodeDelegate = Delegate<void(SceneObject*, Key)>;

  VoidDelegate onSubmit, onClick, onDoubleClick, onDragStart, onDragOver, onDragOut, onDragEnd;
  BoolDelegate onHover, onPress, onSelect, onTooltip;
  FloatDelegate onScroll;
  VectorDelegate onDrag;
  ObjectDelegate onDrop;
  KeyCodeDelegate onKey;
  Value parameter;  // any data for the handlers

 private:
  template <class... A>
  void Call(const Delegate<void(SceneObject*, A...)>& handler, A... arguments) {
    // Call a copy of the handler, as the handler may replace the member.
    if (const auto current = handler) current(&GetSceneObject(), arguments...);
  }
};

}  // namespace engine::ui

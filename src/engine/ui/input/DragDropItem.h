// An item that follows the finger that drags it. When let go it returns to its place, or is destroyed if it
// is a copy. Derived classes decide what happens where it is dropped.
#pragma once

#include "engine/SceneObject.h"
#include "engine/scene/physics/EngineCollider.h"

namespace engine::ui {

struct Pointer;

class DragDropItem : public Component {
 public:
  // How a drag must begin to move the item: in any direction, horizontally, vertically, or after a long
  // press. Other drags are left to a scroll view.
  enum class Restriction : int32_t { None, Horizontal, Vertical, PressAndHold };
  static void Describe(TypeBuilder<DragDropItem>& type);

  Restriction restriction = Restriction::None;
  bool cloneOnDrag = false;  // a copy is dragged and the item stays
  bool interactable = true;
  float pressAndHoldDelay = 1;  // seconds

  bool IsDragging() const { return dragging_; }

  void OnPress(bool pressed);
  void OnDragStart();
  void OnDrag(Vector2 delta);
  void OnDragEnd() { Drop(); }
  void OnFrame() override;
  void OnDisabled() override;

 protected:
  // Called on a copy before it is dragged.
  virtual void OnCloned(DragDropItem& /*original*/) {}
  // Called when the finger lets go of the item or the drag is ended. `surface` is the object under the
  // finger, or null.
  virtual void OnReleased(SceneObject* surface);

 private:
  bool MayStart(const Pointer& pointer) const;
  void Start(Pointer& pointer);
  void Lift(const Pointer& pointer);
  void Drop();
  void PutBack();
  void RemoveTopPanel();

  bool clone_ = false;
  bool dragging_ = false;
  int32_t finger_ = 0;
  double heldSince_ = -1;  // time of a press that hasn't moved yet, else -1
  Ref<Transform> home_;
  Vector3 homePosition_;
  Ref<SceneObject> topPanel_;                   // exists only during the drag
  std::vector<Ref<EngineCollider>> colliders_;  // disabled during the drag
  Vector3 grip_;                                // vector from the finger to the item
};
void DescribeType(TypeBuilder<DragDropItem::Restriction>& type);

}  // namespace engine::ui

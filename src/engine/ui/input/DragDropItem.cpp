/*
 * Carries an item through a drag. A press records the finger, then a drag start or a long enough
 * hold leads to Start, and Lift moves the item or its copy below a temporary top panel. OnDrag
 * keeps it at the finger until Drop calls OnReleased, where PutBack undoes what Lift changed. The
 * press must come first, since MayStart compares the pointer with the recorded finger.
 */
#include "engine/ui/input/DragDropItem.h"

#include "engine/Instantiate.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/ui/Panel.h"
#include "engine/ui/input/PlanePoint.h"
#include "engine/ui/layout/Layout.h"

namespace engine::ui {
namespace {

// Returns the outermost panel on the object or above it, which no other panel clips; null without one.
Transform* OutermostPanel(const SceneObject& object) {
  Transform* outermost = nullptr;
  for (Transform* at = &object.GetTransform(); at; at = at->GetParent()) {
    if (at->GetSceneObject().GetComponent<Panel>()) outermost = at;
  }
  return outermost;
}

// Makes a panel above all others: of panels with equal depth the newest is drawn last.
SceneObject& MakeTopPanel(const SceneObject& item, Transform* parent) {
  // Starting at 0 keeps the new panel at depth 0 or more: depths of -5 and 3 give 3, and -5 alone
  // gives 0.
  int32_t highest = 0;
  for (const Panel* panel : Panel::Get()) highest = std::max(highest, panel->GetDepth());
  SceneObject& top = Service<World>().CreateObject("Dragged", parent);
  top.SetLayer(item.GetLayer());
  top.AddComponent<Panel>().SetDepth(highest);
  return top;
}

// Returns the world point where the pointer meets the plane of the item's parent, or of the item
// itself if it has no parent. Empty when PointOnPlane finds no point.
std::optional<Vector3> TouchedPlace(const Pointer& pointer, const Transform& item) {
  const Transform* const plane = item.GetParent() ? item.GetParent() : &item;
  const auto point = PointOnPlane(pointer, *plane);
  if (!point) return {};
  return plane->GetLocalToWorld().Point({point->x, point->y, 0});
}

}  // namespace

void DragDropItem::Describe(TypeBuilder<DragDropItem>& type) {
  using Self = DragDropItem;
  type.In("Engine.UI").Base<Component>();
  type.Fields<&Self::restriction, &Self::cloneOnDrag, &Self::interactable, &Self::pressAndHoldDelay>();
  type.Properties<&Self::interactable, &Self::cloneOnDrag>();
  type.Methods<&Self::OnPress, &Self::OnDragStart, &Self::OnDrag, &Self::OnDragEnd>();
}

void DescribeType(TypeBuilder<DragDropItem::Restriction>& type) {
  type.In("Engine.UI.DragDropItem");
}

void DragDropItem::OnPress(bool pressed) {
  const Pointer* const pointer = Service<Pointers>().GetCurrent();
  if (!pointer) return;
  if (!pressed) {
    heldSince_ = -1;
    // The release of another finger must not end this drag.
    if (finger_ == pointer->id) Drop();
    return;
  }
  // A second finger that presses during a drag must not replace finger_, or OnDrag would ignore
  // the finger that holds the item.
  if (dragging_ || !interactable || !IsEnabled()) return;
  finger_ = pointer->id;
  heldSince_ = Service<World>().GetTime().realNow;
}

void DragDropItem::OnFrame() {
  if (restriction != Restriction::PressAndHold || heldSince_ < 0 || dragging_) return;
  // A press at 10.0 with a delay of 1 starts the drag in the first frame at or after 11.0, unless
  // OnDragStart has reset heldSince_ before.
  if (Service<World>().GetTime().realNow - heldSince_ < pressAndHoldDelay) return;
  heldSince_ = -1;
  Pointer* const pointer = Service<Pointers>().Find(finger_);
  if (pointer && pointer->down) Start(*pointer);
}

bool DragDropItem::MayStart(const Pointer& pointer) const {
  if (dragging_ || !interactable || !IsActiveAndEnabled() || pointer.id != finger_) return false;
  const Vector2 way = pointer.position - pointer.start;
  // Equal distances count as vertical: a way of (5, -5) starts a Vertical item but not a
  // Horizontal one. PressAndHold matches no case below, so such an item starts only from OnFrame.
  const bool horizontal = std::abs(way.x) > std::abs(way.y);
  return restriction == Restriction::None || (restriction == Restriction::Horizontal && horizontal) ||
         (restriction == Restriction::Vertical && !horizontal);
}

void DragDropItem::OnDragStart() {
  heldSince_ = -1;
  Pointer* const pointer = Service<Pointers>().GetCurrent();
  if (pointer && MayStart(*pointer)) Start(*pointer);
}

void DragDropItem::Start(Pointer& pointer) {
  pointer.notifiesClick = false;
  pointer.scrolls = false;
  if (!cloneOnDrag) {
    Lift(pointer);
    return;
  }
  const Transform& own = GetTransform();
  SceneObject& copy = Instantiate(GetSceneObject(), own.GetParent());
  auto* const item = static_cast<DragDropItem*>(copy.GetComponent(GetType()));
  // The copy got no press of its own. It needs finger_ to pass the checks in OnDrag and OnPress,
  // and clone_ so that OnReleased destroys it.
  item->clone_ = true;
  item->finger_ = finger_;
  item->OnCloned(*this);
  // The copied item gets the rest of the touch, so tell the object that was pressed that its touch has ended.
  const Ref<SceneObject> touched = std::exchange(pointer.pressed, Ref(&copy));
  item->Lift(pointer);
  const Value released[] = {Value::Of(false)};
  if (touched) touched->SendMessage("OnPress", released);
}

void DragDropItem::Lift(const Pointer& pointer) {
  dragging_ = true;
  SceneObject& object = GetSceneObject();
  home_ = GetTransform().GetParent();
  homePosition_ = GetTransform().GetLocalPosition();
  // Disable the colliders, so that the finger finds the object below the item.
  for (EngineCollider* collider : object.GetComponentsInChildren<EngineCollider>()) {
    // Remember only colliders that were enabled, so that PutBack doesn't enable one that was off
    // before the drag.
    if (!collider->IsEnabled()) continue;
    collider->SetEnabled(false);
    colliders_.emplace_back(collider);
  }
  if (Transform* const outermost = OutermostPanel(object)) {
    // If the item itself has the outermost panel, the top panel goes below the item's parent
    // instead, as the item can't become a child of its own child.
    topPanel_ = &MakeTopPanel(object, outermost == &GetTransform() ? home_.Get() : outermost);
    GetTransform().SetParent(&topPanel_->GetTransform());
  }
  const auto place = TouchedPlace(pointer, GetTransform());
  // Measured after SetParent, so that it uses the same plane as OnDrag. An item at x = 10 touched
  // at 12 has a grip of -2; when the finger reaches 20, the item goes to 18.
  grip_ = place ? GetTransform().GetPosition() - *place : Vector3();
}

void DragDropItem::OnDrag(Vector2 /*delta*/) {
  const Pointer* const pointer = Service<Pointers>().GetCurrent();
  if (!dragging_ || !pointer || pointer->id != finger_) return;
  if (const auto place = TouchedPlace(*pointer, GetTransform())) GetTransform().SetPosition(*place + grip_);
}

void DragDropItem::Drop() {
  if (!dragging_) return;
  const Pointer* const pointer = Service<Pointers>().GetCurrent();
  const Ref<SceneObject> surface = pointer ? pointer->over : nullptr;
  OnReleased(surface.Get());
}

// PutBack is private, so a derived class ends the drag by calling this version. Otherwise
// dragging_ stays true and the item stays below the top panel.
void DragDropItem::OnReleased(SceneObject* /*surface*/) {
  PutBack();
  if (clone_) Service<World>().Destroy(GetSceneObject());
}

void DragDropItem::PutBack() {
  if (!std::exchange(dragging_, false)) return;
  for (const Ref<EngineCollider>& collider : std::exchange(colliders_, {})) {
    // A collider may have been destroyed during the drag, which leaves its Ref null.
    if (collider) collider->SetEnabled(true);
  }
  // If the old parent was destroyed, the item stays below the top panel and is destroyed with it.
  if (home_ || !home_.WasSet()) GetTransform().SetParent(home_.Get());
  RemoveTopPanel();
  if (clone_) return;
  // The saved position is relative to the old parent, so set it only after SetParent.
  GetTransform().SetLocalPosition(homePosition_);
  if (Layout* const layout = home_ ? home_->GetSceneObject().GetComponent<Layout>() : nullptr)
    layout->RepositionLater();
}

// Ends the drag when the item is disabled or destroyed under the finger.
void DragDropItem::OnDisabled() {
  heldSince_ = -1;
  if (!dragging_) return;
  // An object that is being destroyed is not put back; only its top panel is left to remove.
  if (GetSceneObject().IsAlive()) return OnReleased(nullptr);
  RemoveTopPanel();
}

void DragDropItem::RemoveTopPanel() {
  if (const Ref<SceneObject> panel = std::exchange(topPanel_, nullptr)) Service<World>().Destroy(*panel);
}

}  // namespace engine::ui

/*
 * Holds the components of an object and keeps its active state in step with their callbacks.
 * `activeSelf_` is the object's own setting, `active_` the result for the hierarchy. SetActive and
 * CreateHidden change the setting, RefreshActive looks up the parent's state, and TakeActive
 * carries the result down and collects the affected components. These go to the World for their
 * callbacks once the whole tree is updated.
 */
#include "engine/SceneObject.h"

#include "engine/Guard.h"
#include "engine/World.h"

namespace engine {

void SceneObject::Describe(TypeBuilder<SceneObject>& type) {
  using Self = SceneObject;
  type.In("Engine").Base<Object>();
  type.Property("name", &Self::GetName,
                [](SceneObject& self, std::string name) { self.SetName(std::move(name)); });
  type.Property("tag", &Self::GetTag,
                [](SceneObject& self, std::string tag) { self.SetTag(std::move(tag)); });
  type.Property("layer", &Self::GetLayer, &Self::SetLayer);
  type.Property("activeSelf", &Self::IsActiveSelf);
  type.Property("activeInHierarchy", &Self::IsActiveInHierarchy);
  type.Property("transform", [](SceneObject& self) { return &self.GetTransform(); });
  type.Methods<&Self::SetActive>();
  type.Method("GetInstanceID", &Self::GetInstanceID);
}

SceneObject::SceneObject() = default;

SceneObject::~SceneObject() {
  // Deleting a child doesn't change `children_`: objects leave their parent's list in World::Detach, not in
  // their destructor.
  for (Transform* child : transform_->children_) delete child->object_;
  // The transform is itself one of the components, so they go last: the loop above still reads its
  // children.
  for (Component* component : components_) delete component;
}

void SceneObject::SetActive(bool active) {
  if (activeSelf_ == active) return;
  activeSelf_ = active;
  // Under an inactive parent `active_` stays false, so no callbacks run.
  RefreshActive();
}

void SceneObject::CreateHidden() {
  std::vector<Ref<Component>> hidden;
  const bool wasActive = std::exchange(activeSelf_, true);
  TakeActive(true, hidden);
  Service<World>().Create(hidden);
  // True only if the object was active before and no callback switched it off during Create.
  activeSelf_ = activeSelf_ && wasActive;
  RefreshActive();
}

void SceneObject::TakeActive(bool parentActive, std::vector<Ref<Component>>& changed) {
  const bool active = activeSelf_ && parentActive;
  // The children's state derives from this one, so when it is unchanged nothing below changes
  // either.
  if (active == active_) return;
  active_ = active;
  for (Component* component : components_) changed.emplace_back(component);
  for (Transform* child : transform_->children_) child->object_->TakeActive(active, changed);
}

void SceneObject::RefreshActive() {
  if (!IsAlive()) return;
  const Transform* parent = transform_->GetParent();
  std::vector<Ref<Component>> changed;
  // A root counts as active when it lies in a scene, and as inactive without one.
  TakeActive(parent ? parent->object_->active_ : scene_ != nullptr, changed);
  // One flag fits all collected components, as a change can only spread downwards in the direction
  // it took here.
  if (!changed.empty()) Service<World>().Run(changed, active_);
}

Component& SceneObject::AddComponent(const Type& type, const std::function<void(Component&)>& prepare) {
  // An object has only one transform, so `prepare` changes the existing one.
  if (transform_ && &type == &TypeOf<Transform>()) {
    if (prepare) prepare(*transform_);
    transform_->Changed();
    return *transform_;
  }
  if (!type.Is(TypeOf<Component>()) || !type.CanCreate()) {
    throw std::logic_error(Format("{0} cannot be added to [{1}]: it is no component", type.GetName(), name_));
  }
  // `made` owns the component until it is in the list, so it is deleted if `prepare` throws.
  std::unique_ptr<Object> made = type.Create();
  auto* component = static_cast<Component*>(made.get());
  component->object_ = this;
  if (prepare) prepare(*component);
  components_.push_back(component);
  made.release();
  if (!IsAlive()) {
    // On a destroyed object the caller may use the component, but it gets no callbacks.
    component->Retire();
  } else if (active_) {
    const Ref<Component> self(component);
    Service<World>().Run({&self, 1}, true);
  }
  return *component;
}

Component* SceneObject::GetComponent(const Type& type) const {
  for (Component* component : components_) {
    if (component->GetType().Is(type)) return component;
  }
  return nullptr;
}

// An error of one receiver is logged; the others are still called.
bool SceneObject::SendMessage(std::string_view name, std::span<const Value> arguments) {
  bool taken = false;
  // A copy, as a called method may add components and so move the list.
  const std::vector<Ref<Component>> receivers(components_.begin(), components_.end());
  for (const Ref<Component>& receiver : receivers) {
    if (!receiver) continue;
    const Method* method = receiver->GetType().FindMethod(name);
    // Surplus arguments are fine, missing ones are not: given 1 argument, a method with 0 or 1
    // parameters is called, one with 2 is skipped.
    if (!method || method->parameters.size() > arguments.size()) continue;
    taken = true;
    // The method may belong to a base or interface at another address within the component.
    void* const part = receiver->GetType().CastPart(receiver.Get(), TypeOf<Component>(), *method->owner);
    Guard(*receiver, [&] { method->invoke(*method, part, arguments); });
  }
  return taken;
}

}  // namespace engine

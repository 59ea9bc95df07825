#include "engine/SceneObject.h"

#include "engine/World.h"

namespace engine {

void SceneObject::Describe(TypeBuilder<SceneObject>& type) {
  type.Name("Engine.SceneObject").Base<Object>();
  type.Property(
      "name", &SceneObject::GetName,
      +[](SceneObject& self, std::string name) { self.SetName(std::move(name)); });
  type.Property(
      "tag", &SceneObject::GetTag, +[](SceneObject& self, std::string tag) { self.SetTag(std::move(tag)); });
  type.Property("layer", &SceneObject::GetLayer, &SceneObject::SetLayer);
  type.Property("activeSelf", &SceneObject::IsActiveSelf);
  type.Property("activeInHierarchy", &SceneObject::IsActiveInHierarchy);
  type.Property(
      "transform", +[](SceneObject& self) { return &self.GetTransform(); });
  type.Method("SetActive", &SceneObject::SetActive);
  type.Method("GetInstanceID", &SceneObject::GetInstanceId);
}

SceneObject::SceneObject() = default;

SceneObject::~SceneObject() {
  // The children's destructors do not touch this list any more: detaching happens when they are destroyed.
  for (Transform* child : transform_->children_) delete child->object_;
  for (Component* component : components_) delete component;
}

void SceneObject::SetActive(bool active) {
  if (active_self_ == active) return;
  active_self_ = active;
  RefreshActive();
}

namespace {

// Takes the new states into every object below, then tells the components that changed.
void Refresh(SceneObject& object, bool parent_active, std::vector<Ref<Component>>& changed, bool& active,
             void (*apply)(SceneObject&, bool, std::vector<Ref<Component>>&)) {
  active = object.IsActiveSelf() && parent_active;
  if (active == object.IsActiveInHierarchy()) return;
  apply(object, active, changed);
  for (Transform* child : object.GetTransform().GetChildren()) {
    bool below = false;
    Refresh(child->GetSceneObject(), active, changed, below, apply);
  }
}

}  // namespace

void SceneObject::RefreshActive() {
  const Transform* parent = transform_->GetParent();
  const bool parent_active = parent ? parent->object_->active_ : scene_ != nullptr;
  std::vector<Ref<Component>> changed;
  bool active = false;
  Refresh(*this, parent_active, changed, active,
          [](SceneObject& object, bool on, std::vector<Ref<Component>>& list) {
            object.active_ = on;
            for (Component* component : object.components_) list.emplace_back(component);
          });
  if (!changed.empty()) World::Get().Run(changed, active);
}

Component& SceneObject::AddComponent(const Type& type) {
  if (!type.Is(TypeOf<Component>()) || !type.CanCreate()) {
    throw std::logic_error(Format("{0} cannot be added to [{1}]: it is no component", type.GetName(), name_));
  }
  auto* component = static_cast<Component*>(type.Create().release());
  component->object_ = this;
  components_.push_back(component);
  if (active_) {
    const Ref<Component> self(component);
    World::Get().Run({&self, 1}, true);
  }
  return *component;
}

Component* SceneObject::GetComponent(const Type& type) const {
  for (Component* component : components_) {
    if (component->GetType().Is(type)) return component;
  }
  return nullptr;
}

bool SceneObject::SendMessage(std::string_view name, std::span<const Value> arguments) {
  bool taken = false;
  const std::vector<Ref<Component>> receivers(components_.begin(), components_.end());
  for (const Ref<Component>& receiver : receivers) {
    if (!receiver) continue;
    const Method* method = receiver->GetType().FindMethod(name);
    if (!method || method->parameters.size() > arguments.size()) continue;
    taken = true;
    method->invoke(*method, receiver->GetType().CastPart(receiver.Get(), TypeOf<Component>(), *method->owner),
                   arguments);
  }
  return taken;
}

}  // namespace engine

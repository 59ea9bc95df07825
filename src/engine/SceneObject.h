// A named object of a scene: its components, its place in the hierarchy, whether it is active.
// Made and owned by the World; everybody else holds Ref<SceneObject>.
#pragma once

#include <functional>

#include "engine/Transform.h"

namespace engine {

class Scene;

inline constexpr const char* kUntagged = "Untagged";

class SceneObject final : public Object {
 public:
  static void Describe(TypeBuilder<SceneObject>& type);
  ~SceneObject() override;

  const std::string& GetName() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  const std::string& GetTag() const { return tag_; }
  void SetTag(std::string tag) { tag_ = std::move(tag); }
  int32_t GetLayer() const { return layer_; }
  void SetLayer(int32_t layer) { layer_ = layer; }
  Scene* GetScene() const { return scene_; }
  Transform& GetTransform() const { return *transform_; }
  // A new number for each spawn from a pool; 0 while the object rests in its pool.
  uint32_t GetLife() const { return life_; }

  bool IsActiveSelf() const { return activeSelf_; }
  bool IsActiveInHierarchy() const { return active_; }
  // Before this returns, enabled or disabled callbacks run on this object and all below whose state changes.
  void SetActive(bool active);
  // Runs OnCreated, but not OnEnabled, as if this object and its parents were active.
  void CreateHidden();

  // If the object is active, the component's created and enabled callbacks run before this returns. `prepare`
  // can set fields before them.
  Component& AddComponent(const Type& type, const std::function<void(Component&)>& prepare = {});
  template <class T>
  T& AddComponent() {
    return static_cast<T&>(AddComponent(TypeOf<T>()));
  }
  template <class T>
  T& GetOrAddComponent() {
    T* found = GetComponent<T>();
    return found ? *found : AddComponent<T>();
  }

  // All look-ups match derived types. Components of one object come in the order added; hierarchies depth
  // first, parents before children.
  Component* GetComponent(const Type& type) const;
  template <class T>
  T* GetComponent() const {
    return Cast<T>(GetComponent(TypeOf<T>()));
  }
  std::span<Component* const> GetComponents() const { return components_; }
  template <class T>
  std::vector<T*> GetComponents() const {
    std::vector<T*> found;
    Collect(found);
    return found;
  }
  // Searches the object itself first. Without `includeInactive` objects that are inactive in the hierarchy
  // are skipped, so it finds nothing in a template.
  template <class T>
  T* GetComponentInChildren(bool includeInactive = false) const {
    if (includeInactive || active_) {
      if (T* found = GetComponent<T>()) return found;
    }
    for (const Transform* child : transform_->GetChildren()) {
      if (T* found = child->GetSceneObject().GetComponentInChildren<T>(includeInactive)) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const {
    std::vector<T*> found;
    CollectBelow(found, includeInactive);
    return found;
  }
  template <class T>
  void CollectBelow(std::vector<T*>& found, bool includeInactive) const {
    if (includeInactive || active_) Collect(found);
    for (const Transform* child : transform_->GetChildren()) {
      child->GetSceneObject().CollectBelow(found, includeInactive);
    }
  }
  // Searches the object itself, then its ancestors.
  template <class T>
  T* GetComponentInParent(bool includeInactive = false) const {
    for (const Transform* at = transform_; at; at = at->GetParent()) {
      const SceneObject& object = at->GetSceneObject();
      if (!includeInactive && !object.active_) continue;
      if (T* found = object.GetComponent<T>()) return found;
    }
    return nullptr;
  }

  // Calls the method of that name on every component that has one; false when none has.
  bool SendMessage(std::string_view method, std::span<const Value> arguments = {});

 private:
  friend class Component;
  friend class ObjectPool;
  friend class Transform;
  friend class TreeCopy;
  friend class World;
  SceneObject();

  // An interface need not derive from Component, so the cast goes by the registered offset.
  template <class T>
  static T* Cast(Component* component) {
    if (!component) return nullptr;
    if constexpr (std::is_base_of_v<Component, T>) {
      return static_cast<T*>(component);
    } else {
      return static_cast<T*>(component->GetType().CastPart(component, TypeOf<Component>(), TypeOf<T>()));
    }
  }
  template <class T>
  void Collect(std::vector<T*>& found) const {
    for (Component* component : components_) {
      if (component->GetType().Is(TypeOf<T>())) found.push_back(Cast<T>(component));
    }
  }
  void RefreshActive();
  // Updates the active state of this object and all below; adds the components it affects to `changed`.
  void TakeActive(bool parentActive, std::vector<Ref<Component>>& changed);

  std::string name_;
  std::string tag_ = kUntagged;
  int32_t layer_ = 0;
  uint32_t life_ = 1;
  bool activeSelf_ = true;
  bool active_ = false;
  Scene* scene_ = nullptr;
  Transform* transform_ = nullptr;
  std::vector<Component*> components_;  // owned; the transform is the first
};

template <class T>
T* Component::GetComponent() const {
  return object_->GetComponent<T>();
}

}  // namespace engine

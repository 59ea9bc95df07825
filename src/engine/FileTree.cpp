#include "engine/FileTree.h"

#include <algorithm>

namespace engine {
namespace {

// The object at `at`, or its first component when `wanted` is a component type.
Object* PartOf(const Transform* at, const Type& wanted) {
  if (!at) return nullptr;
  SceneObject& object = at->GetSceneObject();
  return object.GetType().Is(wanted) ? static_cast<Object*>(&object) : object.GetComponent(wanted);
}

}  // namespace

const Transform* FileTree::AtPath(const std::string& path) const {
  if (path == ".") return root_;
  return Transform::FindAmong(root_ ? root_->GetChildren() : roots_, path);
}

const Transform* FileTree::AtIndices(const Json& indices) const {
  const Transform* at = root_;
  for (const Json& index : indices.Elements()) {
    const auto list = at ? at->GetChildren() : roots_;
    const auto place = static_cast<size_t>(index.ToInt64());
    if (place >= list.size()) return nullptr;
    at = list[place];
  }
  return at;
}

Object* FileTree::Find(const Json& reference, const Type& wanted) const {
  if (reference.IsString()) return PartOf(AtPath(reference.String()), wanted);
  const Json& place = reference["object"];
  const Transform* const at = place.IsString() ? AtPath(place.String()) : AtIndices(place);
  const Json& component = reference["component"];
  if (!at || component.IsNull()) return PartOf(at, wanted);
  const auto components = at->GetSceneObject().GetComponents();
  const auto index = static_cast<size_t>(component.ToInt64());
  Component* const found = index < components.size() ? components[index] : nullptr;
  return found && found->GetType().Is(wanted) ? found : nullptr;
}

Json FileTree::NameOf(const Object& target, const Type& wanted) const {
  const auto* component = dynamic_cast<const Component*>(&target);
  const SceneObject& object =
      component ? component->GetSceneObject() : dynamic_cast<const SceneObject&>(target);
  std::string path;
  Json indices = Json::Array();
  const Transform* at = &object.GetTransform();
  for (; at && at != root_; at = at->GetParent()) {
    const auto siblings = at->GetParent() ? at->GetParent()->GetChildren() : roots_;
    const auto index = std::ranges::find(siblings, at) - siblings.begin();
    if (index == std::ssize(siblings)) return {};
    indices.Elements().Insert(0, index);
    path = at->GetSceneObject().GetName() + (path.empty() ? "" : "/" + path);
  }
  if (at != root_) return {};

  Json place = path.empty() ? "." : path;
  if (Find(place, wanted) == &target) return place;
  if (AtPath(place.String()) != &object.GetTransform()) place = indices;
  Json reference = Json::Object({{"object", place}});
  if (component) {
    const auto components = object.GetComponents();
    reference.Members().Set("component", std::ranges::find(components, component) - components.begin());
  }
  return reference;
}

}  // namespace engine

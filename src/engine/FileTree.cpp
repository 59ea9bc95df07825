/*
 * Resolves a reference in two steps: a path or a list of child indices leads to a transform, then
 * the wanted type or a component index picks the object or component there. A place that doesn't
 * exist gives null.
 */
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
  // In a template the search starts among the root's children, so a path leaves out the root's own
  // name.
  return Transform::FindAmong(root_ ? root_->GetChildren() : roots_, path);
}

// In a scene [0, 2] is the first root's third child, in a template the third child of the root's
// first child. An empty list gives the template's root.
const Transform* FileTree::AtIndices(const Json& indices) const {
  const Transform* at = root_;
  for (const Json& index : indices.Elements()) {
    const auto list = at ? at->GetChildren() : roots_;
    const auto place = static_cast<size_t>(index.ToInt64());
    // A negative index has become a huge size_t, so it ends here too.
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
  // The index counts components of every type; the wanted type is checked afterwards.
  const auto index = static_cast<size_t>(component.ToInt64());
  Component* const found = index < components.size() ? components[index] : nullptr;
  return found && found->GetType().Is(wanted) ? found : nullptr;
}

}  // namespace engine

// Finds the objects and components that references inside an object file name. ObjectFile.h describes the
// forms of references.
#pragma once

#include "engine/SceneObject.h"
#include "engine/base/Json.h"

namespace engine {

class FileTree {
 public:
  // References in a template start at its root, in a scene at its list of roots.
  explicit FileTree(const Transform& root) : root_(&root) {}
  explicit FileTree(std::span<Transform* const> roots) : roots_(roots) {}

  // The object or component that `reference` names; null when there is none.
  Object* Find(const Json& reference, const Type& wanted) const;

 private:
  const Transform* AtPath(const std::string& path) const;
  const Transform* AtIndices(const Json& indices) const;

  const Transform* root_ = nullptr;
  std::span<Transform* const> roots_;
};

}  // namespace engine

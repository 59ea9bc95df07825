// Deep copies of object trees. A template is such a tree outside every scene (World::CreateBlank, or read
// from a file by ObjectFile.h), but any object can be copied.
#pragma once

#include <span>

#include "engine/SceneObject.h"

namespace engine {

// Copies an object and everything below it, with components and designer-set fields. References to objects
// inside the tree lead to their copies, all others stay. The copy is named "<name>(Clone)" and keeps the
// local pose, as a root of the active scene or below `parent`. If it is active, its created and enabled
// callbacks run before this returns. Later changes of the original don't affect the copy.
SceneObject& Instantiate(const SceneObject& original, Transform* parent = nullptr);
// Copies the tree to a pose in the world.
SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation,
                         Transform* parent = nullptr);

// Copies the tree outside every scene, so that the caller can prepare the copy before World::Place.
SceneObject& CopyTree(const SceneObject& original);

// The roots of all objects outside every scene.
std::span<Transform* const> GetBlanks();

// Adds a copy of `original` to `target`. All designer-set fields are filled in before its created callback.
Component& CopyComponent(const Component& original, SceneObject& target);

}  // namespace engine

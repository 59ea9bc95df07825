// Deep copies of object trees. A template is such a tree outside every scene (World::CreateBlank, or read
// from a file by ObjectFile.h), but any object can be copied.
#pragma once

#include <span>

#include "engine/SceneObject.h"

namespace engine {

// Copies all objects below with their components and designer-set fields. References to anything inside the
// tree lead into the copy, others stay. The copy is named "<name>(Clone)" and keeps the local pose, as a root
// of the active scene or below `parent`. Created and enabled callbacks run before it returns when it is
// active; the copy owes nothing to the original afterwards.
SceneObject& Instantiate(const SceneObject& original, Transform* parent = nullptr);
// The same at a pose in the world.
SceneObject& Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation,
                         Transform* parent = nullptr);

// The same copy outside every scene, for what is prepared before it is placed.
SceneObject& CopyTree(const SceneObject& original);

// The roots of all objects outside every scene.
std::span<Transform* const> GetBlanks();

// Adds a component of the same class with all designer-set fields; they are filled in when it is created.
Component& CopyComponent(const Component& original, SceneObject& target);

}  // namespace engine

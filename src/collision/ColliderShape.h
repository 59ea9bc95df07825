// The shapes that a collider can have, and functions for a list of them.
#pragma once

#include <span>
#include <variant>

#include "collision/Capsule.h"
#include "collision/OBB.h"
#include "collision/Sphere.h"

namespace Lockstep::Collision {

// std::monostate stands for a stored type that has no shape here.
using ColliderShape = std::variant<std::monostate, Sphere, AABB, Capsule, OBB>;

// Null for std::monostate.
const BaseShape* ShapeOf(const ColliderShape& shape);
BaseShape* ShapeOf(ColliderShape& shape);
const BaseShape* FirstShape(std::span<const ColliderShape> shapes);

// The sphere is extended by one shape after another, so their order affects the result. An empty list returns
// the default sphere.
BoundSphere EnclosingSphere(std::span<const ColliderShape> shapes);
bool AnyTouch(std::span<const ColliderShape> a, std::span<const ColliderShape> b);
void UpdateRotation(std::span<ColliderShape> shapes, const LVector3& forward, const LVector3& up);

}  // namespace Lockstep::Collision

// The shapes that a collider can have, and what colliders do with a list of them.
#pragma once

#include <span>
#include <variant>

#include "collision/Capsule.h"
#include "collision/OBB.h"
#include "collision/Sphere.h"

namespace Lockstep::Collision {

// None for a description whose kind has no shape here.
using ColliderShape = std::variant<std::monostate, Sphere, AABB, Capsule, OBB>;

// Null for none.
const BaseShape* ShapeOf(const ColliderShape& shape);
BaseShape* ShapeOf(ColliderShape& shape);
const BaseShape* FirstShape(std::span<const ColliderShape> shapes);

// Grows around one after the other, so their order decides the result; the default sphere for none.
BoundSphere EnclosingSphere(std::span<const ColliderShape> shapes);
// Whether any of `a` touches any of `b`.
bool AnyTouch(std::span<const ColliderShape> a, std::span<const ColliderShape> b);
void UpdateRotation(std::span<ColliderShape> shapes, const LVector3& forward, const LVector3& up);

}  // namespace Lockstep::Collision

/*
 * Gives access to the shape inside a variant and applies operations to whole lists of shapes. The
 * list functions go through ShapeOf, which turns each entry into a BaseShape pointer or null.
 */
#include "collision/ColliderShape.h"

#include <optional>
#include <utility>

namespace Lockstep::Collision {
namespace {

BoundSphere Enclose(const BoundSphere& sphere, const BoundSphere& other) {
  const LVector3 way = other.c - sphere.c;
  const LFloat sqDist = way.sqrMagnitude();
  const LFloat sum = sphere.r + other.r;
  const bool apart = sum * sum <= sqDist;
  // One sphere contains the other when their radii differ by at least the distance of the centres,
  // so the larger one is enough.
  if (!apart && LMath::Sqr(sphere.r - other.r) >= sqDist) return other.r > sphere.r ? other : sphere;
  // The new diameter spans both spheres. Radius 1 at x = 0 and radius 2 at x = 5 give (3 + 5) / 2
  // = 4, with the centre moved by 4 - 1 to x = 3, so it reaches from -1 to 7.
  const LFloat r = (sum + LMath::Sqrt(sqDist)) * LFloat::half;
  return {sphere.c + way.normalized() * (r - sphere.r), r};
}

}  // namespace

// The pointer leads into the variant itself, so it is invalid once the variant takes another type
// or its list reallocates.
const BaseShape* ShapeOf(const ColliderShape& shape) {
  return std::visit(
      [](const auto& held) -> const BaseShape* {
        if constexpr (std::is_base_of_v<BaseShape, std::decay_t<decltype(held)>>) return &held;
        return nullptr;
      },
      shape);
}

BaseShape* ShapeOf(ColliderShape& shape) {
  return const_cast<BaseShape*>(ShapeOf(std::as_const(shape)));
}

const BaseShape* FirstShape(std::span<const ColliderShape> shapes) {
  for (const ColliderShape& shape : shapes) {
    if (const BaseShape* const found = ShapeOf(shape)) return found;
  }
  return nullptr;
}

BoundSphere EnclosingSphere(std::span<const ColliderShape> shapes) {
  // Starts empty so that the default sphere doesn't become part of the result.
  std::optional<BoundSphere> result;
  for (const ColliderShape& shape : shapes) {
    const BaseShape* const next = ShapeOf(shape);
    if (next) result = result ? Enclose(*result, next->GetBoundSphere()) : next->GetBoundSphere();
  }
  return result.value_or(BoundSphere::defaultValue);
}

bool AnyTouch(std::span<const ColliderShape> a, std::span<const ColliderShape> b) {
  for (const ColliderShape& first : a) {
    for (const ColliderShape& second : b) {
      if (BaseShape::TestShapeWithShape(ShapeOf(first), ShapeOf(second))) return true;
    }
  }
  return false;
}

void UpdateRotation(std::span<ColliderShape> shapes, const LVector3& forward, const LVector3& up) {
  for (ColliderShape& shape : shapes) {
    if (BaseShape* const held = ShapeOf(shape)) held->UpdateRotation(forward, up);
  }
}

}  // namespace Lockstep::Collision

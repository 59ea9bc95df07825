// Base class of a collider's shapes: fixed-point geometry that follows its owner and is tested against other
// shapes.
#pragma once

#include "math/LAxis.h"
#include "math/LMath.h"

namespace Lockstep::Collision {

using Math::LAxis2D;
using Math::LAxis3D;
using Math::LFloat;
using Math::LMath;
using Math::LMatrix33;
using Math::LVector2;
using Math::LVector3;

// Scenes store these values, so they must not change.
enum class EColType : int32_t {
  Sphere = 0,
  AABB = 1,
  Capsule = 2,
  Cylinder = 3,
  OBB = 4,
  ColMesh = 5,
  Triangle = 6,
  Plane = 7,
  Ray = 8,
  Rect = 9,
  Segment = 10,
  Polygon = 11,
  EnumCount = 12,
};

struct BoundSphere {
  static const BoundSphere defaultValue;

  LVector3 c;
  LFloat r;
};

inline constexpr BoundSphere BoundSphere::defaultValue{};

class BaseShape {
 public:
  BaseShape() = default;
  virtual ~BaseShape() = default;

  EColType ColType() const { return colType_; }

  virtual BoundSphere GetBoundSphere() const { return BoundSphere::defaultValue; }
  // Moves the centre.
  virtual void UpdatePosition(const LVector3& /*targetPos*/) {}
  // `forward` and `up` are the owner's unit directions.
  virtual void UpdateRotation(const LVector3& /*forward*/, const LVector3& /*up*/) {}

  // Whether the shapes touch. The order of the two affects rounding, so it must be the same on every client.
  // Throws NotImplementedError for shapes without a test.
  bool TestWithShape(const BaseShape& shape) const;
  // False if one is null.
  static bool TestShapeWithShape(const BaseShape* a, const BaseShape* b) {
    return a && b && a->TestWithShape(*b);
  }

 protected:
  explicit BaseShape(EColType colType) : colType_(colType) {}
  BaseShape(const BaseShape&) = default;
  BaseShape& operator=(const BaseShape&) = default;

 private:
  EColType colType_ = EColType::EnumCount;
};

}  // namespace Lockstep::Collision

// Shape types that stored scenes may contain or that single functions accept. They have no overlap tests.
#pragma once

#include <optional>
#include <vector>

#include "collision/AABB.h"

namespace Lockstep::Collision {

class Cylinder final : public BaseShape {
 public:
  Cylinder() : BaseShape(EColType::Cylinder) {}

  BoundSphere GetBoundSphere() const override {
    return {(a + b) * LFloat::half, (b - a).magnitude() * LFloat::half + r};
  }

  // The two ends of the shape's axis.
  LVector3 a, b;
  LFloat r;
};

class ColMesh final : public BaseShape {
 public:
  ColMesh() : BaseShape(EColType::ColMesh) {}

  BoundSphere GetBoundSphere() const override { return boundSphere; }

  int32_t verticesCount = 0;
  std::vector<LVector3> vertices, triangles, normal;
  std::optional<AABB> bounds;
  BoundSphere boundSphere;
};

class Triangle final : public BaseShape {
 public:
  Triangle() : BaseShape(EColType::Triangle) {}

  LVector3 a, b, c;
  // Normal `n` and offset `d` of the triangle's plane.
  LVector3 n;
  LFloat d;
};

class Rect final : public BaseShape {
 public:
  Rect() : BaseShape(EColType::Rect) {}

  LVector3 c;
  LAxis2D u;
  LVector2 e;
};

class Segment final : public BaseShape {
 public:
  Segment(const LVector3& begin, const LVector3& end) : BaseShape(EColType::Segment), b(begin), e(end) {}

  LVector3 b, e;
};

class Polygon final : public BaseShape {
 public:
  Polygon() : BaseShape(EColType::Polygon) {}
};

}  // namespace Lockstep::Collision

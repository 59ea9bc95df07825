// Shapes on the ground plane, where y is the z of 3D space. A shape has no position; functions take it
// together with a transform.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "math/LMath.h"

namespace Lockstep::Collision2D {

using Math::LFloat;
using Math::LMath;
using Math::LVector2;

enum class EShape2D : int32_t {
  Segment = 0,
  Ray = 1,
  Circle = 2,
  AABB = 3,
  OBB = 4,
  Polygon = 5,
  EnumCount = 6,
};
std::string ToText(EShape2D kind);

class CBaseShape {
 public:
  virtual ~CBaseShape() = default;
  virtual EShape2D TypeId() const { return EShape2D::EnumCount; }
  // For logs.
  virtual std::string ToString() const;
};

class CCircle : public CBaseShape {
 public:
  CCircle() = default;
  explicit CCircle(LFloat r) : radius(r) {}
  EShape2D TypeId() const override { return EShape2D::Circle; }
  std::string ToString() const override;

  // Radius of the enclosing circle.
  LFloat radius;
};

class CAABB : public CCircle {
 public:
  CAABB() = default;
  explicit CAABB(LVector2 halfSize) : CCircle(halfSize.magnitude()), size(halfSize) { CreateVertexes(); }
  EShape2D TypeId() const override { return EShape2D::AABB; }
  std::string ToString() const override;
  // Computes `vertexes` and `normals`, which don't follow later changes of `size`.
  void CreateVertexes();

  // Half the width and half the height.
  LVector2 size;
  static constexpr int32_t vertexCount = 4;
  // Corners around the centre, counter-clockwise from the lowest one, and the outward normals of the edges
  // that follow them.
  std::array<LVector2, vertexCount> vertexes, normals;
};

// A box with its own rotation, given by `up` or by `deg` (counter-clockwise). Its transform only moves it.
class COBB final : public CAABB {
 public:
  COBB() = default;
  COBB(LVector2 halfSize, LFloat heading) : CAABB(halfSize) { SetDeg(heading); }
  COBB(LVector2 halfSize, LVector2 upAxis) : CAABB(halfSize) { SetUp(upAxis); }
  EShape2D TypeId() const override { return EShape2D::OBB; }
  std::string ToString() const override;

  void SetDeg(LFloat rdeg);
  void SetUp(LVector2 value);
  void Rotate(LFloat rdeg);

  LFloat deg;
  LVector2 up = LVector2::up;
};

// The types below have no overlap tests.
class CPolygon final : public CCircle {
 public:
  EShape2D TypeId() const override { return EShape2D::Polygon; }

  LFloat deg;
  std::vector<LVector2> vertexes;
};

class CRay final : public CBaseShape {
 public:
  EShape2D TypeId() const override { return EShape2D::Ray; }

  LVector2 pos;
  LVector2 dir;
};

class CSegment final : public CBaseShape {
 public:
  EShape2D TypeId() const override { return EShape2D::Segment; }

  LVector2 pos1;
  LVector2 pos2;
};

}  // namespace Lockstep::Collision2D

// The kinds of shapes on the ground plane, where y stands for the z of space. A shape has no place of its
// own: it comes with a transform.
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

  // Of the circle around the shape.
  LFloat radius;
};

class CAABB : public CCircle {
 public:
  CAABB() = default;
  explicit CAABB(LVector2 halfSize) : CCircle(halfSize.magnitude()), size(halfSize) { CreateVertexes(); }
  EShape2D TypeId() const override { return EShape2D::AABB; }
  std::string ToString() const override;
  // Fills the two lists, which don't follow later changes.
  void CreateVertexes();

  // Half the width and half the height.
  LVector2 size;
  static constexpr int32_t vertexCount = 4;
  // Counter-clockwise from the low corner, around the centre; and the outward normal of the edge after each.
  std::array<LVector2, vertexCount> vertexes, normals;
};

// Turned by `up` alone; the heading of a transform doesn't turn it. Its own heading goes counter-clockwise.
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

// The kinds below have no overlap test.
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

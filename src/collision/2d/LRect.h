// An axis-aligned rectangle on the ground plane, stored by its edges. Width and height may be negative;
// OrderMinMax corrects that.
#pragma once

#include "collision/2d/Lines.h"
#include "engine/base/Geometry.h"

namespace Lockstep::UnsafeCollision2D {

using Math::LFloat;
using Math::LMath;
using Math::LVector2;
using Math::LVector3;

struct LRect {
  static const LRect zero;

  // The low edges, then the high ones.
  LFloat x, y, xMax, yMax;

  constexpr LRect() = default;
  constexpr LRect(LFloat left, LFloat bottom, LFloat width, LFloat height)
      : x(left), y(bottom), xMax(left + width), yMax(bottom + height) {}
  constexpr LRect(LVector2 position, LVector2 size) : LRect(position.x, position.y, size.x, size.y) {}
  static constexpr LRect CreateRect(LVector2 center, LVector2 halfSize) {
    return {center - halfSize, halfSize * 2};
  }
  constexpr bool operator==(const LRect&) const = default;

  // Setting the position (low corner) or `max` moves only the two edges that meet there: the size changes.
  constexpr LVector2 position() const { return {x, y}; }
  constexpr void position(LVector2 value) {
    x = value.x;
    y = value.y;
  }
  constexpr LVector2 min() const { return position(); }
  constexpr void min(LVector2 value) { position(value); }
  constexpr LVector2 max() const { return {xMax, yMax}; }
  constexpr void max(LVector2 value) {
    xMax = value.x;
    yMax = value.y;
  }

  constexpr LFloat width() const { return xMax - x; }
  constexpr void width(LFloat value) { xMax = x + value; }
  constexpr LFloat height() const { return yMax - y; }
  constexpr void height(LFloat value) { yMax = y + value; }
  constexpr LVector2 size() const { return {width(), height()}; }
  constexpr void size(LVector2 value) { max(position() + value); }
  constexpr LVector2 center() const { return (min() + max()) / 2; }
  // Moves the centre and keeps the size.
  constexpr void center(LVector2 value) { *this = {value - halfSize(), size()}; }

  // Points on the low edges are inside, points on the high edges outside.
  constexpr bool Contains(LVector2 point) const {
    return point.x >= x && point.x < xMax && point.y >= y && point.y < yMax;
  }
  // Whether both corners are inside.
  constexpr bool Encapsulates(const LRect& inner) const {
    return Contains(inner.min()) && Contains(inner.max());
  }
  // Rectangles that only share an edge don't overlap.
  constexpr bool Overlaps(const LRect& other) const {
    return x < other.xMax && other.x < xMax && y < other.yMax && other.y < yMax;
  }

  bool IntersectRay(const Collision2D::Ray2D& ray, LFloat& distance) const {
    return Collision2D::Utils::TestRayAABB(ray.origin, ray.direction, min(), max(), distance);
  }

  std::string ToString() const;

  // ---- Nothing in the program calls these.
  static constexpr LRect MinMaxRect(LFloat xmin, LFloat ymin, LFloat xmax, LFloat ymax) {
    return {xmin, ymin, xmax - xmin, ymax - ymin};
  }
  constexpr void Set(LFloat left, LFloat bottom, LFloat width, LFloat height) {
    *this = {left, bottom, width, height};
  }
  constexpr LVector2 halfSize() const { return size() / 2; }
  constexpr bool Contains(const LVector3& point) const { return Contains(LVector2(point.x, point.y)); }
  constexpr bool Overlaps(const LRect& other, bool allowInverse) const {
    return allowInverse ? OrderMinMax(*this).Overlaps(OrderMinMax(other)) : Overlaps(other);
  }
  static constexpr LRect OrderMinMax(const LRect& rect) {
    const LVector2 low = LVector2::Min(rect.min(), rect.max());
    return {low, LVector2::Max(rect.min(), rect.max()) - low};
  }
  // The coordinates go from (0, 0) at the low corner to (1, 1) at the high corner; they are not clamped.
  static constexpr LVector2 NormalizedToPoint(const LRect& rectangle, LVector2 normalizedRectCoordinates) {
    return {LMath::Lerp(rectangle.x, rectangle.xMax, normalizedRectCoordinates.x),
            LMath::Lerp(rectangle.y, rectangle.yMax, normalizedRectCoordinates.y)};
  }
  constexpr int32_t GetHashCode() const {
    return x.GetHashCode() ^ (xMax.GetHashCode() << 2) ^ (y.GetHashCode() >> 2) ^ (yMax.GetHashCode() >> 1);
  }
  // Converts to the engine's rectangle, for rendering.
  constexpr engine::Rect ToRect() const {
    return {x.ToFloat(), y.ToFloat(), width().ToFloat(), height().ToFloat()};
  }
};

inline constexpr LRect LRect::zero{};

inline std::string ToText(const LRect& value) {
  return value.ToString();
}

}  // namespace Lockstep::UnsafeCollision2D

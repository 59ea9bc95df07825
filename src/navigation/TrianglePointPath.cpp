#include "navigation/TrianglePointPath.h"

#include "core/Logging.h"

namespace navigation {
namespace {

LVector3 OnGround(const LVector3& point) {
  return {point.x, LFloat::zero, point.z};
}

}  // namespace

void TrianglePointPath::CalculateForGraphPath(const TriangleGraphPath& trianglePath) {
  Clear();
  start = trianglePath.start;
  end = trianglePath.end;
  MoveStartOnto(*trianglePath.startTri);
  vectors_.push_back(start);
  CalculateEdgePoints(trianglePath.nodes);
  vectors_.push_back(end);
}

// Moves `start` to the triangle's border if rounding has put it just outside.
void TrianglePointPath::MoveStartOnto(const Triangle& triangle) {
  const auto& [a, b, c] = std::tie(triangle.a, triangle.b, triangle.c);
  const Ray ray{start + LVector3::up * LFloat::f1000, LVector3::down};
  if (GeometryUtil::IntersectRayTriangle(ray, a, b, c)) return;
  const LVector3 outside = start;
  LFloat least = LFloat::MaxValue;
  for (const auto& [from, to] : {std::pair(a, b), std::pair(b, c), std::pair(c, a)}) {
    LVector3 nearest;
    const LFloat distance =
        GeometryUtil::nearestSegmentPointSquareDistance(nearest, OnGround(from), OnGround(to), outside);
    if (distance >= least) continue;
    least = distance;
    start = nearest;
  }
}

// Narrows the field of view edge by edge. When one side would cross the other, the path turns at the other
// side's corner, and the view starts again from there.
void TrianglePointPath::CalculateEdgePoints(std::span<const TriangleEdge* const> edges) {
  if (edges.empty()) return;
  const TriangleEdge last{end, end};
  const size_t count = edges.size() + 1;
  const auto edge = [&](size_t i) -> const TriangleEdge& { return i < edges.size() ? *edges[i] : last; };

  Funnel funnel;
  LVector3 pivot = start;
  const auto look = [&](const TriangleEdge& through) {
    funnel.setLeftPlane(pivot, through.leftVertex);
    funnel.setRightPlane(pivot, through.rightVertex);
  };
  look(edge(0));

  size_t left = 0, right = 0;
  // Limits the steps: the field of view may return to an earlier edge, and with rounded planes this might
  // never end.
  size_t steps = 1000 + 256 * count;
  for (size_t i = 1; i < count; ++i) {
    if (steps-- == 0) {
      Lockstep::Logging::Debug::LogError("A path through {0} triangles finds no end", count);
      return;
    }
    const LVector3 leftVertex = edge(i).leftVertex, rightVertex = edge(i).rightVertex;
    const bool leftNarrows = funnel.IsInsideLeft(leftVertex), leftCrosses = !funnel.IsInsideRight(leftVertex);
    const bool rightNarrows = funnel.IsInsideRight(rightVertex),
               rightCrosses = !funnel.IsInsideLeft(rightVertex);

    if (rightNarrows && !rightCrosses) {
      funnel.setRightPlane(pivot, rightVertex);
      right = i;
    }
    if (rightNarrows && rightCrosses) {
      pivot = funnel.leftPortal;
      i = right = left;
    } else if (leftNarrows && leftCrosses) {
      pivot = funnel.rightPortal;
      i = left = right;
    } else {
      if (leftNarrows) {
        funnel.setLeftPlane(pivot, leftVertex);
        left = i;
      }
      continue;
    }
    vectors_.push_back(OnGround(pivot));
    if (i + 1 >= count) return;
    look(edge(i + 1));
  }
}

}  // namespace navigation

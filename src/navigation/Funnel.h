// The field of view through the next edges of a route: two vertical planes through the walker's position,
// left and right.
#pragma once

#include "navigation/Geometry.h"

namespace navigation {

class Funnel {
 public:
  LVector3 leftPortal, rightPortal;

  void setLeftPlane(const LVector3& pivot, const LVector3& leftEdgeVertex) {
    leftPlane_.set(pivot, pivot + LVector3::up, leftEdgeVertex);
    leftPortal = leftEdgeVertex;
  }
  void setRightPlane(const LVector3& pivot, const LVector3& rightEdgeVertex) {
    rightPlane_.set(pivot, pivot + LVector3::up, rightEdgeVertex);
    rightPlane_.normal = -rightPlane_.normal;
    rightPlane_.d = -rightPlane_.d;
    rightPortal = rightEdgeVertex;
  }

  // Whether the point isn't beyond the left or right plane. A plane that was set with an edge vertex equal to
  // the pivot has no direction: every point is inside.
  bool IsInsideLeft(const LVector3& point) const { return leftPlane_.testPoint(point) != PlaneSide::Front; }
  bool IsInsideRight(const LVector3& point) const { return rightPlane_.testPoint(point) != PlaneSide::Front; }

 private:
  Plane leftPlane_, rightPlane_;
};

}  // namespace navigation

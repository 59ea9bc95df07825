// What a walker at a place sees through the edges ahead: two upright planes through him, left and right.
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

  // A place lies inside on a side when it is not in front of that side's plane. One at the pivot's own
  // portal has no direction, so until it is set again everything lies inside of it.
  bool IsInsideLeft(const LVector3& point) const { return leftPlane_.testPoint(point) != PlaneSide::Front; }
  bool IsInsideRight(const LVector3& point) const { return rightPlane_.testPoint(point) != PlaneSide::Front; }

 private:
  Plane leftPlane_, rightPlane_;
};

}  // namespace navigation

// A position on a polyline, given by its distance from the start. Lengths are measured in 3D.
#pragma once

#include <span>

#include "navigation/Geometry.h"

namespace navigation {

class PathInterpolator {
 public:
  // The caller keeps the points, which must exist until the next call. Throws for fewer than two points.
  void SetPath(std::span<const LVector3> path);
  void Clear() { *this = {}; }
  // Without a path the Move functions do nothing.
  bool valid() const { return !path_.empty(); }

  LVector3 position() const;
  LVector3 endPoint() const { return path_.back(); }
  // FLT_MAX without a path.
  LFloat remainingDistance() const { return totalDistance_ - currentDistance_; }
  int32_t segmentIndex() const { return static_cast<int32_t>(segment_); }

  // Moves to the nearest point of the path, searching only near the current segment.
  void MoveToLocallyClosestPoint(const LVector3& point, bool allowForwards = true,
                                 bool allowBackwards = true);
  // Moves to the point at which the path leaves the sphere: despite the function's name, heights count.
  void MoveToCircleIntersection2D(const LVector3& circleCenter3D, LFloat radius);
  // Throws for an invalid segment; the fraction is clamped.
  void MoveToSegment(int32_t index, LFloat fractionAlongSegment);

 private:
  LFloat LengthOf(size_t segment) const { return (path_[segment + 1] - path_[segment]).magnitude(); }
  LFloat SqrDistance(size_t index, const LVector3& point) const {
    return (path_[index] - point).sqrMagnitude();
  }
  bool IsBeforeLast() const { return segment_ + 2 < path_.size(); }
  void NextSegment();
  void PrevSegment();
  void SetDistance(LFloat distance);

  std::span<const LVector3> path_;
  LFloat distanceToSegmentStart_;
  LFloat currentDistance_;
  LFloat currentSegmentLength_ = LFloat::FLT_MAX;
  LFloat totalDistance_ = LFloat::FLT_MAX;
  size_t segment_ = 0;
};

}  // namespace navigation

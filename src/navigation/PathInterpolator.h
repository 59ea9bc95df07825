// Walks along a line of points by its distance from their start. Lengths are those in space.
#pragma once

#include <span>

#include "navigation/Geometry.h"

namespace navigation {

class PathInterpolator {
 public:
  // The points stay the caller's and must live until the next call. Fewer than two throw.
  void SetPath(std::span<const LVector3> path);
  void Clear() { *this = {}; }
  // Without a path the moves do nothing.
  bool valid() const { return !path_.empty(); }

  LVector3 position() const;
  LVector3 endPoint() const { return path_.back(); }
  // FLT_MAX without a path.
  LFloat remainingDistance() const { return totalDistance_ - currentDistance_; }
  int32_t segmentIndex() const { return static_cast<int32_t>(segment_); }

  // To the point of the path that is nearest, near the current segment.
  void MoveToLocallyClosestPoint(const LVector3& point, bool allowForwards = true,
                                 bool allowBackwards = true);
  // To where the path leaves the sphere.
  void MoveToCircleIntersection2D(const LVector3& circleCenter3D, LFloat radius);
  // A segment that the path does not have throws; the fraction is clamped.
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

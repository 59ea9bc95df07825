/*
 * Keeps a position on a polyline as a current segment plus a distance from the start. The Move
 * functions first walk to a segment with NextSegment and PrevSegment, then settle the exact place
 * through MoveToSegment and SetDistance. During the walk currentDistance_ may lie outside the
 * current segment, so position() fits the path again only after SetDistance has run.
 */
#include "navigation/PathInterpolator.h"

#include <stdexcept>

namespace navigation {

void PathInterpolator::SetPath(std::span<const LVector3> path) {
  // Clearing first puts the position at the start, and leaves no path behind when the exception is
  // thrown.
  Clear();
  if (path.size() < 2) throw std::invalid_argument("Path must have a length of at least 2");
  path_ = path;
  currentSegmentLength_ = LengthOf(0);
  totalDistance_ = LFloat::zero;
  for (size_t i = 0; i + 1 < path.size(); ++i) totalDistance_ += LengthOf(i);
}

LVector3 PathInterpolator::position() const {
  // A segment of almost no length counts as its start point, which avoids a division by zero.
  const LFloat along = currentSegmentLength_ > LFloat::EPSILON
                           ? (currentDistance_ - distanceToSegmentStart_) / currentSegmentLength_
                           : LFloat::zero;
  return LVector3::Lerp(path_[segment_], path_[segment_ + 1], along);
}

void PathInterpolator::NextSegment() {
  ++segment_;
  distanceToSegmentStart_ += currentSegmentLength_;
  currentSegmentLength_ = LengthOf(segment_);
}

void PathInterpolator::PrevSegment() {
  --segment_;
  // The length must be that of the earlier segment before it is subtracted; NextSegment needs the
  // opposite order.
  currentSegmentLength_ = LengthOf(segment_);
  distanceToSegmentStart_ -= currentSegmentLength_;
}

void PathInterpolator::SetDistance(LFloat distance) {
  // With segments of lengths 3 and 4, distance 5 ends in segment 1, which starts at 3. A distance
  // exactly on a corner doesn't change the segment.
  currentDistance_ = distance;
  while (currentDistance_ < distanceToSegmentStart_ && segment_ > 0) PrevSegment();
  while (currentDistance_ > distanceToSegmentStart_ + currentSegmentLength_ && IsBeforeLast()) NextSegment();
}

void PathInterpolator::MoveToSegment(int32_t index, LFloat fractionAlongSegment) {
  if (!valid()) return;
  const auto wanted = static_cast<size_t>(index);
  if (index < 0 || wanted + 1 >= path_.size()) throw std::out_of_range("index");
  while (segment_ > wanted) PrevSegment();
  while (segment_ < wanted) NextSegment();
  SetDistance(distanceToSegmentStart_ + currentSegmentLength_ * LMath::Clamp01(fractionAlongSegment));
}

void PathInterpolator::MoveToLocallyClosestPoint(const LVector3& point, bool allowForwards,
                                                 bool allowBackwards) {
  if (!valid()) return;
  // Both loops also step on when the next point is equally far away, so the second loop may undo steps of the
  // first.
  if (allowForwards) {
    while (IsBeforeLast() && SqrDistance(segment_ + 1, point) <= SqrDistance(segment_, point)) NextSegment();
  }
  if (allowBackwards) {
    while (segment_ > 0 && SqrDistance(segment_ - 1, point) <= SqrDistance(segment_, point)) PrevSegment();
  }

  // The nearest point may be on either side of the corner found. The default distance makes a
  // missing earlier segment lose.
  struct Candidate {
    LFloat factor, distance = LFloat::FLT_MAX;
  };
  const auto measure = [&](size_t segment) {
    const LVector3 &from = path_[segment], &to = path_[segment + 1];
    const LFloat factor = Utils::ClosestPointOnLineFactor(from, to, point);
    return Candidate{factor, (LVector3::Lerp(from, to, factor) - point).sqrMagnitude()};
  };
  const Candidate before = segment_ > 0 ? measure(segment_ - 1) : Candidate{};
  const Candidate after = measure(segment_);
  if (before.distance < after.distance) {
    MoveToSegment(segmentIndex() - 1, before.factor);
  } else {
    MoveToSegment(segmentIndex(), after.factor);
  }
}

void PathInterpolator::MoveToCircleIntersection2D(const LVector3& circleCenter3D, LFloat radius) {
  if (!valid()) return;
  // Reads segment_ anew at each call; above one, the centre is past the segment's end. The second
  // loop then skips segments that end within the radius, because the path can't leave the sphere
  // there.
  const auto projection = [&] {
    return Utils::ClosestPointOnLineFactor(path_[segment_], path_[segment_ + 1], circleCenter3D);
  };
  while (IsBeforeLast() && projection() > LFloat::one) NextSegment();
  while (IsBeforeLast() && SqrDistance(segment_ + 1, circleCenter3D) <= radius * radius) NextSegment();
  MoveToSegment(segmentIndex(), Utils::LineCircleIntersectionFactor(circleCenter3D, path_[segment_],
                                                                    path_[segment_ + 1], radius));
}

}  // namespace navigation

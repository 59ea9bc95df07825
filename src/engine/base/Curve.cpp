/*
 * Sorts the keys by time once, then finds the two around a given time by binary search and blends
 * them with a cubic Hermite polynomial.
 */
#include "engine/base/Curve.h"

#include <algorithm>
#include <cmath>

namespace engine {

Curve::Curve(std::vector<CurveKey> keys) : keys_(std::move(keys)) {
  std::ranges::stable_sort(keys_, {}, &CurveKey::time);
}

float Curve::Evaluate(float time) const {
  if (keys_.empty()) return 0;
  // The first key later than `time`, so at a time shared by several keys the last one counts, and
  // `length` is above zero.
  const auto next = std::ranges::upper_bound(keys_, time, {}, &CurveKey::time);
  if (next == keys_.begin()) return next->value;
  const CurveKey& a = next[-1];
  if (next == keys_.end()) return a.value;
  const CurveKey& b = *next;
  if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) return a.value;

  const float length = b.time - a.time;
  const float t = (time - a.time) / length;
  const float t2 = t * t;
  const float t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * length * a.outTangent +
         (3 * t2 - 2 * t3) * b.value + (t3 - t2) * length * b.inTangent;
}

}  // namespace engine

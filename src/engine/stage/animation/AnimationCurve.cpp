/*
 * Describes curves and their keys, and evaluates a curve piece by piece as a cubic between two
 * neighbouring keys.
 */
#include "engine/stage/animation/AnimationCurve.h"

#include <algorithm>
#include <cmath>

namespace engine {

void AnimationCurve::Key::Describe(TypeBuilder<Key>& type) {
  type.Name("Engine.Keyframe").Field("time", &Key::time).Field("value", &Key::value);
  type.Field("inTangent", &Key::inTangent).Field("outTangent", &Key::outTangent);
}

void AnimationCurve::Describe(TypeBuilder<AnimationCurve>& type) {
  Registry::Add<Key>();
  type.Name("Engine.AnimationCurve").Field("keys", &AnimationCurve::keys);
}

float AnimationCurve::Evaluate(float time) const {
  if (keys.empty()) return 0;
  // The first key later than `time`. With sorted keys `length` is therefore above 0, even when two
  // keys share a time.
  const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
  if (next == keys.begin()) return next->value;
  const Key& from = *(next - 1);
  if (next == keys.end()) return from.value;
  const float length = next->time - from.time;
  const float start = from.outTangent * length;
  const float end = next->inTangent * length;
  if (!std::isfinite(start) || !std::isfinite(end)) return from.value;
  // The cubic with these values and slopes at both ends.
  const float t = (time - from.time) / length;
  const float change = next->value - from.value;
  // Tangents are slopes per second, hence scaled by `length` above. From 0 to 1 with flat
  // tangents, t = 0.25 gives 0.15625.
  return from.value + t * (start + t * (3 * change - 2 * start - end + t * (start + end - 2 * change)));
}

}  // namespace engine

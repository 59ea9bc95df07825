// A value over time as designers draw it: points, and how steeply the line enters and leaves each.
#pragma once

#include <vector>

#include "engine/TypeBuilder.h"

namespace engine {

struct AnimationCurve {
  struct Key {
    static void Describe(TypeBuilder<Key>& type);
    float time = 0;
    float value = 0;
    float inTangent = 0;
    float outTangent = 0;
  };
  static void Describe(TypeBuilder<AnimationCurve>& type);

  std::vector<Key> keys;  // by rising time

  // Before the first key its value, after the last that one's; 0 without keys. A tangent without end makes
  // the value jump at the later key.
  float Evaluate(float time) const;
};

}  // namespace engine

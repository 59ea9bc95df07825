// Easing functions: how the speed of a movement changes over its time.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine::ui {

enum class Easing : int32_t { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut };
void DescribeType(TypeBuilder<Easing>& type);

// The fraction of the way that is covered at `time`: 0 at time 0, 1 at time 1.
float Ease(Easing easing, float time);

}  // namespace engine::ui

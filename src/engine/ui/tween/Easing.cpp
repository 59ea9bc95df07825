/*
 * Turns the elapsed fraction of a movement into the covered fraction, cutting off times outside 0
 * to 1 first, so that both ends are exact whatever the curve rounds to.
 */
#include "engine/ui/tween/Easing.h"

#include "engine/base/Geometry.h"

namespace engine::ui {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;

// The way of a ball that falls from 0 to 1 and bounces three times, each time a quarter as high as before.
float FallAndBounce(float time) {
  constexpr float kFall = 4.0f / 11;
  constexpr float kGravity = 1 / (kFall * kFall);
  struct Arc {
    float end, middle, height;
  };
  constexpr Arc kArcs[] = {{kFall, 0, 0},
                           {8.0f / 11, 6.0f / 11, 0.75f},
                           {10.0f / 11, 9.0f / 11, 0.9375f},
                           {1, 21.0f / 22, 0.984375f}};
  for (const Arc& arc : kArcs) {
    // Each arc is a parabola that is lowest at `middle`, and neighbours meet at 1: at 8/11 the
    // second one gives 7.5625 * (2/11) * (2/11) + 0.75 = 1.
    const float away = time - arc.middle;
    if (time < arc.end) return kGravity * away * away + arc.height;
  }
  return 1;
}

}  // namespace

void DescribeType(TypeBuilder<Easing>& type) {
  type.In("Engine.UI");
}

float Ease(Easing easing, float time) {
  // Negated so that NaN gives 0, too.
  if (!(time > 0)) return 0;
  if (time >= 1) return 1;
  switch (easing) {
    case Easing::Linear:
      return time;
    case Easing::EaseIn:
      return 1 - std::cos(time * kPi / 2);
    case Easing::EaseOut:
      return std::sin(time * kPi / 2);
    case Easing::EaseInOut:
      return (1 - std::cos(time * kPi)) / 2;
    case Easing::BounceIn:
      // The bounce backwards and upside down: 5/11 gives 1 - 0.75 = 0.25.
      return 1 - FallAndBounce(1 - time);
    case Easing::BounceOut:
      return FallAndBounce(time);
  }
  return time;
}

}  // namespace engine::ui

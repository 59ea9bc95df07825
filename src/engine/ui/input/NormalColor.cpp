#include "engine/ui/input/NormalColor.h"

#include "engine/ui/tween/Tweens.h"

namespace engine::ui {
namespace {

// Half a step of an 8-bit colour channel: the end of a tween may miss its colour by a rounding error.
constexpr float kSameShade = 0.5f / 255;

bool IsSame(float a, float b) {
  return std::abs(a - b) < kSameShade;
}

template <class Tween>
const Tween* Running(const Tween* tween) {
  return tween && tween->IsEnabled() ? tween : nullptr;
}

}  // namespace

void UpdateNormalColor(const Widget& widget, const std::optional<Color>& shown,
                       std::optional<Color>& normal) {
  const Color now = widget.GetColor();
  if (!normal) normal = now;
  if (!shown) return;
  Color expected = *shown;
  if (const auto* const tween = Running(widget.GetComponent<TweenColor>())) {
    if (!tween->GetApplied()) return;
    expected = *tween->GetApplied();
  }
  if (!IsSame(now.r, expected.r) || !IsSame(now.g, expected.g) || !IsSame(now.b, expected.b))
    normal = Color{now.r, now.g, now.b, normal->a};
  // A TweenAlpha above may fade this widget, too.
  if (!IsSame(now.a, expected.a) && !Running(widget.GetSceneObject().GetComponentInParent<TweenAlpha>()))
    normal->a = now.a;
}

}  // namespace engine::ui

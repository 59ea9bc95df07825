#include "engine/ui/input/NormalColor.h"

#include "engine/ui/tween/Tweens.h"

namespace engine::ui {
namespace {

// Half a step of an 8-bit colour channel: the end of a tween may miss its colour by a rounding error.
constexpr float kSameShade = 0.5f / 255;

bool IsSame(float a, float b) {
  return std::abs(a - b) < kSameShade;
}

// Whether a TweenAlpha on the widget's object or above it is changing the widget's own alpha.
bool IsFading(const Widget& widget) {
  for (const Transform* at = &widget.GetTransform(); at; at = at->GetParent()) {
    const auto* const tween = at->GetComponent<TweenAlpha>();
    if (tween && tween->IsFading(widget)) return true;
  }
  return false;
}

}  // namespace

void UpdateNormalColor(const Widget& widget, const std::optional<Color>& shown,
                       std::optional<Color>& normal) {
  const Color now = widget.GetColor();
  if (!normal) normal = now;
  if (!shown) return;
  Color expected = *shown;
  bool hasOtherAlpha = false;
  if (const auto* const tween = widget.GetComponent<TweenColor>(); tween && tween->IsEnabled()) {
    if (!tween->GetApplied()) return;
    expected = *tween->GetApplied();
    hasOtherAlpha = tween->HasLostAlpha();
  }
  if (!IsSame(now.r, expected.r) || !IsSame(now.g, expected.g) || !IsSame(now.b, expected.b))
    normal = Color{now.r, now.g, now.b, normal->a};
  hasOtherAlpha |= !IsSame(now.a, expected.a);
  if (hasOtherAlpha && !IsFading(widget)) normal->a = now.a;
}

}  // namespace engine::ui

// Finds the colour that a widget has apart from what a control, such as a button, shows by its colour.
#pragma once

#include <optional>

#include "engine/ui/Widget.h"

namespace engine::ui {

// Updates `normal`. `shown` is the colour that the control set last. If somebody else has changed the
// widget's colour or alpha since then, the changed part belongs to the new normal colour. What tweens change
// doesn't count, except for a tween of the control itself, which must yield.
void UpdateNormalColor(const Widget& widget, const std::optional<Color>& shown, std::optional<Color>& normal);

}  // namespace engine::ui

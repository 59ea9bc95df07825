// Returns the first touch on the screen. On devices without touches, the mouse counts as a finger while its
// left button is pressed.
#pragma once

#include <optional>

#include "engine/Input.h"
#include "engine/Service.h"

namespace interface {

inline std::optional<engine::Touch> GetFirstFinger() {
  using engine::TouchPhase;
  const auto& input = engine::Service<engine::Input>();
  if (!input.GetTouches().empty()) return input.GetTouches().front();
  const auto mouse = [&](TouchPhase phase) { return engine::Touch{-1, input.GetMousePosition(), phase}; };
  if (input.ButtonWentUp(0)) return mouse(TouchPhase::Ended);
  if (input.ButtonWentDown(0)) return mouse(TouchPhase::Began);
  if (input.IsButtonHeld(0)) return mouse(TouchPhase::Moved);
  return {};
}

}  // namespace interface

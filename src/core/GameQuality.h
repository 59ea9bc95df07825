// The levels of the player's quality setting.
#pragma once

#include "engine/TypeBuilder.h"

namespace core {

struct GameQuality {
  static void Describe(engine::TypeBuilder<GameQuality>& type) { type.StaticProperties<&Low, &Med, &High>(); }
  static constexpr int32_t Low = 0;
  static constexpr int32_t Med = 1;
  static constexpr int32_t High = 2;
};

}  // namespace core

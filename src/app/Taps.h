// Counts what a tap of the simulated player does in the simulation: how many attacks begin or boxes open, or
// how often the weapon changes. Prints lines "tap NAME COUNT EVENT" for the calling program. EVENT tells what
// happened to the fighter meanwhile: "blow", "pickup" (of a weapon), "lock", "box", "death" or nothing.
#pragma once

#include <string>

#include "engine/TypeBuilder.h"

namespace app {

class Taps {
 public:
  static void Describe(engine::TypeBuilder<Taps>& type) { type.StaticMethods<&Begin, &IsOver>(); }

  // Call it right before a tap, with what the tap should do: "strike", "shot" (a charged one), "skill" or
  // "weapon"; or "both" before a tap for a strike and one for the other weapon, which come close together.
  // Returns false, and counts nothing, if the fighter can't do that now or is still busy.
  static bool Begin(const std::string& name);
  // Whether all effects of the tap are over; also true if no tap is counted.
  static bool IsOver();
};

}  // namespace app

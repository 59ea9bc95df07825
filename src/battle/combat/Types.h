// Registers the types of this layer for templates, scripts and look-ups by type.
#pragma once

namespace battle {

void RegisterCombatTypes();

}  // namespace battle

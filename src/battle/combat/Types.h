// Registers the types of combat for templates, scripts and look-ups by type.
#pragma once

namespace battle {

void RegisterCombatTypes();

}  // namespace battle

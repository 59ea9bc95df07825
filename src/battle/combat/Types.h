// Makes the types of this layer known: templates, scripts and look-ups by type need it.
#pragma once

namespace battle {

void RegisterCombatTypes();

}  // namespace battle

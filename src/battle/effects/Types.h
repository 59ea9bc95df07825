// Registers the types of status effects for templates, scripts and look-ups by type.
#pragma once

namespace battle {

void RegisterEffectTypes();

}  // namespace battle

// Makes the types of status effects known: templates, scripts and look-ups by type need it.
#pragma once

namespace battle {

void RegisterEffectTypes();

}  // namespace battle

// Registers this folder's types for templates, scripts and look-ups by type.
#pragma once

namespace battle {

void RegisterActorTypes();

}  // namespace battle

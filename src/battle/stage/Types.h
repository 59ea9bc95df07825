// Registers the stage's types for templates, scripts and look-ups by type.
#pragma once

namespace battle {

void RegisterStageTypes();

}  // namespace battle

// Makes the types of stages known: templates, scripts and look-ups by type need it.
#pragma once

namespace battle {

void RegisterStageTypes();

}  // namespace battle

// Registers the bots' types for templates, scripts and look-ups by type.
#pragma once

namespace battle {

void RegisterBotTypes();

}  // namespace battle

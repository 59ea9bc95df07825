// Makes the types of bots known: templates, scripts and look-ups by type need it.
#pragma once

namespace battle {

void RegisterBotTypes();

}  // namespace battle

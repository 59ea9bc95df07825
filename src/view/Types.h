// Makes the types of what is shown known: scenes, templates and scripts need it, with or without a screen.
#pragma once

namespace battle {

void RegisterViewTypes();

}  // namespace battle

// Registers the view's types for scenes, templates and scripts, also in programs without a screen.
#pragma once

namespace battle {

void RegisterViewTypes();

}  // namespace battle

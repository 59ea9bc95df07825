// Registers the view's classes for scenes, templates and scripts. Programs without a screen need this, too.
#pragma once

namespace battle {

void RegisterViewTypes();

}  // namespace battle

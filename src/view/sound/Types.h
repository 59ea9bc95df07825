// Registers the classes for sound that scenes, templates and scripts may use.
#pragma once

namespace battle {

void RegisterSoundTypes();

}  // namespace battle

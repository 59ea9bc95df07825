// Registers what scenes, templates and scripts may use of the battle's sound.
#pragma once

namespace battle {

void RegisterSoundTypes();

}  // namespace battle

// Registers the types of this layer, for content and for scripts.
#pragma once

namespace battle {

void RegisterLockstepTypes();

}  // namespace battle

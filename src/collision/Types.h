// Registers the types of this layer, for content and for scripts.
#pragma once

namespace Lockstep::Collision {

void RegisterTypes();

}  // namespace Lockstep::Collision

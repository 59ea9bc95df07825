// Registers the types of this layer, for content and for scripts.
#pragma once

namespace VTPackSystem {

void RegisterTypes();

}  // namespace VTPackSystem

// Registers the types of this layer, for content and for scripts.
#pragma once

namespace navigation {

void RegisterTypes();

}  // namespace navigation

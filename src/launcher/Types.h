#pragma once

namespace launcher {

// Registers the types of this layer, for content and for scripts.
void RegisterTypes();

}  // namespace launcher

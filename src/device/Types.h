#pragma once

namespace device {

// Registers the types of this layer, for content and for scripts.
void RegisterTypes();

}  // namespace device

#pragma once

namespace device {

// Registers this layer's classes for scenes, templates and scripts.
void RegisterTypes();

}  // namespace device

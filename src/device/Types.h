#pragma once

namespace device {

// What content and scripts may name of this layer.
void RegisterTypes();

}  // namespace device

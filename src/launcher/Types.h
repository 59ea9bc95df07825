#pragma once

namespace launcher {

// What content and scripts may name of this layer.
void RegisterTypes();

}  // namespace launcher

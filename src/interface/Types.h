#pragma once

namespace interface {

// Registers this layer's types for content and scripts.
void RegisterTypes();

}  // namespace interface

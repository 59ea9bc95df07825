#pragma once

namespace interface {

// Registers this layer's classes for scenes, templates and scripts.
void RegisterTypes();

}  // namespace interface

#pragma once

namespace interface {

// What content and scripts may name of this layer.
void RegisterTypes();

}  // namespace interface

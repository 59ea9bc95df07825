// Registers everything that scenes, templates and scripts may use of the game's own interface.
#pragma once

namespace interface {

void RegisterTypes();

}  // namespace interface

// Connects the interface with the battle: it then handles clicks on objects of the battle, and the materials
// of health bars are prepared while a battle loads.
#pragma once

namespace interface {

void Install();

}  // namespace interface

// Connects the interface with the battle: forwards clicks on battle objects, and has the health bars'
// materials prepared.
#pragma once

namespace interface {

void Install();

}  // namespace interface

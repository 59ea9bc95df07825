// Gives the lower layers what they ask of an interface: texts in the player's language, gray pictures and,
// where something draws, the launcher's screen.
#pragma once

namespace interface {

void Install();

}  // namespace interface

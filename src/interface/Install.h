// Gives the lower layers what they ask of an interface: clicks, texts in the player's language and,
// where something draws, the launcher's screen.
#pragma once

namespace interface {

void Install();

}  // namespace interface

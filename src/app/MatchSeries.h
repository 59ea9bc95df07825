// Many matches, several at a time: each seed gives other players' fingers, another network and other frame
// rates.
#pragma once

#include "app/Match.h"

namespace app {

// Each match runs in a folder of its own below options.work. Prints a line for each; true when all were in
// step.
bool RunMatches(const MatchOptions& options, int32_t firstSeed, int32_t lastSeed, int32_t jobs);

}  // namespace app

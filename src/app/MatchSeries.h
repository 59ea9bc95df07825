// Plays many matches, several at a time. Each seed gives different input, network and frame rates.
#pragma once

#include "app/Match.h"

namespace app {

// Each match uses its own subfolder of options.work. Prints a line for each match; true when all were in
// step.
bool RunMatches(const MatchOptions& options, int32_t firstSeed, int32_t lastSeed, int32_t jobs);

}  // namespace app

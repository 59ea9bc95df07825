// Plays many matches, several at a time. Each seed gives different input, network and frame rates.
#pragma once

#include "matches/Match.h"

namespace matches {

// Plays a match for each of `options.seeds`, in its own subfolder of `options.work`. Prints a line for each
// match; true when all were in step.
bool RunMatches(const MatchOptions& options);

}  // namespace matches

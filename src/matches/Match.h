// Runs clients in one battle, each as a process, with a game server between them. Compares what they report
// for every tick and tells whether they stay in step.
#pragma once

#include "matches/MatchOptions.h"

namespace matches {

// Runs the match and prints its course. True when every tick was equal in all clients.
bool RunMatch(const MatchOptions& options);

}  // namespace matches

// Plays battles of bots without a network and as fast as possible. Two builds of the client play each battle,
// and their ticks are compared.
#pragma once

#include "matches/Match.h"

namespace matches {

// Plays matches with the seeds 1 to `options.botMatches` and prints each result. Returns true if every match
// had a winner and both clients had the same state in each tick. One of them plays another match before, to
// show that nothing of it remains.
bool RunBotMatches(const MatchOptions& options);

}  // namespace matches

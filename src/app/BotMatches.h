// Plays battles of bots without a network and as fast as possible. Two builds of the client play each battle,
// and their ticks are compared.
#pragma once

#include "app/Match.h"

namespace app {

// Makes a complete application in the folder `shipped` from the packed `content`. Its client contacts no
// server.
void ShipWhole(const std::filesystem::path& content, const std::filesystem::path& shipped);

// Plays matches with the seeds 1 to `count`, `jobs` at a time, and prints each result. Returns true if every
// match had a winner and both clients had the same state in each tick. One of them plays another match
// before, to show that nothing of it remains.
bool RunBotMatches(const MatchOptions& options, int32_t count, int32_t jobs);

}  // namespace app

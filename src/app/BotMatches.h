// Plays battles of bots without a network and as fast as possible, each with two builds of the client.
#pragma once

#include "app/Match.h"

namespace app {

// Copies `content` to `shipped` as a complete application, whose client contacts no server.
void ShipWhole(const std::filesystem::path& content, const std::filesystem::path& shipped);

// Plays matches with the seeds 1 to `count`, `jobs` at a time, and prints each result. True when all had a
// winner and both clients had equal ticks, although one of them had played another match before.
bool RunBotMatches(const MatchOptions& options, int32_t count, int32_t jobs);

}  // namespace app

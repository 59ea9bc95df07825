// Battles of bots without a network, as fast as the processor allows, each played by two builds of the
// client.
#pragma once

#include "app/Match.h"

namespace app {

// As content that is shipped whole: a client that gets it asks no server.
void ShipWhole(const std::filesystem::path& content, const std::filesystem::path& shipped);

// Plays matches with the seeds 1 to `count`, so many of them at once as `jobs` says, and prints how each
// ends. True when all ended with a winner, and every tick was the same in both clients, of which one had
// played before.
bool RunBotMatches(const MatchOptions& options, int32_t count, int32_t jobs);

}  // namespace app

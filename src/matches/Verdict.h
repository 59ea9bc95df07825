// Compares what the clients of a match have reported, and prints the first difference.
#pragma once

#include <array>
#include <memory>

#include "matches/MatchClient.h"

namespace matches {

using MatchClients = std::vector<std::unique_ptr<MatchClient>>;

// Number of frames before the first difference.
size_t InStep(const std::vector<Tick>& a, const std::vector<Tick>& b);

// Prints in which objects and fields two clients differ after a frame.
void ShowDifference(const std::array<const MatchClient*, 2>& sides, size_t frame);

// Whether all clients have ended properly, with the same number of ticks and the same state in each, and each
// tap of the simulated players has done its work once. After the user has closed the window, only the states
// count.
bool Judge(const MatchOptions& options, const MatchClients& sides);

}  // namespace matches

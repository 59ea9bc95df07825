// Two clients in one battle, each a process of its own, and a game server between them. It follows what both
// report of every tick and says whether they stay in step.
#pragma once

#include <array>
#include <filesystem>
#include <string>

namespace app {

struct MatchOptions {
  std::filesystem::path programs;                // folder of `client` and `game_server`
  std::array<std::filesystem::path, 2> clients;  // other builds of the client, when set
  std::filesystem::path content;
  std::filesystem::path work;  // logs, dumps and the recorded battle
  int32_t seconds = 20;
  std::array<int32_t, 2> frame_rates = {60, 60};
  std::string link;    // how the server's network behaves, as game_server takes it
  int32_t cut_ms = 0;  // the first client loses its connection then, for three seconds
  bool replay = true;  // afterwards plays the recorded battle again, without a server
};

// Prints the course of the match. True when every tick was the same on both sides.
bool RunMatch(const MatchOptions& options);

}  // namespace app

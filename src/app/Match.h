// Clients in one battle, each a process of its own, and a game server between them. It follows what all
// report of every tick and says whether they stay in step.
#pragma once

#include <array>
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace app {

constexpr int32_t kMostPlayers = 10;
inline constexpr std::array kDisplays{"whole", "poor", "failing", "none"};
inline constexpr std::array kPlacesToLeave{"loading", "battle", "victory", "result", "preview"};

struct MatchOptions {
  std::filesystem::path programs;                // folder of `client` and `game_server`
  std::array<std::filesystem::path, 2> clients;  // other builds of the client, when set
  std::filesystem::path content;
  std::filesystem::path work;  // logs, dumps and the recorded battle
  int32_t players = 2;
  std::string map;              // "meadow" or "ruins"; the first when empty
  std::optional<int32_t> bots;  // beside the players; the stage says how many when empty
  int32_t seconds = 30;
  int32_t seed = 1;  // of the players' fingers and of the network
  std::array<int32_t, 2> frameRates = {60, 60};
  std::string transport = "tcp";  // or "kcp"
  std::string link;               // how the server's network behaves, as game_server takes it
  int32_t cutMs = 0;              // the first client loses its connection then
  int32_t awayMs = 3000;          // for so long
  int32_t restartMs = 0;          // the first client is killed then, and started anew
  // Matches that the first client has left in the middle before, each by where it was. On the result page it
  // had lost its connection. "preview" is a page of the lobby that was closed while its fighter loaded.
  std::vector<std::string> before;
  int32_t lateMs = 0;    // its bundles take up to so much longer to load, in another order each time
  bool hostile = false;  // one more takes part, who sends what no client would
  bool plain = false;    // messages travel as JSON texts, without schemas
  bool draws = false;    // the dumps tell where each random number was drawn, which is slow
  bool show = false;     // the first client draws: in a window, else into pictures
  // What each client shows of the battle, in turns: "whole", "poor" (parts are missing), "failing" (its
  // scripts throw whenever they are told something) or "none". All must see the same match.
  std::vector<std::string> displays;
  bool replay = true;      // afterwards plays the recorded battle again, without a server
  bool automatic = false;  // scripts play there too, not the person before the window

  // Draws stage, network and frame rates from the seed.
  void Vary();
  // A person may sit before the first client; the others come along for as many matches as he likes.
  bool HasCompany() const;
  int32_t CountPlayers() const { return players + (hostile ? 1 : 0); }
  // What all clients are told of the battle.
  std::vector<std::string> GetBattle() const;
  // As the program's arguments, without content and folders.
  std::string ToString() const;
};

// Prints the course of the match. True when every tick was the same in all clients.
bool RunMatch(const MatchOptions& options);

}  // namespace app

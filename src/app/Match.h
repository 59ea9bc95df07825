// Runs clients in one battle, each as a process, with a game server between them. Compares what they report
// for every tick and tells whether they stay in step.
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
  std::filesystem::path programs;  // folder with the programs `client` and `game_server`
  // Other builds of the program `client` for the first two clients. An empty path uses the one in `programs`.
  std::array<std::filesystem::path, 2> clients;
  std::filesystem::path content;
  std::filesystem::path work;  // logs, dumps and the recorded battle
  int32_t players = 2;
  std::string map;              // "meadow" or "ruins"; empty for the first
  std::optional<int32_t> bots;  // in addition to the players; empty for the stage's default
  int32_t seconds = 30;
  int32_t seed = 1;  // of the random inputs of simulated players and the random faults of `link`
  std::array<int32_t, 2> frameRates = {60, 60};
  std::string transport = "tcp";  // "tcp" or "kcp"
  std::string link;               // simulated network conditions, such as "delay=50,jitter=10,loss=2"
  int32_t cutMs = 0;              // time at which the first client loses its connection; 0 for never
  int32_t awayMs = 3000;          // how long the first client stays disconnected
  int32_t restartMs = 0;          // time at which the first client is killed and restarted; 0 for never
  // Matches that the first client plays before this one. Each entry names the place at which the client
  // leaves (see kPlacesToLeave). At "result" it first loses and restores its connection. Only "preview" is no
  // match: the client closes a lobby page while the page's fighter is loading.
  std::vector<std::string> before;
  int32_t lateMs = 0;    // asset bundles open late by up to this time, so that they load in random order
  bool hostile = false;  // adds a client that sends invalid messages
  bool plain = false;    // sends messages as JSON texts, without schemas
  bool draws = false;    // dumps also tell which code made each random draw, which is slow
  bool show = false;     // the first client opens a window, or saves pictures without a display
  // Ends the match while a fighter's move shows a scripted camera instead of the game's.
  bool lastBlow = false;
  // Plays a stage that shows entrances, a dialogue and a cutscene. The first client checks that its player
  // can move on return, if it is cut off or restarted.
  bool story = false;
  // Display modes, assigned to the clients in turn: "whole" for everything, "poor" with parts missing,
  // "failing" with scripts that throw on every message, "none" for nothing. The match must be the same for
  // all.
  std::vector<std::string> displays;
  bool replay = true;      // replays the recorded battle afterwards, without a server
  bool automatic = false;  // scripts play even if a window is open

  // Draws map, network and frame rates from the seed.
  void Vary();
  // Whether a person may play in the first client's window; the other clients then join any number of
  // matches.
  bool HasCompany() const;
  int32_t CountPlayers() const { return players + (hostile ? 1 : 0); }
  // Arguments that describe the battle to all clients.
  std::vector<std::string> GetBattle() const;
  // The options as command line arguments, without content and folders.
  std::string ToString() const;
};

// Runs the match and prints its course. True when every tick was equal in all clients.
bool RunMatch(const MatchOptions& options);

}  // namespace app

// The options of the program `match`. The table in MatchOptions.cpp holds each one once: for the command
// line and for repeating a match.
#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <vector>

namespace matches {

constexpr int32_t kMostPlayers = 10;

struct MatchOptions {
  std::filesystem::path programs;  // folder with the programs `client` and `game_server`
  // Other builds of the program `client` for the first two clients. An empty path uses the one in `programs`.
  std::array<std::filesystem::path, 2> clients;
  std::filesystem::path content;
  std::filesystem::path work;  // logs, dumps and the recorded battle
  int32_t players = 2;
  std::string map;         // "meadow" or "ruins"; empty for the first
  int32_t addedBots = -1;  // in addition to the players; -1 for the stage's default
  int32_t seconds = 30;
  int32_t seed = 1;  // of the random inputs of simulated players and the random faults of `link`
  std::array<int32_t, 2> frameRates = {60, 60};
  std::string transport = "tcp";  // "tcp" or "kcp"
  std::string link;               // simulated network conditions, such as "delay=50,jitter=10,loss=2"
  int32_t cutMs = 0;              // time at which the first client loses its connection; 0 for never
  int32_t awayMs = 3000;          // how long the first client stays disconnected
  int32_t restartMs = 0;          // time at which the first client is killed and restarted; 0 for never
  // Matches that the first client plays before this one. Each entry names the place at which the client
  // leaves. At "result" it first loses and restores its connection. Only "preview" is no match: the client
  // closes a lobby page while the page's fighter is loading.
  std::vector<std::string> before;
  int32_t waitMs = 0;    // the last client starts so much later, while the others wait for it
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
  bool changes = false;  // simulated players only tap for strikes and weapon changes, close together
  bool trouble = false;  // blows, new weapons, a box and locks come between a press and its release
  // Display modes, assigned to the clients in turn: "whole" for everything, "poor" with parts missing,
  // "failing" with scripts that throw on every message, "none" for nothing. The match must be the same for
  // all.
  std::vector<std::string> displays;
  bool replay = true;      // replays the recorded battle afterwards, without a server
  bool automatic = false;  // scripts play even if a window is open

  // A series of matches, see MatchSeries.h and BotMatches.h.
  std::array<int32_t, 2> seeds = {0, -1};  // of the first and the last match; an empty range plays one match
  int32_t jobs = 4;                        // matches at the same time
  int32_t botMatches = 0;                  // plays so many matches of bots instead

  // Reads the program's arguments; throws an error that names the faulty one.
  static MatchOptions Read(std::span<const std::string> arguments);
  // Of all options. MatchHelp.h describes them.
  static std::vector<std::string> GetNames();
  // The arguments that `Read` needs for the same options.
  std::vector<std::string> GetArguments() const;
  // The options that differ from the defaults, as on the command line, without content and folders.
  std::string ToString() const;

  // Draws map, network and frame rates from the seed.
  void Vary();
  // Whether a person may play in the first client's window; the other clients then join any number of
  // matches.
  bool HasCompany() const;
  int32_t CountPlayers() const { return players + (hostile ? 1 : 0); }
  // How long a client can't report ticks because it waits for the last one or has lost its connection.
  std::chrono::milliseconds GetOutage() const {
    return std::chrono::milliseconds(waitMs + (cutMs > 0 ? awayMs : 0));
  }
};

}  // namespace matches

// The servers of a match, and the application that its clients start with.
#pragma once

#include <optional>
#include <string>

#include "matches/MatchOptions.h"
#include "matches/Process.h"

namespace matches {

class MatchServers {
 public:
  // Starts the game server and the patch server; returns when both can be reached.
  explicit MatchServers(const MatchOptions& options);
  // Starts the client that sends what no other would.
  void StartHostileClient();

  const std::string& GetAddress() const { return address_; }  // of the game server: "127.0.0.1:1234"
  // The application's folder. It holds no content: clients download all of it as an update.
  std::filesystem::path GetApplication() const;

  // Deletes what an earlier match has left in the work folder, and only that: the folder may contain the
  // user's own files.
  static void DeleteOldFiles(const MatchOptions& options);

 private:
  // Reads a file of the folder "config". Throws if the content has none of this name.
  std::string ReadConfig(const std::string& name) const;
  // Writes parts of the content to files for the game server: the message schemas, and the table "commands",
  // which lists what the server may let appear in battles.
  void UnpackForServer() const;
  void ShipApplication(const std::string& configServer) const;
  // The name of the battle that clients with this content enter, as in the sample's Connection.lua. Needs the
  // table "gameVersion".
  std::string GetBattleName() const;

  const MatchOptions& options_;
  std::string schemas_;  // folder with the message schemas; empty with `MatchOptions::plain`
  std::string address_;
  std::optional<Process> server_, patchServer_, hostile_;
};

}  // namespace matches

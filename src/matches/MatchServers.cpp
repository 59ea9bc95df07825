/*
 * Sets up the work folder of a match and starts its servers. The order in the constructor matters:
 * the schemas and commands are unpacked before the game server that reads them starts, the content
 * is copied and published before the patch server gets its folder, and the application comes last
 * because it contains the patch server's address. ReadAddress learns each address from what the
 * server prints. The options are held by reference, so they must outlive the object.
 */
#include "matches/MatchServers.h"

#include <sstream>
#include <stdexcept>

#include "VTPackSystem/AssetBundle.h"
#include "VTPackSystem/CSVParser.h"
#include "VTPackSystem/ConfigHolder.h"
#include "core/JsonAccess.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "launcher/publish/Publish.h"

namespace matches {
namespace {

constexpr const char* kShipped = "shipped";
constexpr const char* kServed = "served";
constexpr const char* kForServer = "for_server";
constexpr const char* kCommands = "commands";

// Waits for the server's first line, such as "tcp 1234 kcp 1235" or "http ADDRESS", and returns the address.
std::string ReadAddress(Process& server, std::string_view kind) {
  // At most 100 reads of up to 100 ms each, so about ten seconds; a server that closes its output
  // ends the wait at once.
  for (int i = 0; i < 100 && !server.IsSilent(); ++i) {
    for (const std::string& line : server.Read(100)) {
      std::istringstream words(line);
      // Words are taken in pairs: for the kind "kcp", the line "tcp 1234 kcp 1235" first gives tcp
      // and 1234, which don't match, then kcp and 1235, so "1235" is returned.
      for (std::string word, address; words >> word >> address;) {
        if (word == kind) return address;
      }
    }
  }
  throw std::runtime_error("a server does not start; its output is in the work folder");
}

}  // namespace

void MatchServers::DeleteOldFiles(const MatchOptions& options) {
  // The copies made by the constructor don't overwrite, so files left in these folders would make
  // it throw. Names that don't exist are skipped without an error.
  for (const char* const made : {"server.txt", "patch_server.txt", kShipped, kServed, kForServer})
    std::filesystem::remove_all(options.work / made);
}

MatchServers::MatchServers(const MatchOptions& options) : options_(options) {
  UnpackForServer();
  const std::filesystem::path unpacked = options.work / kForServer, served = options.work / kServed;
  std::vector<std::string> settings = {"--commands", (unpacked / kCommands).string()};
  if (!options.plain) {
    schemas_ = unpacked.string();
    settings.insert(settings.end(), {"--protos", schemas_});
  }
  if (!options.link.empty()) settings.insert(settings.end(), {"--link", options.link});
  const std::map<std::string, std::string> environment;
  server_.emplace(options.programs / "game_server", settings, environment, options.work / "server.txt");
  // The game server prints only a port for each transport, so the host is added here; the patch
  // server's address is used as printed.
  address_ = "127.0.0.1:" + ReadAddress(*server_, options.transport);

  std::filesystem::copy(options.content, served, std::filesystem::copy_options::recursive);
  launcher::Publish(served, {});
  patchServer_.emplace(options.programs / "patch_server", std::vector{served.string()}, environment,
                       options.work / "patch_server.txt");
  ShipApplication(ReadAddress(*patchServer_, "http"));
}

std::string MatchServers::ReadConfig(const std::string& name) const {
  const auto bundle = VTPackSystem::AssetBundle::Open(options_.content / "android/config/config.ab");
  const auto* const entry = bundle->Find("config/" + name, engine::ContentKind::Text);
  if (!entry) throw std::runtime_error("the content has no " + name);
  return VTPackSystem::ConfigHolder::Scramble(bundle->Read(*entry));
}

void MatchServers::UnpackForServer() const {
  for (const char* const name : {"proto.clientProtos", "proto.serverProtos", "proto.dictionary", kCommands})
    engine::WriteFile(options_.work / kForServer / name, ReadConfig(name));
}

std::filesystem::path MatchServers::GetApplication() const {
  return options_.work / kShipped;
}

void MatchServers::ShipApplication(const std::string& configServer) const {
  const std::filesystem::path shipped = GetApplication();
  std::filesystem::create_directories(shipped);
  std::filesystem::copy_file(options_.content / "builtin.ab", shipped / "builtin.ab");
  launcher::Publish(shipped, {.TimeStamp = "1"});
  // Written after Publish, so the published folder doesn't yet contain this file. The address of
  // the patch server takes the place of {0}.
  engine::WriteFile(
      shipped / "app.dat",
      engine::Format(
          "channelID: TEST0001\nsdkID: 10000\nbuildChannel: android_Sample\nrequestChannelAPIUrl: true\n"
          "channelAPIUrls: [\"{0}\"]\ndefaultLang: en\nlanguages: [en]\n",
          configServer));
}

std::string MatchServers::GetBattleName() const {
  const engine::Json rows = VTPackSystem::CSVParser::ParseInJson(ReadConfig("gameVersion"));
  // The first row decides: if its "full" is 1.2.3, the battle is "sample 1.2.3".
  return "sample " + CommonExtern::GetString(rows[size_t{0}], "full");
}

void MatchServers::StartHostileClient() {
  const std::string players = std::to_string(options_.CountPlayers());
  // The arguments are told apart by position, so the schema folder is passed even when it is
  // empty. Needs the address that the constructor has set.
  hostile_.emplace(options_.programs / "hostile_client",
                   std::vector{address_, options_.transport, schemas_, GetBattleName(), players, players,
                               std::to_string(options_.seed)},
                   std::map<std::string, std::string>(), options_.work / "hostile.txt");
}

}  // namespace matches

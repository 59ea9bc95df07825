// The stand-in game server as a program; see GameServer.h.
#include <cstdio>
#include <fstream>
#include <sstream>

#include "engine/base/Log.h"
#include "net/messages/ProtoManager.h"
#include "tests/support/GameServer.h"
#include "tests/support/Interrupt.h"

namespace {

constexpr const char* kUsage = R"(usage: game_server [OPTION...]

Serves game clients on the loopback address until it is interrupted. The first line
that it prints names its ports.

  --tcp PORT, --kcp PORT, --socketio PORT   0, the default, lets the system choose
  --heartbeat SECONDS                       between the clients' signs of life
  --protos FOLDER                           with proto.clientProtos, proto.serverProtos
                                            and proto.dictionary
  --commands FILE                           what may appear at the command points of battles
  --cipher KEY                              clients encipher with rc4 and this key
  --link [N:]CONDITION,...                  of all connections, or of the N-th:
                                            delay=MS jitter=MS loss=% reorder=% cut=MS
)";

engine::Json ReadJson(const std::string& path) {
  const std::ifstream file(path);
  if (!file) throw std::runtime_error("cannot read " + path);
  std::ostringstream text;
  text << file.rdbuf();
  return engine::Json::Parse(text.str());
}

struct Settings {
  game_server::GameServer::Options options;
  std::vector<std::pair<int, game_server::LinkConditions>> links;
};

void SetLink(Settings& settings, std::string_view value) {
  const size_t colon = value.find(':');
  if (colon == std::string_view::npos) {
    settings.options.link = game_server::LinkConditions::Parse(value);
  } else {
    settings.links.emplace_back(engine::ParseInt32(value.substr(0, colon)),
                                game_server::LinkConditions::Parse(value.substr(colon + 1)));
  }
}

Settings Read(std::span<char* const> arguments) {
  Settings settings;
  auto& options = settings.options;
  for (size_t i = 0; i < arguments.size(); i += 2) {
    const std::string name = arguments[i];
    if (i + 1 == arguments.size()) throw std::invalid_argument(name + " needs a value");
    const std::string value = arguments[i + 1];
    const auto port = [&] {
      const int32_t number = engine::ParseInt32(value);
      if (number < 0 || number > UINT16_MAX) throw std::out_of_range("no such port: " + value);
      return static_cast<uint16_t>(number);
    };
    if (name == "--tcp") {
      options.tcpPort = port();
    } else if (name == "--kcp") {
      options.kcpPort = port();
    } else if (name == "--socketio") {
      options.socketIoPort = port();
    } else if (name == "--heartbeat") {
      options.heartbeatSeconds = engine::ParseInt32(value);
    } else if (name == "--cipher") {
      options.encryptType = "rc4";
      options.encryptKeys.assign(value.begin(), value.end());
    } else if (name == "--link") {
      SetLink(settings, value);
    } else if (name == "--commands") {
      options.commands = ReadJson(value);
    } else if (name == "--protos") {
      using PomeloNet::ProtoManager;
      ProtoManager::LoadProtos(
          [&](std::string_view file) { return ReadJson(value + "/" + std::string(file)); });
      options.clientProtos = ProtoManager::clientProtos;
      options.serverProtos = ProtoManager::serverProtos;
      options.dict = ProtoManager::dict;
    } else {
      throw std::invalid_argument("unknown option " + name);
    }
  }
  return settings;
}

}  // namespace

int main(int count, char** arguments) {
  const game_server::Interrupt interrupt;
  try {
    const Settings settings = Read({arguments + 1, static_cast<size_t>(count - 1)});
    game_server::GameServer server(settings.options);
    for (const auto& [connection, conditions] : settings.links) server.SetLink(connection, conditions);
    std::printf("tcp %d kcp %d socketio %d\n", server.GetTcpPort(), server.GetKcpPort(),
                server.GetSocketIoPort());
    std::fflush(stdout);
    interrupt.Await();
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n\n%s", error.what(), kUsage);
    return 2;
  }
}

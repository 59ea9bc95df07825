// A client that takes part in a battle and sends messages that no real client would send, until it is
// stopped. The battle must continue for the others, and stay the same on all their devices.
#include <cstdio>
#include <random>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "net/messages/ProtoManager.h"
#include "tests/support/ConnectedGame.h"

namespace {

using engine::Json;

constexpr const char* kUsage = R"(usage: hostile_client ADDRESS TRANSPORT PROTOS BATTLE PLAYERS PLAYER SEED

PROTOS is the folder that the game server reads; empty, messages travel as JSON texts.
BATTLE is the name of the battle,
PLAYERS how many it waits for, PLAYER the number of this one.
)";
constexpr const char* kPrefix = "replicator.replicationHandler.";
constexpr int32_t kChanges = -1;

class Cheat {
 public:
  // Schemas don't let everything through. KCP is too slow for the longest texts: the clients would give up
  // the connection before the frame has arrived.
  Cheat(int32_t player, uint32_t seed, bool hasSchemas, PomeloNet::NetworkProtocol protocol)
      : player_(player),
        hasSchemas_(hasSchemas),
        longest_(protocol == PomeloNet::NetworkProtocol::Kcp ? 500'000 : 12'000'000),
        random_(seed) {}

  // The inputs of one upload.
  Json Draw() {
    Json inputs = Json::Array();
    const auto add = [&](Json input) { inputs.Elements().Add(std::move(input)); };
    if (!hasSchemas_ && uploads_ % 4 == 3) add(Unreadable(uploads_ / 4 % 7));
    if (uploads_ % 2 == 0) Forge(uploads_ / 2 % 5, inputs.Elements());
    switch (Pick(9)) {
      case 0:
        for (int32_t i = Pick(300); i > 0; --i) add(Key());
        break;
      case 1:  // the charge's own events, and the sample's for opening boxes
        add(Event(Pick(2) + 10001, {{"dirX", Number()}, {"dirZ", Number()}}));
        add(Event(101, {{"weaponID", Number()}, {"networkID", Number()}}));
        break;
      case 2:
        add(Event(Pick(20000) - 10000, {{Noise(20), Noise(100)}}));
        break;
      case 3:
        if (uploads_ % 40 == 0) add(Event(101, {{"weaponID", std::string(longest_, 'x')}}));
        break;
      case 4: {  // more than anybody awaits
        std::vector<std::pair<std::string, Json>> many;
        for (int32_t i = 0; i < 500; ++i) {
          const std::string id = std::to_string(player_) + "," + std::to_string(uploads_) + ",";
          many.emplace_back("message:" + id + std::to_string(i) + ",", Message());
        }
        add(Event(kChanges, many));
        break;
      }
      default:
        add(Event(kChanges, {{Change(), Values()}, {Change(), Values()}, {Change(), Values()}}));
        add(Key());
    }
    ++uploads_;
    return inputs;
  }

 private:
  int32_t Pick(int32_t count) { return static_cast<int32_t>(random_() % static_cast<uint32_t>(count)); }
  int32_t Number() {
    const int32_t numbers[] = {0, 1, -1, 7071, -10000, 1 << 30, INT32_MAX, INT32_MIN, Pick(12000)};
    return numbers[Pick(std::size(numbers))];
  }
  std::string Noise(int32_t length) {
    std::string text;
    for (int32_t i = Pick(length); i >= 0; --i) text += static_cast<char>(' ' + Pick(95));
    return text;
  }
  Json Key() {
    return Json::Object({{"key", Pick(8) - 1},
                         {"state", Pick(5) - 1},
                         {"dirX", Number()},
                         {"dirZ", Number()},
                         {"storageValue", Number()}});
  }
  static Json Event(int32_t id, const std::vector<std::pair<std::string, Json>>& params) {
    Json list = Json::Array();
    for (const auto& [name, value] : params) {
      list.Elements().Add(Json::Object({{"name", name}, {"value", value.ToText()}, {"valueType", "String"}}));
    }
    return Json::Object({{"eventID", id}, {"eventParams", std::move(list)}});
  }

  // Adds changes that stopped matches or made them crawl before clients refused them. They come in turn, so
  // that even a short match sees each kind.
  void Forge(int32_t kind, engine::JsonArray& inputs) {
    std::vector<std::pair<std::string, Json>> forged;
    const std::string turn = std::to_string(uploads_);
    if (kind == 0) {  // one answer under many keys
      for (const char* const number : {"1", "01", "+1", " 1"})
        forged.emplace_back("command:" + std::string(number) + ",Wolves", Wolves());
    }
    if (kind == 1) {  // answers to nothing
      for (int32_t i = 0; i < 4; ++i)
        forged.emplace_back("command:" + std::to_string(-100 - 4 * uploads_ - i) + ",Wolves", Wolves());
    }
    if (kind == 2) {  // the end of a transfer, again and again; events that can't have happened
      for (int32_t number = 1; number < 4; ++number)
        forged.emplace_back("transfer:" + std::to_string(number) + ",0," + turn, "{}");
      forged.emplace_back("sceneEvent:0,1,", R"({"condition":0,"occasions":2147483647,"passes":false})");
    }
    if (kind == 3) {
      forged.emplace_back("command:-1,Wolves", Json::Object({{"answer", std::string(40000, '[')}}).Write());
    }
    if (kind == 4) {  // changes that each search the stage
      for (int32_t event = 0; event < 30; ++event) {
        std::vector<std::pair<std::string, Json>> searches;
        for (int32_t i = 0; i < 63; ++i)
          searches.emplace_back("transfer:" + std::to_string(100 * event + i) + ",0,", "{}");
        inputs.Add(Event(kChanges, searches));
      }
    }
    if (!forged.empty()) inputs.Add(Event(kChanges, forged));
  }
  static std::string Wolves() {
    std::string wolves;
    for (int32_t i = 0; i < 190; ++i)
      wolves += std::string(i > 0 ? "," : "") + R"({"monsterID":1,"level":1,"faction":9})";
    return Json::Object({{"answer", R"({"commandType":1,"monsterData":{"monsterInfos":[)" + wolves + "]}}"}})
        .Write();
  }

  // What a client can't read, or only at the cost of far more memory. The server passes it on unread.
  static std::string Unreadable(int32_t kind) {
    std::string params;
    if (kind == 0) params = R"([{"name":"weaponID","value":"\ud83d","valueType":"String"}])";
    if (kind == 1) params = std::string(300, '[') + std::string(300, ']');
    if (kind == 2) {
      params = "[0";
      for (int32_t i = 0; i < 260'000; ++i) params += ",0";
      params += "]";
    }
    if (kind == 3) {
      params = R"([{"name":"","value":""})";
      for (int32_t i = 0; i < 90'000; ++i) params += R"(,{"name":"","value":""})";
      params += "]";
    }
    if (kind > 3) {
      const std::string numbers[] = {"0e999", "-0.0e400", "1" + std::string(310, '0') + "e-300"};
      params = R"([{"name":"weaponID","value":)" + numbers[kind - 4] + "}]";
    }
    return R"(unread:{"eventID":101,"eventParams":)" + params + "}";
  }

  std::string Id() {
    std::string id;
    for (int32_t i = Pick(3); i >= 0; --i) id += std::to_string(Pick(4) ? Pick(6) : Number()) + ",";
    return id;
  }
  std::string Change() {
    const char* kinds[] = {"command",  "node",       "cutscene",    "stageTime", "message",
                           "transfer", "sceneEvent", "stageEffect", "nothing"};
    const char* names[] = {"", "Wolves", "Apples", "Cakes", "Honey"};
    const std::string id = Pick(3) ? Id() : std::to_string(player_) + "," + Id();
    return std::string(kinds[Pick(2) ? 0 : Pick(std::size(kinds))]) + ":" + id + names[Pick(5)];
  }
  std::string Message() {
    return Json::Object({{"type", "TransferCommand"}, {"message", Noise(30)}}).Write();
  }
  std::string Values() {
    if (Pick(5) == 0) return Noise(100);
    if (Pick(5) == 0) return std::string(20000, '[');
    const Json infos = Json::Array();
    const int32_t count = Pick(4) ? Pick(5) : 1000;
    for (int32_t i = 0; i < count; ++i) {
      infos.Elements().Add(Json::Object({{"monsterID", Pick(4) ? 1 : Number()},
                                         {"networkID", Number()},
                                         {"level", Pick(4) ? 1 : Number()},
                                         {"faction", Number()}}));
    }
    const Json answer = Json::Object({{"handlerID", Noise(5)},
                                      {"commandType", Pick(7)},
                                      {"repeatable", Pick(2)},
                                      {"monsterData", Json::Object({{"monsterInfos", infos}})},
                                      {"foodData", Json::Object({{"foodInfos", Noise(5)}})}});
    return Json::Object({{"answer", Pick(5) ? answer.Write() : Noise(50)},
                         {"condition", Number()},
                         {"passes", true},
                         {"name", Noise(5)},
                         {"type", "TransferCommand"},
                         {"message", Noise(30)}})
        .Write();
  }

  const int32_t player_;
  const bool hasSchemas_;
  const size_t longest_;
  std::mt19937 random_;
  int32_t uploads_ = 0;
};

void Play(const std::vector<std::string>& arguments) {
  using PomeloNet::NetworkProtocol;
  const std::string& protos = arguments[2];
  if (!protos.empty()) {
    PomeloNet::ProtoManager::LoadProtos([&](std::string_view file) {
      return Json::Parse(engine::ReadFile(protos + "/" + std::string(file)));
    });
  }
  game_server::ConnectedGame player;
  auto& manager = player.manager;
  int32_t code = 0;
  const auto protocol = arguments[1] == "kcp" ? NetworkProtocol::Kcp : NetworkProtocol::Tcp;
  const auto client =
      manager.NewClient(arguments[0], protocol, game_server::Script([&](int32_t result) { code = result; }));
  player.Until([&] { return code != 0; });
  manager.InitProtos(client, false);
  manager.SetMainClient(client);
  bool ready = false;
  manager.Connect(client, game_server::Script([&](const Json&) { ready = true; }));
  player.Until([&] { return ready; });

  int32_t guid = 0;
  manager.Request(
      client, std::string(kPrefix) + "enter",
      Json::Object(
          {{"battle", arguments[3]}, {"players", engine::ParseInt32(arguments[4])}, {"clientGuid", 0}}),
      [&](const Json& answer, int32_t) { guid = answer["clientGuid"].ToInt32(); });
  bool begun = false;
  manager.RegisterNetEvent(client, "onCharStateChange", [&](const Json&, int32_t) { begun = true; });
  while (!begun) player.Frame();
  if (guid == 0) throw std::runtime_error("the battle lets nobody in");

  const int32_t number = engine::ParseInt32(arguments[5]);
  Cheat cheat(number, static_cast<uint32_t>(engine::ParseInt32(arguments[6])), !protos.empty(), protocol);
  bool isOver = false;
  manager.RegisterNetEvent(client, "disconnect", [&](const Json&, int32_t) { isOver = true; });
  while (!isOver) {
    manager.Notify(
        client, std::string(kPrefix) + "uploadCharState",
        Json::Object({{"clientGuid", guid}, {"playerID", number}, {"frameID", 0}, {"inputs", cheat.Draw()}}));
    for (int32_t i = 0; i < 30; ++i) player.Frame();
  }
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 8) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  try {
    Play({arguments + 1, arguments + count});
    return 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "error: %s\n", error.what());
    return 1;
  }
}

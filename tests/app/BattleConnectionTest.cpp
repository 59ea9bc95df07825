/*
 * Runs one lockstep battle against a local game server through two connections in the same
 * process, once over TCP and once over KCP. Inputs leave either through the driver or as raw
 * uploads on the second connection, and the server sends them back as numbered frames, which that
 * second connection stores. Midway the first connection is dropped and rejoins with its old guid.
 * At the end, the charges that the battle applied must equal those in the stored frames, in order.
 * The frame handler therefore has to be registered before anyone enters.
 */
#include "app/BattleConnection.h"

#include "core/MessengerEvents.h"
#include "tests/lockstep/TestBattle.h"
#include "tests/support/ConnectedGame.h"

namespace app {
namespace {

using battle::battleValues;
using battle::LFloat;
using battle::LockstepManager;
using battle::LVector3;
using engine::Json;
using game_server::GameServer;
using game_server::LinkConditions;
using net::PomeloClientManager;
using PomeloNet::NetworkProtocol;

constexpr const char* kEnter = "replicator.replicationHandler.enter";
constexpr const char* kUpload = "replicator.replicationHandler.uploadCharState";

// Two players. The first one simulates the battle; the other one only sends inputs and records the frames
// that it receives.
class BattleConnectionTest : public testing::TestWithParam<NetworkProtocol> {
 protected:
  BattleConnectionTest() {
    // These values are global, and the test sets reConnectRoom, so without the reset the KCP run
    // would begin as a reconnect.
    battleValues = {};
    battleValues.selfPlayerID = 1;
    engine::Registry::Add<LockstepManager>();
    driver = &player.world.CreateObject("Lockstep").AddComponent<LockstepManager>();
    collision::VTPhysicsManager::New();
    ConnectBattles(player.manager);
    driver->RegisterFrameReceiver();
  }
  ~BattleConnectionTest() override {
    player.world.DestroyNow(*driver);
    core::Messenger::Cleanup();
  }

  PomeloClientManager::Client Connect() {
    return player.Connect(GetParam(),
                          GetParam() == NetworkProtocol::Tcp ? server.GetTcpPort() : server.GetKcpPort());
  }
  // A newcomer passes 0, a returning client its old guid. Here 0 also means that no answer has
  // come yet.
  int32_t Enter(const PomeloClientManager::Client& client, int32_t clientGuid = 0) {
    const Json body = Json::Object({{"battle", "arena"}, {"players", 2}, {"clientGuid", clientGuid}});
    int32_t guid = 0;
    player.manager.Request(client, kEnter, body,
                           [&](const Json& answer, int32_t) { guid = answer["clientGuid"].ToInt32(); });
    EXPECT_TRUE(player.Until([&] { return guid != 0; }));
    return guid;
  }
  void Play(const PomeloClientManager::Client& client, int32_t guid) {
    player.manager.SetReplicatorClient(client, guid);
    player.manager.SetMainClient(other);
    core::Messenger::Broadcast(MessengerEvents::ON_STAGE_START);
  }
  void Reach(int32_t frame) {
    EXPECT_TRUE(player.Until([&] { return driver->frameID >= frame; })) << driver->frameID;
  }
  // The charges that the frames up to the driver's carry.
  std::vector<int64_t> GetCharges() {
    // A frame's index is its number, which the handler in the test checks. With frameID 3 this
    // reads frames 0 to 2. The at() throws if the other player has received fewer, so wait for
    // them first.
    std::vector<int64_t> charges;
    for (int32_t i = 0; i < driver->frameID; ++i) {
      for (const Json& entry : frames.at(static_cast<size_t>(i))["playerInputs"].Elements()) {
        for (const Json& input : entry["inputs"].Elements())
          charges.push_back(input["storageValue"].ToInt64());
      }
    }
    return charges;
  }

  // Declared before the player, so it is destroyed after the player's connections.
  GameServer server;
  game_server::ConnectedGame player;
  battle::TestBattle battle;
  engine::Ref<LockstepManager> driver;
  PomeloClientManager::Client other;
  std::vector<Json> frames;  // as the other player got them, without the start signal
};

TEST_P(BattleConnectionTest, PlaysAndComesBackAfterALostConnection) {
  if (GetParam() == NetworkProtocol::Kcp) server.SetLink(LinkConditions::Parse("loss=10,delay=20,jitter=10"));
  other = Connect();
  player.manager.RegisterNetEvent(other, "onCharStateChange", [this](const Json& frame, int32_t) {
    if (frame["frameID"].ToInt32() < 0) return;
    EXPECT_EQ(frame["frameID"].ToInt32(), static_cast<int32_t>(frames.size()));
    frames.push_back(frame);
  });
  const int32_t otherGuid = Enter(other);
  const auto upload = [&](int32_t playerID, int64_t charge) {
    const Json input = Json::Object({{"key", 0}, {"state", 1}, {"storageValue", charge}});
    player.manager.Notify(other, kUpload,
                          Json::Object({{"clientGuid", otherGuid},
                                        {"playerID", playerID},
                                        {"frameID", driver->frameID},
                                        {"inputs", Json::Array({input})}}));
  };
  // Gives each player one input: press(5) yields 5 from the driver and 1005 from the other
  // connection.
  const auto press = [&](int64_t charge) {
    driver->AddInput(battle::BattleKeyType::Attack, battle::BattleKeyState::KeyDown, LVector3::zero,
                     LFloat::FromRaw(charge));
    upload(2, charge + 1000);
  };

  const auto first = Connect();
  // The guid isn't known before Enter answers; Play sets the real one.
  player.manager.SetReplicatorClient(first, 0);
  const int32_t guid = Enter(first);
  Play(first, guid);
  for (int32_t i = 1; i <= 5; ++i) {
    press(i);
    // The server accepts a client's inputs only for its own player.
    upload(1, 5000);
    Reach(4 * i);
  }
  EXPECT_TRUE(player.Until([&] { return driver->GetPingTime() > 0 || battle.applied.size() >= 10; }));

  player.manager.Disconnect(first);
  // The driver has no connection now, so the final list demands 1100 but leaves 100 open.
  press(100);
  const size_t lost = frames.size();
  EXPECT_TRUE(player.Until([&] { return frames.size() > lost + 10; }));
  const auto second = Connect();
  EXPECT_EQ(Enter(second, guid), guid);
  battleValues.reConnectRoom = true;
  Play(second, guid);
  EXPECT_TRUE(player.Until([&] { return driver->GetState() == LockstepManager::State::NormalPlay; }));
  press(200);
  Reach(driver->frameID + 15);

  EXPECT_TRUE(player.Until([&] { return frames.size() >= static_cast<size_t>(driver->frameID); }));
  // Compares order and number too, so a charge that the catching up loses or applies twice fails
  // here.
  EXPECT_EQ(battle.applied, GetCharges());
  EXPECT_THAT(battle.applied, testing::IsSupersetOf({1, 1001, 5, 1005, 1100, 200, 1200}));
  EXPECT_THAT(battle.applied, testing::Not(testing::Contains(5000)));
}
INSTANTIATE_TEST_SUITE_P(Over, BattleConnectionTest,
                         testing::Values(NetworkProtocol::Tcp, NetworkProtocol::Kcp),
                         [](const auto& test) { return test.param == NetworkProtocol::Tcp ? "Tcp" : "Kcp"; });

}  // namespace
}  // namespace app

// The sample's script Connection.lua, which joins matches and reports lost connections.
#include <atomic>

#include <gtest/gtest.h>

#include "app/GameStart.h"
#include "engine/Preferences.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/lua/LuaState.h"
#include "launcher/identity/GameConfig.h"
#include "lockstep/loop/LockstepManager.h"
#include "net/messages/ProtoManager.h"
#include "tests/app/TestSettings.h"
#include "tests/support/ConnectedGame.h"
#include "tests/support/TestFolder.h"

namespace app {
namespace {

using game_server::GameServer;

// Runs Connection.lua against a real server on this machine. The script's callbacks append words
// to `said`, and the tests wait for the words they expect.
class SampleConnectionTest : public testing::Test {
 protected:
  // The order matters: `Serve` copies the tables that `LoadProtos` has filled, the launch settings
  // need the port of the running server, and the script starts after both. `Join` comes last, so a
  // test begins while the first match is still being joined.
  SampleConnectionTest() {
    RegisterTypes();
    player.world.CreateObject("Lockstep").AddComponent<battle::LockstepManager>();
    PomeloNet::ProtoManager::LoadProtos([](std::string_view table) {
      // Keeps what follows the first dot, so "a.b" becomes "b". Without a dot `find` gives npos,
      // npos + 1 is 0, and the whole name stays.
      const std::string file(table.substr(table.find('.') + 1));
      return engine::Json::Parse(engine::ReadFile("sample/config/proto/" + file + ".json"));
    });
    Serve();
    // The first `Serve` passes port 0, which leaves the choice to the system. Keeping the chosen
    // port lets a later server take the same address, which the launch settings go on naming.
    port = server->GetTcpPort();
    launch.emplace(std::vector{"server=127.0.0.1:" + std::to_string(port)});
    StartProgram();
    scripts.DoString("Join()", "=test");
  }
  // The version is static and one test changes it, so it is put back for the tests that follow.
  ~SampleConnectionTest() override { launcher::GameConfig::gameVersion = {}; }

  // Runs the file anew and replaces the global `Connection`, so the locals of the earlier run are
  // left behind. `said` starts empty again.
  void StartProgram() {
    scripts.Get("_G").As<engine::ScriptTable>()->Set(
        "Connection", scripts.DoString(engine::ReadFile("sample/lua/Connection.lua"), "@Connection")[0]);
    scripts.DoString(R"(
      said = ""
      Connection.SetOnlineBattle({name = "duel"})
      Connection.SetBattle({name = "duel"})
      local function Say(word) return function() said = said .. word .. " " end end
      function Join()
        Connection.Join(1, {joined = Say "joined", rejoined = Say "rejoined", lost = Say "lost", found = Say "found",
                            gone = Say "gone"})
      end)",
                     "=test");
  }
  // The program ends without a word to the scripts, and starts again.
  void RestartProgram() {
    // `EndMatch` closes the old connection, as a program that ends would. Putting the stored
    // string back afterwards leaves the device with the match it would still remember.
    scripts.DoString(R"(
      local kept = ScriptFramework.Util.GetString("RunningMatch")
      Connection.EndMatch(true)
      ScriptFramework.Util.SetString("RunningMatch", kept))",
                     "=test");
    StartProgram();
  }

  // `emplace` destroys a server that is still there before it makes the new one, which knows
  // nothing of earlier matches.
  void Serve() {
    GameServer::Options options;
    options.tcpPort = port;
    options.clientProtos = PomeloNet::ProtoManager::clientProtos;
    options.serverProtos = PomeloNet::ProtoManager::serverProtos;
    server.emplace(options);
  }
  std::string Said() { return scripts.DoString("return said", "=test")[0].ToText(); }
  // Waits for enough characters, then compares the whole text, so a wrong word or a timeout shows
  // up as a difference. Emptying `said` afterwards lets the next call see new words alone.
  void Awaits(const std::string& expected) {
    player.Until([&] { return Said().size() >= expected.size(); });
    EXPECT_EQ(Said(), expected);
    scripts.DoString("said = ''", "=test");
  }

  // Number of frames that the server has of the device's match.
  int32_t CountFrames() {
    std::optional<int32_t> count;
    const engine::Json wanted = engine::Json::Object(
        {{"clientGuid", player.manager.GetClientGuid()}, {"frameID", 0}, {"length", 1000}});
    player.manager.Request(player.manager.GetReplicatorClient(), "replicator.replicationHandler.fetchReplay",
                           wanted, [&](const engine::Json& answer, int32_t) {
                             const engine::Json& frames = answer["frames"];
                             count = frames.IsArray() ? static_cast<int32_t>(frames.Elements().Size()) : 0;
                           });
    player.Until([&] { return count.has_value(); });
    return *count;
  }

  // Members are destroyed in reverse: the scripts and the player go before the server, the
  // preferences and the folder they use.
  TestFolder folder;
  engine::Preferences preferences{folder.path / "preferences"};
  engine::ServiceStandIn<engine::Preferences> withPreferences{preferences};
  std::optional<GameServer> server;
  uint16_t port = 0;
  std::optional<TestSettings> launch;
  game_server::ConnectedGame player;
  engine::LuaState scripts;
};

TEST_F(SampleConnectionTest, AMatchGoesOnUntilTheServerHasLostIt) {
  Awaits("joined ");
  // The server keeps running and still has the match, so the player comes back into it.
  server->ForAll([](auto& client) { client.Cut(); });
  Awaits("lost rejoined ");
  // The new server listens on the same port but has no matches, so the same loss now ends in
  // "gone".
  server.reset();
  Serve();
  Awaits("lost gone ");
  // The next one is new to everybody.
  scripts.DoString("Connection.EndMatch(true) Join()", "=test");
  Awaits("joined ");
  // Nobody comes back into a match that is over for him.
  scripts.DoString("Connection.EndMatch(true)", "=test");
  EXPECT_TRUE(player.Until([&] { return server->GetConnections().empty(); }));
  EXPECT_EQ(Said(), "");
}

TEST_F(SampleConnectionTest, ARestartedDeviceReturnsToItsMatch) {
  Awaits("joined ");
  const int32_t guid = player.manager.GetClientGuid();
  RestartProgram();
  scripts.DoString("Join()", "=test");
  Awaits("joined ");
  // The same guid shows that the device came back as the player it was, and not as a new one.
  EXPECT_EQ(player.manager.GetClientGuid(), guid);
  // A match belongs to one version of the game.
  RestartProgram();
  scripts.DoString("GameConfig.gameVersion.full = '9.9' Join()", "=test");
  Awaits("gone ");
  scripts.DoString("Connection.EndMatch(false) Join()", "=test");
  Awaits("joined ");
}

TEST_F(SampleConnectionTest, ANewPlayerNeverEntersAMatchThatHasBegun) {
  Awaits("joined ");
  constexpr int32_t kLater = 10;
  // The old match must be clearly longer than `kLater`, or the comparison at the end couldn't tell
  // it from a new one.
  EXPECT_TRUE(player.Until([&] { return CountFrames() > kLater; }));
  // Without the preference the device is unknown to the server.
  scripts.DoString("Connection.EndMatch(true)", "=test");
  StartProgram();
  scripts.DoString("Join()", "=test");
  Awaits("joined ");
  EXPECT_LT(CountFrames(), kLater);
}

// Otherwise the next person would be sent into a match against nobody.
TEST_F(SampleConnectionTest, WhoLeavesWhileConnectingEntersNoMatch) {
  Awaits("joined ");
  scripts.DoString("Connection.EndMatch(true)", "=test");
  ASSERT_TRUE(player.Until([&] { return server->GetConnections().empty(); }));

  std::atomic<int32_t> entered = 0;
  // Counts attempts to enter. The answer 500 doesn't matter as long as the count stays 0.
  server->Handle("replicator.replicationHandler.enter", [&](auto&, const engine::Json&) {
    ++entered;
    return engine::Json::Object({{"code", 500}});
  });
  game_server::LinkConditions slow;
  // The delay keeps the connection unfinished long enough to leave in the middle of it.
  slow.delayMs = 100;
  server->SetLink(slow);
  scripts.DoString("Join()", "=test");
  // A different client object is the sign that `Join` has begun to connect. Leaving before that
  // would test nothing.
  const auto* const before = player.manager.pomeloClient.get();
  ASSERT_TRUE(player.Until([&] { return player.manager.pomeloClient.get() != before; }));
  scripts.DoString("Connection.EndMatch(false)", "=test");
  EXPECT_TRUE(player.Until([&] { return server->GetConnections().empty(); }));
  EXPECT_EQ(entered, 0);
  EXPECT_EQ(Said(), "");
}

}  // namespace
}  // namespace app

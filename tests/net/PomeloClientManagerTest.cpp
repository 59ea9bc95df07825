/*
 * Drives the client manager against a game server that runs inside the test program. The first two
 * tests leave the work to RunStorm and check its counts; the others share a fixture with a server,
 * a player and that player's manager. Ordinary and script callbacks are queued for the player's
 * frames, so a test sees nothing of them until it pumps frames with Until or Settle, while raw
 * callbacks do not wait for a frame. Callbacks mostly note what they got as text in a list, and
 * comparing the whole list shows missing, doubled and misplaced calls alike.
 */
#include "net/PomeloClientManager.h"

#include <gmock/gmock.h>

#include "core/MessengerEvents.h"
#include "engine/base/Log.h"
#include "net/http/HttpHelper.h"
#include "net/messages/ProtoManager.h"
#include "tests/support/ConnectedGame.h"
#include "tests/support/RequestStorm.h"

namespace net {
namespace {

using engine::Json;
using engine::LogCapture;
using game_server::GameServer;
using game_server::LinkConditions;
using game_server::Script;
using PomeloNet::NetworkProtocol;
using testing::ElementsAre;
using testing::IsEmpty;

// Members are destroyed in reverse order, so the player and its connections go before the server
// they talk to. `manager` refers into `player` and has to stay declared after it.
class ManagerTest : public testing::Test {
 protected:
  ManagerTest() {
    // "echo" answers with the body it got. "wait" returns null, which leaves the request
    // unanswered; the tests use it to have requests open when a connection ends.
    server.Handle("echo", [](auto&, const Json& body) { return body; });
    server.Handle("wait", [](auto&, const Json&) { return Json(); });
  }
  PomeloClientManager::Client Connect() { return player.Connect(NetworkProtocol::Tcp, server.GetTcpPort()); }
  // Notes what it is given, as text.
  GameCallback Into(std::vector<std::string>& calls) {
    // The list is held by reference, so it has to outlive every request and handler that was given
    // the callback. A null message is noted as "null", the mark of a request that ended without an
    // answer.
    return [&calls](const Json& message, int32_t) { calls.push_back(message.Write()); };
  }
  // For a request that ends unanswered a script gets {"code":300} where a GameCallback gets null,
  // so the two kinds need different expectations.
  engine::ScriptFunction ScriptInto(std::vector<std::string>& calls) {
    return Script([&calls](const Json& message) { calls.push_back(message.Write()); });
  }
  // All that was queued so far has run, and what that queued as well.
  void Settle() {
    // Tests call this before they claim that nothing more came; a surplus call could otherwise
    // still be waiting in the queue.
    for (int i = 0; i < 3; ++i) player.Frame();
  }

  GameServer server;
  game_server::ConnectedGame player;
  PomeloClientManager& manager = player.manager;
};

TEST(RequestStorm, EveryRequestEndsOnceThoughTheConnectionIsCut) {
  const LogCapture quiet;
  // The filter is global. It is put back to Info after the storm because later tests look for
  // lines of that level.
  engine::Log::SetFilter(engine::LogLevel::Error);
  const auto report = game_server::RunStorm({.seconds = 3, .link = LinkConditions::Parse("cut=700")});
  engine::Log::SetFilter(engine::LogLevel::Info);
  // The storm makes 6000 attempts in 3 seconds, 2000 a second. Each is either sent or not, and
  // each one sent is either answered or failed, so a request that is lost in a cut or ends twice
  // upsets one of these sums.
  EXPECT_EQ(report.sent + report.unsent, 6000);
  EXPECT_EQ(report.answered + report.failed, report.sent);
  EXPECT_EQ(report.wrong, 0);
  EXPECT_EQ(report.open, 0);
  // Proves that the link was really cut during the run; the sums above would also hold on an
  // undisturbed link.
  EXPECT_GT(report.connections, 1);
  EXPECT_GT(report.answered, 0);
}

TEST(RequestStorm, KcpMakesUpForLostAndDisorderedDatagrams) {
  const LogCapture quiet;
  const auto report = game_server::RunStorm({.protocol = NetworkProtocol::Kcp,
                                             .seconds = 2,
                                             .requestsPerSecond = 20,
                                             .link = LinkConditions::Parse("loss=20,delay=50,reorder=10")});
  EXPECT_EQ(report.wrong + report.open, 0);
  // Without this bound a run in which all requests failed would pass, since failures count neither
  // as wrong nor as open.
  EXPECT_GT(report.answered, 10);
}

TEST_F(ManagerTest, ReadsAddresses) {
  // The address is read before NewClient returns, so a bad one throws here without a frame, and
  // debugName shows what was made of a good one.
  const auto connect = [&](const std::string& address) {
    return manager.NewClient(address, NetworkProtocol::Tcp, {})->debugName;
  };
  EXPECT_EQ(connect("127.0.0.1:4010"), "Tcp://127.0.0.1:4010");
  // The brackets keep the colons of an IPv6 address apart from the one before the port; the debug
  // name drops them.
  EXPECT_EQ(connect("[::1]:4010"), "Tcp://::1:4010");
  // 65536 is one more than the largest port, and name:80:90 has two colons without brackets, so
  // its port is ambiguous.
  for (const char* address : {"127.0.0.1", "127.0.0.1:", "127.0.0.1:x", "127.0.0.1:65536", "name:80:90", ""})
    EXPECT_ANY_THROW(connect(address)) << address;
}

TEST_F(ManagerTest, ReportsHowConnectingWent) {
  std::vector<int32_t> codes;
  const auto note = Script([&](int32_t code) { codes.push_back(code); });
  const std::string tcp = "127.0.0.1:" + std::to_string(server.GetTcpPort());
  const std::string socketIo = "127.0.0.1:" + std::to_string(server.GetSocketIoPort());
  const auto good = manager.NewClient(tcp, NetworkProtocol::Tcp, note);
  ASSERT_TRUE(player.Until([&] { return codes.size() == 1; }));
  const auto bad = manager.NewClient("127.0.0.1:1", NetworkProtocol::Tcp, note);
  ASSERT_TRUE(player.Until([&] { return codes.size() == 2; }));
  size_t count = codes.size();
  // The overload without a protocol makes socket.io clients. It reports an address it cannot use
  // as code 400, where the other overload throws.
  for (const std::string& address : {socketIo, std::string("127.0.0.1:1"), std::string()}) {
    manager.SetMainClient(manager.NewClient(address, note));
    ++count;
    // Each attempt is awaited before the next begins, which is what makes the order of the codes
    // certain.
    ASSERT_TRUE(player.Until([&] { return codes.size() == count; }));
  }
  EXPECT_THAT(codes, ElementsAre(200, 400, 200, 400, 400));
}

TEST_F(ManagerTest, EveryClientReportsOnceWhateverScriptsDoWithIt) {
  std::vector<int32_t> codes;
  const auto note = Script([&](int32_t code) { codes.push_back(code); });
  const std::string socketIo = "127.0.0.1:" + std::to_string(server.GetSocketIoPort());
  // Neither installed nor kept.
  manager.NewClient(socketIo, note);
  manager.NewClient("127.0.0.1:1", note);
  manager.NewClient("127.0.0.1:" + std::to_string(server.GetTcpPort()), NetworkProtocol::Tcp, note);
  // The first is replaced while it opens.
  manager.SetMainClient(manager.NewClient(socketIo, note));
  manager.SetMainClient(manager.NewClient(socketIo, note));
  manager.Disconnect(manager.NewClient(socketIo, note));
  ASSERT_TRUE(player.Until([&] { return codes.size() == 6; }));
  // Gives a second report from any of the six clients the frames it would need to show up in the
  // list.
  Settle();
  // The attempts overlap, so only the number of each code is certain: four clients opened and two
  // failed, one of them at port 1.
  EXPECT_THAT(codes, testing::UnorderedElementsAre(200, 400, 200, 200, 200, 400));
}

TEST_F(ManagerTest, AFloodOfPushesStopsNeitherFramesNorFillsTheLog) {
  constexpr size_t kPushes = 10'000;
  const auto tcp = Connect();
  const auto socketIo = manager.NewClient("127.0.0.1:" + std::to_string(server.GetSocketIoPort()), {});
  manager.SetMainClient(socketIo);
  // Both connections must be up before the loop below walks the server's list, or one of them
  // would get no flood.
  ASSERT_TRUE(player.Until([&] { return server.GetConnections().size() == 2 && !socketIo->IsOpening(); }));
  size_t arrived = 0;
  const auto count = Script([&](const Json&) { ++arrived; });
  manager.RegisterNetEvent(tcp, "news", count);
  // Both clients count into the same variable, so the loop need not know which client a connection
  // belongs to; it resets the count before each flood.
  manager.RegisterNetEvent(socketIo, "news", count);
  const LogCapture log;
  const auto begin = std::chrono::steady_clock::now();
  for (const int connection : server.GetConnections()) {
    arrived = 0;
    server.ForOne(connection, [](auto& client) {
      const Json body = Json::Object({{"text", std::string(200, 'x')}});
      for (size_t i = 0; i < kPushes; ++i) client.Push("news", body);
    });
    // No frame runs during this half second, so the pushes pile up and the first frames meet a
    // backlog.
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    size_t most = 0, before = 0;
    ASSERT_TRUE(player.Until([&] {
      // `most` is the largest number of pushes that arrived between two checks. Below 2500 at a
      // time, 10,000 pushes take at least five steps, so the backlog cannot have been handed over
      // in one frame.
      most = std::max(most, arrived - before);
      before = arrived;
      return arrived == kPushes;
    }));
    EXPECT_LT(most, 2'500u);
  }
  // However slow this machine is; the warning may only be missing where it was slow enough to log all.
  const auto seconds = std::chrono::ceil<std::chrono::seconds>(std::chrono::steady_clock::now() - begin);
  size_t logged = 0;
  for (const auto& line : log.Lines()) logged += line.text.size();
  // Allows 1 MiB of log text for each second begun and 2 MiB on top: a run of 1.2 seconds counts
  // as 2 and may log 4 MiB.
  EXPECT_LT(logged, static_cast<size_t>(seconds.count() + 2) << 20);
  // Two floods of 10,000 pushes with 200 characters each make 4,000,000 characters of text alone,
  // so only a log longer than that can have held them all.
  EXPECT_TRUE(log.Contains("There is too much traffic to log all of it") || logged > 2 * kPushes * 200);
  // There is room again for the log of others.
  std::this_thread::sleep_for(std::chrono::seconds(1));
}

TEST_F(ManagerTest, RequestsEndOnceWhateverHappens) {
  std::vector<std::string> unsent, open, script, raw;
  const auto client =
      manager.NewClient("127.0.0.1:" + std::to_string(server.GetTcpPort()), NetworkProtocol::Tcp, {});
  // No frame has run since NewClient, so the client is not connected yet. The request returns
  // false and its callback is dropped without a call, as the check of `unsent` at the end shows.
  EXPECT_FALSE(manager.Request(client, "echo", Json::Object(), Into(unsent)));
  EXPECT_FALSE(manager.Request(PomeloClientManager::Client(), "echo", Json::Object(), Into(unsent)));
  manager.Request(client, "echo", Json::Object(), ScriptInto(unsent));

  const auto connected = Connect();
  manager.Request(connected, "wait", Json::Object(), Into(open));
  manager.Request(connected, "wait", Json::Object(), ScriptInto(script));
  manager.RequestRaw(connected, "wait", Json::Object(), Into(raw));
  // The length of a route is sent as one byte, so 256 characters cannot be expressed. The call
  // throws, and the callback must not be called later either.
  EXPECT_ANY_THROW(manager.Request(connected, std::string(256, 'r'), Json::Object(), Into(unsent)));
  // The lag holds this request back, so it has not left when the connection ends. It still has to
  // end, and gives the second null in `open`.
  connected->simulatedLag = 10'000;
  manager.Request(connected, "wait", Json::Object(), Into(open));
  Settle();
  EXPECT_THAT(open, IsEmpty());
  manager.Disconnect(connected);
  // The raw callback has already run inside Disconnect; the calls for `open` and `script` need the
  // frames of Settle.
  EXPECT_THAT(raw, ElementsAre("null"));
  connected->simulatedLag = 0;
  EXPECT_FALSE(manager.RequestRaw(connected, "wait", Json::Object(), Into(unsent)));
  Settle();
  EXPECT_THAT(open, ElementsAre("null", "null"));
  EXPECT_THAT(script, ElementsAre(R"({"code":300})"));
  EXPECT_THAT(unsent, IsEmpty());
}

TEST_F(ManagerTest, AConnectThatWaitsForTheServerEndsWithTheConnection) {
  // The delay of a minute holds back the server's answer to the handshake but not the opening of
  // the socket, so the client can report 200 while Connect has to wait.
  server.SetLink(LinkConditions{.delayMs = 60'000});
  std::vector<std::string> answers;
  int32_t code = 0;
  const auto client = manager.NewClient("127.0.0.1:" + std::to_string(server.GetTcpPort()),
                                        NetworkProtocol::Tcp, Script([&](int32_t result) { code = result; }));
  ASSERT_TRUE(player.Until([&] { return code == 200; }));
  // NewClient only opens the socket. Connect starts the handshake, and its callback is the one
  // whose end is tested here.
  manager.Connect(client, ScriptInto(answers));
  ASSERT_TRUE(player.Until([&] { return server.GetConnections().size() == 1; }));
  EXPECT_THAT(answers, IsEmpty());
  server.ForAll([](auto& connection) { connection.Cut(); });
  ASSERT_TRUE(player.Until([&] { return !answers.empty(); }));
  // The cut has already ended the handshake with code 300, so closing the client must not report
  // it again.
  manager.Disconnect(client);
  Settle();
  EXPECT_THAT(answers, ElementsAre(R"({"code":300})"));
}

TEST_F(ManagerTest, BringsPushesToTheRightThread) {
  const auto client = Connect();
  const auto main = std::this_thread::get_id();
  std::vector<std::string> pushes, scripts, ends;
  std::atomic<int> raws = 0;
  // This need not be atomic: the raw handler writes it before it raises `raws`, and the test reads
  // it only after it has seen `raws` at 1. Swapping those two lines in the handler would make it a
  // data race.
  std::thread::id rawThread;
  const int32_t first = manager.RegisterNetEvent(client, "news", Into(pushes));
  const int32_t second = manager.RegisterNetEventRaw(client, "news", [&](const Json&, int32_t elapsedMs) {
    EXPECT_GE(elapsedMs, 0);
    rawThread = std::this_thread::get_id();
    ++raws;
  });
  EXPECT_EQ(second, first + 1);
  EXPECT_EQ(manager.RegisterNetEvent(client, "news", ScriptInto(scripts)), first + 2);
  // Without a client the result is 0 and no id is used up, so the next id is still first + 3.
  EXPECT_EQ(manager.RegisterNetEvent(PomeloClientManager::Client(), "news", Into(pushes)), 0);
  EXPECT_EQ(manager.GenCallbackID(), first + 3);
  manager.RegisterNetEvent(client, "disconnect", Into(ends));

  const auto push = [&](const char* text) {
    server.ForAll([&](auto& connection) { connection.Push("news", Json::Parse(text)); });
  };
  push(R"({"n":1})");
  ASSERT_TRUE(player.Until([&] { return raws == 1 && scripts.size() == 1; }));
  EXPECT_NE(rawThread, main);
  manager.UnregisterNetEvent(client, "news", first);
  manager.UnregisterNetEvent(client, "news", second);

  const auto next = Connect();
  // Only handlers that are still registered are copied. The next push goes to both connections and
  // raises `scripts` from 1 to 3, while `pushes` and `raws` keep their single entry.
  manager.CopyEvents(next, client);
  push(R"({"n":2})");
  ASSERT_TRUE(player.Until([&] { return scripts.size() == 3; }));
  EXPECT_THAT(pushes, ElementsAre(R"({"n":1})"));
  EXPECT_EQ(raws, 1);
  server.ForAll([](auto& connection) { connection.Kick(); });
  // The "disconnect" handler was copied too, so the kick is noted once for each of the two
  // connections.
  ASSERT_TRUE(player.Until([&] { return ends.size() == 2; }));
  EXPECT_FALSE(next->IsSocketConnected());
}

TEST_F(ManagerTest, EachThreadGetsAPushOfItsOwn) {
  const auto client = Connect();
  std::vector<std::string> pushes;
  manager.RegisterNetEvent(client, "news", Into(pushes));
  // The raw handler changes the message in place, perhaps while the call of the handler before it
  // is still queued. That handler needs a message of its own, or it would see the added 2.
  manager.RegisterNetEventRaw(client, "news",
                              [&](const Json& message, int32_t) { message["list"].Elements().Add(2); });
  manager.RegisterNetEvent(client, "news", Into(pushes));
  server.ForAll([](auto& connection) { connection.Push("news", Json::Parse(R"({"list":[1]})")); });
  ASSERT_TRUE(player.Until([&] { return pushes.size() == 2; }));
  // A handler that stands behind the raw one gets what that has left.
  EXPECT_THAT(pushes, ElementsAre(R"({"list":[1]})", R"({"list":[1,2]})"));
}

TEST_F(ManagerTest, KeepsOneReplicationClient) {
  int changes = 0;
  manager.replicatorChanged.Add([&] { ++changes; });
  const auto first = Connect(), second = Connect();
  manager.SetReplicatorClient(first, 7);
  // Setting the same client again replaces the guid and keeps the connection, but it still counts
  // as a change, so the three calls in this test make three changes.
  manager.SetReplicatorClient(first, 8);
  EXPECT_TRUE(first->IsSocketConnected());
  EXPECT_EQ(manager.GetClientGuid(), 8);
  std::vector<std::string> ends;
  manager.RegisterNetEvent(first, "disconnect", Into(ends));
  // Another client takes the place of the first, which is disconnected and tells its own handlers
  // so.
  manager.SetReplicatorClient(second, 9);
  Settle();
  EXPECT_THAT(ends, ElementsAre("{}"));
  EXPECT_FALSE(first->IsSocketConnected());
  EXPECT_EQ(changes, 3);
  // Quitting the world closes the replication client that is set at that time.
  player.world.Quit();
  EXPECT_FALSE(second->IsSocketConnected());
}

TEST_F(ManagerTest, ServesSocketIoBesideTheMainClient) {
  const auto client = manager.NewClient("127.0.0.1:" + std::to_string(server.GetSocketIoPort()), {});
  manager.SetMainClient(client);
  std::vector<std::string> answers, pushes, both;
  // A socket.io client gives 0 although the handler is registered, as the push further down shows.
  // For the TCP client in the thread test 0 meant that there was no client.
  EXPECT_EQ(manager.RegisterNetEvent(client, "news", ScriptInto(pushes)), 0);
  // The client may still be opening; the request then waits until the session is open.
  manager.Request(client, "echo", Json::Object({{"n", 1}}), ScriptInto(answers));
  ASSERT_TRUE(player.Until([&] { return answers.size() == 1; }));
  // The client adds a timestamp to the body and the echo brings it back. Its value differs from
  // run to run, so only the text before it is compared.
  EXPECT_THAT(answers[0], testing::StartsWith(R"({"n":1,"timestamp":)"));
  server.ForAll([](auto& connection) { connection.Push("news", Json::Object({{"n", 2}})); });
  ASSERT_TRUE(player.Until([&] { return pushes.size() == 1; }));
  EXPECT_EQ(pushes[0], R"({"n":2})");

  Connect();
  // With no client named, the request goes out on both connections and the one callback is called
  // for each answer.
  manager.Request("echo", Json::Object(), Into(both));
  ASSERT_TRUE(player.Until([&] { return both.size() == 2; }));
  Settle();
  EXPECT_EQ(both.size(), 2u);

  answers.clear();
  manager.Request(client, "wait", {}, ScriptInto(answers));
  Settle();
  EXPECT_THAT(answers, IsEmpty());
  server.ForAll([](auto& connection) { connection.Cut(); });
  ASSERT_TRUE(player.Until([&] { return answers.size() == 1; }));
  // A request on the connection that was cut is dropped without a call, so the 300 from the cut
  // stays the only entry.
  manager.Request(client, "echo", {}, ScriptInto(answers));
  Settle();
  EXPECT_THAT(answers, ElementsAre(R"({"code":300})"));
}

TEST_F(ManagerTest, EnciphersAndUsesTheSchemas) {
  const std::vector<uint8_t> key{1, 2, 3};
  const Json schema = Json::Object({{"sum", Json::Object({{"repeated uInt32 n", 1}})}});
  // The tables are static. They have to be filled and parsed before the options below take them,
  // so that client and server work with the same schemas.
  PomeloNet::ProtoManager::InitOrignalProtos(schema, schema.Clone(), Json::Array({"other"}));
  PomeloNet::ProtoManager::parseProtos();
  GameServer::Options options;
  options.clientProtos = PomeloNet::ProtoManager::clientProtos;
  options.serverProtos = PomeloNet::ProtoManager::serverProtos;
  options.dict = PomeloNet::ProtoManager::dict;
  options.encryptKeys = key;
  options.encryptType = "rc4";
  GameServer secret(options);
  secret.Handle("sum", [](auto&, const Json& body) { return body; });

  std::vector<std::string> answers;
  int32_t code = 0;
  const auto client = manager.NewClient("127.0.0.1:" + std::to_string(secret.GetTcpPort()),
                                        NetworkProtocol::Tcp, Script([&](int32_t result) { code = result; }));
  ASSERT_TRUE(player.Until([&] { return code == 200; }));
  // Schemas and key are set after the socket is open and before the handshake, so both are in
  // force when the first request goes out.
  manager.InitProtos(client, true);
  manager.SetEncrypt(client, key, "rc4");
  manager.Connect(client, ScriptInto(answers));
  ASSERT_TRUE(player.Until([&] { return answers.size() == 1; }));
  const LogCapture log;
  manager.Request(client, "sum", Json::Parse(R"({"n":[1,300]})"), ScriptInto(answers));
  ASSERT_TRUE(player.Until([&] { return answers.size() == 2; }));
  EXPECT_EQ(answers[1], R"({"n":[1,300]})");
  // An equal answer does not tell by itself whether the schema was used; this line would appear
  // for a route that has none.
  EXPECT_FALSE(log.Contains("not registered in protocol file"));
}

TEST_F(ManagerTest, TracesTrafficAtTheFullLevelOnly) {
  const auto client = Connect();
  // As JSON this takes 25,000 characters: 9 for {"text":" and 2 for the closing quote and brace
  // around 24,989 letters. The log splits it into parts of 10,000, 10,000 and 5,000, so the third
  // holds 4,998 letters and the two closing characters.
  const Json large = Json::Object({{"text", std::string(24'989, 'x')}});
  {
    const LogCapture log;
    manager.Notify(client, "login", Json::Object({{"uid", "me"}, {"token", "abc"}}));
    // The value of "token" is masked in the trace, while the other fields stay readable.
    EXPECT_TRUE(log.Contains(R"([Pomelo]Notify:[login]:{"uid":"me","token":"***"})"));
  }
  const auto ask = [&](const std::string& route) {
    // The callback refers to this local variable, so `ask` pumps frames until the answer is in
    // before it returns.
    bool done = false;
    server.Handle(route, [](auto&, const Json& body) { return body; });
    manager.Request(client, route, large, [&](const Json&, int32_t) { done = true; });
    EXPECT_TRUE(player.Until([&] { return done; }));
  };
  {
    const LogCapture log;
    ask("big");
    EXPECT_TRUE(log.Contains("[Pomelo]Send:[big], too large, split 3 parts:"));
    EXPECT_TRUE(log.Contains("[Pomelo]Received [big] in "));
    EXPECT_TRUE(log.Contains("----[PART03]:" + std::string(4'998, 'x') + "\"}"));
  }
  // This capture starts after the block above has ended, so the parts logged there cannot disturb
  // the check below. Neither this route at Info nor "big" at Warning may log parts.
  const LogCapture log;
  ask("room.roomHandler.requestRemovingObject");
  engine::Log::SetFilter(engine::LogLevel::Warning);
  ask("big");
  engine::Log::SetFilter(engine::LogLevel::Info);
  EXPECT_FALSE(log.Contains("PART"));

  // The start lies 1500 ms back. The first line is compared only up to "15", which leaves the call
  // itself up to 99 ms on a slow machine.
  PomeloNet::TraceResponse("slow", PomeloNet::TrafficClock::now() - std::chrono::milliseconds(1500), 3, {});
  const auto lines = log.Lines();
  EXPECT_THAT(lines[lines.size() - 2].text,
              testing::StartsWith("[Pomelo]Responding time too long:slow, used 15"));
  EXPECT_THAT(lines.back().text, testing::EndsWith("ms, 3ms in network"));
}

TEST_F(ManagerTest, TellsTheGameOfPausesAndHostsHttpRequests) {
  std::vector<bool> pauses;
  core::Messenger::AddListener(MessengerEvents::ON_APPLICATION_PAUSE,
                               core::Callback<bool>([&](bool paused) { pauses.push_back(paused); }));
  player.world.Pause(true);
  player.world.Pause(false);
  // The listener refers to the local list, so it is cleared before the test goes on to pump frames
  // and ends.
  core::Messenger::Cleanup();
  EXPECT_THAT(pauses, ElementsAre(true, false));

  std::string text;
  // Nothing is expected to listen on port 1. A failed request hands over a null body, which
  // becomes "none", so that `text` is no longer empty and the wait below ends.
  HttpHelper::RequestWWW("http://127.0.0.1:1/", 5,
                         [&](const std::string* body) { text = body ? *body : "none"; });
  ASSERT_TRUE(player.Until([&] { return !text.empty(); }));
  EXPECT_EQ(text, "none");
}

}  // namespace
}  // namespace net

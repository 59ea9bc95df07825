/*
 * Tests a single client without a network: a scripted peer records the packages it sends, as hex
 * text, and delivers whatever a test wants it to receive, while time passes only when the test
 * advances the timers. A Connection bundles client, peer, timers and the results of the handshake;
 * its Connect starts the handshake and its Welcome completes it, which requests and notifications
 * over TCP need first. The tests follow a client from the handshake through requests, pushes and
 * heartbeats to the ways it can end. The last one leaves the scripted parts aside and runs the
 * system's own timers on real time.
 */
#include "net/session/PomeloClient.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/base/Log.h"
#include "tests/net/ScriptedPeer.h"

namespace PomeloNet {
namespace {

using engine::Json;
using engine::LogCapture;
using net_test::Connection;
using net_test::Hex;
using testing::ElementsAre;
using testing::IsEmpty;

// Returns a callback that adds what it gets to `calls`, as "data#id".
NetCallback Into(std::vector<std::string>& calls) {
  return
      [&calls](const Json& data, uint32_t id) { calls.push_back(data.Write() + "#" + std::to_string(id)); };
}

TEST(PomeloClient, ShakesHandsAndBeginsToWork) {
  Connection c;
  EXPECT_EQ(c.connects, 1);
  EXPECT_EQ(c.client->debugName, "Tcp://10.0.0.7:3010");
  ASSERT_TRUE(c.client->connect(Json::Object({{"uid", 7}}),
                                [&](const Json& data, uint32_t) { c.results.push_back(data.Write()); }));
  const std::string request = R"({"sys":{"version":"0.3.0","type":"game-android"},"user":{"uid":7}})";
  // A package begins with one byte for its type and three for the length of the body, highest byte
  // first. The request has 66 characters, which is 42 in hex; another client type or version would
  // change that number.
  EXPECT_THAT(c.peer->sent, ElementsAre("01 00 00 42 " + Hex(net_test::Pooled(request))));
  EXPECT_EQ(HandShakeService::Type.size(), 12u);

  c.peer->Deliver(PKG_HANDSHAKE, R"({"code":200,"sys":{"heartbeat":3},"user":{"name":"x"}})");
  // The client confirms the handshake with an empty package of type 2 before it counts as working.
  EXPECT_EQ(c.peer->sent.back(), "02 00 00 00");
  // The callback gets the "user" part of the reply with code 0 added, not the whole reply.
  EXPECT_THAT(c.results, ElementsAre(R"({"name":"x","code":0})"));
  // The server gives the heartbeat in seconds, so 3 means a package of type 3 after 3000 ms.
  c.timers.Advance(3000);
  EXPECT_EQ(c.peer->sent.back(), "03 00 00 00");
  // Far beyond the time limit of the handshake, which must not report a second result after the
  // good one.
  c.timers.Advance(60'000);
  EXPECT_EQ(c.results.size(), 1u);
}

TEST(PomeloClient, ReportsAHandshakeWithoutAGoodAnswerOnce) {
  Connection c;
  c.Connect();
  // None of these replies ends the handshake: a wrong code, a missing or mistyped "sys", a reply
  // that is no object, and text that is no JSON. The client stays in its state and goes on
  // waiting.
  for (const char* reply :
       {R"({"code":500,"sys":{}})", R"({"code":200})", R"({"code":200,"sys":1})", "[]", "x"})
    c.peer->Deliver(PKG_HANDSHAKE, reply);
  EXPECT_EQ(c.client->getProtocol().state(), ProtocolState::handshaking);
  c.timers.Advance(9'999);
  EXPECT_THAT(c.results, IsEmpty());
  // Completes the 10,000 ms after which the wait is given up with code 300. The good reply behind
  // it comes too late and must not add a second result.
  c.timers.Advance(1);
  c.peer->Deliver(PKG_HANDSHAKE, R"({"code":200,"sys":{}})");
  EXPECT_THAT(c.results, ElementsAre(R"({"code":300})"));
}

TEST(PomeloClient, ClosingEndsTheWaitForTheHandshake) {
  Connection c;
  c.Connect();
  c.client->Dispose();
  // Disposing the client removes the timer of the handshake, so its callback is never called, not
  // even with a failure.
  EXPECT_EQ(c.timers.Count(), 0u);
  c.timers.Advance(20'000);
  EXPECT_THAT(c.results, IsEmpty());
}

TEST(PomeloClient, ConnectFailsWithoutASocket) {
  // `reachable` is static and is looked at while the Connection is built, so it is put back at
  // once for the tests that follow.
  net_test::ScriptedPeer::reachable = false;
  Connection c;
  net_test::ScriptedPeer::reachable = true;
  // The connect callback is called for a failed attempt too.
  EXPECT_EQ(c.connects, 1);
  EXPECT_FALSE(c.client->IsSocketConnected());
  LogCapture log;
  EXPECT_FALSE(c.Connect());
  EXPECT_TRUE(log.Contains("not connected"));
  EXPECT_EQ(c.timers.Count(), 0u);
  EXPECT_THROW(PomeloClient::Create("10.0.0.7", 1, NetworkProtocol::Udp, {}), std::invalid_argument);
}

TEST(PomeloClient, KcpIsReadyAtOnce) {
  Connection c(NetworkProtocol::Kcp);
  EXPECT_TRUE(c.Connect());
  // Over KCP there is no handshake: connect reports 200 by itself, and the notification below is
  // the first package to be sent.
  EXPECT_THAT(c.results, ElementsAre(R"({"code":200})"));
  EXPECT_TRUE(c.client->notify("r", Json::Object()));
  // Type 4 is data, and 5 bytes follow: the flag 06, the route's length 01, "r" as 72, and the
  // body {} as 7B 7D.
  EXPECT_THAT(c.peer->sent, ElementsAre("04 00 00 05 06 01 72 7B 7D"));
  c.client->Update();
  EXPECT_EQ(c.peer->updates, 1);
}

TEST(PomeloClient, AnswersEachRequestOnce) {
  Connection c;
  std::vector<std::string> first, second, early;
  EXPECT_FALSE(c.client->request("early", Into(early)));
  c.Welcome();
  EXPECT_TRUE(c.client->request("r", Json::Object({{"a", 1}}), Into(first)));
  EXPECT_TRUE(c.client->request("r", Into(second)));
  // The 6 bytes of this request are the flag 00, the id 03, the route's length 01, "r", and {} for
  // the body that was left out.
  EXPECT_EQ(c.peer->sent.back(), "04 00 00 06 00 03 01 72 7B 7D");
  // Answers are matched by id, so they may come in another order than the requests.
  c.peer->Respond(3, R"({"n":2})");
  // An answer that cannot be read ends its request with null. The proper answer for id 2 that
  // follows finds no callback any more.
  c.peer->Respond(2, "broken");
  c.peer->Respond(2, R"({"n":1})");
  c.peer->Respond(1, "{}");
  EXPECT_THAT(first, ElementsAre("null#2"));
  EXPECT_THAT(second, ElementsAre(R"({"n":2}#3)"));
  EXPECT_THAT(early, IsEmpty());
}

TEST(PomeloClient, ARequestThatCannotBeSentLeavesNoCallback) {
  Connection c;
  c.Welcome();
  const auto held = std::make_shared<int>();
  const NetCallback callback = [held](const Json&, uint32_t) {};
  // Each copy of the callback raises this count. If the client kept one after a request that threw
  // or was refused, the count at the end would be higher.
  const auto holders = held.use_count();
  EXPECT_THROW(c.client->request(std::string(256, 'r'), callback), MessageError);
  c.client->Dispose();
  EXPECT_FALSE(c.client->request("r", callback));
  EXPECT_EQ(held.use_count(), holders);
}

TEST(PomeloClient, OutdatedRequestsReuseIds) {
  Connection c;
  c.Welcome();
  c.client->simulateOutdatedRequest = true;
  std::vector<std::string> calls;
  c.client->request("r", Into(calls));
  c.client->request("r", Into(calls));
  EXPECT_THAT(c.peer->sent,
              ElementsAre("04 00 00 0A 00 FF FF FF FF 0F 01 72 7B 7D", "04 00 00 05 06 01 72 7B 7D"));
}

TEST(PomeloClient, PushesReachTheirHandlersInOrder) {
  Connection c;
  c.Welcome();
  std::vector<std::string> calls;
  // Handlers run in the order they were added, not by their id. This one removes itself during its
  // first call, which must neither skip the handler behind it nor let it see the second push.
  c.client->on("p", 2, [&](const Json&, uint32_t) {
    calls.push_back("first");
    c.client->cancel("p", 2);
  });
  c.client->on("p", 1, Into(calls));
  LogCapture log;
  // An id can be used once for a route; the second handler is refused with a log line and the
  // first one stays.
  c.client->on("p", 1, [&](const Json&, uint32_t) { calls.push_back("refused"); });
  EXPECT_TRUE(log.Contains("RegistNetEvent:p failed, because it's already registed!"));
  c.peer->Push("p", R"({"a":1})");
  c.peer->Push("p", "{}");
  c.peer->Push("nobody", "{}");
  EXPECT_THAT(calls, ElementsAre("first", R"({"a":1}#0)", "{}#0"));
  EXPECT_TRUE(log.Contains("route[nobody] does not have event bounded."));
}

TEST(PomeloClient, ABadPackageEndsWithItself) {
  Connection c;
  c.Welcome();
  std::vector<std::string> calls;
  c.client->on("p", 1, [](const Json&, uint32_t) { throw std::runtime_error("handler"); });
  c.client->on("q", 1, Into(calls));
  LogCapture log;
  // An empty message, a package that does not fit the state, an unknown type and a handler that
  // throws each cost only their own package. The push to "q" shows that the client still works.
  c.peer->Deliver(PKG_DATA, "");
  c.peer->Deliver(PKG_HANDSHAKE, "{}");
  c.peer->Deliver(static_cast<PackageType>(9), "x");
  c.peer->Push("p", "{}");
  c.peer->Push("q", "{}");
  EXPECT_TRUE(log.Contains("[Pomelo] invalid type of package PKG_HANDSHAKE for state: working"));
  EXPECT_EQ(calls.size(), 1u);
}

TEST(PomeloClient, EveryWayOutRaisesDisconnectOnce) {
  const std::pair<const char*, std::function<void(Connection&)>> ways[] = {
      {"dispose", [](Connection& c) { c.client->Dispose(); }},
      {"kick", [](Connection& c) { c.peer->Deliver(PKG_KICK, ""); }},
      {"peer gone", [](Connection& c) { c.peer->Disconnect(); }},
      {"silence", [](Connection& c) { c.timers.Advance(9000); }},
      {"inside a handler", [](Connection& c) {
         c.client->on("bye", 1, [&](const Json&, uint32_t) { c.client->disconnect(); });
         c.peer->Push("bye", "{}");
       }}};
  for (const auto& [name, end] : ways) {
    SCOPED_TRACE(name);
    Connection c;
    c.Welcome(R"({"code":200,"sys":{"heartbeat":3}})");
    std::vector<std::string> calls;
    c.client->on("disconnect", 1, Into(calls));
    // Disposing the client inside its own "disconnect" handler, and again after the end, must not
    // raise the event a second time.
    c.client->on("disconnect", 2, [&](const Json&, uint32_t) { c.client->Dispose(); });
    end(c);
    c.client->Dispose();
    EXPECT_THAT(calls, ElementsAre("{}#0"));
    EXPECT_TRUE(c.peer->closed);
    EXPECT_EQ(c.timers.Count(), 0u);
    LogCapture log;
    // The peer can still deliver after the end; the client then only logs the package with its
    // state.
    c.peer->Push("p", "{}");
    EXPECT_TRUE(log.Contains("[Pomelo] invalid type of package PKG_DATA for state: closed"));
  }
}

TEST(PomeloClient, TheServersPackagesHoldTheHeartbeatAlarmOff) {
  Connection c;
  c.Welcome(R"({"code":200,"sys":{"heartbeat":3}})");
  c.timers.Advance(6000);
  // One heartbeat at 3000 ms and one at 6000 ms; what was sent during the handshake is no longer
  // in the list.
  EXPECT_EQ(c.peer->sent.size(), 2u);
  c.peer->Deliver(PKG_HEARTBEAT, "");
  c.timers.Advance(6000);
  // Part of a package counts as a sign of life as well. The 18 seconds so far contain no silence
  // of 9 seconds, so the connection stays.
  c.peer->DeliverPart();
  c.timers.Advance(6000);
  EXPECT_FALSE(c.peer->closed);
  // Silence says nothing of the server while nobody listens to it.
  c.peer->heldBack = true;
  c.timers.Advance(60'000);
  EXPECT_FALSE(c.peer->closed);
  c.peer->heldBack = false;
  // The silence is counted afresh once the peer is no longer held back: 6000 ms are still allowed,
  // and the 3000 that follow reach the 9000 of the alarm.
  c.timers.Advance(6000);
  LogCapture log;
  c.timers.Advance(3000);
  EXPECT_TRUE(log.Contains("Heartbeat failed after 9000ms"));
  EXPECT_TRUE(c.peer->closed);
}

TEST(PomeloClient, AfterAPauseTheServerHasAnIntervalToBeHeard) {
  for (const bool answers : {true, false}) {
    Connection c;
    c.Welcome(R"({"code":200,"sys":{"heartbeat":3}})");
    // The timers stood still for a minute. The client must not take that for the server's silence;
    // it sends a heartbeat and closes only if nothing comes within the next interval of 3000 ms.
    c.timers.Pause(60'000);
    EXPECT_FALSE(c.peer->closed);
    EXPECT_EQ(c.peer->sent.back(), "03 00 00 00");
    if (answers) c.peer->Deliver(PKG_HEARTBEAT, "");
    c.timers.Advance(3000);
    EXPECT_EQ(c.peer->closed, !answers);
  }
}

TEST(PomeloClient, ANewConnectionTakesOverTheHandlers) {
  Connection old, next;
  std::vector<std::string> calls, answers;
  old.Welcome();
  next.Welcome();
  old.client->on("p", 1, Into(calls));
  old.client->request("r", Into(answers));
  // Handlers are copied, open requests are not, so an answer with id 1 on either connection
  // reaches nobody. Copying a client's events to itself changes nothing: the push is still handled
  // once.
  next.client->copyEvents(*old.client);
  next.client->copyEvents(*next.client);
  old.client->Dispose();
  old.peer->Respond(1, "{}");
  next.peer->Respond(1, "{}");
  next.peer->Push("p", "{}");
  EXPECT_THAT(answers, IsEmpty());
  EXPECT_EQ(calls.size(), 1u);
}

TEST(PomeloClient, DelaysMessagesOnRequest) {
  Connection c;
  c.Welcome();
  std::vector<std::string> calls;
  c.client->on("p", 1, Into(calls));
  // The lag holds for both directions. After 80 ms nothing may have left, and after 120 ms all 50
  // notifications and the push must be through.
  c.client->simulatedLag = 100;
  for (int i = 0; i < 50; ++i) c.client->notify("r", Json::Object());
  c.peer->Push("p", "{}");
  c.timers.Advance(80);
  c.client->Update();
  EXPECT_THAT(c.peer->sent, IsEmpty());
  c.timers.Advance(40);
  c.client->Update();
  EXPECT_EQ(c.peer->sent.size(), 50u);
  EXPECT_EQ(calls.size(), 1u);
}

TEST(PomeloClient, TheLastOwnerMayLetGoInsideAHandler) {
  Connection c;
  c.Welcome();
  std::vector<std::string> calls;
  // This drops the last pointer to the client while it is calling its handlers. It has to live
  // until the round is over, so the second handler still gets the push and the peer is closed
  // afterwards.
  c.client->on("p", 1, [&](const Json&, uint32_t) { c.client.reset(); });
  c.client->on("p", 2, Into(calls));
  c.peer->Push("p", "{}");
  EXPECT_EQ(calls.size(), 1u);
  EXPECT_TRUE(c.peer->closed);
  c.peer->Push("p", "{}");
  c.peer->Disconnect();
  EXPECT_EQ(calls.size(), 1u);
}

TEST(PomeloClient, AConnectCallbackThatHoldsTheClientDoesNotKeepIt) {
  PomeloClient::Services services;
  services.transports = [](const TransportAddress&, TransportHandlers handlers) {
    return std::make_shared<net_test::ScriptedPeer>(std::move(handlers));
  };
  // The callback holds the pointer that owns the client, which makes a circle if the client keeps
  // the callback. The client expires with `held` only because the callback is let go after
  // connecting.
  auto held = std::make_shared<std::shared_ptr<PomeloClient>>();
  *held = PomeloClient::Create(
      "10.0.0.7", 3010, NetworkProtocol::Tcp, [held](const auto&) {}, 5, services);
  const std::weak_ptr<PomeloClient> client = *held;
  held.reset();
  EXPECT_TRUE(client.expired());
}

TEST(SystemTimers, ATimerMayStopItselfWhileOthersGoOn) {
  Timers& timers = SystemTimers();
  std::atomic<int> own = 0, other = 0;
  std::atomic<uint64_t> id = 0;
  const uint64_t steady = timers.Start(1, 1, [&] {
    ++other;
    // An exception in a callback must not stop this timer or the other one; the wait below needs
    // 20 calls after all.
    throw std::runtime_error("expected");
  });
  id = timers.Start(5, 1, [&] {
    ++own;
    // Stops the timer from within its own callback, which must neither block nor allow another
    // call. `id` is atomic because this runs beside the thread that assigns it.
    timers.Stop(id);
  });
  while (own == 0 || other < 20) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  timers.Stop(steady);
  // Both have run for the last time once a later timer ran.
  std::atomic<bool> done = false;
  timers.Start(1, 0, [&] { done = true; });
  while (!done) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_EQ(own, 1);
}

}  // namespace
}  // namespace PomeloNet

// Clients with real sockets, connected to a small game server on another thread.
#include <gtest/gtest.h>

#include <condition_variable>
#include <thread>

#include "net/session/PomeloClient.h"
#include "tests/support/GameServer.h"

namespace PomeloNet {
namespace {

using engine::Json;

// Answers requests to "ask", never answers "wait", and closes the connection on "leave".
class GameServer {
 public:
  GameServer() {
    server_.Handle("ask", [](auto&, auto&) { return Json::Object(); });
    server_.Handle("wait", [](auto&, auto&) { return Json(); });
    server_.Handle("leave", [](auto& client, auto&) {
      client.Cut();
      return Json();
    });
  }
  uint16_t Port() const { return server_.GetTcpPort(); }

 private:
  game_server::GameServer server_{game_server::Hub::Options{.heartbeatSeconds = 1}};
};

// Counts callbacks from other threads.
class Tally {
 public:
  void Add() {
    const std::lock_guard guard(lock_);
    ++count_;
    // Notifying under the lock matters because a Tally lives on the waiter's stack: the waiter
    // can't return from Reaches and destroy it before this call is done.
    changed_.notify_all();
  }
  NetCallback Callback() {
    // The callback keeps a bare pointer, so the Tally must outlive every call that the client may
    // still make.
    return [this](const Json&, uint32_t) { Add(); };
  }
  bool Reaches(int count) {
    std::unique_lock guard(lock_);
    // This returns at once if the count is already reached, and false after 20 seconds. It also
    // accepts more than asked for, so tests that need an exact number look at Count afterwards.
    return changed_.wait_for(guard, std::chrono::seconds(20), [&] { return count_ >= count; });
  }
  int Count() {
    const std::lock_guard guard(lock_);
    return count_;
  }

 private:
  std::mutex lock_;
  std::condition_variable changed_;
  int count_ = 0;
};

// Opens the socket first and then does the handshake by connect, waiting for each callback before
// going on, since both callbacks refer to tallies in this stack frame.
std::shared_ptr<PomeloClient> Connected(uint16_t port) {
  Tally connected, ready;
  auto client =
      PomeloClient::Create("127.0.0.1", port, NetworkProtocol::Tcp, [&](const auto&) { connected.Add(); });
  EXPECT_TRUE(connected.Reaches(1));
  EXPECT_TRUE(client->connect(ready.Callback()));
  EXPECT_TRUE(ready.Reaches(1));
  return client;
}

TEST(Connection, AnswersEveryRequestOnce) {
  GameServer server;
  const auto client = Connected(server.Port());
  Tally answers;
  constexpr int count = 2000;
  for (int i = 0; i < count; ++i) EXPECT_TRUE(client->request("ask", answers.Callback()));
  EXPECT_TRUE(answers.Reaches(count));
  // The client is closed before counting, so the comparison below covers any answer that came
  // twice, which Reaches alone would let pass.
  client->Dispose();
  EXPECT_EQ(answers.Count(), count);
}

TEST(Connection, IsReplacedFromInsideACallbackWhileRequestsAreOpen) {
  GameServer server;
  auto old = Connected(server.Port());
  Tally open, ends, replaced, answers;
  old->on("disconnect", 1, ends.Callback());
  for (int i = 0; i < 50; ++i) old->request("wait", open.Callback());
  // The callback takes `old` by reference, as it has to release the test's own pointer. From here
  // until `replaced` is reached, the test thread must not touch `old`.
  old->request("ask", [&](const Json&, uint32_t) {
    old->Dispose();
    old.reset();  // the last owner, on the very thread that serves the connection
    replaced.Add();
  });
  ASSERT_TRUE(replaced.Reaches(1));
  const auto next = Connected(server.Port());
  next->request("ask", answers.Callback());
  EXPECT_TRUE(answers.Reaches(1));
  // Disposing drops the 50 open requests without calling their callbacks, yet reports the
  // disconnect exactly once.
  EXPECT_EQ(open.Count(), 0);
  EXPECT_EQ(ends.Count(), 1);
}

TEST(Connection, ReportsThatTheServerHungUp) {
  GameServer server;
  const auto client = Connected(server.Port());
  Tally ends;
  client->on("disconnect", 1, ends.Callback());
  client->notify("leave", Json::Object());
  EXPECT_TRUE(ends.Reaches(1));
  EXPECT_FALSE(client->IsSocketConnected());
  // Once the connection has ended, sending reports failure by its return value instead of
  // throwing.
  EXPECT_FALSE(client->notify("ask", Json::Object()));
}

TEST(Connection, ClosesFromManyThreadsAtOnce) {
  GameServer server;
  for (int round = 0; round < 20; ++round) {
    const auto client = Connected(server.Port());
    Tally ends;
    client->on("disconnect", 1, ends.Callback());
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i) {
      threads.emplace_back([&, i] {
        for (int n = 0; n < 20; ++n) client->request("ask", [](const Json&, uint32_t) {});
        // Threads 2 and 3 both dispose of the client while threads 0 and 1 may still be sending
        // requests.
        if (i > 1) client->Dispose();
      });
    }
    // Destroying a jthread joins it, so all four are done before the count is read. Two calls to
    // Dispose must still give one disconnect.
    threads.clear();
    EXPECT_EQ(ends.Count(), 1);
  }
}

}  // namespace
}  // namespace PomeloNet

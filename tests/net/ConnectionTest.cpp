// Clients on real sockets, against a small game server on threads of its own.
#include <gtest/gtest.h>

#include <boost/asio.hpp>
#include <condition_variable>
#include <thread>

#include "net/PomeloClient.h"
#include "tests/net/Wire.h"

namespace PomeloNet {
namespace {

using boost::asio::ip::tcp;
using engine::Json;

// Welcomes every client, answers the route "ask", leaves "wait" open and hangs up on "leave".
class GameServer {
 public:
  GameServer() : acceptor_(io_, tcp::endpoint(tcp::v4(), 0)), thread_([this] { Accept(); }) {}
  ~GameServer() {
    ending_ = true;
    tcp::socket(io_).connect(acceptor_.local_endpoint());
    thread_.join();
  }
  uint16_t Port() const { return acceptor_.local_endpoint().port(); }

 private:
  void Accept() {
    std::vector<std::jthread> connections;
    while (true) {
      auto socket = std::make_shared<tcp::socket>(acceptor_.accept());
      if (ending_) return;
      connections.emplace_back([this, socket] { Serve(*socket); });
    }
  }
  void Serve(tcp::socket& socket) {
    boost::system::error_code gone;
    std::array<uint8_t, 4> head;
    while (boost::asio::read(socket, boost::asio::buffer(head), gone) == head.size()) {
      std::string body(static_cast<size_t>(head[1] << 16 | head[2] << 8 | head[3]), '\0');
      boost::asio::read(socket, boost::asio::buffer(body), gone);
      std::string reply;
      if (head[0] == PKG_HANDSHAKE) {
        reply = Package(PKG_HANDSHAKE, R"({"code":200,"sys":{"heartbeat":1}})");
      } else if (head[0] == PKG_DATA && body.find("ask") != std::string::npos) {
        const size_t idLength = (body[1] & 0x80) != 0 ? 2 : 1;
        reply = Package(PKG_DATA, "\x04" + body.substr(1, idLength) + "{}");
      } else if (body.find("leave") != std::string::npos) {
        return;
      }
      boost::asio::write(socket, boost::asio::buffer(reply), gone);
    }
  }
  static std::string Package(PackageType type, std::string_view body) {
    const auto package = PackageProtocol::encode(type, net_test::Pooled(body))->Used();
    return {package.begin(), package.end()};
  }

  boost::asio::io_context io_;
  tcp::acceptor acceptor_;
  std::atomic<bool> ending_ = false;
  std::thread thread_;
};

// Counts what happens on other threads.
class Tally {
 public:
  void Add() {
    const std::lock_guard guard(lock_);
    ++count_;
    changed_.notify_all();
  }
  NetCallback Callback() {
    return [this](const Json&, uint32_t) { Add(); };
  }
  bool Reaches(int count) {
    std::unique_lock guard(lock_);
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
  client->Dispose();
  EXPECT_EQ(answers.Count(), count);
}

TEST(Connection, IsReplacedFromInsideACallbackWhileRequestsAreOpen) {
  GameServer server;
  auto old = Connected(server.Port());
  Tally open, ends, replaced, answers;
  old->on("disconnect", 1, ends.Callback());
  for (int i = 0; i < 50; ++i) old->request("wait", open.Callback());
  old->request("ask", [&](const Json&, uint32_t) {
    old->Dispose();
    old.reset();  // the last owner, on the very thread that serves the connection
    replaced.Add();
  });
  ASSERT_TRUE(replaced.Reaches(1));
  const auto next = Connected(server.Port());
  next->request("ask", answers.Callback());
  EXPECT_TRUE(answers.Reaches(1));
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
        if (i > 1) client->Dispose();
      });
    }
    threads.clear();
    EXPECT_EQ(ends.Count(), 1);
  }
}

}  // namespace
}  // namespace PomeloNet

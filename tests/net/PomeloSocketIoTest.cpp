/*
 * Tests the socket.io client against two servers: a small WebSocket server on a thread of its own
 * that falls silent at a chosen point, and a node process that answers requests and sends pushes.
 * The client is pumped with Update in short steps, and its callbacks append to a text or list of
 * events that is compared as a whole. The node process is started once for the whole suite, while
 * each test gets a new client; without node those tests are skipped. Where the client has no
 * callback for something, such as the end of a session, the tests look for its log line.
 */
#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>
#include <cstdio>
#include <thread>

#include "engine/base/Log.h"
#include "net/socketio/PomeloClient.h"
#include "net/socketio/Protocol.h"

namespace pomeloGameClient {
namespace {

using engine::Json;

TEST(PomeloSocketIo, FormsAddressesAndTexts) {
  // A scheme is added only where the address has none; the path and the query are added in both
  // cases.
  EXPECT_EQ(PomeloClient::checkUrl("10.0.0.7:3014"),
            "ws://10.0.0.7:3014/socket.io/?EIO=4&transport=websocket");
  EXPECT_EQ(PomeloClient::checkUrl("ws://a:1"), "ws://a:1/socket.io/?EIO=4&transport=websocket");
  // A text holds the id, the length of the route, the route and the body: "a.b.c" has 5
  // characters, hence 0-5-a.b.c{}. A route may have 255 characters, and one more throws.
  EXPECT_EQ(Protocol::encode(0, "a.b.c", Json::Object()), "0-5-a.b.c{}");
  EXPECT_EQ(Protocol::encode(7, std::string(255, 'a'), Json::Object()),
            "7-255-" + std::string(255, 'a') + "{}");
  EXPECT_THROW(Protocol::encode(7, std::string(256, 'a'), Json::Object()), std::length_error);
}

// A server that sends `packets` after the connection is open, and nothing after them.
class SilentServer {
 public:
  // The thread uses the acceptor at once, so `thread_` has to stay the last member: members are
  // initialized in the order of their declaration.
  explicit SilentServer(std::vector<std::string> packets)
      : thread_([this, packets = std::move(packets)] { Serve(packets); }) {}
  // Waits until Serve returns, which needs a client that has connected and gone again. The client
  // must therefore be destroyed before the server.
  ~SilentServer() { thread_.join(); }
  std::string Address() const { return "127.0.0.1:" + std::to_string(acceptor_.local_endpoint().port()); }

 private:
  void Serve(const std::vector<std::string>& packets) {
    boost::beast::websocket::stream<boost::asio::ip::tcp::socket> client(acceptor_.accept());
    client.accept();
    for (const std::string& packet : packets) client.write(boost::asio::buffer(packet));
    boost::beast::flat_buffer received;
    // What the client sends is read and ignored; the failing read is how the server notices that
    // the client has left.
    boost::system::error_code end;
    while (!end) client.read(received, end);
  }
  boost::asio::io_context context_;
  // Port 0 lets the system choose a free port, which Address reads back from the acceptor.
  boost::asio::ip::tcp::acceptor acceptor_{context_, {boost::asio::ip::make_address("127.0.0.1"), 0}};
  std::thread thread_;
};

TEST(PomeloSocketIo, ASilentServerIsGivenUp) {
  const std::string open = R"(0{"pingInterval":60,"pingTimeout":40})";
  // The limit is static, so it is shortened for this test only and restored at the end. With it,
  // an opening that gets stuck fails after 300 ms.
  const auto limit = std::exchange(net::WebSocket::OpeningLimit, std::chrono::milliseconds(300));
  // The server falls silent before its first packet, after the opening packet, or after the
  // session is confirmed with 40{}. Only in the last case has the client opened, and it then
  // misses the pings that were announced.
  const std::pair<std::vector<std::string>, const char*> cases[] = {
      {{}, "failed "}, {{open}, "failed "}, {{open, "40{}"}, "opened ended "}};
  for (const auto& [packets, expected] : cases) {
    SilentServer server(packets);
    std::string events;
    PomeloClient client(
        server.Address(), [&] { events += "opened "; }, [&] { events += "failed "; });
    engine::LogCapture log;
    // Gives up after 2000 steps of 2 ms, about 4 seconds, if the end of the connection is never
    // logged.
    for (int i = 0; i < 2000 && !log.Contains("Close received"); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      client.Update();
    }
    if (log.Contains("the server fell silent")) events += "ended ";
    EXPECT_EQ(events, expected);
  }
  net::WebSocket::OpeningLimit = limit;
}

// Runs the node server tests/net/socketio/server.js in its own process. The process ends with this object,
// or when the test program ends.
class Server {
 public:
  Server() {
    int input[2], output[2];
    // The pipes close on exec, so the child keeps only the two ends that become its input and
    // output below. If it inherited the writing end of its own input, it would never see that
    // input end.
    if (pipe2(input, O_CLOEXEC) != 0 || pipe2(output, O_CLOEXEC) != 0) throw std::runtime_error("no pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, input[0], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, output[1], STDOUT_FILENO);
    // The strings are kept in writable arrays because posix_spawnp takes pointers to non-const
    // characters. The paths are relative, so the tests have to run from the root of the source
    // tree.
    std::string arguments[] = {"env", "NODE_PATH=build/node/socketio/node_modules", "node",
                               "tests/net/socketio/server.js"};
    char* list[] = {arguments[0].data(), arguments[1].data(), arguments[2].data(), arguments[3].data(),
                    nullptr};
    if (posix_spawnp(&process_, "env", &actions, nullptr, list, environ) != 0)
      throw std::runtime_error("no process");
    posix_spawn_file_actions_destroy(&actions);
    // These ends belong to the child now. With output[1] still open here, the read below would
    // wait forever for a process that died without printing its port.
    close(input[0]);
    close(output[1]);
    stop_ = input[1];
    std::FILE* const lines = fdopen(output[0], "r");
    // The first thing the process prints is its port. If none can be read, the port is 0, which
    // SetUp reports as a failed start.
    if (std::fscanf(lines, "%d", &port) != 1) port = 0;
    std::fclose(lines);
  }
  ~Server() {
    // The end of its input tells the process to stop, so this has to come before the wait.
    close(stop_);
    waitpid(process_, nullptr, 0);
  }
  std::string Address() const { return "127.0.0.1:" + std::to_string(port); }
  int port = 0;

 private:
  pid_t process_ = 0;
  int stop_ = -1;
};

class PomeloSocketIoServer : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    if (std::system("node --version >/dev/null 2>&1") == 0) server = std::make_unique<Server>();
  }
  static void TearDownTestSuite() { server.reset(); }
  void SetUp() override {
    if (!server) GTEST_SKIP() << "node is not installed";
    ASSERT_NE(server->port, 0) << "The server does not start; has tools/setup_node_tests.sh been run?";
    client = std::make_unique<PomeloClient>(
        server->Address(), [this] { events.push_back("open"); }, [this] { events.push_back("failed"); });
  }
  // Pumps the client until `count` events have come.
  void Wait(size_t count) {
    // Waits about 10 seconds at most. The client is tested for null because a callback may have
    // destroyed it.
    for (int i = 0; i < 5000 && events.size() < count; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      if (client) client->Update();
    }
    // Too many events fail as well as too few. A failure here leaves only Wait; the test itself
    // goes on.
    ASSERT_EQ(events.size(), count) << testing::PrintToString(events);
  }
  EventManager::Callback Note(const std::string& name) {
    return [this, name](const Json& object) {
      // Gives texts such as "response a.b 1"; a body without "n" leaves the last part blank.
      events.push_back(name + " " + object["route"].ToText() + " " + object["body"]["n"].ToText());
    };
  }
  static Json Body(int n) { return Json::Object({{"n", n}}); }

  static inline std::unique_ptr<Server> server;
  std::unique_ptr<PomeloClient> client;
  std::vector<std::string> events;
};

TEST_F(PomeloSocketIoServer, AnswersRequestsAndPushes) {
  client->On("onEcho", Note("push"));
  client->On("onEcho", Note("again"));
  // These wait until the session is open.
  client->request("a.b", Body(1), Note("response"));
  // The server would close the connection for a text that isn't UTF-8.
  client->notify("a.c", Json::Object({{"n", 2}, {"name", "\xE4"}}));
  client->request("batch", Body(3), Note("response"));
  client->request("text", nullptr, Note("response"));
  // One event for the opening, three answers, and two pushes that each reach both handlers make 8.
  Wait(8);
  EXPECT_THAT(events,
              testing::ElementsAre("open", "response a.b 1", "push a.c 2", "again a.c 2", "push batch 3",
                                   "again batch 3", "response batch 3", "response text "));
}

TEST_F(PomeloSocketIoServer, OutlivesPingsWithoutUpdatesAndMalformedMessages) {
  engine::LogCapture log;
  client->request("malformed", Body(0), Note("response"));
  Wait(1);
  // Update does not run during this second, so pings that arrive in it have to be answered without
  // it for the session to last.
  std::this_thread::sleep_for(std::chrono::milliseconds(1000));
  client->request("later", Body(1), Note("response"));
  Wait(2);
  EXPECT_EQ(events[1], "response later 1");
  EXPECT_TRUE(log.Contains("[SocketIO] error while handling the event message"));
  EXPECT_FALSE(log.Contains("Close received"));
}

TEST_F(PomeloSocketIoServer, RefusesWhatCannotBeSent) {
  // The client puts a timestamp into the body itself, so a body that brings one is refused, as is
  // a notification without a body.
  Json stamped = Json::Object({{"timestamp", 1}});
  EXPECT_ANY_THROW(client->request("a", stamped, Note("response")));
  EXPECT_ANY_THROW(client->notify("a", nullptr));
  engine::LogCapture log;
  client->request("a", Body(1), Note("response"));
  // The refused calls have used up no id; the first request that is really sent gets 1.
  EXPECT_TRUE(log.Contains("----- request route:a,reqId:1"));
  Wait(2);
}

TEST_F(PomeloSocketIoServer, MayEndInsideItsOwnCallback) {
  client->On("onEcho", [this](const Json&) {
    events.push_back("push");
    client.reset();
  });
  client->On("onEcho", Note("again"));
  client->request("batch", Body(1), Note("response"));
  Wait(3);
  // The handlers of the push under way are still called; the response behind it finds nobody.
  EXPECT_THAT(events, testing::ElementsAre("open", "push", "again batch 1"));
}

TEST_F(PomeloSocketIoServer, ReportsTheEndOfTheSessionAndFailedAttempts) {
  engine::LogCapture log;
  client->request("kick", Body(1), Note("response"));
  for (int i = 0; i < 5000 && !log.Contains("[SocketIO] Close received: close "); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    client->Update();
  }
  EXPECT_TRUE(log.Contains("[SocketIO] Close received: close "));
  // The request that ended the session gets no answer, and its callback is not called for the end
  // either.
  EXPECT_EQ(events, std::vector<std::string>{"open"});

  events.clear();
  client = std::make_unique<PomeloClient>("127.0.0.1:1", nullptr, [this] { events.push_back("failed"); });
  Wait(1);
  // An address that cannot be used is logged instead of thrown. The object exists afterwards, and
  // requests and updates on it must do no harm; both callbacks may be null.
  client = std::make_unique<PomeloClient>("", nullptr, nullptr);
  EXPECT_TRUE(log.Contains("Error in new SocketIO:"));
  client->request("a", Body(1), Note("response"));
  client->Update();
}

}  // namespace
}  // namespace pomeloGameClient

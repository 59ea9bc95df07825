/*
 * Runs the Downloader against small HTTP servers on the local machine that stall, repeat
 * themselves, break off or refuse. The servers answer on threads of their own, while the test
 * calls Step in a loop until it returns false or a condition holds. Pauses between attempts go by
 * a clock that the tests advance by hand, so they cost no real time. The settings of PatchServer
 * are static and shared, so the fixture changes them for a test and puts them back afterwards.
 */
#include "launcher/update/Downloader.h"

#include <gtest/gtest.h>

#include <boost/asio.hpp>
#include <thread>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "launcher/update/PatchServer.h"
#include "tests/support/HttpServer.h"
#include "tests/support/TestFolder.h"

namespace {

using boost::asio::ip::tcp;
using launcher::PatchServer;
using namespace std::chrono_literals;

// A server that answers every request very slowly, with a few bytes a second.
class TricklingServer {
 public:
  std::string Url() const {
    return "http://127.0.0.1:" + std::to_string(acceptor_.local_endpoint().port()) + "/file";
  }
  // The thread sits in accept, which a flag alone does not end. Setting the flag first and then
  // connecting wakes it, and it sees the flag before serving. The thread is joined after this
  // body, as a member.
  ~TricklingServer() {
    stop_ = true;
    boost::system::error_code ignored;
    tcp::socket(context_).connect(acceptor_.local_endpoint(), ignored);
  }
  std::atomic<int> requests = 0;

 private:
  void Serve() {
    while (true) {
      tcp::socket client = acceptor_.accept();
      if (stop_) return;
      std::string request;
      boost::system::error_code end;
      boost::asio::read_until(client, boost::asio::dynamic_buffer(request), "\r\n\r\n", end);
      ++requests;
      // Takes the offset between "bytes=" and the dash, so "bytes=7-" gives 7. A request without a
      // range starts at 0.
      const size_t range = request.find("bytes=");
      const std::string from =
          range == request.npos ? "0" : request.substr(range + 6, request.find('-', range) - range - 6);
      std::string answer =
          "HTTP/1.1 206 Partial Content\r\nContent-Range: bytes " + from + "-99999/100000\r\n\r\n";
      // The headers go out first, then one byte every 50 ms, about 20 a second. The loop ends when
      // the client hangs up and a write fails, and the next client is accepted after that.
      while (!end && !stop_) {
        boost::asio::write(client, boost::asio::buffer(answer), end);
        answer = "x";
        std::this_thread::sleep_for(50ms);
      }
    }
  }
  std::atomic<bool> stop_ = false;
  boost::asio::io_context context_;
  // Port 0 lets the system choose a free one, which Url reads back.
  tcp::acceptor acceptor_{context_, {boost::asio::ip::make_address("127.0.0.1"), 0}};
  // Declared last: it starts when the other members are ready, and is joined before they are
  // destroyed.
  std::jthread thread_{[this] { Serve(); }};
};

// A server that keeps connections open, but answers only the first request on each one: the others seem to
// come from a network that the client has left. The first answers wait for each other, so that the client
// opens two connections.
class ForgetfulServer {
 public:
  std::string Url() const {
    return "http://127.0.0.1:" + std::to_string(acceptor_.local_endpoint().port()) + "/file";
  }
  ~ForgetfulServer() {
    stop_ = true;
    boost::system::error_code ignored;
    tcp::socket(context_).connect(acceptor_.local_endpoint(), ignored);
  }

 private:
  void Accept() {
    while (true) {
      auto client = std::make_shared<tcp::socket>(acceptor_.accept());
      if (stop_) return;
      ++connections_;
      clients_.emplace_back([this, client] { Answer(*client); });
    }
  }
  // Answers one request and then keeps the socket open without reading on. A second request on it
  // meets silence, not a closed connection, so the client can notice just by waiting.
  void Answer(tcp::socket& client) {
    std::string request;
    boost::system::error_code end;
    boost::asio::read_until(client, boost::asio::dynamic_buffer(request), "\r\n\r\n", end);
    while (connections_ < 2 && !stop_) std::this_thread::sleep_for(1ms);
    const std::string answer = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nab";
    boost::asio::write(client, boost::asio::buffer(answer), end);
    while (!stop_) std::this_thread::sleep_for(1ms);
  }
  std::atomic<bool> stop_ = false;
  std::atomic<int> connections_ = 0;
  boost::asio::io_context context_;
  tcp::acceptor acceptor_{context_, {boost::asio::ip::make_address("127.0.0.1"), 0}};
  // Declared before thread_, which is therefore joined first. Nothing can be added to the list any
  // more when it is destroyed in turn.
  std::vector<std::jthread> clients_;
  std::jthread thread_{[this] { Accept(); }};
};

struct DownloaderTest : testing::Test {
  DownloaderTest() { PatchServer::allowPlainHttp = true; }
  ~DownloaderTest() override {
    PatchServer::patienceSec = patience;
    PatchServer::allowPlainHttp = false;
    PatchServer::SetConnections(0);
  }
  size_t CountLines(std::string_view text) const {
    const auto lines = quiet.Lines();
    return static_cast<size_t>(std::ranges::count_if(
        lines, [&](const auto& line) { return line.text.find(text) != line.text.npos; }));
  }

  // Sets the patience to one second and keeps the former value for the destructor.
  const int32_t patience = std::exchange(PatchServer::patienceSec, 1);
  engine::SteppedClock clock;
  const engine::ServiceStandIn<engine::Clock> replaceClock{clock};
  const engine::LogCapture quiet;
  const TestFolder folder;
};

TEST_F(DownloaderTest, ATimeOutReplacesAllSharedConnections) {
  ForgetfulServer server;
  // The first two downloads leave two open connections, both dead for further requests. The third
  // runs into one of them and times out. If just that one were replaced, the next attempt could
  // meet the other and time out again, hence the single line expected below.
  PatchServer::SetConnections(2);
  VTPackSystem::Downloader first(server.Url(), 2, folder.path / "first", {}, {});
  VTPackSystem::Downloader second(server.Url(), 2, folder.path / "second", {}, {});
  VTPackSystem::Downloader third(server.Url(), 2, folder.path / "third", {}, {});
  const auto step = [&](VTPackSystem::Downloader& file) {
    std::this_thread::sleep_for(1ms);
    clock.Advance(10ms);
    return file.Step(0.01f);
  };
  first.Start();
  second.Start();
  for (bool busy = true; busy;) {
    busy = step(first);
    // Steps the second download before looking at `busy`; the other way round it would stand still
    // while the first is running.
    busy = step(second) || busy;
  }
  third.Start();
  while (step(third)) continue;
  EXPECT_EQ(third.completedLen, 2);
  EXPECT_EQ(CountLines("Timed Out!"), 1u);
}

TEST_F(DownloaderTest, TheSameBytesAgainAreNoProgress) {
  std::atomic<int> requests = 0;
  // Ignores the offset asked for and breaks off after the same 400 of 1000 bytes each time.
  const HttpServer server([&](const std::string&) {
    ++requests;
    return "HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\n" + std::string(400, 'x');
  });
  VTPackSystem::Downloader file(server.Url("/file"), 1000, folder.path / "file", {}, {});
  file.Start();
  while (requests < 20 && file.Step(0.01f)) clock.Advance(100ms);
  // The limit of 20 in the loop just ends a download that would never give up. It is expected to
  // do so by itself after six requests.
  EXPECT_TRUE(file.connectionLost);
  EXPECT_EQ(requests, 6);
}

TEST_F(DownloaderTest, ShortAnswersAreContinuedUntilOneBringsNothing) {
  struct Case {
    const char* what;
    std::vector<std::string> answers;  // the last one is repeated
    const char* content;               // empty for a dropped file
    int requests;
  };
  // Ends without the empty line that closes the headers, so sent alone it is an answer broken off
  // among them.
  const std::string cut = "HTTP/1.1 206 Partial Content\r\nConnection: close\r\n";
  const auto part = [&](int from, const std::string& body) {
    return cut + "Content-Range: bytes " + std::to_string(from) + "-4/5\r\n\r\n" + body;
  };
  const Case cases[] = {
      {"cut among the headers", {cut, cut, part(2, "ole")}, "whole", 3},
      {"cut in a body without length", {part(2, "o"), part(3, "l"), part(4, "e")}, "whole", 3},
      {"a shorter file", {part(2, "o"), HttpServer::Reply("416 Range Not Satisfiable", "")}, "", 2},
      {"a shorter file, always whole", {HttpServer::Reply("200 OK", "who")}, "", 2},
  };
  for (const Case& each : cases) {
    std::atomic<size_t> requests = 0;
    const HttpServer server(
        [&](const std::string&) { return each.answers.at(std::min(requests++, each.answers.size() - 1)); });
    const std::filesystem::path path = folder.path / "file";
    // Two of the five bytes are there already, so the download starts at offset 2. With "o" it has
    // "who" and goes on at 3; a 416 there, or the same "who" once more, shows that no more will
    // come and the file is dropped.
    engine::WriteFile(path, "wh");
    VTPackSystem::Downloader file(server.Url("/file"), 5, path, {}, {});
    file.Start();
    while (file.Step(0.01f)) {
      clock.Advance(10ms);
      std::this_thread::sleep_for(1ms);
    }
    EXPECT_EQ(std::filesystem::exists(path) ? engine::ReadFile(path) : "", each.content) << each.what;
    EXPECT_EQ(requests, static_cast<size_t>(each.requests)) << each.what;
  }
}

TEST_F(DownloaderTest, AServerThatRefusesOffsetsIsAskedForTheWholeFile) {
  for (const char* refusal : {"400 Bad Request", "403 Forbidden", "501 Not Implemented"}) {
    for (const bool refusesAll : {false, true}) {
      const HttpServer server([&](const std::string& request) {
        const bool refuses = refusesAll || request.find("Range: ") != request.npos;
        return refuses ? HttpServer::Reply(refusal, "log in first") : HttpServer::Reply("200 OK", "whole");
      });
      const std::filesystem::path path = folder.path / "file";
      engine::WriteFile(path, "wh");
      VTPackSystem::Downloader file(server.Url("/file"), 5, path, {}, {});
      file.Start();
      while (file.Step(0.01f)) std::this_thread::sleep_for(1ms);
      // When the request without an offset is refused too, the old part stays as it was, and the
      // text of the refusal must not get into the file.
      EXPECT_EQ(engine::ReadFile(path), refusesAll ? "wh" : "whole") << refusal;
    }
  }
}

TEST_F(DownloaderTest, ServerThatTricklesIsNoBetterThanASilentOne) {
  TricklingServer server;
  VTPackSystem::Downloader file(server.Url(), 100'000, folder.path / "file", {}, {});
  file.Start();
  const auto runUntil = [&](auto done, std::chrono::milliseconds limit = 20s) {
    // The limit is in real time, as the clock of the fixture moves just when it is told to.
    const auto end = std::chrono::steady_clock::now() + limit;
    while (!done() && std::chrono::steady_clock::now() < end) {
      file.Step(0.01f);
      std::this_thread::sleep_for(10ms);
    }
    return done();
  };
  const auto hasFailed = [&](size_t times) {
    return [this, times] { return CountLines("Processing the request Timed Out!") == times; };
  };
  const auto isAsked = [&](int times) { return [&server, times] { return server.requests == times; }; };
  ASSERT_TRUE(runUntil(hasFailed(1)));
  // Bytes did arrive, so a slow trickle must not keep renewing the patience.
  EXPECT_GT(file.completedLen, 0);
  clock.Advance(1s);
  ASSERT_TRUE(runUntil(hasFailed(2)));
  // The pauses grow, up to the last attempt.
  clock.Advance(1s);
  // The first pause was over after one second. The second is longer: after one second nothing may
  // be asked, after another the third request must come.
  EXPECT_FALSE(runUntil(isAsked(3), 200ms));
  clock.Advance(1s);
  EXPECT_TRUE(runUntil(isAsked(3)));
}

}  // namespace

#include "launcher/update/Downloader.h"

#include <gtest/gtest.h>

#include <boost/asio.hpp>
#include <thread>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "launcher/update/PatchServer.h"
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
      const size_t range = request.find("bytes=");
      const std::string from =
          range == request.npos ? "0" : request.substr(range + 6, request.find('-', range) - range - 6);
      std::string answer =
          "HTTP/1.1 206 Partial Content\r\nContent-Range: bytes " + from + "-99999/100000\r\n\r\n";
      while (!end && !stop_) {
        boost::asio::write(client, boost::asio::buffer(answer), end);
        answer = "x";
        std::this_thread::sleep_for(50ms);
      }
    }
  }
  std::atomic<bool> stop_ = false;
  boost::asio::io_context context_;
  tcp::acceptor acceptor_{context_, {boost::asio::ip::make_address("127.0.0.1"), 0}};
  std::jthread thread_{[this] { Serve(); }};
};

TEST(Downloader, ServerThatTricklesIsNoBetterThanASilentOne) {
  const auto patience = std::exchange(PatchServer::patienceSec, 1);
  PatchServer::allowPlainHttp = true;
  engine::SteppedClock clock;
  const engine::ServiceStandIn<engine::Clock> replaceClock(clock);
  const engine::LogCapture quiet;
  const TestFolder folder;
  TricklingServer server;
  VTPackSystem::Downloader file(server.Url(), 100'000, folder.path / "file", {}, {});
  file.Start();
  const auto runUntil = [&](auto done, std::chrono::milliseconds limit = 20s) {
    const auto end = std::chrono::steady_clock::now() + limit;
    while (!done() && std::chrono::steady_clock::now() < end) {
      file.Step(0.01f);
      std::this_thread::sleep_for(10ms);
    }
    return done();
  };
  const auto hasFailed = [&](int times) {
    return [&quiet, times] {
      const auto lines = quiet.Lines();
      return times == std::ranges::count_if(lines, [](const auto& line) {
               return line.text.find("Processing the request Timed Out!") != line.text.npos;
             });
    };
  };
  const auto isAsked = [&](int times) { return [&server, times] { return server.requests == times; }; };
  ASSERT_TRUE(runUntil(hasFailed(1)));
  EXPECT_GT(file.completedLen, 0);
  clock.Advance(1s);
  ASSERT_TRUE(runUntil(hasFailed(2)));
  // The pauses grow, up to the last attempt.
  clock.Advance(1s);
  EXPECT_FALSE(runUntil(isAsked(3), 200ms));
  clock.Advance(1s);
  EXPECT_TRUE(runUntil(isAsked(3)));
  PatchServer::patienceSec = patience;
  PatchServer::allowPlainHttp = false;
}

}  // namespace

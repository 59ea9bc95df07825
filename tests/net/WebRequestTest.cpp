/*
 * Drives WebRequest against servers on this machine, from plain answers to cut, silent, redirected
 * and refused ones. A request makes progress only in its caller's thread, one Step at a time or
 * through Run to the end, and then tells its result by Error, Text and TimedOut. The replaced
 * getaddrinfo runs alongside and talks to the name lookup test through three atomic flags. Several
 * limits are real times, so the sleeps and timeouts of a test belong together and must be changed
 * together.
 */
#include "net/http/WebRequest.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <atomic>
#include <boost/asio.hpp>
#include <optional>
#include <thread>

#include "tests/support/HttpServer.h"

namespace {

constexpr const char* kSilentName = "silent.invalid";
std::atomic<bool> isAsked, isRequestOver, isAnswered;

}  // namespace

// Replaces the system's function for the whole test program: the name server keeps silent about one name.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints, addrinfo** found) {
  // The replacement holds for the whole program, so other names, and a null name, must still reach
  // the system's function. RTLD_NEXT finds the next definition after this one; looking the name up
  // in the default order could return this function again and recurse without end.
  if (!name || std::string_view(name) != kSilentName) {
    static const auto original = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return original(name, service, hints, found);
  }
  isAsked = true;
  // The limit keeps a request that does wait for its lookup from hanging the test: after three
  // seconds isAnswered becomes true and the test fails on it.
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(3);
  while (!isRequestOver && std::chrono::steady_clock::now() < end)
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  isAnswered = true;
  return EAI_AGAIN;
}

namespace net {
namespace {

// start stays empty as long as the receiver has not been called, which tells "nothing handed over"
// from "handed over from position 0".
struct Outcome {
  std::string error;
  std::string text;
  std::string received;
  std::optional<int64_t> start;
};

Outcome Fetch(const std::string& url, int64_t offset) {
  Outcome outcome;
  int64_t next = 0;
  WebRequest request(url, {.offset = offset, .receiver = [&](int64_t position, std::string_view piece) {
                             // The first piece sets the expected position itself; each later one
                             // must begin where the one before ended. Four bytes at 5000000000
                             // make 5000000004 the next position.
                             if (!outcome.start) next = *(outcome.start = position);
                             EXPECT_EQ(position, next);
                             next += static_cast<int64_t>(piece.size());
                             outcome.received += piece;
                             // An exception leaves the receiver in the middle of a transfer, and
                             // Run must turn it into the request's error instead of letting it
                             // through.
                             if (outcome.received.size() > 1'000'000) throw std::length_error("too much");
                           }});
  request.Run();
  outcome.error = request.Error();
  outcome.text = request.Text();
  return outcome;
}

// Ends a request in two ways while its lookup still hangs: by its connect timeout of 300 ms, and
// by destroying it unfinished as soon as the lookup has begun.
TEST(WebRequest, ARequestThatEndsDoesNotWaitForItsNameLookup) {
  for (const bool timesOut : {true, false}) {
    isAsked = isRequestOver = isAnswered = false;
    {
      // The inner block makes the destructor run before isAnswered is checked, so a destructor
      // that joined the lookup would be noticed.
      WebRequest request(std::string("http://") + kSilentName, {.connectTimeoutMs = timesOut ? 300 : 0});
      while (request.Step() && (timesOut || !isAsked)) std::this_thread::yield();
      EXPECT_EQ(request.Error().empty(), !timesOut);
    }
    EXPECT_TRUE(isAsked);
    EXPECT_FALSE(isAnswered);
    // Lets the lookup return, then waits for it. Otherwise the next round would reset the flags
    // under a lookup that is still running, and its late isAnswered would count for the wrong
    // round.
    isRequestOver = true;
    while (!isAnswered) std::this_thread::yield();
  }
}

// The offset of 5000000000 doesn't fit in 32 bits, so a position cut short anywhere on the way
// shows up.
TEST(WebRequest, HandsOverPartsOfFilesWithTheirPlace) {
  // One copy stays below the limit of 1000000 bytes in Fetch, while the two copies of "/endless"
  // exceed it.
  const std::string file(900'000, 'x');
  HttpServer server([&](const std::string& request) {
    const std::string path = HttpServer::Path(request);
    if (path == "/whole") return HttpServer::Reply("200 OK", file);
    if (path == "/endless") return HttpServer::Reply("200 OK", file + file);
    if (path == "/missing") return HttpServer::Reply("404 Not Found", "no such file");
    EXPECT_NE(request.find("Range: bytes=5000000000-\r\n"), std::string::npos);
    // "/other" answers with a range that starts at 0 though 5000000000 was asked for. Such a part
    // must be refused before the receiver sees a byte.
    const std::string start = path == "/part" ? "5000000000" : "0";
    return HttpServer::Reply("206 Partial Content", "rest",
                             "Content-Range: bytes " + start + "-5000000003/5000000004\r\n");
  });
  constexpr int64_t offset = 5'000'000'000;

  const Outcome part = Fetch(server.Url("/part"), offset);
  EXPECT_EQ(part.error, "");
  EXPECT_EQ(part.received, "rest");
  EXPECT_EQ(part.start, offset);

  // A server may ignore the range and send the whole file with status 200; the receiver learns
  // this from position 0.
  const Outcome whole = Fetch(server.Url("/whole"), offset);
  EXPECT_EQ(whole.error, "");
  EXPECT_EQ(whole.received, file);
  EXPECT_EQ(whole.start, 0);

  const Outcome otherPart = Fetch(server.Url("/other"), offset);
  EXPECT_NE(otherPart.error, "");
  EXPECT_FALSE(otherPart.start);

  // The body of an error answer goes to Text and not to the receiver, so it can't end up in a
  // half-loaded file.
  const Outcome missing = Fetch(server.Url("/missing"), offset);
  EXPECT_NE(missing.error, "");
  EXPECT_FALSE(missing.start);
  EXPECT_EQ(missing.text, "no such file");

  EXPECT_EQ(Fetch(server.Url("/endless"), 0).error, "too much");
}

TEST(WebRequest, AConnectionCutAmongTheHeadersIsAnError) {
  const std::string whole = HttpServer::Reply("200 OK", "", "X-More: 1\r\n");
  // Two cuts fall right before a header's name and one inside a name, after "Cont". The blank line
  // that ends the headers is missing each time.
  for (const size_t length :
       {whole.find("Connection"), whole.find("X-More"), whole.find("Content-Length") + 4}) {
    const HttpServer server([&](const std::string&) { return whole.substr(0, length); });
    net::WebRequest request(server.Url("/"), {});
    request.Run();
    EXPECT_NE(request.Error(), "") << length;
  }
}

// The answer has come while nobody looked.
TEST(WebRequest, APauseOfTheProgramIsNoTimeOut) {
  using std::chrono::milliseconds;
  // The answer comes after 1300 ms, just after the stepping loop of 1200 ms has ended and while
  // the program sleeps.
  HttpServer server([](const std::string&) {
    std::this_thread::sleep_for(milliseconds(1300));
    return HttpServer::Reply("200 OK", "here");
  });
  const auto connections = std::make_shared<Connections>(0);
  // By the time Run is called about 4300 ms have passed, more than the 4200 ms allowed here, and
  // the sleep alone exceeds the two silent seconds allowed to the slow request. Neither may count
  // as a time-out.
  WebRequest other(server.Url("/"), {.timeoutMs = 4200, .connections = connections});
  WebRequest slow(server.Url("/"),
                  {.silenceTimeoutSec = 2, .minBytesPerSecond = 1000, .connections = connections});
  for (const auto begin = std::chrono::steady_clock::now();
       std::chrono::steady_clock::now() - begin < milliseconds(1200);) {
    slow.Step();
    std::this_thread::sleep_for(milliseconds(10));
  }
  // Long enough that a slow machine may halt for a second before and after it.
  std::this_thread::sleep_for(milliseconds(3100));
  slow.Run();
  other.Run();
  EXPECT_EQ(slow.Error() + other.Error(), "");
}

TEST(WebRequest, SharesConnections) {
  boost::asio::io_context context;
  boost::asio::ip::tcp::acceptor acceptor(context, {boost::asio::ip::make_address("127.0.0.1"), 0});
  // Answers everything on the first connection and accepts no other.
  const std::jthread server([&] {
    boost::asio::ip::tcp::socket client = acceptor.accept();
    // Kept across the rounds because read_until may read beyond the blank line; only the request
    // just found is erased.
    std::string request;
    for (int i = 0; i < 3; ++i) {
      const size_t size = boost::asio::read_until(client, boost::asio::dynamic_buffer(request), "\r\n\r\n");
      request.erase(0, size);
      boost::asio::write(client,
                         boost::asio::buffer(std::string("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok")));
    }
  });
  const auto connections = std::make_shared<Connections>(1);
  const std::string url = "http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port());
  const WebRequest::Options options{.timeoutMs = 5000, .connections = connections};
  WebRequest first(url, options), second(url, options);
  // Only the second request is stepped, yet the first must be finished afterwards: stepping one
  // moves the others on the same Connections.
  while (second.Step()) {
  }
  EXPECT_EQ(second.Text(), "ok");
  EXPECT_FALSE(first.Step());
  EXPECT_EQ(first.Text(), "ok");
  WebRequest third(url, options);
  third.Run();
  EXPECT_EQ(third.Text(), "ok");
}

TEST(WebRequest, KeepsToHttpsWhenAsked) {
  HttpServer plain([](const std::string&) { return HttpServer::Reply("200 OK", "plain"); });
  // "/down" leads to the plain server and "/moved" to "/text" on this one, so only the first
  // redirect leaves HTTPS.
  HttpServer secure(
      [&](const std::string& request) {
        if (HttpServer::Path(request) == "/text") return HttpServer::Reply("200 OK", "secure");
        const std::string target = HttpServer::Path(request) == "/down" ? plain.Url("/") : "/text";
        return HttpServer::Reply("302 Found", "", "Location: " + target + "\r\n");
      },
      HttpServer::Scheme::Https);
  const auto get = [&](const std::string& path, bool keepHttps) {
    WebRequest request(secure.Url(path),
                       {.keepHttps = keepHttps, .certificateFile = secure.CertificateFile()});
    request.Run();
    return request.Error().empty() ? request.Text() : "refused";
  };
  EXPECT_EQ(get("/down", false), "plain");
  EXPECT_EQ(get("/down", true), "refused");
  EXPECT_EQ(get("/moved", true), "secure");

  // Without the certificate file the server's certificate is unknown, and the request must fail.
  WebRequest stranger(secure.Url("/text"), {});
  stranger.Run();
  EXPECT_NE(stranger.Error(), "");
}

TEST(WebRequest, TellsASilentServerFromAFailure) {
  boost::asio::io_context context;
  // Nobody calls accept, but the system completes the connection for a listening socket. The
  // request can therefore be sent and then meets silence.
  boost::asio::ip::tcp::acceptor mute(context, {boost::asio::ip::make_address("127.0.0.1"), 0});
  WebRequest silent("http://127.0.0.1:" + std::to_string(mute.local_endpoint().port()),
                    {.silenceTimeoutSec = 1});
  silent.Run();
  EXPECT_TRUE(silent.TimedOut());
  EXPECT_FALSE(silent.FailedToSend());

  // Frames that last longer than a second don't renew the patience.
  WebRequest skipped(silent.Url(), {.silenceTimeoutSec = 2});
  // Steps come at about 0, 1050, 2100 and 3150 ms, so the two seconds run out within the four
  // frames.
  for (int frame = 0; frame < 4 && skipped.Step(); ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(1050));
  }
  EXPECT_TRUE(skipped.TimedOut());

  // Relies on nothing listening on port 1, where the connection is refused at once.
  WebRequest refused("http://127.0.0.1:1", {.silenceTimeoutSec = 1});
  refused.Run();
  EXPECT_FALSE(refused.TimedOut());
  EXPECT_TRUE(refused.FailedToSend());
}

}  // namespace
}  // namespace net

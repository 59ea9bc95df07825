/*
 * Checks HTTP requests against a local server that chooses its answer by path. The calls report
 * failure in different ways: RequestUrl passes null to its callback and logs, IsUrlExist returns
 * false, and the posts throw. RequestUrl only hands back a routine, which must be stepped until it
 * returns false, while the posts and IsUrlExist are done when they return.
 */
#include "net/http/HttpHelper.h"

#include <gtest/gtest.h>

#include <boost/asio.hpp>
#include <filesystem>
#include <fstream>
#include <optional>
#include <thread>

#include "engine/base/Log.h"
#include "tests/support/HttpServer.h"

namespace net {
namespace {

using boost::asio::ip::tcp;

// The path of a request decides its answer. `request` is the last one.
class Server : public HttpServer {
 public:
  Server()
      : HttpServer([this](const std::string& text) {
          request = text;
          return Answer(text);
        }) {}
  std::string request;

 private:
  static std::string Answer(const std::string& request) {
    const std::string path = Path(request);
    // For HEAD the path itself is the status, so "/204" is answered with "HTTP/1.1 204 Status".
    if (request.starts_with("HEAD"))
      return "HTTP/1.1 " + path.substr(1) + " Status\r\nConnection: close\r\n\r\n";
    if (path == "/text") return Reply("200 OK", "h\xc3\xa9llo");
    if (path == "/moved") return Reply("302 Found", "", "Location: /text\r\n");
    // File URLs can be read when asked for directly, but a redirect from a server must not lead to
    // one.
    if (path == "/outside") return Reply("302 Found", "", "Location: file:///etc/hostname\r\n");
    if (path == "/silent") return "";
    return Reply("404 Not Found", "no such page");
  }
};

void RunToEnd(const HttpHelper::Routine& routine) {
  while (routine()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

// Requests a URL and returns the text that the callback gets, or nothing for null.
std::optional<std::string> Get(const std::string& url, int timeoutSec = 10) {
  // The start value tells a callback that was not called from one that was called with null.
  std::optional<std::string> result = "not called";
  RunToEnd(HttpHelper::RequestUrl(url, timeoutSec, [&](const std::string* text) {
    result = text ? std::optional(*text) : std::nullopt;
  }));
  return result;
}

TEST(HttpHelper, GetsTextOrNull) {
  Server server;
  EXPECT_EQ(Get(server.Url("/text")), "h\xc3\xa9llo");
  EXPECT_EQ(Get(server.Url("/moved")), "h\xc3\xa9llo");
  engine::LogCapture log;
  for (const std::string path : {"/missing", "/silent", "/outside"}) {
    EXPECT_EQ(Get(server.Url(path)), std::nullopt) << path;
    EXPECT_TRUE(log.Contains("WWW " + server.Url(path) + " error ")) << path;
    bool called = false;
    // The parameter type of the callback selects the overload. This one gets the request object,
    // or null on failure, and its log entry has another form than the one for texts.
    RunToEnd(HttpHelper::RequestUrl(server.Url(path), 10,
                                    [&](const WebRequest* request) { called = request == nullptr; }));
    EXPECT_TRUE(called) << path;
    EXPECT_TRUE(log.Contains("\nURL:'" + server.Url(path) + "'")) << path;
  }
  EXPECT_EQ(Get("no address"), std::nullopt);
}

TEST(HttpHelper, ReadsLocalFiles) {
  const auto file = std::filesystem::temp_directory_path() / "http_helper_test.txt";
  std::ofstream(file) << "local";
  EXPECT_EQ(Get("file://" + file.string()), "local");
  std::filesystem::remove(file);
  EXPECT_EQ(Get("file://" + file.string()), std::nullopt);
}

TEST(HttpHelper, GivesUpAfterTheTimeOut) {
  boost::asio::io_context context;
  // The acceptor listens on a free port but accepts nothing. The system still completes the
  // connection, so the client waits for an answer until its limit of one second ends the request.
  tcp::acceptor mute(context, {boost::asio::ip::make_address("127.0.0.1"), 0});
  EXPECT_EQ(Get("http://127.0.0.1:" + std::to_string(mute.local_endpoint().port()), 1), std::nullopt);
}

TEST(HttpHelper, OnlyStatus200Exists) {
  Server server;
  engine::LogCapture log;
  EXPECT_TRUE(HttpHelper::IsUrlExist(server.Url("/200"), 5000));
  EXPECT_FALSE(HttpHelper::IsUrlExist(server.Url("/204"), 5000));
  // Status 204 counts as not existing but leaves no log entry, unlike the 404 and the refused
  // connection below.
  EXPECT_TRUE(log.Lines().empty());
  for (const std::string& url : {server.Url("/404"), std::string("http://127.0.0.1:1/")}) {
    EXPECT_FALSE(HttpHelper::IsUrlExist(url, 5000));
    EXPECT_TRUE(log.Contains(url + " doesn't exist: "));
  }
}

TEST(HttpHelper, PostsAndThrowsWhatGoesWrong) {
  Server server;
  std::vector<std::string> texts;
  // The text is used without a check for null, so a post must not report failure by a null pointer
  // as RequestUrl does.
  const auto callback = [&](const std::string* text) { texts.push_back(*text); };
  HttpHelper::HttpPost(server.Url("/text"), "a=1&b=2", callback);
  EXPECT_NE(server.request.find("Content-Type: application/x-www-form-urlencoded\r\n"), std::string::npos);
  EXPECT_TRUE(server.request.ends_with("\r\n\r\na=1&b=2"));
  // A lone E4 byte is not valid UTF-8, so it is sent as the replacement character.
  HttpHelper::HttpPostJson(server.Url("/text"), "\"\xE4\"", callback);
  EXPECT_TRUE(server.request.ends_with("\"\uFFFD\""));
  EXPECT_NE(server.request.find("Content-Type: application/json\r\n"), std::string::npos);
  EXPECT_EQ(texts, std::vector<std::string>(2, "h\xc3\xa9llo"));

  texts.clear();
  // An error status throws without calling the callback.
  EXPECT_THROW(HttpHelper::HttpPost(server.Url("/missing"), "", callback), std::runtime_error);
  EXPECT_TRUE(texts.empty());
  try {
    HttpHelper::HttpPostJson("http://127.0.0.1:1/", "{}", callback);
    ADD_FAILURE();
  } catch (const std::runtime_error& error) {
    EXPECT_TRUE(std::string(error.what()).starts_with("request.GetRequestStream() fail: "));
  }
  // A connection that can't be made calls the callback with an empty text before it throws. The
  // list was still empty after the 404, so this entry comes from the refused connection.
  EXPECT_EQ(texts, std::vector<std::string>{""});
}

TEST(HttpHelper, EscapesSpacesByPercent) {
  // Escaping works on UTF-8 bytes, so the one letter C3 A9 becomes two escapes. A plus sign is
  // escaped too, as form decoders would read it as a space.
  EXPECT_EQ(HttpHelper::EscapeURL("a b+\xc3\xa9/~"), "a%20b%2B%C3%A9%2F~");
  EXPECT_EQ(HttpHelper::EscapeURL("\xE4"), "%EF%BF%BD");
  EXPECT_EQ(HttpHelper::EscapeURL(""), "");
}

}  // namespace
}  // namespace net

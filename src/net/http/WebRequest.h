// One HTTP request. Started, it makes progress only while its owner steps it, as once per frame; or it runs
// to its end inside the call, on any thread. "file://" addresses read local files.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace net {

// Stay open between requests that name them, so that many small files come faster. For one thread.
class Connections {
 public:
  explicit Connections(int mostPerServer);

 private:
  friend class WebRequest;
  struct Shared;
  std::shared_ptr<Shared> shared_;
};

class WebRequest {
 public:
  enum class Method { Get, Head, Post };

  // Takes a piece of the file and its place there. What it throws ends the request with that error.
  using Receiver = std::function<void(int64_t position, std::string_view piece)>;

  // Time-outs leave out how long the program was paused.
  struct Options {
    Method method = Method::Get;
    int64_t timeoutMs = 0;          // for the whole request; 0 is none
    int64_t connectTimeoutMs = 0;   // until the connection stands; 0 is the library's five minutes
    int32_t silenceTimeoutSec = 0;  // without any data, or with less than that speed; 0 is none
    int32_t lowestSpeed = 1;        // in bytes a second
    std::string contentType = {};
    std::string body = {};
    size_t maxResponse = size_t{64} << 20;  // of what is kept for Text()
    // Asks for the file from this place on. A server may send all of it nevertheless, from position 0.
    int64_t offset = 0;
    // Gets a successful answer's body as it arrives, in place of Text().
    Receiver receiver = {};
    // From an https address, follow redirects only to https.
    bool keepHttps = false;
    // A file of the certificates to trust; empty for those of the system.
    std::string certificateFile = {};
    // None is a connection of its own.
    std::shared_ptr<Connections> connections = {};
  };

  // Fails only later: what is wrong with the address shows in Error().
  WebRequest(std::string url, Options options);
  ~WebRequest();
  WebRequest(const WebRequest&) = delete;
  WebRequest& operator=(const WebRequest&) = delete;

  // Goes on without waiting. True while the request is under way.
  bool Step();
  // Goes on until the end.
  void Run();

  const std::string& Url() const { return url_; }
  // What went wrong on the way or, for a status of 400 and above, what the server answered. Empty when all is
  // well.
  const std::string& Error() const { return error_; }
  // Whether it failed before the request was sent.
  bool FailedToSend() const { return failedToSend_; }
  // Whether a time-out ended it; with FailedToSend, that of the connection.
  bool TimedOut() const { return timedOut_; }
  int Status() const { return status_; }
  // What the server calls that status, as "Not Found"; newer protocols leave it out.
  const std::string& StatusText() const { return statusText_; }
  // The response body.
  const std::string& Text() const { return text_; }

 private:
  friend class Connections;
  struct Transfer;
  void Finish(int result);

  const std::string url_;
  std::string text_;
  std::string error_;
  std::string statusText_;
  int status_ = 0;
  bool failedToSend_ = false;
  bool timedOut_ = false;
  std::unique_ptr<Transfer> transfer_;  // none once it has ended
};

}  // namespace net

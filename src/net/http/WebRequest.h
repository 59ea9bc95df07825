// An HTTP request. Its owner either calls Step once a frame, or Run, which blocks and works on any thread.
// "file://" addresses read local files.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace net {

// Connections that stay open between requests, which speeds up many small downloads. Use them on one thread
// only.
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

  // Receives a piece of the file and its position. An exception ends the request with that error.
  using Receiver = std::function<void(int64_t position, std::string_view piece)>;

  // Options of a request. Its time-outs leave out the time for which the program was paused.
  struct Options {
    Method method = Method::Get;
    int64_t timeoutMs = 0;          // for the whole request; 0 for none
    int64_t connectTimeoutMs = 0;   // for connecting; 0 uses curl's default of five minutes
    int32_t silenceTimeoutSec = 0;  // longest time below `minBytesPerSecond`; 0 for no limit
    int32_t minBytesPerSecond = 1;
    std::string contentType = {};
    std::string body = {};
    size_t maxResponse = size_t{64} << 20;  // limit of the body stored for Text()
    // Requests the file from this position. The server may ignore it and send everything from position 0.
    int64_t offset = 0;
    // Receives the body of a successful response in pieces; Text() then stays empty.
    Receiver receiver = {};
    // Don't follow redirects from https to http.
    bool keepHttps = false;
    // File of trusted certificates; empty uses those of the system.
    std::string certificateFile = {};
    // Null uses a separate connection.
    std::shared_ptr<Connections> connections = {};
  };

  // Never throws for a bad address; Error() reports it later.
  WebRequest(std::string url, Options options);
  ~WebRequest();
  WebRequest(const WebRequest&) = delete;
  WebRequest& operator=(const WebRequest&) = delete;

  // Continues the request without blocking. True while it is unfinished.
  bool Step();
  // Blocks until the request has ended.
  void Run();

  const std::string& Url() const { return url_; }
  // The error, or for a status of 400 and above the server's message. Empty after success.
  const std::string& Error() const { return error_; }
  // Whether the request failed before it was sent.
  bool FailedToSend() const { return failedToSend_; }
  // Whether a time-out ended the request. If FailedToSend is true too, it was the time-out for connecting.
  bool TimedOut() const { return timedOut_; }
  int Status() const { return status_; }
  // The server's text for the status, such as "Not Found". Empty for HTTP/2 and later, which don't send it.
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
  std::unique_ptr<Transfer> transfer_;  // null after the end
};

}  // namespace net

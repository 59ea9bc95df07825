// One HTTP request. Started, it makes progress only while its owner steps it, as once per frame; or it runs
// to its end inside the call. "file://" addresses read local files.
#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace net {

class WebRequest {
 public:
  enum class Method { Get, Head, Post };

  struct Options {
    Method method = Method::Get;
    int64_t timeoutMs = 0;  // for the whole request; 0 is none
    std::string contentType = {};
    std::string body = {};
    size_t maxResponse = size_t{64} << 20;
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
  int Status() const { return status_; }
  // The response body.
  const std::string& Text() const { return text_; }

 private:
  struct Transfer;
  void Finish(int result);

  const std::string url_;
  std::string text_;
  std::string error_;
  int status_ = 0;
  bool failedToSend_ = false;
  std::unique_ptr<Transfer> transfer_;  // none once it has ended
};

}  // namespace net

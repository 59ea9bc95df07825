// HTTP functions for the launcher and the scripts. Call all of them on the main thread.
#pragma once

#include <functional>
#include <string>

#include "net/http/WebRequest.h"

namespace net {

class HttpHelper {
 public:
  // The argument is null if the request failed.
  using RequestCallback = std::function<void(const WebRequest* request)>;
  using TextCallback = std::function<void(const std::string* text)>;
  // Continues a request. Call it once a frame until it returns false.
  using Routine = std::function<bool()>;

  // Prepares a GET request and returns the routine that runs it. The callback is called inside the routine. A
  // time-out of 0 means none.
  static Routine RequestUrl(const std::string& url, int timeoutSec, RequestCallback callback);
  static Routine RequestUrl(const std::string& url, int timeoutSec, TextCallback callback);

  // Like RequestUrl, but passes the routine to `routineHost`, which runs it.
  static void RequestWWW(const std::string& url, int timeoutSec, TextCallback callback);
  static void RunRoutine(Routine routine);
  // Runs routines frame by frame; set by the component that hosts them.
  static inline std::function<void(Routine)> routineHost;

  // The functions below block until the server has answered.

  // Whether the server answers a HEAD request with status 200.
  static bool IsUrlExist(const std::string& url, int timeOutMS);
  // These functions post a text and pass the body of the response to the callback. They throw on errors. If
  // the request could not be sent, they first call the callback with an empty text.
  static void HttpPost(const std::string& url, const std::string& postDataStr, const TextCallback& callback);
  static void HttpPostJson(const std::string& url, const std::string& postDataStr,
                           const TextCallback& callback);

  static std::string EscapeURL(const std::string& text);
};

}  // namespace net

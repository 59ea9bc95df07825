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
  // Call once a frame until it returns false.
  using Routine = std::function<bool()>;

  // Starts a GET request; the callback runs inside the routine. A time-out of 0 means none.
  static Routine RequestUrl(const std::string& url, int timeoutSec, RequestCallback callback);
  static Routine RequestUrl(const std::string& url, int timeoutSec, TextCallback callback);

  // Like RequestUrl, but `routineHost` runs the routine.
  static void RequestWWW(const std::string& url, int timeoutSec, TextCallback callback);
  static void RunRoutine(Routine routine);
  // Runs routines frame by frame; set by the component that hosts them.
  static inline std::function<void(Routine)> routineHost;

  // The functions below block until the server has answered.

  // Whether the server answers a HEAD request with status 200.
  static bool IsUrlExist(const std::string& url, int timeOutMS);
  // Pass the response body to the callback. Errors are thrown; if the request could not be sent, the callback
  // gets an empty text before.
  static void HttpPost(const std::string& url, const std::string& postDataStr, const TextCallback& callback);
  static void HttpPostJson(const std::string& url, const std::string& postDataStr,
                           const TextCallback& callback);

  static std::string EscapeURL(const std::string& text);
};

}  // namespace net

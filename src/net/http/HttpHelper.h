// Small HTTP operations for the launcher and the scripts. All are started on the main thread.
#pragma once

#include <functional>
#include <string>

#include "net/http/WebRequest.h"

namespace net {

class HttpHelper {
 public:
  // Receives null when the request failed.
  using RequestCallback = std::function<void(const WebRequest* request)>;
  using TextCallback = std::function<void(const std::string* text)>;
  // To be called once per frame for as long as it returns true.
  using Routine = std::function<bool()>;

  // A GET whose callback runs inside the routine. A time-out of 0 is none.
  static Routine RequestUrl(const std::string& url, int timeoutSec, RequestCallback callback);
  static Routine RequestUrl(const std::string& url, int timeoutSec, TextCallback callback);

  // The same, run by `routineHost`.
  static void RequestWWW(const std::string& url, int timeoutSec, TextCallback callback);
  // Runs routines frame by frame; installed by the component that hosts them.
  static inline std::function<void(Routine)> routineHost;

  // The rest waits for the server's answer.

  // Whether a HEAD request is answered with 200.
  static bool IsUrlExist(const std::string& url, int timeOutMS);
  // Hand the response body to the callback. What goes wrong throws; when the request could not even be sent,
  // the callback gets an empty text first.
  static void HttpPost(const std::string& url, const std::string& postDataStr, const TextCallback& callback);
  static void HttpPostJson(const std::string& url, const std::string& postDataStr,
                           const TextCallback& callback);

  static std::string EscapeURL(const std::string& text);
};

}  // namespace net

// Rules for requests to the patch server. As it delivers code, only encrypted connections are allowed, unless
// the build or the command line permits others.
#pragma once

#include <string>
#include <string_view>

#include "net/http/WebRequest.h"

namespace launcher {

struct PatchServer {
  static inline bool allowPlainHttp = false;
  // File of trusted certificates; empty uses those of the system.
  static inline std::string certificateFile;

  // A server that sends less than `minBytesPerSecond` bytes a second for `patienceSec` seconds counts as
  // silent. Ten parallel downloads on a very slow line are still slightly faster.
  static inline int32_t patienceSec = 30;
  static constexpr int32_t minBytesPerSecond = 200;

  // The reason why `url` is refused; empty if it is allowed.
  static std::string WhyRefused(std::string_view url);
  // Request options: redirects must stay encrypted, and a silent server ends the request.
  static net::WebRequest::Options MakeOptions();
  // Later requests share `count` connections; 0 ends the sharing.
  static void SetConnections(int count);

  // Appends "?v=" and the time, so that no cache answers.
  static std::string AddTimeStamp(std::string_view url);
  static int32_t GetNowTimeStamp();

 private:
  static inline std::shared_ptr<net::Connections> connections;
};

}  // namespace launcher

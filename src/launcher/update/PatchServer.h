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

  // A request ends when the server sends less than `minBytesPerSecond` for `patienceSec` seconds. The limit
  // is low, so that ten parallel downloads on a very slow line still exceed it.
  static inline int32_t patienceSec = 30;
  static constexpr int32_t minBytesPerSecond = 200;

  // The reason why `url` is refused; empty if it is allowed.
  static std::string WhyRefused(std::string_view url);
  // Options for a request to the patch server. Redirects must stay encrypted, and the request ends when the
  // server is silent.
  static net::WebRequest::Options MakeOptions();
  // Lets requests created later share connections, at most `count` to one server. With 0 each request opens
  // its own connection.
  static void SetConnections(int count);
  // Call when a request timed out on the shared connections `used`. After a change of network none of them
  // works any more, so later requests share new ones.
  static void RenewConnections(const std::shared_ptr<net::Connections>& used);

  // Appends "?v=" and the time, so that no cache answers.
  static std::string AddTimeStamp(std::string_view url);
  static int32_t GetNowTimeStamp();

 private:
  static inline std::shared_ptr<net::Connections> connections;
  static inline int mostConnections = 0;
};

}  // namespace launcher

// How files of the patch server are asked for. It sends code, so that only encrypted connections count unless
// the build, or whoever starts it, allows others.
#pragma once

#include <string>
#include <string_view>

#include "net/http/WebRequest.h"

namespace launcher {

struct PatchServer {
  static inline bool allowPlainHttp = false;
  // A file of certificates to trust in place of the system's.
  static inline std::string certificateFile;

  // A server that sends less than `lowestSpeed` bytes a second for so many seconds counts as silent. Ten
  // files at a time over the slowest line that anybody still has are a little faster.
  static inline int32_t patienceSec = 30;
  static constexpr int32_t lowestSpeed = 200;

  // Why an address isn't asked; empty for a good one.
  static std::string WhyRefused(std::string_view url);
  // For a request to it: redirects stay encrypted, and a silent server ends the wait.
  static net::WebRequest::Options MakeOptions();
  // Requests share them from now on, so many at once; none ends that.
  static void SetConnections(int count);

  // "?v=" and the time, so that no cache on the way answers.
  static std::string AddTimeStamp(std::string_view url);
  static int32_t GetNowTimeStamp();

 private:
  static inline std::shared_ptr<net::Connections> connections;
};

}  // namespace launcher

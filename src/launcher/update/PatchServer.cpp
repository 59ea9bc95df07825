/*
 * Decides which addresses may be requested and builds the options for requests, including the pool
 * of connections they share, which is static state.
 */
#include "launcher/update/PatchServer.h"

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Format.h"

namespace launcher {

std::string PatchServer::WhyRefused(std::string_view url) {
  if (url.starts_with("https://") || (allowPlainHttp && url.starts_with("http://"))) return {};
  return engine::Format("{0} is refused, as the connection would not be encrypted", url);
}

net::WebRequest::Options PatchServer::MakeOptions() {
  return {.connectTimeoutMs = 20'000,
          .silenceTimeoutSec = patienceSec,
          .minBytesPerSecond = minBytesPerSecond,
          .keepHttps = true,
          .certificateFile = certificateFile,
          .connections = connections};
}

void PatchServer::SetConnections(int count) {
  mostConnections = count;
  // A replaced pool lives on for as long as someone holds a pointer to it.
  connections = count > 0 ? std::make_shared<net::Connections>(count) : nullptr;
}

void PatchServer::RenewConnections(const std::shared_ptr<net::Connections>& used) {
  // Otherwise an earlier time-out has renewed them already.
  if (used && used == connections) SetConnections(mostConnections);
}

std::string PatchServer::AddTimeStamp(std::string_view url) {
  return engine::Format("{0}?v={1}", url, GetNowTimeStamp());
}

int32_t PatchServer::GetNowTimeStamp() {
  // Whole seconds, so two requests for one file within the same second get the same address.
  return static_cast<int32_t>(engine::Service<engine::Clock>().UtcMilliseconds() / 1000);
}

}  // namespace launcher

/*
 * Resolves the device's host name to IPv4 addresses and returns the first one as text, or logs the
 * error and returns an empty string.
 */
#include "core/unused/NetworkHelper.h"

#include <netdb.h>
#include <netinet/in.h>
#include <unistd.h>

#include <array>

#include "engine/base/Log.h"

namespace core {

std::string NetworkHelper::GetLocalIP() {
  std::array<char, 256> host{};
  // The last byte stays zero, so even a truncated name is terminated.
  gethostname(host.data(), host.size() - 1);
  addrinfo hints{};
  hints.ai_family = AF_INET;
  addrinfo* found = nullptr;
  const int error = getaddrinfo(host.data(), nullptr, &hints, &found);
  if (error != 0) {
    engine::Log::Error("The device's own address cannot be found: {0}", gai_strerror(error));
    return {};
  }
  std::array<char, NI_MAXHOST> text{};
  // NI_NUMERICHOST gives the address in digits instead of looking up a name.
  getnameinfo(found->ai_addr, found->ai_addrlen, text.data(), text.size(), nullptr, 0, NI_NUMERICHOST);
  freeaddrinfo(found);
  return text.data();
}

}  // namespace core

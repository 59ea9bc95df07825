// Picks a server for a key by consistent hashing: the same key always gets the same server, and a change of
// the server list moves only a small share of the keys.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "engine/base/Json.h"

namespace KetamaHash::Utils {

namespace HashAlgorithm {

using Digest = std::array<uint8_t, 16>;
Digest computeMd5(std::string_view k);
// The number in four bytes of the digest, beginning at byte 4 * nTime, lowest byte first.
int64_t hash(const Digest& digest, int nTime);

}  // namespace HashAlgorithm

class KetamaNodeLocator {
 public:
  explicit KetamaNodeLocator(std::span<const std::string> nodes, int numReps = 160);

  // Both throw std::out_of_range when there is no node.
  const std::string& GetPrimary(std::string_view k) const;
  // Each server has many points on a circle of hash values. Returns the server whose point is at `hash` or
  // follows next.
  const std::string& GetNodeForKey(int64_t hash) const;

 private:
  std::map<int64_t, std::string> ketamaNodes_;
};

namespace KetamaHashHelper {

inline constexpr int VIRTUAL_NODE_COUNT = 160;
// Selects a server from the "ip" entries of the configuration's "serverList".
std::string GetServerIP(std::string_view key, const engine::Json& serverConfig);

}  // namespace KetamaHashHelper

}  // namespace KetamaHash::Utils

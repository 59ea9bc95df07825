/*
 * Builds a ring of MD5-based points for the server addresses and picks the server whose point
 * follows the key's.
 */
#include "net/KetamaHash.h"

#include <openssl/evp.h>

#include <stdexcept>
#include <vector>

namespace KetamaHash::Utils {

HashAlgorithm::Digest HashAlgorithm::computeMd5(std::string_view k) {
  Digest digest;
  if (EVP_Digest(k.data(), k.size(), digest.data(), nullptr, EVP_md5(), nullptr) != 1)
    throw std::runtime_error("MD5 is not available");
  return digest;
}

int64_t HashAlgorithm::hash(const Digest& digest, int nTime) {
  int64_t value = 0;
  // Runs from the highest byte down: the bytes 01 02 00 00 give 0x0201, which is 513. The result
  // is never negative.
  for (int i = 3; i >= 0; --i) value = value << 8 | digest.at(static_cast<size_t>(nTime * 4 + i));
  return value;
}

KetamaNodeLocator::KetamaNodeLocator(std::span<const std::string> nodes, int numReps) {
  constexpr int pointsPerDigest = 4;
  for (const std::string& node : nodes) {
    // Each digest yields four points, so 160 repetitions take 40 digests per node.
    for (int i = 0; i < numReps / pointsPerDigest; ++i) {
      const HashAlgorithm::Digest digest = HashAlgorithm::computeMd5(node + std::to_string(i));
      // If two points coincide, the later node takes the place.
      for (int h = 0; h < pointsPerDigest; ++h) ketamaNodes_[HashAlgorithm::hash(digest, h)] = node;
    }
  }
}

const std::string& KetamaNodeLocator::GetPrimary(std::string_view k) const {
  return GetNodeForKey(HashAlgorithm::hash(HashAlgorithm::computeMd5(k), 0));
}

const std::string& KetamaNodeLocator::GetNodeForKey(int64_t hash) const {
  if (ketamaNodes_.empty()) throw std::out_of_range("There is no server to choose from");
  const auto next = ketamaNodes_.lower_bound(hash);
  // Past the last point the circle begins again at the first.
  return next == ketamaNodes_.end() ? ketamaNodes_.begin()->second : next->second;
}

std::string KetamaHashHelper::GetServerIP(std::string_view key, const engine::Json& serverConfig) {
  std::vector<std::string> addresses;
  for (const engine::Json& server : serverConfig["serverList"].Elements())
    addresses.push_back(server["ip"].ToText());
  // The ring is built anew for each call, so it always fits the given configuration.
  return KetamaNodeLocator(addresses, VIRTUAL_NODE_COUNT).GetPrimary(key);
}

}  // namespace KetamaHash::Utils

/*
 * Puts a header of type and body length in front of a body, and takes it off again. Both
 * directions copy the body into a new buffer from the MemoryPool, so the result doesn't share
 * memory with the input.
 */
#include "net/messages/PackageProtocol.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "net/buffers/MemoryPool.h"

namespace PomeloNet::PackageProtocol {

using Pomelo::Common::BytesPtr;
using Pomelo::Common::MemoryPool;

BytesPtr encode(PackageType type) {
  return encode(type, Pomelo::Common::Bytes::Empty());
}

BytesPtr encode(PackageType type, const BytesPtr& body) {
  const std::span<const uint8_t> bytes = body->Used();
  if (bytes.size() > MAX_BODY_LENGTH)
    throw std::length_error("A package of " + std::to_string(bytes.size()) + " bytes is too large to send");
  BytesPtr package = MemoryPool::Instance->Alloc(HEADER_LENGTH + bytes.size());
  const std::span<uint8_t> out = package->Used();
  out[0] = static_cast<uint8_t>(type);
  // The length takes three bytes, highest first: 70000 is sent as 1, 17, 112.
  out[1] = static_cast<uint8_t>(bytes.size() >> 16);
  out[2] = static_cast<uint8_t>(bytes.size() >> 8);
  out[3] = static_cast<uint8_t>(bytes.size());
  std::copy(bytes.begin(), bytes.end(), out.begin() + HEADER_LENGTH);
  return package;
}

// The body is whatever follows the header; the length inside the header isn't read. The buffer
// must therefore hold exactly one package. A header alone gives an empty body, and the type is
// passed on unchecked.
Package decode(const BytesPtr& buffer) {
  const std::span<const uint8_t> bytes = buffer->Used();
  if (bytes.size() < HEADER_LENGTH) throw std::length_error("A package without a whole header");
  const std::span<const uint8_t> body = bytes.subspan(HEADER_LENGTH);
  Package package{bytes[0], static_cast<int32_t>(body.size()), MemoryPool::Instance->Alloc(body.size())};
  std::copy(body.begin(), body.end(), package.body->Used().begin());
  return package;
}

}  // namespace PomeloNet::PackageProtocol

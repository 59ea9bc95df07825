/*
 * Converts KCP segments to and from bytes; Read and AppendTo must handle the header fields in the
 * same order.
 */
#include "net/transport/KcpSegment.h"

#include "engine/base/LittleEndian.h"

namespace PomeloNet {
namespace {

template <class Int>
Int Take(std::span<const uint8_t>& bytes) {
  const Int value = engine::ReadLittleEndian<Int>(bytes);
  bytes = bytes.subspan(sizeof(Int));
  return value;
}

template <class Int>
void Put(std::vector<uint8_t>& out, Int value) {
  // Lowest byte first: 0x0102 becomes 02 01.
  for (size_t i = 0; i < sizeof(Int); ++i) out.push_back(static_cast<uint8_t>(value >> 8 * i));
}

}  // namespace

bool KcpSegment::Read(std::span<const uint8_t>& datagram) {
  // This one check covers all the Take calls below, which don't check the length themselves.
  if (datagram.size() < kHeaderLength) return false;
  conv = Take<uint32_t>(datagram);
  cmd = static_cast<KcpCommand>(Take<uint8_t>(datagram));
  fragmentsLeft = Take<uint8_t>(datagram);
  window = Take<uint16_t>(datagram);
  timestampMs = Take<uint32_t>(datagram);
  number = Take<uint32_t>(datagram);
  nextExpected = Take<uint32_t>(datagram);
  const uint32_t length = Take<uint32_t>(datagram);
  // The header is already removed from `datagram` here, so a caller can't go on with it after
  // false.
  if (cmd < KcpCommand::Push || cmd > KcpCommand::TellWindow || length > datagram.size()) return false;
  // Refers to the datagram's bytes without copying them, so they must outlive the segment.
  data = datagram.first(length);
  datagram = datagram.subspan(length);
  return true;
}

// Adds to what `datagram` already holds, so that several segments can share one.
void KcpSegment::AppendTo(std::vector<uint8_t>& datagram) const {
  Put(datagram, conv);
  Put(datagram, static_cast<uint8_t>(cmd));
  Put(datagram, fragmentsLeft);
  Put(datagram, window);
  Put(datagram, timestampMs);
  Put(datagram, number);
  Put(datagram, nextExpected);
  Put(datagram, static_cast<uint32_t>(data.size()));
  datagram.insert(datagram.end(), data.begin(), data.end());
}

}  // namespace PomeloNet

// The format of KCP: a datagram contains segments, each with a 24-byte little-endian header.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace PomeloNet {

enum class KcpCommand : uint8_t {
  Push = 81,        // data
  Ack = 82,         // acknowledges a segment
  AskWindow = 83,   // asks for the receiver's free window
  TellWindow = 84,  // answers with the free window
};

struct KcpSegment {
  static constexpr size_t kHeaderLength = 24;

  uint32_t conv = 0;
  KcpCommand cmd = KcpCommand::Push;
  uint8_t fragmentsLeft = 0;  // number of fragments of this message that follow
  uint16_t window = 0;        // free segments in the sender's receive window
  uint32_t timestampMs =
      0;  // time of sending in ms; an acknowledgement repeats that of the acknowledged segment
  uint32_t number = 0;
  uint32_t nextExpected = 0;  // all segments before this number were received
  std::span<const uint8_t> data = {};

  // Removes the first segment from `datagram` and reads it. False if it is incomplete or invalid.
  bool Read(std::span<const uint8_t>& datagram);
  void AppendTo(std::vector<uint8_t>& datagram) const;
};

}  // namespace PomeloNet

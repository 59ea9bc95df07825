// The wire form of KCP: a datagram is a run of segments, each with a 24-byte little-endian header.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace PomeloNet {

enum class KcpCommand : uint8_t {
  Push = 81,        // data
  Ack = 82,         // one segment has arrived
  AskWindow = 83,   // how much can you take?
  TellWindow = 84,  // this much
};

struct KcpSegment {
  static constexpr size_t HeaderLength = 24;

  uint32_t conv = 0;
  KcpCommand cmd = KcpCommand::Push;
  uint8_t frg = 0;   // fragments of the same message that follow
  uint16_t wnd = 0;  // segments that the sender can still take
  uint32_t ts = 0;   // sending time in ms; an acknowledgement echoes the time of what it acknowledges
  uint32_t sn = 0;
  uint32_t una = 0;  // everything before this number has arrived
  std::span<const uint8_t> data = {};

  // Takes the first segment off `datagram`; false when there is no whole, valid one.
  bool Read(std::span<const uint8_t>& datagram);
  void AppendTo(std::vector<uint8_t>& datagram) const;
};

}  // namespace PomeloNet

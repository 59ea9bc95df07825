// Feeds a KCP session with datagrams from a hostile peer. The input is a list of datagrams. Before each of
// them come one byte, the number of frames that pass before it arrives, and its length as a little-endian
// 16-bit number.
#include <cstdlib>

#include "net/transport/KcpSession.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* input, size_t size) {
  using PomeloNet::KcpSession;
  size_t sent = 0;
  KcpSession session(1, [&](std::span<const uint8_t> datagram) {
    if (datagram.empty() || datagram.size() > KcpSession::kMaxSent) std::abort();
    sent += datagram.size();
  });
  uint32_t now = 0;
  session.Send(std::vector<uint8_t>(100'000, 7), now);

  std::span<const uint8_t> rest(input, size);
  std::vector<uint8_t> piece(1024);
  while (rest.size() >= 3) {
    now += 16u * rest[0];
    const size_t length = std::min<size_t>(rest[1] | rest[2] << 8, rest.size() - 3);
    sent = 0;
    const bool taken = session.Input(rest.subspan(3, length), now);
    // A valid datagram may make the session send all of its data, an invalid one nothing.
    if (sent > (taken ? 100'000u : 0u)) std::abort();
    session.Update(now);
    // Don't always read the received data, as a slow program wouldn't.
    if (length % 4 != 0) {
      while (session.Receive(piece) > 0) {
      }
    }
    rest = rest.subspan(3 + length);
  }
  return 0;
}

// A KCP conversation: a reliable byte stream over datagrams that may be lost, duplicated or reordered. It has
// no socket and no clock; `now` is in milliseconds and may wrap around.
#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "net/transport/KcpSegment.h"

namespace PomeloNet {

class KcpSession {
 public:
  // Size limits of sent and received datagrams.
  static constexpr size_t kMaxSent = 1400;
  static constexpr size_t kMaxReceived = 1500;

  // Largest number of unacknowledged segments; the peer's window may reduce it.
  static constexpr uint32_t kSendWindow = 32;

  using Output = std::function<void(std::span<const uint8_t> datagram)>;
  KcpSession(uint32_t conv, Output output, uint32_t sendWindow = kSendWindow)
      : conv_(conv), output_(std::move(output)), sendWindow_(sendWindow) {}

  // Queues `data` and sends as much as the peer's window allows. Returns false and queues nothing if too much
  // data is waiting because the peer doesn't answer.
  bool Send(std::span<const uint8_t> data, uint32_t now);

  // Processes a datagram and acknowledges it immediately. False if it is malformed or belongs to another
  // conversation.
  bool Input(std::span<const uint8_t> datagram, uint32_t now);

  // Copies received bytes to `out` in order and returns their number; 0 if there are none.
  size_t Receive(std::span<uint8_t> out);

  // Resends lost segments. Call it often, such as once a frame.
  void Update(uint32_t now) { Flush(now); }

 private:
  static constexpr uint32_t kReceiveWindow = 128;

  struct Outgoing {
    uint8_t fragmentsLeft = 0;
    bool acknowledged = false;
    bool sent = false;
    int overtaken = 0;  // number of later segments acknowledged before this one
    uint32_t sentAtMs = 0;
    uint32_t timeout = 0;
    std::vector<uint8_t> data;
  };
  struct Acknowledgement {
    uint32_t number;
    uint32_t timestampMs;
  };

  bool IsValid(std::span<const uint8_t> datagram) const;
  void TakeData(const KcpSegment& segment);
  void TakeAcknowledgement(const KcpSegment& segment, uint32_t now);
  void DropArrived(uint32_t nextExpected);
  void MeasureRoundTrip(uint32_t milliseconds);

  void Flush(uint32_t now);
  void SendAcknowledgements();
  void SendWindowMessages(uint32_t now);
  void SendData(uint32_t now);
  void Append(KcpSegment segment);
  void SendDatagram();

  uint16_t FreeWindow() const { return static_cast<uint16_t>(kReceiveWindow - arrived_.size()); }
  uint32_t SendNext() const { return firstInFlight_ + static_cast<uint32_t>(inFlight_.size()); }

  const uint32_t conv_;
  const Output output_;
  const uint32_t sendWindow_;
  std::vector<uint8_t> datagram_;  // the datagram being assembled

  // Sending. The first segment in `inFlight_` has the number `firstInFlight_`.
  std::deque<Outgoing> waiting_;
  std::deque<Outgoing> inFlight_;
  size_t waitingBytes_ = 0;
  uint32_t firstInFlight_ = 0;
  uint32_t peerWindow_ = kReceiveWindow;
  uint32_t nextAskMs_ = 0;
  uint32_t askPauseMs_ = 0;  // pause between questions for the peer's window; 0 while it is open
  bool measured_ = false;
  uint32_t roundTripMs_ = 0;
  uint32_t variationMs_ = 0;
  uint32_t timeout_ = 200;

  // Receiving. Segment n waits in early_[n % kReceiveWindow] until all earlier ones have arrived.
  uint32_t receiveNext_ = 0;
  std::array<std::optional<std::vector<uint8_t>>, kReceiveWindow> early_;
  std::deque<std::vector<uint8_t>> arrived_;
  size_t readOffset_ = 0;
  std::vector<Acknowledgement> acknowledgements_;
  bool tellWindow_ = false;
};

}  // namespace PomeloNet

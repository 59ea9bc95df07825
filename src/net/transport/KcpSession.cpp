/*
 * Turns a byte stream into numbered segments and back. Data to send moves from `waiting_` to
 * `inFlight_` as the windows allow and stays there until it is acknowledged; received data moves
 * through `early_` into `arrived_`, from which Receive copies. Send, Input and Update all end in
 * Flush, which sends whatever is due. There is no lock, so calls must not overlap.
 */
#include "net/transport/KcpSession.h"

#include <algorithm>

namespace PomeloNet {
namespace {

// 1400 - 24 = 1376 bytes.
constexpr size_t kMaxData = KcpSession::kMaxSent - KcpSegment::kHeaderLength;
// A peer refuses messages with more fragments than its window, which is 128 by default.
constexpr size_t kMaxFragments = 127;
constexpr size_t kMaxWaitingBytes = 4 << 20;

constexpr uint32_t kMinTimeoutMs = 50;
constexpr uint32_t kMaxTimeoutMs = 3'000;
// Both sides read their sockets once a frame, so round trips can't be measured more precisely.
constexpr uint32_t kMinVariationMs = 20;
// Longer times are ignored, among them those of a timestamp ahead of `now`, whose difference wraps
// to a huge number.
constexpr uint32_t kMaxRoundTripMs = 60'000;
constexpr int kOvertakenLimit = 2;

constexpr uint32_t kFirstAskPauseMs = 500;
constexpr uint32_t kMaxAskPauseMs = 8'000;

// Numbers and times wrap around, so compare their signed distance.
int32_t Distance(uint32_t from, uint32_t to) {
  // From 0xFFFFFFFF to 1 the distance is 2, though a plain comparison would put 1 first.
  return static_cast<int32_t>(to - from);
}

}  // namespace

bool KcpSession::Send(std::span<const uint8_t> data, uint32_t now) {
  // Looks only at what already waits, so a call is taken whole or not at all, and one call may
  // exceed the limit.
  if (waitingBytes_ > kMaxWaitingBytes) return false;
  waitingBytes_ += data.size();
  while (!data.empty()) {
    std::span<const uint8_t> message = data.first(std::min(data.size(), kMaxFragments * kMaxData));
    data = data.subspan(message.size());
    // Rounds up: 3000 bytes give 3 fragments of 1376, 1376 and 248 bytes, with 2, 1 and 0
    // fragments left.
    for (size_t left = (message.size() + kMaxData - 1) / kMaxData; left-- > 0;) {
      const auto fragment = message.first(std::min(message.size(), kMaxData));
      message = message.subspan(fragment.size());
      Outgoing& outgoing = waiting_.emplace_back();
      outgoing.fragmentsLeft = static_cast<uint8_t>(left);
      outgoing.data.assign(fragment.begin(), fragment.end());
    }
  }
  Flush(now);
  return true;
}

size_t KcpSession::Receive(std::span<uint8_t> out) {
  if (arrived_.empty() || out.empty()) return 0;
  // Reads from one segment at a time, so the result may be shorter than `out` although more has
  // arrived.
  const auto rest = std::span(arrived_.front()).subspan(readOffset_);
  const size_t count = std::min(rest.size(), out.size());
  std::copy_n(rest.begin(), count, out.begin());
  readOffset_ += count;
  if (count == rest.size()) {
    // The receive window was full, and the peer may wait until it is told of free segments.
    if (FreeWindow() == 0) tellWindow_ = true;
    arrived_.pop_front();
    readOffset_ = 0;
  }
  return count;
}

// Checks the whole datagram before Input changes any state, so that none is processed halfway.
bool KcpSession::IsValid(std::span<const uint8_t> datagram) const {
  if (datagram.empty() || datagram.size() > kMaxReceived) return false;
  KcpSegment segment;
  while (!datagram.empty()) {
    if (!segment.Read(datagram) || segment.conv != conv_) return false;
    // The peer can't acknowledge segments that were never sent.
    if (Distance(SendNext(), segment.nextExpected) > 0) return false;
  }
  return true;
}

bool KcpSession::Input(std::span<const uint8_t> datagram, uint32_t now) {
  if (!IsValid(datagram)) return false;
  KcpSegment segment;
  while (!datagram.empty()) {
    segment.Read(datagram);
    peerWindow_ = segment.window;
    // Must come before DropArrived, which may remove the segment and with it the chance to measure
    // its round trip.
    if (segment.cmd == KcpCommand::Ack) TakeAcknowledgement(segment, now);
    DropArrived(segment.nextExpected);
    if (segment.cmd == KcpCommand::Push) TakeData(segment);
    if (segment.cmd == KcpCommand::AskWindow) tellWindow_ = true;
  }
  Flush(now);
  return true;
}

void KcpSession::TakeData(const KcpSegment& segment) {
  const int32_t ahead = Distance(receiveNext_, segment.number);
  // Dropped without an acknowledgement, so the peer sends it again. This also keeps two numbers
  // from sharing a place: with 28 segments unread, at most 99 ahead is accepted.
  if (ahead >= FreeWindow()) return;
  // Acknowledge known segments again, as the first acknowledgement may have been lost.
  acknowledgements_.push_back({segment.number, segment.timestampMs});
  if (ahead < 0) return;
  auto& place = early_[segment.number % kReceiveWindow];
  if (!place) place.emplace(segment.data.begin(), segment.data.end());
  // Closes the gap: if 6 and 7 wait and 5 arrives, all three move on and the next expected is 8.
  // Empty segments only advance the number, as Receive returns 0 for "nothing there".
  while (auto& next = early_[receiveNext_ % kReceiveWindow]) {
    if (!next->empty()) arrived_.push_back(std::move(*next));
    next.reset();
    ++receiveNext_;
  }
}

void KcpSession::TakeAcknowledgement(const KcpSegment& segment, uint32_t now) {
  // A number before `firstInFlight_` wraps to a huge index, so the check below refuses old and
  // unsent numbers alike.
  const uint32_t index = segment.number - firstInFlight_;
  if (index >= inFlight_.size() || inFlight_[index].acknowledged) return;
  inFlight_[index].acknowledged = true;
  // Frees the data, but the entry stays in place, since the position in the queue gives the
  // segment's number.
  inFlight_[index].data = {};
  if (const uint32_t elapsed = now - segment.timestampMs; elapsed <= kMaxRoundTripMs)
    MeasureRoundTrip(elapsed);
  for (uint32_t i = 0; i < index; ++i) {
    // Counts only segments last sent no later than the acknowledged one. One resent after that
    // hasn't been overtaken.
    if (Distance(inFlight_[i].sentAtMs, segment.timestampMs) >= 0) ++inFlight_[i].overtaken;
  }
}

void KcpSession::DropArrived(uint32_t una) {
  while (!inFlight_.empty() && (Distance(firstInFlight_, una) > 0 || inFlight_.front().acknowledged)) {
    inFlight_.pop_front();
    ++firstInFlight_;
  }
}

// Updates the smoothed round-trip time and its mean deviation.
void KcpSession::MeasureRoundTrip(uint32_t milliseconds) {
  // A first measurement of 100 gives a variation of 50 and a timeout of 300. If 180 follows, the
  // deviation is 80, the variation 57, the round trip 110 and the timeout 338.
  if (!measured_) {
    measured_ = true;
    roundTripMs_ = milliseconds;
    variationMs_ = milliseconds / 2;
  } else {
    const uint32_t deviation =
        milliseconds > roundTripMs_ ? milliseconds - roundTripMs_ : roundTripMs_ - milliseconds;
    variationMs_ = (3 * variationMs_ + deviation) / 4;
    roundTripMs_ = (7 * roundTripMs_ + milliseconds) / 8;
  }
  timeout_ =
      std::clamp(roundTripMs_ + std::max(4 * variationMs_, kMinVariationMs), kMinTimeoutMs, kMaxTimeoutMs);
}

void KcpSession::Flush(uint32_t now) {
  SendAcknowledgements();
  SendWindowMessages(now);
  SendData(now);
  SendDatagram();
}

void KcpSession::SendAcknowledgements() {
  for (const auto& [sn, ts] : acknowledgements_) {
    KcpSegment segment;
    segment.cmd = KcpCommand::Ack;
    segment.number = sn;
    segment.timestampMs = ts;
    Append(segment);
  }
  acknowledgements_.clear();
}

void KcpSession::SendWindowMessages(uint32_t now) {
  KcpSegment segment;
  segment.timestampMs = now;
  // While the peer's window is 0, data waits for news of free segments, which may get lost. So the
  // peer is asked after 500 ms, then after pauses of 1, 2, 4 and at most 8 seconds.
  if (peerWindow_ > 0 || waiting_.empty()) {
    askPauseMs_ = 0;
  } else if (askPauseMs_ == 0) {
    askPauseMs_ = kFirstAskPauseMs;
    nextAskMs_ = now + askPauseMs_;
  } else if (Distance(nextAskMs_, now) >= 0) {
    askPauseMs_ = std::min(2 * askPauseMs_, kMaxAskPauseMs);
    nextAskMs_ = now + askPauseMs_;
    segment.cmd = KcpCommand::AskWindow;
    Append(segment);
  }
  if (tellWindow_) {
    tellWindow_ = false;
    segment.cmd = KcpCommand::TellWindow;
    Append(segment);
  }
}

void KcpSession::SendData(uint32_t now) {
  const uint32_t window = std::min(sendWindow_, peerWindow_);
  while (!waiting_.empty() && inFlight_.size() < window) {
    // The limit in Send concerns waiting data only, not segments in flight.
    waitingBytes_ -= waiting_.front().data.size();
    inFlight_.push_back(std::move(waiting_.front()));
    waiting_.pop_front();
  }
  for (uint32_t i = 0; i < inFlight_.size(); ++i) {
    Outgoing& outgoing = inFlight_[i];
    if (outgoing.acknowledged) continue;
    // A segment is sent if it is new, if its timeout has passed, or if two later ones were
    // acknowledged first.
    if (!outgoing.sent) {
      outgoing.sent = true;
      outgoing.timeout = timeout_;
    } else if (now - outgoing.sentAtMs >= outgoing.timeout) {
      // Waits longer each time: 200, 300, 450 ms and so on up to 3 seconds.
      outgoing.timeout = std::min(outgoing.timeout + outgoing.timeout / 2, kMaxTimeoutMs);
    } else if (outgoing.overtaken < kOvertakenLimit) {
      continue;
    }
    outgoing.overtaken = 0;
    outgoing.sentAtMs = now;
    KcpSegment segment;
    segment.fragmentsLeft = outgoing.fragmentsLeft;
    segment.timestampMs = now;
    segment.number = firstInFlight_ + i;
    segment.data = outgoing.data;
    Append(segment);
  }
}

void KcpSession::Append(KcpSegment segment) {
  // A full fragment with its header is exactly 1400 bytes, so it always fits into an empty
  // datagram.
  if (datagram_.size() + KcpSegment::kHeaderLength + segment.data.size() > kMaxSent) SendDatagram();
  // Filled in here, so that segments of every kind tell the peer the current window and the next
  // expected number.
  segment.conv = conv_;
  segment.window = FreeWindow();
  segment.nextExpected = receiveNext_;
  segment.AppendTo(datagram_);
}

void KcpSession::SendDatagram() {
  if (datagram_.empty()) return;
  // The output gets a view of a buffer that is cleared right after, so it must not keep it.
  output_(datagram_);
  datagram_.clear();
}

}  // namespace PomeloNet

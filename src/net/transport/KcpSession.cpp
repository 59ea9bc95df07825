#include "net/transport/KcpSession.h"

#include <algorithm>

namespace PomeloNet {
namespace {

constexpr size_t kMaxData = KcpSession::MaxSent - KcpSegment::HeaderLength;
// A peer refuses messages with more fragments than its window, which is 128 by default.
constexpr size_t kMaxFragments = 127;
constexpr size_t kMaxWaitingBytes = 4 << 20;

constexpr uint32_t kMinTimeout = 50;
constexpr uint32_t kMaxTimeout = 3'000;
// Both sides read their sockets once a frame, so round trips can't be measured more precisely.
constexpr uint32_t kMinVariation = 20;
constexpr uint32_t kMaxRoundTrip = 60'000;
constexpr int kOvertakenLimit = 2;

constexpr uint32_t kFirstAskPause = 500;
constexpr uint32_t kMaxAskPause = 8'000;

// Numbers and times wrap around, so compare their signed distance.
int32_t Distance(uint32_t from, uint32_t to) {
  return static_cast<int32_t>(to - from);
}

}  // namespace

bool KcpSession::Send(std::span<const uint8_t> data, uint32_t now) {
  if (waitingBytes_ > kMaxWaitingBytes) return false;
  waitingBytes_ += data.size();
  while (!data.empty()) {
    std::span<const uint8_t> message = data.first(std::min(data.size(), kMaxFragments * kMaxData));
    data = data.subspan(message.size());
    for (size_t left = (message.size() + kMaxData - 1) / kMaxData; left-- > 0;) {
      const auto fragment = message.first(std::min(message.size(), kMaxData));
      message = message.subspan(fragment.size());
      Outgoing& outgoing = waiting_.emplace_back();
      outgoing.frg = static_cast<uint8_t>(left);
      outgoing.data.assign(fragment.begin(), fragment.end());
    }
  }
  Flush(now);
  return true;
}

size_t KcpSession::Receive(std::span<uint8_t> out) {
  if (arrived_.empty() || out.empty()) return 0;
  const auto rest = std::span(arrived_.front()).subspan(readOffset_);
  const size_t count = std::min(rest.size(), out.size());
  std::copy_n(rest.begin(), count, out.begin());
  readOffset_ += count;
  if (count == rest.size()) {
    // A peer that found the window closed waits for this message.
    if (FreeWindow() == 0) tellWindow_ = true;
    arrived_.pop_front();
    readOffset_ = 0;
  }
  return count;
}

bool KcpSession::IsValid(std::span<const uint8_t> datagram) const {
  if (datagram.empty() || datagram.size() > MaxReceived) return false;
  KcpSegment segment;
  while (!datagram.empty()) {
    if (!segment.Read(datagram) || segment.conv != conv_) return false;
    // The peer can't acknowledge segments that were never sent.
    if (Distance(SendNext(), segment.una) > 0) return false;
  }
  return true;
}

bool KcpSession::Input(std::span<const uint8_t> datagram, uint32_t now) {
  if (!IsValid(datagram)) return false;
  KcpSegment segment;
  while (!datagram.empty()) {
    segment.Read(datagram);
    peerWindow_ = segment.wnd;
    if (segment.cmd == KcpCommand::Ack) TakeAcknowledgement(segment, now);
    DropArrived(segment.una);
    if (segment.cmd == KcpCommand::Push) TakeData(segment);
    if (segment.cmd == KcpCommand::AskWindow) tellWindow_ = true;
  }
  Flush(now);
  return true;
}

void KcpSession::TakeData(const KcpSegment& segment) {
  const int32_t ahead = Distance(receiveNext_, segment.sn);
  if (ahead >= FreeWindow()) return;
  // Acknowledge known segments again, as the first acknowledgement may have been lost.
  acknowledgements_.push_back({segment.sn, segment.ts});
  if (ahead < 0) return;
  auto& place = early_[segment.sn % ReceiveWindow];
  if (!place) place.emplace(segment.data.begin(), segment.data.end());
  while (auto& next = early_[receiveNext_ % ReceiveWindow]) {
    if (!next->empty()) arrived_.push_back(std::move(*next));
    next.reset();
    ++receiveNext_;
  }
}

void KcpSession::TakeAcknowledgement(const KcpSegment& segment, uint32_t now) {
  const uint32_t index = segment.sn - firstInFlight_;
  if (index >= inFlight_.size() || inFlight_[index].acknowledged) return;
  inFlight_[index].acknowledged = true;
  inFlight_[index].data = {};
  if (const uint32_t elapsed = now - segment.ts; elapsed <= kMaxRoundTrip) MeasureRoundTrip(elapsed);
  for (uint32_t i = 0; i < index; ++i) {
    if (Distance(inFlight_[i].sentAt, segment.ts) >= 0) ++inFlight_[i].overtaken;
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
  if (!measured_) {
    measured_ = true;
    roundTrip_ = milliseconds;
    variation_ = milliseconds / 2;
  } else {
    const uint32_t deviation =
        milliseconds > roundTrip_ ? milliseconds - roundTrip_ : roundTrip_ - milliseconds;
    variation_ = (3 * variation_ + deviation) / 4;
    roundTrip_ = (7 * roundTrip_ + milliseconds) / 8;
  }
  timeout_ = std::clamp(roundTrip_ + std::max(4 * variation_, kMinVariation), kMinTimeout, kMaxTimeout);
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
    segment.sn = sn;
    segment.ts = ts;
    Append(segment);
  }
  acknowledgements_.clear();
}

void KcpSession::SendWindowMessages(uint32_t now) {
  KcpSegment segment;
  segment.ts = now;
  if (peerWindow_ > 0 || waiting_.empty()) {
    askPause_ = 0;
  } else if (askPause_ == 0) {
    askPause_ = kFirstAskPause;
    nextAsk_ = now + askPause_;
  } else if (Distance(nextAsk_, now) >= 0) {
    askPause_ = std::min(2 * askPause_, kMaxAskPause);
    nextAsk_ = now + askPause_;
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
    waitingBytes_ -= waiting_.front().data.size();
    inFlight_.push_back(std::move(waiting_.front()));
    waiting_.pop_front();
  }
  for (uint32_t i = 0; i < inFlight_.size(); ++i) {
    Outgoing& outgoing = inFlight_[i];
    if (outgoing.acknowledged) continue;
    if (!outgoing.sent) {
      outgoing.sent = true;
      outgoing.timeout = timeout_;
    } else if (now - outgoing.sentAt >= outgoing.timeout) {
      outgoing.timeout = std::min(outgoing.timeout + outgoing.timeout / 2, kMaxTimeout);
    } else if (outgoing.overtaken < kOvertakenLimit) {
      continue;
    }
    outgoing.overtaken = 0;
    outgoing.sentAt = now;
    KcpSegment segment;
    segment.frg = outgoing.frg;
    segment.ts = now;
    segment.sn = firstInFlight_ + i;
    segment.data = outgoing.data;
    Append(segment);
  }
}

void KcpSession::Append(KcpSegment segment) {
  if (datagram_.size() + KcpSegment::HeaderLength + segment.data.size() > MaxSent) SendDatagram();
  segment.conv = conv_;
  segment.wnd = FreeWindow();
  segment.una = receiveNext_;
  segment.AppendTo(datagram_);
}

void KcpSession::SendDatagram() {
  if (datagram_.empty()) return;
  output_(datagram_);
  datagram_.clear();
}

}  // namespace PomeloNet

/*
 * Cuts a byte stream into packages, however the input is split. processBytes alternates between
 * readHead and readBody, which take bytes off the front of the span, while bufferOffset_ counts
 * what the current package has so far. close() may set the closed state from another thread, so
 * the loop checks the state before each step.
 */
#include "net/transport/Transporter.h"

#include <algorithm>

#include "net/log/TrafficLog.h"

namespace PomeloNet {

void Transporter::processBytes(std::span<const uint8_t> bytes) {
  Call(handlers_.heard);
  while (!bytes.empty()) {
    switch (transportState_) {
      case TransportState::readHead:
        readHead(bytes);
        break;
      case TransportState::readBody:
        readBody(bytes);
        break;
      case TransportState::closed:
        return;
    }
  }
}

void Transporter::readHead(std::span<const uint8_t>& bytes) {
  if (!Collect(bytes, headBuffer_, HeadLength)) return;
  // The length is big-endian and excludes the header: bytes 00 01 02 give 258, so 262 bytes are
  // needed.
  pkgLength_ =
      static_cast<size_t>(headBuffer_[1]) << 16 | static_cast<size_t>(headBuffer_[2]) << 8 | headBuffer_[3];
  const size_t needed = pkgLength_ + HeadLength;
  if (needed > buffer_.size()) {
    engine::Log::Warning("[Network] package size {0} exceeds default maximun size {1}", needed,
                         buffer_.size());
  }
  // bufferOffset_ stays at 4, so the body is collected right behind this copy of the header.
  std::copy(headBuffer_.begin(), headBuffer_.end(), buffer_.begin());
  Enter(TransportState::readBody);
  // Completes a package without a body immediately.
  readBody(bytes);
}

void Transporter::readBody(std::span<const uint8_t>& bytes) {
  const size_t length = pkgLength_ + HeadLength;
  // Allocate only for bytes that have arrived: the announced length may be false.
  const size_t arrived = std::min(length, bufferOffset_ + bytes.size());
  // Doubling limits the number of copies: for a package of 20004 bytes, the buffer grows from 8192
  // to 16384, then to 20004.
  if (arrived > buffer_.size()) buffer_.resize(std::min(length, std::max(arrived, 2 * buffer_.size())));
  if (!Collect(bytes, buffer_, length)) return;
  const auto package = Pomelo::Common::Bytes::Attach(std::span(buffer_).first(length));
  Call(handlers_.package, package);
  // Invalidate the buffer, as the next package overwrites its memory.
  package->Release();
  bufferOffset_ = 0;
  Enter(TransportState::readHead);
}

bool Transporter::Collect(std::span<const uint8_t>& bytes, std::span<uint8_t> to, size_t length) {
  const size_t count = std::min(bytes.size(), length - bufferOffset_);
  std::copy_n(bytes.begin(), count, to.begin() + static_cast<std::ptrdiff_t>(bufferOffset_));
  bytes = bytes.subspan(count);
  bufferOffset_ += count;
  return bufferOffset_ == length;
}

void Transporter::Enter(TransportState next) {
  TransportState now = transportState_;
  // A failed exchange reloads `now`, so a close() in between ends the loop and isn't overwritten.
  while (now != TransportState::closed && !transportState_.compare_exchange_weak(now, next)) {
  }
}

void Transporter::LogHandlerError(const char* message) {
  LogTraffic(engine::LogLevel::Error, "[Network] error while handling a package: {0}", message);
}

}  // namespace PomeloNet

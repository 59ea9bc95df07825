// The base of the transports: cuts the incoming byte stream into packages by their 4-byte header.
#pragma once

#include <array>
#include <atomic>
#include <span>
#include <vector>

#include "net/transport/Transport.h"

namespace PomeloNet {

enum class TransportState { readHead = 1, readBody = 2, closed = 3 };

class Transporter : public Transport {
 public:
  static constexpr size_t HeadLength = 4;
  // While more than this waits for the main thread, nothing is received: a server that floods the client
  // must not stop its frames.
  static constexpr uint64_t MostWaiting = 1000;

  explicit Transporter(TransportHandlers handlers) : handlers_(std::move(handlers)) {}

  // Hands over every package that `bytes` completes. One thread at a time.
  void processBytes(std::span<const uint8_t> bytes);

  void close() override { transportState_ = TransportState::closed; }

 protected:
  bool Closed() const { return transportState_ == TransportState::closed; }
  // Runs one of the owner's handlers and logs what it throws.
  template <class Handler, class... Args>
  static void Call(const Handler& handler, const Args&... args) {
    if (!handler) return;
    try {
      handler(args...);
    } catch (const std::exception& error) {
      LogHandlerError(error.what());
    } catch (...) {
      LogHandlerError("unknown exception");
    }
  }

  const TransportHandlers handlers_;

 private:
  static void LogHandlerError(const char* message);
  void readHead(std::span<const uint8_t>& bytes);
  void readBody(std::span<const uint8_t>& bytes);
  // Copies what is there of the bytes up to `length`; true when that is reached.
  bool Collect(std::span<const uint8_t>& bytes, std::span<uint8_t> to, size_t length);
  // Closed is for good, whichever thread said so.
  void Enter(TransportState next);

  std::atomic<TransportState> transportState_ = TransportState::readHead;
  std::array<uint8_t, HeadLength> headBuffer_{};
  std::vector<uint8_t> buffer_ = std::vector<uint8_t>(8192);
  size_t bufferOffset_ = 0;
  size_t pkgLength_ = 0;
};

}  // namespace PomeloNet

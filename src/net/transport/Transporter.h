// Base class of the transports: splits the incoming bytes into packages by their 4-byte header.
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
  // Receiving is suspended while more messages than this wait for the main thread. Otherwise a server could
  // send so many that the game stops responding.
  static constexpr uint64_t kMostWaiting = 1000;

  explicit Transporter(TransportHandlers handlers) : handlers_(std::move(handlers)) {}

  // Calls `package` for every package completed by `bytes`. Not thread-safe.
  void processBytes(std::span<const uint8_t> bytes);

  void close() override { transportState_ = TransportState::closed; }

 protected:
  bool Closed() const { return transportState_ == TransportState::closed; }
  // Calls a handler of the owner and logs its exceptions.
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
  // Copies bytes until `length` is reached; true when it is.
  bool Collect(std::span<const uint8_t>& bytes, std::span<uint8_t> to, size_t length);
  // Changes the state, unless it is `closed` already.
  void Enter(TransportState next);

  std::atomic<TransportState> transportState_ = TransportState::readHead;
  std::array<uint8_t, HeadLength> headBuffer_{};
  std::vector<uint8_t> buffer_ = std::vector<uint8_t>(8192);
  size_t bufferOffset_ = 0;
  size_t pkgLength_ = 0;
};

}  // namespace PomeloNet

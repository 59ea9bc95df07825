// A connection that transports packages, implemented for TCP and KCP, and its factory.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "net/buffers/Bytes.h"

namespace PomeloNet {

enum class NetworkProtocol { Tcp = 0, Kcp = 1, Udp = 2 };

// Set all handlers before opening the transport. TCP calls them on its socket thread, KCP on the thread that
// calls open() or Update(). The transport logs their exceptions and continues.
struct TransportHandlers {
  // Called once when connecting has succeeded or failed; IsSocketConnected() tells which.
  std::function<void()> connected;
  // Called for each complete package, including its header. The buffer is valid only during the call.
  std::function<void(const Pomelo::Common::BytesPtr&)> package;
  // Called at most once, when the peer has closed the connection or reading or writing has failed. Never
  // called after close().
  std::function<void()> disconnected;
  // Called for received bytes, even before a package is complete.
  std::function<void()> heard;
};

// All members are thread-safe and may be called inside a handler. Neither close() nor the destructor waits
// for a running handler, which may be the caller. So a handler may still be running after close().
class Transport {
 public:
  virtual ~Transport() = default;

  // Starts connecting. This isn't done in the constructor, as the owner must have the transport before a
  // handler runs: KCP calls `connected` inside open().
  virtual void open() = 0;
  // Starts receiving; throws without a connection.
  virtual void receive() = 0;
  // Sends a complete package, in the order of the calls. Always takes over the buffer and releases it to the
  // pool. Does nothing after close().
  virtual void send(const Pomelo::Common::BytesPtr& package) = 0;
  // Call once a frame; does the work of transports without their own thread.
  virtual void Update() {}
  virtual bool IsSocketConnected() const = 0;
  // Whether receiving is suspended because too many received messages are still unprocessed.
  virtual bool IsHeldBack() const { return false; }
  // Closes the connection permanently and drops data that still arrives.
  virtual void close() = 0;

  void start() { receive(); }
};

struct TransportAddress {
  NetworkProtocol protocol = NetworkProtocol::Tcp;
  std::string host;  // an IP address literal
  uint16_t port = 0;
  uint32_t conv = 0;  // KCP's conversation id
};

using TransportFactory =
    std::function<std::shared_ptr<Transport>(const TransportAddress&, TransportHandlers handlers)>;

// Creates TCP and KCP transports. Throws if the host isn't an IP address, and for the protocol Udp.
std::shared_ptr<Transport> MakeTransport(const TransportAddress& address, TransportHandlers handlers);

}  // namespace PomeloNet

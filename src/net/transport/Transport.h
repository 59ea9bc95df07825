// What the client protocol needs of a connection that carries packages, and how one is made.
// TCP and KCP implement it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "net/buffers/Bytes.h"

namespace PomeloNet {

enum class NetworkProtocol { Tcp = 0, Kcp = 1, Udp = 2 };

// All are set before the transport opens. TCP calls them on its socket thread, KCP on the thread that calls
// open() or Update(). What they throw is logged by the transport and ends nothing but that call.
struct TransportHandlers {
  // Once, when the attempt to connect has ended either way; IsSocketConnected() tells which.
  std::function<void()> connected;
  // One whole package, header included. The buffer is valid only during the call.
  std::function<void(const Pomelo::Common::BytesPtr&)> package;
  // At most once: the peer closed an established connection, or reading or writing failed.
  // Never after close().
  std::function<void()> disconnected;
  // Bytes have come. A long package may take its time.
  std::function<void()> heard;
};

// Every member may be called from any thread, also from inside a handler. Neither close() nor the destructor
// waits for a handler that is running, since it may be the caller; so a handler may still end after close().
class Transport {
 public:
  virtual ~Transport() = default;

  // Begins connecting. Separate from construction, so that the owner holds the transport before any handler
  // runs; KCP calls `connected` inside.
  virtual void open() = 0;
  // Begins to receive; throws when there is no connection to receive from.
  virtual void receive() = 0;
  // Sends one package whole, in the order of the calls. Takes the buffer out of the caller's frame and gives
  // it back to the pool in every case. Does nothing once closed.
  virtual void send(const Pomelo::Common::BytesPtr& package) = 0;
  // Pumps a transport that has no thread of its own; once per frame.
  virtual void Update() {}
  virtual bool IsSocketConnected() const = 0;
  // Whether it doesn't listen to the peer for now, because too much of what came still waits to be handled.
  virtual bool IsHeldBack() const { return false; }
  // For good: releases the connection, drops what still arrives.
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

// The factory of the real transports. A host that is no address literal and the protocol Udp throw.
std::shared_ptr<Transport> MakeTransport(const TransportAddress& address, TransportHandlers handlers);

}  // namespace PomeloNet

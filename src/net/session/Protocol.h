// The state machine of a connection: handshake, heartbeat, and sending and receiving packages. Thread-safe;
// no lock is held during callbacks.
#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "net/messages/MessageProtocol.h"
#include "net/messages/PackageProtocol.h"
#include "net/session/HandShakeService.h"
#include "net/session/HeartBeatService.h"
#include "net/transport/Transport.h"

namespace PomeloNet {

class PomeloClient;

enum class ProtocolState { start = 1, handshaking = 2, working = 3, closed = 4 };

// Thrown for a package that isn't allowed in the current state, and for a refused handshake.
class ProtocolError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class Protocol : public std::enable_shared_from_this<Protocol> {
 public:
  Protocol(std::weak_ptr<PomeloClient> pc, Timers& timers);

  // Creates the transport and starts connecting. `connected` is called when that has succeeded or failed.
  void open(const TransportFactory& transports, const TransportAddress& address,
            std::function<void()> connected);

  // InitProtocol and SetEncrypt affect only connections that become ready after the call.
  void InitProtocol(const engine::Json& clientProtos, const engine::Json& serverProtos,
                    const engine::Json& dict);
  void SetEncrypt(std::vector<uint8_t> encryptKeys, std::string encryptType);

  // Call once for each connection. TCP starts with a handshake, KCP is ready immediately.
  void start(const engine::Json& user, NetCallback callback);

  // Id 0 sends a notify. Returns false and sends nothing if the connection isn't ready.
  bool send(std::string_view route, uint32_t id, const engine::Json& msg);
  bool send(std::string_view route, const engine::Json& msg) { return send(route, 0, msg); }
  void send(PackageType type, const Pomelo::Common::BytesPtr& body);
  void send(PackageType type) { send(type, Pomelo::Common::Bytes::Empty()); }
  void sendHeartbeat() { send(PKG_HEARTBEAT); }

  // Called by the transport for each complete package.
  void processMessage(const Pomelo::Common::BytesPtr& bytes);
  void onHeard();
  void onDisconnect();
  void close();
  void Update();

  ProtocolState state() const;
  std::shared_ptr<PomeloClient> getPomeloClient() const { return pc_.lock(); }
  const std::shared_ptr<Transport>& getTransporter() const { return transporter_; }

 private:
  std::shared_ptr<MessageProtocol> MakeCodec() const;
  void BeginHandshake(const engine::Json& user, NetCallback callback);
  void ProcessHandshake(const Pomelo::Common::BytesPtr& body);
  void ProcessWorking(const Package& package);
  // Makes the connection ready for messages. Returns false if it was closed meanwhile.
  bool BeginWork(std::shared_ptr<MessageProtocol> codec, int64_t heartbeatSeconds);

  const std::weak_ptr<PomeloClient> pc_;
  Timers& timers_;
  bool useHandshake_ = true;
  std::shared_ptr<Transport> transporter_;  // set by open, before anything else runs
  const std::shared_ptr<HandShakeService> handshake_;

  mutable std::mutex mutex_;
  ProtocolState state_ = ProtocolState::start;
  std::shared_ptr<MessageProtocol> messageProtocol_;
  std::shared_ptr<HeartBeatService> heartBeatService_;
  std::vector<uint8_t> encryptKeys_;
  std::string encryptType_;
  engine::Json clientProtos_;
  engine::Json serverProtos_;
  engine::Json dict_;
};

}  // namespace PomeloNet

// The state machine of one connection: handshake, heartbeat, and the way of packages in and out.
// Members may be called from any thread; nothing is called out under a lock.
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

// A package that makes no sense now, or a refused handshake.
class ProtocolError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

class Protocol : public std::enable_shared_from_this<Protocol> {
 public:
  Protocol(std::weak_ptr<PomeloClient> pc, Timers& timers);

  // Makes the transport and begins to connect; `connected` runs when the attempt has ended.
  void open(const TransportFactory& transports, const TransportAddress& address,
            std::function<void()> connected);

  // Both count for connections that become ready afterwards.
  void InitProtocol(const engine::Json& clientProtos, const engine::Json& serverProtos,
                    const engine::Json& dict);
  void SetEncrypt(std::vector<uint8_t> encryptKeys, std::string encryptType);

  // Once for a connection. TCP shakes hands first, KCP is ready at once.
  void start(const engine::Json& user, NetCallback callback);

  // Id 0 is a notify. False when the connection is not ready and nothing was sent.
  bool send(std::string_view route, uint32_t id, const engine::Json& msg);
  bool send(std::string_view route, const engine::Json& msg) { return send(route, 0, msg); }
  void send(PackageType type, const Pomelo::Common::BytesPtr& body);
  void send(PackageType type) { send(type, Pomelo::Common::Bytes::Empty()); }
  void sendHeartbeat() { send(PKG_HEARTBEAT); }

  // One whole package from the transport.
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
  // False when the connection was closed meanwhile.
  bool BeginWork(std::shared_ptr<MessageProtocol> codec, int64_t heartbeatSeconds);

  const std::weak_ptr<PomeloClient> pc_;
  Timers& timers_;
  bool useHandshake_ = true;
  std::shared_ptr<Transport> transporter_;  // set by open, before anything else runs
  const std::shared_ptr<HandShakeService> handshake_;

  mutable std::mutex lock_;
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

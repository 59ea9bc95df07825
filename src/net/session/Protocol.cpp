/*
 * Runs the state machine of a connection between its transport and its client. With TCP it goes
 * from start through handshaking to working; with KCP it goes straight to working, and closed is
 * final. Incoming packages are checked against the state and passed to the handshake, the
 * heartbeat or the client. `mutex_` guards the state, the codec and the heartbeat service; it is
 * released before the transport or the client is called. `open` must come first, since it creates
 * the transport.
 */
#include "net/session/Protocol.h"

#include "engine/base/Log.h"
#include "net/buffers/EncodingUTF8.h"
#include "net/buffers/MemoryPool.h"
#include "net/messages/ReceivedJson.h"
#include "net/session/PomeloClient.h"

namespace PomeloNet {

using engine::Json;
using engine::Log;
using Pomelo::Common::BytesPtr;
using Pomelo::Common::MemoryPool;

namespace {

std::string InvalidPackage(int32_t type, ProtocolState state) {
  constexpr std::string_view types[] = {"PKG_HANDSHAKE", "PKG_HANDSHAKE_ACK", "PKG_HEARTBEAT", "PKG_DATA",
                                        "PKG_KICK"};
  constexpr std::string_view states[] = {"start", "handshaking", "working", "closed"};
  // Both tables are indexed from 1: type 4 prints as PKG_DATA, while a type outside 1 to 5 prints
  // as its number.
  const std::string name =
      type >= PKG_HANDSHAKE && type <= PKG_KICK ? std::string(types[type - 1]) : std::to_string(type);
  return engine::Format("[Pomelo] invalid type of package {0} for state: {1}", name,
                        states[static_cast<size_t>(state) - 1]);
}

// Converts a value from the server to a number; `otherwise` if that fails.
int32_t NumberOr(const Json& value, int32_t otherwise) {
  try {
    return value.ToInt32();
  } catch (const engine::ConversionError&) {
    return otherwise;
  }
}

}  // namespace

Protocol::Protocol(std::weak_ptr<PomeloClient> pc, Timers& timers)
    : pc_(std::move(pc)), timers_(timers), handshake_(std::make_shared<HandShakeService>(timers)) {}

void Protocol::open(const TransportFactory& transports, const TransportAddress& address,
                    std::function<void()> connected) {
  useHandshake_ = address.protocol == NetworkProtocol::Tcp;
  TransportHandlers handlers;
  handlers.connected = std::move(connected);
  // The handlers hold the protocol weakly, because it owns the transport they are given to. Strong
  // pointers could keep both alive forever.
  handlers.package = [protocol = weak_from_this()](const BytesPtr& bytes) {
    if (const auto self = protocol.lock()) self->processMessage(bytes);
  };
  handlers.heard = [protocol = weak_from_this()] {
    if (const auto self = protocol.lock()) self->onHeard();
  };
  handlers.disconnected = [protocol = weak_from_this()] {
    if (const auto self = protocol.lock()) self->onDisconnect();
  };
  // Stored before it is opened, because `connected` may run inside `open` and call `start`, which
  // uses `transporter_`.
  transporter_ = transports(address, std::move(handlers));
  transporter_->open();
}

void Protocol::InitProtocol(const Json& clientProtos, const Json& serverProtos, const Json& dict) {
  // These values are read only by MakeCodec, so a change has no effect once the connection is
  // working.
  const std::lock_guard guard(mutex_);
  clientProtos_ = clientProtos;
  serverProtos_ = serverProtos;
  dict_ = dict;
}

void Protocol::SetEncrypt(std::vector<uint8_t> encryptKeys, std::string encryptType) {
  const std::lock_guard guard(mutex_);
  encryptKeys_ = std::move(encryptKeys);
  encryptType_ = std::move(encryptType);
}

std::shared_ptr<MessageProtocol> Protocol::MakeCodec() const {
  const std::lock_guard guard(mutex_);
  return std::make_shared<MessageProtocol>(encryptKeys_, encryptType_, dict_, serverProtos_, clientProtos_);
}

void Protocol::start(const Json& user, NetCallback callback) {
  if (useHandshake_) {
    BeginHandshake(user, std::move(callback));
    return;
  }
  if (state() != ProtocolState::start) throw ProtocolError("The connection was started before");
  // If this throws, the state is still `start` and the call can be repeated. The 0 seconds below
  // mean that no heartbeat is started.
  transporter_->start();
  if (BeginWork(MakeCodec(), 0) && callback) callback(Json::Object({{"code", 200}}), 0);
}

// Start waiting before the transport receives, as the answer may come before this function returns.
void Protocol::BeginHandshake(const Json& user, NetCallback callback) {
  MemoryPool::Frame frame;
  // The package is built before the state changes, so a failure here leaves the connection ready
  // for another attempt.
  const std::string request = HandShakeService::request(user).Write();
  const BytesPtr package =
      PackageProtocol::encode(PKG_HANDSHAKE, Pomelo::Common::EncodingUTF8::GetBytes(request));
  {
    const std::lock_guard guard(mutex_);
    // Check and change happen under one lock, so two concurrent calls can't both begin a
    // handshake.
    if (state_ != ProtocolState::start) throw ProtocolError("The connection was started before");
    state_ = ProtocolState::handshaking;
  }
  handshake_->start(std::move(callback));
  NetCallback dropped;
  try {
    transporter_->start();
  } catch (...) {
    // Ends the wait without calling the callback. The state goes back only from `handshaking`, so
    // that a close in the meantime stays final.
    handshake_->finish(dropped);
    const std::lock_guard guard(mutex_);
    if (state_ == ProtocolState::handshaking) state_ = ProtocolState::start;
    throw;
  }
  transporter_->send(package);
  // If the connection was closed before `handshake_` began to wait, end the wait here.
  if (state() == ProtocolState::closed) handshake_->finish(dropped);
}

bool Protocol::send(std::string_view route, uint32_t id, const Json& msg) {
  std::shared_ptr<MessageProtocol> codec;
  {
    const std::lock_guard guard(mutex_);
    // BeginWork sets the codec together with this state, so there is a codec whenever the state is
    // `working`. Returning true doesn't promise delivery: if the connection closes after this
    // check, the package is dropped silently.
    if (state_ != ProtocolState::working) return false;
    codec = messageProtocol_;
  }
  MemoryPool::Frame frame;
  send(PKG_DATA, codec->encode(route, id, MSG_REQUEST, msg));
  return true;
}

void Protocol::send(PackageType type, const BytesPtr& body) {
  if (state() == ProtocolState::closed) return;
  MemoryPool::Frame frame;
  transporter_->send(PackageProtocol::encode(type, body));
}

void Protocol::processMessage(const BytesPtr& bytes) {
  MemoryPool::Frame frame;
  const Package package = PackageProtocol::decode(bytes);
  const ProtocolState now = state();
  // Before `working`, any type except the handshake throws. Packages that arrive after closing are
  // only logged.
  switch (now) {
    case ProtocolState::start:
    case ProtocolState::handshaking:
      if (package.type != PKG_HANDSHAKE) throw ProtocolError(InvalidPackage(package.type, now));
      ProcessHandshake(package.body);
      return;
    case ProtocolState::working:
      ProcessWorking(package);
      return;
    case ProtocolState::closed:
      Log::Warning("{0}", InvalidPackage(package.type, now));
      return;
  }
}

void Protocol::ProcessHandshake(const BytesPtr& body) {
  const Json reply = ParseReceived(Pomelo::Common::EncodingUTF8::GetString(body->Used()));
  const Json& sys = reply["sys"];
  // A code that can't be converted counts as 0 and is refused.
  if (!sys.IsObject() || NumberOr(reply["code"], 0) != 200)
    throw ProtocolError("Handshake error! Please check your handshake config.");
  // The reply is checked and the codec built before `finish`. If either throws, the wait is still
  // open, and the timeout or `close` ends it.
  std::shared_ptr<MessageProtocol> codec = MakeCodec();

  NetCallback callback;
  if (!handshake_->finish(callback)) {
    Log::Warning("[Pomelo] a handshake reply came too late");
    return;
  }
  // This must precede BeginWork: in the state `working` other threads can send data, which could
  // overtake the acknowledgement.
  send(PKG_HANDSHAKE_ACK);
  if (!BeginWork(std::move(codec), NumberOr(sys["heartbeat"], 0)) || !callback) return;
  const Json user = reply["user"].IsObject() ? reply["user"] : Json::Object();
  // A user object {"id": 7} reaches the caller as {"id": 7, "code": 0}; a code set by the server
  // is kept. Without a handshake the caller gets 200 instead.
  if (!user.Members().Contains("code")) user.Members().Set("code", 0);
  callback(user, 0);
}

bool Protocol::BeginWork(std::shared_ptr<MessageProtocol> codec, int64_t heartbeatSeconds) {
  const std::lock_guard guard(mutex_);
  if (state_ == ProtocolState::closed) return false;
  messageProtocol_ = std::move(codec);
  state_ = ProtocolState::working;
  if (heartbeatSeconds < 1) return true;
  HeartBeatService::Actions actions;
  actions.beat = [protocol = weak_from_this()] {
    if (const auto self = protocol.lock()) self->sendHeartbeat();
  };
  actions.failed = [protocol = weak_from_this()] {
    if (const auto self = protocol.lock()) self->onDisconnect();
  };
  actions.isDeaf = [transport = transporter_] { return transport->IsHeldBack(); };
  heartBeatService_ = std::make_shared<HeartBeatService>(heartbeatSeconds, timers_, std::move(actions));
  // Started under the mutex, so that `close` can't take the service before its timer exists and
  // leave that timer running.
  heartBeatService_->start();
  return true;
}

void Protocol::ProcessWorking(const Package& package) {
  std::shared_ptr<MessageProtocol> codec;
  std::shared_ptr<HeartBeatService> heartbeat;
  {
    const std::lock_guard guard(mutex_);
    // Work with copies from here on, since the client's callbacks may call `send` or `close`,
    // which lock the mutex. `heartbeat` is null if the server gave no interval or the connection
    // was closed meanwhile.
    codec = messageProtocol_;
    heartbeat = heartBeatService_;
  }
  switch (package.type) {
    case PKG_HANDSHAKE:
    case PKG_HANDSHAKE_ACK:
      throw ProtocolError(InvalidPackage(package.type, ProtocolState::working));
    case PKG_HEARTBEAT:
      if (heartbeat) heartbeat->resetTimeout();
      return;
    case PKG_DATA:
      if (heartbeat) heartbeat->resetTimeout();
      if (const auto client = getPomeloClient()) client->processMessage(codec->decode(package.body));
      return;
    case PKG_KICK:
      Log::Info("[Pomelo] kick by server");
      // This normally closes the protocol too, through the client's Dispose. The `close` after it
      // covers a client that no longer exists.
      onDisconnect();
      close();
      return;
    default:
      return;
  }
}

void Protocol::onHeard() {
  std::shared_ptr<HeartBeatService> heartbeat;
  {
    const std::lock_guard guard(mutex_);
    heartbeat = heartBeatService_;
  }
  if (heartbeat) heartbeat->resetTimeout();
}

void Protocol::onDisconnect() {
  if (const auto client = getPomeloClient()) client->disconnect();
}

void Protocol::close() {
  std::shared_ptr<HeartBeatService> heartbeat;
  {
    const std::lock_guard guard(mutex_);
    // Only the first call gets further, so Dispose, a kick and the client's destructor may all
    // call this.
    if (state_ == ProtocolState::closed) return;
    state_ = ProtocolState::closed;
    heartbeat = std::move(heartBeatService_);
  }
  // There is no transport if creating it failed in `open`.
  if (transporter_) transporter_->close();
  if (heartbeat) heartbeat->stop();
  NetCallback dropped;
  // The handshake callback is released without being called.
  handshake_->finish(dropped);
}

void Protocol::Update() {
  transporter_->Update();
}

ProtocolState Protocol::state() const {
  const std::lock_guard guard(mutex_);
  return state_;
}

}  // namespace PomeloNet

/*
 * Connects a connection's protocol to its callbacks, and can delay traffic for tests. A request
 * registers its callback under a new id before the protocol sends it; a received message arrives
 * in processMessage and goes to Dispatch, which finds the callback by id or the handlers by route.
 * With a simulated lag, both directions first pass through queues that UpdateLagSimulation
 * empties. The client owns the protocol, which refers back to it only weakly.
 */
#include "net/session/PomeloClient.h"

#include <algorithm>
#include <optional>

#include "engine/base/CallStack.h"
#include "engine/base/Log.h"

namespace PomeloNet {

using engine::Json;
using engine::Log;

namespace {

std::string_view Name(NetworkProtocol protocol) {
  switch (protocol) {
    case NetworkProtocol::Tcp:
      return "Tcp";
    case NetworkProtocol::Kcp:
      return "Kcp";
    case NetworkProtocol::Udp:
      break;
  }
  return "Udp";
}

// Removes and returns the first entry that is due.
template <class Package>
std::optional<Package> TakeDue(std::mutex& lock, std::deque<Package>& queue, int64_t now) {
  const std::lock_guard guard(lock);
  // Takes the first due entry in queue order, not the one with the earliest time. An entry with
  // time 1000 is taken from 1001 on. Because of the jitter, a later message can overtake an
  // earlier one.
  const auto found =
      std::find_if(queue.begin(), queue.end(), [now](const Package& package) { return package.time < now; });
  if (found == queue.end()) return std::nullopt;
  std::optional<Package> due(std::move(*found));
  queue.erase(found);
  return due;
}

}  // namespace

std::shared_ptr<PomeloClient> PomeloClient::Create(const std::string& host, uint16_t port,
                                                   NetworkProtocol protocolType, ConnectCallback callback,
                                                   uint32_t conv) {
  return Create(host, port, protocolType, std::move(callback), conv, Services{});
}

std::shared_ptr<PomeloClient> PomeloClient::Create(const std::string& host, uint16_t port,
                                                   NetworkProtocol protocolType, ConnectCallback callback,
                                                   uint32_t conv, const Services& services) {
  if (protocolType == NetworkProtocol::Udp)
    throw std::invalid_argument("There is no transport for plain UDP");
  // Only a reference to the timers is kept, so they must outlive the client.
  const std::shared_ptr<PomeloClient> client(new PomeloClient(
      engine::Format("{0}://{1}:{2}", Name(protocolType), host, port), conv, *services.timers));
  // The protocol needs a weak pointer to the client, so this can't happen in the constructor. It
  // must be set before `open`, as `callback` may run inside that call and use the client.
  client->protocol_ = std::make_shared<Protocol>(client, *services.timers);
  client->protocol_->open(services.transports, {protocolType, host, port, conv},
                          [weak = std::weak_ptr(client), callback = std::move(callback)]() mutable {
                            // Release the callback after this call. It may hold the client, which owns this
                            // handler through its transport, and so neither would ever be destroyed.
                            const ConnectCallback once = std::exchange(callback, nullptr);
                            if (const auto self = weak.lock(); self && once) once(self);
                          });
  return client;
}

PomeloClient::PomeloClient(std::string name, uint32_t conversation, Timers& timers)
    : debugName(std::move(name)), conv(conversation), timers_(timers) {}

PomeloClient::~PomeloClient() {
  // `protocol_` is null if creating it failed. After Dispose, `close` has no further effect.
  if (protocol_) protocol_->close();
}

void PomeloClient::initProtos(const Json& clientProtos, const Json& serverProtos, const Json& dict) {
  protocol_->InitProtocol(clientProtos, serverProtos, dict);
}

bool PomeloClient::connect(const Json& user, NetCallback handshakeCallback) {
  try {
    // With KCP the handshake callback runs inside this call, so a std::exception that it throws is
    // also logged below and gives false.
    protocol_->start(user, std::move(handshakeCallback));
    return true;
  } catch (const std::exception& error) {
    Log::Error("{0}", error.what());
    return false;
  }
}

bool PomeloClient::request(std::string_view route, const Json& msg, NetCallback action) {
  // True means only that the request was queued. Whether it can be sent is decided when it is due.
  if (const int32_t lag = simulatedLag; lag > 0)
    return Delay({false, 0, msg, std::string(route), std::move(action)}, lag);
  return SendRequest(route, msg, std::move(action));
}

bool PomeloClient::SendRequest(std::string_view route, const Json& msg, NetCallback action) {
  // With the counter at 7 the id is 7, or 5 under the simulation.
  const uint32_t id = reqId_++ - (simulateOutdatedRequest ? 2 : 0);
  // Register first, as the answer may arrive on another thread before `send` returns. This call
  // stays outside the try block: when it throws for an id in use, the catch block would remove the
  // earlier request's callback.
  eventManager_.AddCallBack(id, std::move(action));
  try {
    if (protocol_->send(route, id, msg)) return true;
  } catch (...) {
    eventManager_.RemoveCallBack(id);
    throw;
  }
  eventManager_.RemoveCallBack(id);
  return false;
}

bool PomeloClient::notify(std::string_view route, const Json& msg) {
  if (const int32_t lag = simulatedLag; lag > 0) return Delay({true, 0, msg, std::string(route), {}}, lag);
  return protocol_->send(route, msg);
}

bool PomeloClient::Delay(OutcomePackage package, int32_t lag) {
  const std::lock_guard guard(lagLock_);
  // Dispose sets `disposed_` before it empties the queue under this mutex, so a package is either
  // dropped there or refused here.
  if (disposed_) return false;
  package.time = DueTime(lag);
  outcome_.push_back(std::move(package));
  return true;
}

void PomeloClient::on(std::string_view eventName, uint32_t actionID, NetCallback action) {
  eventManager_.AddOnEvent(eventName, actionID, std::move(action));
}

void PomeloClient::cancel(std::string_view eventName, uint32_t actionID) {
  eventManager_.RemoveOnEvent(eventName, actionID);
}

void PomeloClient::copyEvents(const PomeloClient& src) {
  // The map is copied under the lock of `src` and stored under this client's lock. The two are
  // never held together, so two clients can copy from each other at the same time.
  EventManager::EventMap events = src.eventManager_.getEventMap();
  Log::Info("start copying events, count={0}", events.size());
  eventManager_.copyEventMap(std::move(events));
}

void PomeloClient::reconnect() {
  eventManager_.InvokeOnEvent("onReconnect", {});
}

void PomeloClient::Dispose() {
  if (disposed_.exchange(true)) return;
  // Creating the call stack is slow, so check the log level first.
  if (Log::Accepts(engine::LogLevel::Info))
    Log::Info("[Pomelo]disconnect from {0}, stack:{1}\n", debugName, engine::CallStack());
  // Close before dropping: a request registered after the drop then finds the protocol closed, and
  // SendRequest removes its callback again. The "disconnect" handlers run last, when nothing can
  // be sent any more.
  protocol_->close();
  DropRequests();
  eventManager_.InvokeOnEvent(EVENT_DISCONNECT, Json::Object());
}

void PomeloClient::DropRequests() {
  eventManager_.DropCallBacks();
  std::deque<OutcomePackage> delayed;  // destroyed after the mutex is unlocked
  const std::lock_guard guard(lagLock_);
  delayed.swap(outcome_);
}

bool PomeloClient::IsSocketConnected() const {
  const auto& transporter = protocol_->getTransporter();
  return transporter && transporter->IsSocketConnected();
}

void PomeloClient::Update() {
  protocol_->Update();
  UpdateLagSimulation();
}

void PomeloClient::processMessage(Message msg) {
  if (const int32_t lag = simulatedLag; lag > 0) {
    const std::lock_guard guard(lagLock_);
    income_.push_back({DueTime(lag), std::move(msg)});
    return;
  }
  Dispatch(msg);
}

void PomeloClient::Dispatch(const Message& msg) {
  if (msg.type == MSG_PUSH) {
    eventManager_.InvokeOnEvent(msg.route, msg.data);
  } else if (msg.type == MSG_RESPONSE) {
    eventManager_.InvokeCallBack(msg.id, msg.data);
  }
}

int64_t PomeloClient::DueTime(int32_t lag) {
  // The jitter is about a fifth of the lag: 100 gives -20 to 19, so the message is due after 80 to
  // 119 ms. A lag below 5 has no jitter. Call this with `lagLock_` held, since it also guards
  // `rand_`.
  const int32_t lagJitterFactor = lag / 5;
  int64_t jitter = 0;
  if (lagJitterFactor > 0)
    jitter = std::uniform_int_distribution<int32_t>(-lagJitterFactor, lagJitterFactor - 1)(rand_);
  return timers_.NowMs() + lag + jitter;
}

void PomeloClient::UpdateLagSimulation() {
  if (simulatedLag < 1) return;
  // Read only once: messages that callbacks add during the loops are due after this time, so the
  // loops end.
  const int64_t now = timers_.NowMs();
  while (auto package = TakeDue(lagLock_, outcome_, now)) {
    // Sent directly, because `request` and `notify` would delay the message again. TakeDue has
    // released the mutex, so callbacks may queue new messages.
    if (package->isNotify) {
      protocol_->send(package->route, package->msg);
    } else {
      SendRequest(package->route, package->msg, std::move(package->cb));
    }
  }
  while (const auto package = TakeDue(lagLock_, income_, now)) Dispatch(package->msg);
}

}  // namespace PomeloNet

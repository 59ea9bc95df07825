// A connection to a game server over TCP or KCP, with requests, notifies and push handlers. Callbacks are not
// passed to the main thread. With TCP they run on the socket thread, or on the timer thread after a failed
// heartbeat; with KCP on the thread that calls Update.
#pragma once

#include <atomic>
#include <deque>
#include <random>

#include "net/session/EventManager.h"
#include "net/session/Protocol.h"

namespace PomeloNet {

class PomeloClient : public std::enable_shared_from_this<PomeloClient> {
 public:
  // Called when connecting has succeeded or failed; IsSocketConnected tells which. With KCP this happens
  // inside Create.
  using ConnectCallback = std::function<void(const std::shared_ptr<PomeloClient>& client)>;
  // Dependencies that tests replace.
  struct Services {
    TransportFactory transports = MakeTransport;
    Timers* timers = &SystemTimers();
  };

  // The client raises this push itself when the connection ends.
  static constexpr std::string_view EVENT_DISCONNECT = "disconnect";

  // Starts connecting. Throws if `host` isn't an IP address, and for the protocol Udp.
  static std::shared_ptr<PomeloClient> Create(const std::string& host, uint16_t port,
                                              NetworkProtocol protocolType, ConnectCallback callback,
                                              uint32_t conv = 0);
  static std::shared_ptr<PomeloClient> Create(const std::string& host, uint16_t port,
                                              NetworkProtocol protocolType, ConnectCallback callback,
                                              uint32_t conv, const Services& services);
  // Closes the connection without raising "disconnect".
  ~PomeloClient();

  // Call before connect.
  void initProtos(const engine::Json& clientProtos, const engine::Json& serverProtos,
                  const engine::Json& dict);
  // Starts the protocol; call it when the socket is connected. Logs an error and returns false on failure.
  // The callback gets an object with a "code". It runs at most once, and never after disconnect.
  bool connect(const engine::Json& user = {}, NetCallback handshakeCallback = {});
  bool connect(NetCallback handshakeCallback) { return connect({}, std::move(handshakeCallback)); }

  // Sends a request. The callback runs at most once, and is released when no answer can come any more. If the
  // connection isn't ready, returns false. The callback never runs then, nor if this function throws.
  bool request(std::string_view route, const engine::Json& msg, NetCallback action);
  bool request(std::string_view route, NetCallback action) {
    return request(route, emptyMsg_, std::move(action));
  }
  bool notify(std::string_view route, const engine::Json& msg);
  void on(std::string_view eventName, uint32_t actionID, NetCallback action);
  void cancel(std::string_view eventName, uint32_t actionID);
  // Replaces this client's handlers by those of `src`. Both clients then share them.
  void copyEvents(const PomeloClient& src);
  void sendHeartbeat() { protocol_->sendHeartbeat(); }
  // Only calls the handlers of "onReconnect"; opens no connection.
  void reconnect();

  // Closes the connection permanently. May be called on any thread and inside any callback. The first call
  // raises "disconnect".
  void Dispose();
  void disconnect() { Dispose(); }

  bool IsSocketConnected() const;
  // Call once a frame.
  void Update();
  void processMessage(Message msg);
  // Processes the delayed messages that are due.
  void UpdateLagSimulation();

  Protocol& getProtocol() { return *protocol_; }
  EventManager& getEventManager() { return eventManager_; }

  std::string debugName;
  uint32_t conv;
  // For testing the game under bad conditions: the first sends requests under an earlier request's id, the
  // second delays sent and received messages by about this many milliseconds.
  std::atomic<bool> simulateOutdatedRequest = false;
  std::atomic<int32_t> simulatedLag = 0;
  // Set by scripts; not used here.
  static inline std::atomic<bool> enableNetworkStats = false;

 private:
  struct OutcomePackage {
    bool isNotify;
    int64_t time;
    engine::Json msg;
    std::string route;
    NetCallback cb;
  };
  struct IncomePackage {
    int64_t time;
    Message msg;
  };

  PomeloClient(std::string name, uint32_t conversation, Timers& timers);
  bool SendRequest(std::string_view route, const engine::Json& msg, NetCallback action);
  void Dispatch(const Message& msg);
  // Time at which a message that is delayed now will be due.
  int64_t DueTime(int32_t lag);
  bool Delay(OutcomePackage package, int32_t lag);
  void DropRequests();

  Timers& timers_;
  EventManager eventManager_;
  std::shared_ptr<Protocol> protocol_;
  std::atomic<bool> disposed_ = false;
  std::atomic<uint32_t> reqId_ = 1;
  const engine::Json emptyMsg_ = engine::Json::Object();

  std::mutex lagLock_;
  std::minstd_rand rand_{std::random_device{}()};
  std::deque<OutcomePackage> outcome_;
  std::deque<IncomePackage> income_;
};

}  // namespace PomeloNet

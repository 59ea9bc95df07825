// One connection to a game server over TCP or KCP: requests, notifies and push handlers.
// Nothing is handed to the main thread here: every callback runs on the thread that produced it. With TCP
// that is the socket thread, or the timer thread for a failed heartbeat; with KCP it is the thread that calls
// Update.
#pragma once

#include <atomic>
#include <deque>
#include <random>

#include "net/session/EventManager.h"
#include "net/session/Protocol.h"

namespace PomeloNet {

class PomeloClient : public std::enable_shared_from_this<PomeloClient> {
 public:
  // Runs when the attempt to connect has ended; IsSocketConnected tells how. With KCP that is inside Create.
  using ConnectCallback = std::function<void(const std::shared_ptr<PomeloClient>& client)>;
  // What a client needs of the world outside.
  struct Services {
    TransportFactory transports = MakeTransport;
    Timers* timers = &SystemTimers();
  };

  // The route under which a client reports its own end.
  static constexpr std::string_view EVENT_DISCONNECT = "disconnect";

  // Begins to connect. A host that is no address literal and the protocol Udp throw.
  static std::shared_ptr<PomeloClient> Create(const std::string& host, uint16_t port,
                                              NetworkProtocol protocolType, ConnectCallback callback,
                                              uint32_t conv = 0);
  static std::shared_ptr<PomeloClient> Create(const std::string& host, uint16_t port,
                                              NetworkProtocol protocolType, ConnectCallback callback,
                                              uint32_t conv, const Services& services);
  // Closes the connection without a word to anybody.
  ~PomeloClient();

  // Before connect.
  void initProtos(const engine::Json& clientProtos, const engine::Json& serverProtos,
                  const engine::Json& dict);
  // Starts the protocol once the socket is connected. False, after a log line, when that fails. The callback
  // runs once at most, with a "code"; never after disconnect.
  bool connect(const engine::Json& user = {}, NetCallback handshakeCallback = {});
  bool connect(NetCallback handshakeCallback) { return connect({}, std::move(handshakeCallback)); }

  // The callback runs once at most, and is let go of as soon as no answer can come any more. False when the
  // connection is not ready; it then never runs, as when this throws.
  bool request(std::string_view route, const engine::Json& msg, NetCallback action);
  bool request(std::string_view route, NetCallback action) {
    return request(route, emptyMsg_, std::move(action));
  }
  bool notify(std::string_view route, const engine::Json& msg);
  void on(std::string_view eventName, uint32_t actionID, NetCallback action);
  void cancel(std::string_view eventName, uint32_t actionID);
  // Takes over the routes of another client in place of its own. Both go on sharing their handlers.
  void copyEvents(const PomeloClient& src);
  void sendHeartbeat() { protocol_->sendHeartbeat(); }
  // Tells the handlers of "onReconnect"; opens nothing.
  void reconnect();

  // For good, from any thread and from inside any callback. The first call raises "disconnect".
  void Dispose();
  void disconnect() { Dispose(); }

  bool IsSocketConnected() const;
  // Once a frame.
  void Update();
  void processMessage(Message msg);
  // Releases the delayed messages that are due.
  void UpdateLagSimulation();

  Protocol& getProtocol() { return *protocol_; }
  EventManager& getEventManager() { return eventManager_; }

  const std::string debugName;
  const uint32_t conv;
  // For tests of the game: sends an id that was used before, and delays messages by so many milliseconds.
  std::atomic<bool> simulateOutdatedRequest = false;
  std::atomic<int32_t> simulatedLag = 0;
  // Scripts set it; nothing reads it.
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
  // When a message that is delayed from now on is due.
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

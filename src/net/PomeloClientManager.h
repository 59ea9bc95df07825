// The program's connections: to the main game server, to the battle server ("replicator"), and one over
// socket.io. Scripts decide where to connect; this component updates the clients each frame and passes
// received messages to the main thread.
//
// Each connection attempt and each sent request ends exactly once: with the answer, or when the connection
// ends. Game callbacks then get null, script functions the object {"code": 300}. Without a ready connection a
// request calls nothing; scripts use the push "disconnect" for that case.
#pragma once

#include "engine/Component.h"
#include "net/Callbacks.h"
#include "net/session/PomeloClient.h"
#include "net/socketio/PomeloClient.h"

namespace net {

class PomeloClientManager final : public engine::Component {
 public:
  using Client = std::shared_ptr<PomeloNet::PomeloClient>;
  using SocketIo = std::shared_ptr<pomeloGameClient::PomeloClient>;

  static void Describe(engine::TypeBuilder<PomeloClientManager>& type);
  static inline engine::Ref<PomeloClientManager> Instance;
  // KCP conversation id for new clients.
  static inline int32_t conv = 0;

  Client pomeloClient;
  SocketIo pomeloClientSocketIO;
  // Raised when the connection to the battle server was replaced or removed.
  engine::Event<> replicatorChanged;

  // `address` is an IP address with a port, such as 10.0.0.7:3010 or [::1]:3010. `func` is called once, with
  // 200 when the socket is connected and 400 otherwise, even if scripts disconnect the client before.
  Client NewClient(const std::string& address, PomeloNet::NetworkProtocol protocolType,
                   const engine::ScriptFunction& func);
  SocketIo NewClient(const std::string& address, const engine::ScriptFunction& func);

  // Call both before Connect.
  void SetEncrypt(const Client& pc, std::vector<uint8_t> encryptKeys, std::string encryptType);
  // Gives the client ProtoManager's message schemas and, if `dict` is true, its dictionary: messages then
  // contain a short number in place of their route.
  void InitProtos(const Client& pc, bool dict);
  int32_t Connect(const Client& pc, const engine::ScriptFunction& func);

  void Request(const Client& pc, const std::string& route, const engine::Json& msg,
               const engine::ScriptFunction& func);
  // Sends a request and returns whether it was sent. The callback runs on the main thread.
  bool Request(const Client& pc, const std::string& route, const engine::Json& msg, GameCallback func);
  // Like Request, but the callback runs on the thread that decodes the answer.
  bool RequestRaw(const Client& pc, const std::string& route, const engine::Json& msg, GameCallback func);
  void Request(const SocketIo& pc, const std::string& route, const engine::Json& msg,
               const engine::ScriptFunction& func);
  // Sends a request to the main client and to the socket.io client, if they exist. The callback runs once for
  // each of them.
  void Request(const std::string& route, const engine::Json& msg, const GameCallback& cb);
  void Request(const std::string& route, const engine::Json& msg, const engine::ScriptFunction& cb);

  void Notify(const Client& pc, const std::string& route, const engine::Json& msg);
  void Notify(const SocketIo& pc, const std::string& route, const engine::Json& msg);

  // The following three functions return the handler's id, or 0 without a client.
  int32_t RegisterNetEvent(const Client& pc, const std::string& eventName,
                           const engine::ScriptFunction& func);
  int32_t RegisterNetEvent(const Client& pc, const std::string& eventName, GameCallback cb);
  int32_t RegisterNetEventRaw(const Client& pc, const std::string& eventName, GameCallback cb);
  // Always returns 0: the handler can't be removed before its client ends.
  int32_t RegisterNetEvent(const SocketIo& pc, const std::string& eventName,
                           const engine::ScriptFunction& cb);
  void UnregisterNetEvent(const Client& pc, const std::string& eventName, int32_t callbackID);
  void CopyEvents(const Client& dest, const Client& src);
  int32_t GenCallbackID() { return nextCallbackID++; }

  int32_t SetMainClient(const Client& pc);
  int32_t SetMainClient(const SocketIo& pc);
  // Replaces the connection to the battle server, which orders the players' inputs into frames. Disconnects
  // the previous client. `guid` is the id that the server has given to the new client.
  int32_t SetReplicatorClient(const Client& pc, int32_t guid);
  const Client& GetReplicatorClient() const { return replicatorClient_; }
  // The battle server's id for this client.
  int32_t GetClientGuid() const { return clientGuid_; }

  void Disconnect(const Client& pc);
  void Disconnect(const SocketIo& pc);
  // Disconnects all clients.
  void Disconnect();

  void OnCreated() override;
  void OnFrame() override;
  void OnPaused(bool paused) override;
  void OnQuit() override { Disconnect(); }

 private:
  static bool Send(const Client& pc, const std::string& route, const engine::Json& msg, OpenRequest request);
  static void Send(const SocketIo& pc, const std::string& route, const engine::Json& msg, GameCallback func);
  int32_t Register(const Client& pc, const std::string& eventName, GameCallback cb, CallbackThread thread);
  void InstallReplicatorClient(const Client& pc);

  static inline int32_t nextCallbackID = 1;

  // Clients that are still connecting. They are kept until scripts know whether connecting succeeded.
  std::vector<Client> connecting_;
  std::vector<SocketIo> opening_;
  Client replicatorClient_;
  int32_t clientGuid_ = 0;
};

}  // namespace net

/*
 * Creates the server connections, updates the current ones each frame and links them with scripts.
 * A Pomelo client comes from NewClient, gets its encryption and schemas, then connects, and a
 * setter makes it current. Requests to either kind of client go through OpenRequest, which reports
 * a missing answer; pushes of Pomelo clients go through BuildCBFunc. Script functions are wrapped
 * as game callbacks, so both share one path. Handlers may replace the member pointers during a
 * call, so calls into a client hold their own copy of the pointer.
 */
#include "net/PomeloClientManager.h"

#include "core/DispatcherEx.h"
#include "core/MessengerEvents.h"
#include "engine/base/Log.h"
#include "net/http/HttpHelper.h"
#include "net/log/TrafficLog.h"
#include "net/messages/ProtoManager.h"

namespace net {

using core::DispatcherEx;
using engine::Json;
using engine::Log;
using engine::Value;
using PomeloNet::RouteFilterForLog;

namespace {

constexpr int32_t kConnected = 200;
constexpr int32_t kNotConnected = 400;
// Marks a missing answer to a request or to Connect; NewClient reports the two codes above.
constexpr int32_t kNoAnswer = 300;

void TraceSent(std::string_view format, const std::string& route, const Json& msg) {
  if (RouteFilterForLog(route)) PomeloNet::PrintJsonObject(engine::Format(format, route), msg);
}

template <class... A>
void Call(const engine::ScriptFunction& func, const A&... arguments) {
  const Value list[] = {Value::Of(arguments)...};
  if (func) func(list);
}

// Scripts read the "code" of an answer without checking for null.
Json ForScript(const Json& answer) {
  return answer.IsNull() ? Json::Object({{"code", kNoAnswer}}) : answer;
}

GameCallback AnswerTo(const engine::ScriptFunction& func) {
  return [func](const Json& answer, int32_t elapsedMs) { Call(func, ForScript(answer), elapsedMs); };
}
GameCallback MessageTo(const engine::ScriptFunction& func) {
  return [func](const Json& message, int32_t) { Call(func, message); };
}

struct Address {
  std::string host;
  uint16_t port;
};

Address ParseAddress(const std::string& address) {
  // The last colon separates the port, as an IPv6 host has colons of its own: in [::1]:3010 it is
  // at index 5, which leaves the port 3010 and the host [::1].
  const size_t colon = address.rfind(':');
  if (colon == std::string::npos) throw std::invalid_argument("There is no port in the address " + address);
  const int32_t port = engine::ParseInt32(std::string_view(address).substr(colon + 1));
  // Checked before the cast below, which would turn 65537 into 1.
  if (port < 0 || port > UINT16_MAX) throw std::out_of_range("No such port: " + address);
  std::string host = address.substr(0, colon);
  host.erase(0, host.find_first_not_of('['));
  host.erase(host.find_last_not_of(']') + 1);
  return {std::move(host), static_cast<uint16_t>(port)};
}

// Runs one step per frame until a step returns false. The step is taken by value, so that the
// coroutine owns it from frame to frame.
engine::Routine Host(HttpHelper::Routine step) {
  while (step()) co_await engine::NextFrame();
}

}  // namespace

void PomeloClientManager::OnCreated() {
  Instance = this;
  // Gives HttpHelper a component to run its routines on. The lambda copies Instance, which must
  // therefore be set first.
  HttpHelper::routineHost = [host = Instance](HttpHelper::Routine routine) {
    host->StartRoutine(Host(std::move(routine)), "http", engine::RoutineLife::WhileItExists);
  };
}

void PomeloClientManager::OnFrame() {
  // Update copies of the pointers: a received message may replace a member and so destroy its client.
  if (const Client client = pomeloClient) client->Update();
  if (const Client client = replicatorClient_) client->Update();
  if (const SocketIo client = pomeloClientSocketIO) client->Update();
  // Clients that are still connecting need updates too, even if they aren't the current one: Update reports
  // to scripts whether connecting succeeded.
  const std::vector<SocketIo> opening = opening_;
  // The loop runs over a copy, so a NewClient call made during an Update can't invalidate it.
  for (const SocketIo& client : opening) {
    if (client != pomeloClientSocketIO) client->Update();
  }
  // Comes after the updates, so a client that finishes opening has had the Update that reports it.
  // From then on, only references held elsewhere keep it alive.
  std::erase_if(opening_, [](const SocketIo& client) { return !client->IsOpening(); });
}

void PomeloClientManager::OnPaused(bool paused) {
  Log::Info("On application pause, paused={0}", paused);
  core::Messenger::Broadcast(MessengerEvents::ON_APPLICATION_PAUSE, paused);
}

// ---- Clients

PomeloClientManager::Client PomeloClientManager::NewClient(const std::string& address,
                                                           PomeloNet::NetworkProtocol protocolType,
                                                           const engine::ScriptFunction& func) {
  const auto [host, port] = ParseAddress(address);
  const auto connected = [func](const Client& client) {
    // Runs on the main thread because connecting_ has no lock. The task holds the client, so
    // removing the entry can't destroy it before its state is read. The state counts as it is at
    // that moment, not as it was when the attempt ended.
    DispatcherEx::RunOnMainThread([func, client] {
      if (Instance) std::erase(Instance->connecting_, client);
      Call(func, client->IsSocketConnected() ? kConnected : kNotConnected);
    });
  };
  connecting_.push_back(
      PomeloNet::PomeloClient::Create(host, port, protocolType, connected, static_cast<uint32_t>(conv)));
  return connecting_.back();
}

PomeloClientManager::SocketIo PomeloClientManager::NewClient(const std::string& address,
                                                             const engine::ScriptFunction& func) {
  // Binds a code now and returns the callback that reports it later. Whichever thread calls that,
  // the script function runs on the main thread.
  const auto report = [func](int32_t code) {
    return [func, code] { DispatcherEx::RunOnMainThread([func, code] { Call(func, code); }); };
  };
  opening_.push_back(
      std::make_shared<pomeloGameClient::PomeloClient>(address, report(kConnected), report(kNotConnected)));
  return opening_.back();
}

void PomeloClientManager::SetEncrypt(const Client& pc, std::vector<uint8_t> encryptKeys,
                                     std::string encryptType) {
  if (pc) pc->getProtocol().SetEncrypt(std::move(encryptKeys), std::move(encryptType));
}

void PomeloClientManager::InitProtos(const Client& pc, bool dict) {
  using PomeloNet::ProtoManager;
  if (!pc) return;
  pc->initProtos(ProtoManager::clientProtos, ProtoManager::serverProtos,
                 dict ? ProtoManager::dict : Json::Object());
}

int32_t PomeloClientManager::Connect(const Client& pc, const engine::ScriptFunction& func) {
  const auto answered = [func](const Json& answer, int32_t) { Call(func, ForScript(answer)); };
  OpenRequest request("Pomelo client connect", answered);
  const auto begin = [&](PomeloNet::NetCallback answer) {
    pc->connect(std::move(answer));
    return true;  // pretends success, so that the callback also reports when connecting could not start
  };
  // Without a client nothing begins: `func` isn't called, and the result is 0 just the same.
  if (pc) request.Send(begin);
  return 0;
}

int32_t PomeloClientManager::SetMainClient(const Client& pc) {
  // The former client is only released, not disconnected; SetReplicatorClient differs in this.
  pomeloClient = pc;
  return 0;
}

int32_t PomeloClientManager::SetMainClient(const SocketIo& pc) {
  pomeloClientSocketIO = pc;
  return 0;
}

int32_t PomeloClientManager::SetReplicatorClient(const Client& pc, int32_t guid) {
  // Dispose runs on a copy of the pointer, as callbacks during it may replace the member. Setting
  // the same client again, for example with a new guid, leaves it connected.
  if (replicatorClient_ && replicatorClient_ != pc) Client(replicatorClient_)->Dispose();
  // Set before the event, so that listeners which call GetClientGuid get the id of the new client.
  clientGuid_ = guid;
  InstallReplicatorClient(pc);
  return 0;
}

// Also the setter of the script property replicatorClient. It neither disconnects the former
// client nor changes the guid. The event comes last, so its listeners find the new client in
// place.
void PomeloClientManager::InstallReplicatorClient(const Client& pc) {
  replicatorClient_ = pc;
  replicatorChanged();
}

void PomeloClientManager::Disconnect(const Client& pc) {
  if (!pc) return;
  Log::Info("[Pomelo]disconnect");
  pc->Dispose();
}

void PomeloClientManager::Disconnect(const SocketIo& pc) {
  if (!pc) return;
  Log::Info("[Pomelo]disconnect");
  pc->disconnect();
}

// The members keep their pointers, so the clients stay installed after they are disconnected. Each
// call holds a copy, which keeps the client alive if a handler replaces the member meanwhile.
void PomeloClientManager::Disconnect() {
  Disconnect(Client(pomeloClient));
  if (const SocketIo client = pomeloClientSocketIO) {
    Log::Info("[Pomelo]disconnect pomeloClientSocketIO");
    client->disconnect();
  }
  if (const Client client = replicatorClient_) {
    Log::Info("[Pomelo]disconnect from replicator");
    client->Dispose();
  }
}

// ---- Requests and notifies

bool PomeloClientManager::Send(const Client& pc, const std::string& route, const Json& msg,
                               OpenRequest request) {
  TraceSent("[Pomelo]Send:[{0}]", route, msg);
  // A null client ends here with false, and the callback is not called. Once sent, the request
  // lives on in the callback that the client stores, although `request` itself ends on return.
  return pc && request.Send(
                   [&](PomeloNet::NetCallback answer) { return pc->request(route, msg, std::move(answer)); });
}

void PomeloClientManager::Request(const Client& pc, const std::string& route, const Json& msg,
                                  const engine::ScriptFunction& func) {
  Request(pc, route, msg, AnswerTo(func));
}

bool PomeloClientManager::Request(const Client& pc, const std::string& route, const Json& msg,
                                  GameCallback func) {
  return Send(pc, route, msg, OpenRequest(route, std::move(func)));
}

bool PomeloClientManager::RequestRaw(const Client& pc, const std::string& route, const Json& msg,
                                     GameCallback func) {
  return Send(pc, route, msg, OpenRequest(route, std::move(func), CallbackThread::Decoding));
}

void PomeloClientManager::Send(const SocketIo& pc, const std::string& route, const Json& msg,
                               GameCallback func) {
  TraceSent("[Pomelo]Send:[{0}]", route, msg);
  OpenRequest request(route, std::move(func), CallbackThread::Main, PomeloNet::TraceSocketIoResponse);
  if (!pc) return;
  request.Send([&](PomeloNet::NetCallback answer) {
    // The client's callback has one argument, so this wrapper adds the id 0, which the receiver
    // ignores. It also owns `answer`: when the client releases it unanswered, null is reported.
    return pc->request(route, msg, [answer = std::move(answer)](const Json& object) { answer(object, 0); });
  });
}

void PomeloClientManager::Request(const SocketIo& pc, const std::string& route, const Json& msg,
                                  const engine::ScriptFunction& func) {
  Send(pc, route, msg, [func](const Json& answer, int32_t) { Call(func, ForScript(answer)); });
}

void PomeloClientManager::Request(const std::string& route, const Json& msg, const GameCallback& cb) {
  if (const Client client = pomeloClient) Request(client, route, msg, cb);
  if (const SocketIo client = pomeloClientSocketIO) {
    // A message that is no object is replaced by an empty Json here, while the main client gets it
    // unchanged.
    Send(client, route, msg.IsObject() ? msg : Json(), [cb](const Json& answer, int32_t) {
      if (cb) cb(answer, 0);
    });
  }
}

void PomeloClientManager::Request(const std::string& route, const Json& msg,
                                  const engine::ScriptFunction& cb) {
  Request(route, msg, AnswerTo(cb));
}

void PomeloClientManager::Notify(const Client& pc, const std::string& route, const Json& msg) {
  TraceSent("[Pomelo]Notify:[{0}]", route, msg);
  if (pc) pc->notify(route, msg);
}

void PomeloClientManager::Notify(const SocketIo& pc, const std::string& route, const Json& msg) {
  TraceSent("[Pomelo]Send:[{0}]", route, msg);
  if (pc) pc->notify(route, msg);
}

// ---- Pushes

int32_t PomeloClientManager::Register(const Client& pc, const std::string& eventName, GameCallback cb,
                                      CallbackThread thread) {
  if (!pc) return 0;
  // The counter is shared by all clients and starts at 1, so 0 remains free to mean that there was
  // no client.
  const int32_t id = GenCallbackID();
  pc->on(eventName, static_cast<uint32_t>(id), BuildCBFunc(eventName, std::move(cb), thread));
  return id;
}

int32_t PomeloClientManager::RegisterNetEvent(const Client& pc, const std::string& eventName,
                                              const engine::ScriptFunction& func) {
  return RegisterNetEvent(pc, eventName, MessageTo(func));
}

int32_t PomeloClientManager::RegisterNetEvent(const Client& pc, const std::string& eventName,
                                              GameCallback cb) {
  return Register(pc, eventName, std::move(cb), CallbackThread::Main);
}

int32_t PomeloClientManager::RegisterNetEventRaw(const Client& pc, const std::string& eventName,
                                                 GameCallback cb) {
  return Register(pc, eventName, std::move(cb), CallbackThread::Decoding);
}

int32_t PomeloClientManager::RegisterNetEvent(const SocketIo& pc, const std::string& eventName,
                                              const engine::ScriptFunction& cb) {
  if (!pc) return 0;
  Log::Info("[Pomelo]RegistNetEvent:{0}", eventName);
  pc->On(eventName, [eventName, cb](const Json& push) {
    TraceSent("[Pomelo]Received:[{0}]", eventName, push);
    DispatcherEx::RunOnMainThread([cb, push] { Call(cb, push); });
  });
  return 0;
}

void PomeloClientManager::UnregisterNetEvent(const Client& pc, const std::string& eventName,
                                             int32_t callbackID) {
  if (pc) pc->cancel(eventName, static_cast<uint32_t>(callbackID));
}

void PomeloClientManager::CopyEvents(const Client& dest, const Client& src) {
  if (dest && src) dest->copyEvents(*src);
}

}  // namespace net

// Describes the network classes for scripts.
#include "core/DispatcherEx.h"
#include "net/PomeloClientManager.h"
#include "net/http/AwaitedRequest.h"
#include "net/http/HttpHelper.h"

using engine::Json;
using engine::ScriptFunction;
using engine::TypeBuilder;
using engine::Value;

namespace PomeloNet {
namespace {

// Calls the script function on the main thread; the client may call from any thread.
NetCallback OnMainThread(const ScriptFunction& func) {
  // Stays empty for an empty function, so that the client gets no callback at all and Make can
  // test for it.
  if (!func) return {};
  return [func](const Json& data, uint32_t id) {
    // Cloned, as other handlers may use the message on this thread.
    core::DispatcherEx::RunOnMainThread([func, data = data.Clone(), id] {
      const Value list[] = {Value::Of(data), Value::Of(id)};
      if (func) func(list);
    });
  };
}

// The result keeps the whole client alive, which owns `part`.
template <class T>
std::shared_ptr<T> PartOf(PomeloClient& client, T& part) {
  // Shares the client's reference count but points at the part. The client must already belong to
  // a shared_ptr, or shared_from_this throws std::bad_weak_ptr.
  return {client.shared_from_this(), &part};
}

// The constructor for scripts. The callback gets an empty message and the id 0, whether or not the
// socket is connected, so the script has to ask IsSocketConnected.
std::shared_ptr<PomeloClient> Make(const std::string& host, uint16_t port, NetworkProtocol protocolType,
                                   const ScriptFunction& callback, uint32_t conv) {
  const NetCallback connected = OnMainThread(callback);
  return PomeloClient::Create(
      host, port, protocolType,
      [connected](const auto&) {
        if (connected) connected({}, 0);
      },
      conv);
}

}  // namespace

void DescribeType(TypeBuilder<Message>& type) {
  using Self = Message;
  type.Constructor<>();
  type.Properties<&Self::type, &Self::route, &Self::id, &Self::data>();
}

// Methods that take a script function are described by lambdas, which send it through
// OnMainThread. A name that occurs twice is an overload: connect with or without user data,
// request with or without a message.
void DescribeType(TypeBuilder<PomeloClient>& type) {
  using Self = PomeloClient;
  using Text = const std::string&;
  using Script = const ScriptFunction&;
  type.Constructor(&Make);
  type.Method("connect", [](PomeloClient& client, const Json& user, Script callback) {
    return client.connect(user, OnMainThread(callback));
  });
  type.Method("connect",
              [](PomeloClient& client, Script callback) { return client.connect(OnMainThread(callback)); });
  type.Method("request", [](PomeloClient& client, Text route, const Json& msg, Script action) {
    return client.request(route, msg, OnMainThread(action));
  });
  type.Method("request", [](PomeloClient& client, Text route, Script action) {
    return client.request(route, OnMainThread(action));
  });
  type.Method("notify",
              [](PomeloClient& client, Text route, const Json& msg) { return client.notify(route, msg); });
  // The script chooses the id itself and needs it again for cancel. The manager's GenCallbackID
  // gives ids that its own handlers don't use.
  type.Method("on", [](PomeloClient& client, Text eventName, uint32_t actionID, Script action) {
    client.on(eventName, actionID, OnMainThread(action));
  });
  type.Method("cancel", [](PomeloClient& client, Text eventName, uint32_t actionID) {
    client.cancel(eventName, actionID);
  });
  type.Methods<&Self::copyEvents, &Self::Update, &Self::processMessage, &Self::sendHeartbeat,
               &Self::reconnect, &Self::disconnect, &Self::Dispose, &Self::initProtos,
               &Self::IsSocketConnected>();
  type.Method("getProtocol", [](PomeloClient& client) { return PartOf(client, client.getProtocol()); });
  type.Method("getEventManager",
              [](PomeloClient& client) { return PartOf(client, client.getEventManager()); });
  type.Method("__tostring", [](PomeloClient& client) { return client.debugName; });

  type.StaticProperty("EVENT_DISCONNECT", [] { return std::string(PomeloClient::EVENT_DISCONNECT); });
  type.Properties<&Self::debugName, &Self::conv>();
  type.Property(
      "simulatedLag", [](PomeloClient& client) { return client.simulatedLag.load(); },
      [](PomeloClient& client, int32_t lag) { client.simulatedLag = lag; });
  type.Property(
      "simulateOutdatedRequest", [](PomeloClient& client) { return client.simulateOutdatedRequest.load(); },
      [](PomeloClient& client, bool on) { client.simulateOutdatedRequest = on; });
  // Belongs to the class, so a change applies to all clients at once, unlike the two properties
  // above.
  type.StaticProperty(
      "enableNetworkStats", [] { return PomeloClient::enableNetworkStats.load(); },
      [](bool on) { PomeloClient::enableNetworkStats = on; });
}

}  // namespace PomeloNet

namespace pomeloGameClient {

// The other client class has the same name, so this one is placed under its namespace. No members
// are described here: scripts pass such a client to the manager's functions.
void DescribeType(TypeBuilder<PomeloClient>& type) {
  type.In("pomeloGameClient");
}

}  // namespace pomeloGameClient

namespace net {
namespace {

// Passes nil to the function when the request failed.
HttpHelper::TextCallback TextTo(const ScriptFunction& func) {
  return [func](const std::string* text) {
    // Only a null pointer becomes nil; an empty answer arrives as an empty string.
    const Value list[] = {text ? Value::Of(*text) : Value()};
    if (func) func(list);
  };
}

}  // namespace

// Scripts can wait for a request in three ways: by a callback, by a condition for their coroutine
// that also drives the request, or by an object that they get without passing a callback.
void DescribeType(TypeBuilder<HttpHelper>& type) {
  using Text = const std::string&;
  type.StaticMethod("RequestWWW", [](Text url, int32_t timeoutSec, const ScriptFunction& cb) {
    HttpHelper::RequestWWW(url, timeoutSec, TextTo(cb));
  });
  // Lets a script's coroutine wait: coroutine.yield(HttpHelper.RequestUrl(url, 10, callback))
  type.StaticMethod("RequestUrl", [](Text url, int32_t timeoutSec, const ScriptFunction& cb) {
    return engine::Delegate<bool()>(
        [routine = HttpHelper::RequestUrl(url, timeoutSec, TextTo(cb)), ended = std::make_shared<bool>()] {
          // Each call runs one step and returns true once the request has ended. If the steps give
          // true, true, false, the results are false, false, true. Later calls return true without
          // another step, since `ended` is kept behind a pointer that copies of the delegate
          // share.
          return *ended || (*ended = !routine());
        });
  });
  type.StaticMethod("RequestUrl", [](Text url, int32_t timeoutSec) {
    // The callback holds a copy, and End on this copy has to complete the returned object, so
    // copies must share their state.
    const AwaitedRequest awaited;
    HttpHelper::RunRoutine(HttpHelper::RequestUrl(
        url, timeoutSec, [awaited](const WebRequest* answer) { awaited.End(answer); }));
    return awaited;
  });
  type.StaticMethods<&HttpHelper::IsUrlExist, &HttpHelper::EscapeURL>();
  type.StaticMethod("HttpPost", [](Text url, Text postDataStr, const ScriptFunction& luaFunc) {
    HttpHelper::HttpPost(url, postDataStr, TextTo(luaFunc));
  });
  type.StaticMethod("HttpPostJson", [](Text url, Text postDataStr, const ScriptFunction& cb) {
    HttpHelper::HttpPostJson(url, postDataStr, TextTo(cb));
  });
}

void PomeloClientManager::Describe(TypeBuilder<PomeloClientManager>& type) {
  using M = PomeloClientManager;
  using Body = const Json&;
  using engine::Registry;
  // The manager's methods take or return several of these types, so they are registered together
  // with it.
  engine::AddTypes<PomeloNet::NetworkProtocol, PomeloNet::Message, PomeloNet::Protocol,
                   PomeloNet::EventManager, PomeloNet::PomeloClient, pomeloGameClient::PomeloClient,
                   AwaitedRequest, HttpHelper>();

  type.Base<Component>();
  type.StaticProperties<&M::Instance>();
  // Some servers send the id as an unsigned number, others as a signed one. Both have the same bits.
  type.StaticProperty(
      "conv", [] { return M::conv; },
      [](int64_t id) {
        // The wide parameter lets both forms arrive unchanged: 4294967295 fits only the unsigned
        // range and is stored as -1, which is also what scripts read back. NewClient turns it into
        // 4294967295 again. 4294967296 fits neither range and throws.
        const bool isSigned = std::in_range<int32_t>(id);
        if (!isSigned && !std::in_range<uint32_t>(id))
          throw engine::ConversionError(engine::ToText(id) + " is no conversation id of 32 bits");
        M::conv = static_cast<int32_t>(id);
      });
  type.Properties<&M::pomeloClient, &M::pomeloClientSocketIO>();
  // Assignment only installs the client and raises replicatorChanged. To disconnect the former
  // client and store a new guid as well, scripts call SetReplicatorClient.
  type.Property("replicatorClient", &M::GetReplicatorClient, &M::InstallReplicatorClient);

  // The casts select one C++ overload each. The variant with a protocol type creates a Pomelo
  // client, the other one a socket.io client.
  type.Method("NewClient", static_cast<Client (M::*)(const std::string&, PomeloNet::NetworkProtocol,
                                                     const engine::ScriptFunction&)>(&M::NewClient));
  type.Method("NewClient",
              static_cast<SocketIo (M::*)(const std::string&, const engine::ScriptFunction&)>(&M::NewClient));
  type.Methods<&M::SetEncrypt, &M::InitProtos, &M::Connect, &M::CopyEvents>();
  // Scripts store bytes in strings.
  type.Method("SetEncrypt",
              [](M& self, const Client& pc, const std::string& encryptKeys, const std::string& encryptType) {
                // Copied byte by byte with its full length, so zero bytes are kept, and a char of
                // -1 becomes 255.
                self.SetEncrypt(pc, {encryptKeys.begin(), encryptKeys.end()}, encryptType);
              });

  // Only the variants with a script function are described; those with a GameCallback are left to
  // C++ code.
  type.Method(
      "Request",
      static_cast<void (M::*)(const Client&, const std::string&, Body, const engine::ScriptFunction&)>(
          &M::Request));
  type.Method(
      "Request",
      static_cast<void (M::*)(const SocketIo&, const std::string&, Body, const engine::ScriptFunction&)>(
          &M::Request));
  type.Method("Request",
              static_cast<void (M::*)(const std::string&, Body, const engine::ScriptFunction&)>(&M::Request));
  type.Method("Notify", static_cast<void (M::*)(const Client&, const std::string&, Body)>(&M::Notify));
  type.Method("Notify", static_cast<void (M::*)(const SocketIo&, const std::string&, Body)>(&M::Notify));
  // In C++ the raw functions call back on the decoding thread. Scripts run only on the main thread, so for
  // them RequestRaw is the same as Request.
  type.Method(
      "RequestRaw",
      static_cast<void (M::*)(const Client&, const std::string&, Body, const engine::ScriptFunction&)>(
          &M::Request));

  // The returned id is what UnregisterNetEvent needs to remove the handler.
  type.Method("RegisterNetEvent",
              static_cast<int32_t (M::*)(const Client&, const std::string&, const engine::ScriptFunction&)>(
                  &M::RegisterNetEvent));
  type.Method("RegisterNetEvent",
              static_cast<int32_t (M::*)(const SocketIo&, const std::string&, const engine::ScriptFunction&)>(
                  &M::RegisterNetEvent));
  // Bound to RegisterNetEvent for the same reason as RequestRaw: the script function has to run on
  // the main thread.
  type.Method("RegisterNetEventRaw",
              static_cast<int32_t (M::*)(const Client&, const std::string&, const engine::ScriptFunction&)>(
                  &M::RegisterNetEvent));
  type.Methods<&M::UnregisterNetEvent, &M::GenCallbackID>();

  type.Method("SetMainClient", static_cast<int32_t (M::*)(const Client&)>(&M::SetMainClient));
  type.Method("SetMainClient", static_cast<int32_t (M::*)(const SocketIo&)>(&M::SetMainClient));
  type.Methods<&M::SetReplicatorClient>();
  type.Method("Disconnect", static_cast<void (M::*)(const Client&)>(&M::Disconnect));
  type.Method("Disconnect", static_cast<void (M::*)(const SocketIo&)>(&M::Disconnect));
  // Without an argument, this ends both main clients and the replicator client.
  type.Method("Disconnect", static_cast<void (M::*)()>(&M::Disconnect));
}

}  // namespace net

/*
 * Carries requests, notifies and pushes over a socket.io session. An outgoing message is encoded
 * to one text and emitted as the name of an event. Incoming "message" events arrive during
 * Update(), are unwrapped, and go to the EventManager as a response or a push. The socket's
 * handlers capture the shared Opening and EventManager instead of the client, so they stay valid
 * if a callback destroys it.
 */
#include "net/socketio/PomeloClient.h"

#include <chrono>
#include <stdexcept>

#include "engine/base/Log.h"
#include "net/log/TrafficLog.h"
#include "net/messages/ReceivedJson.h"
#include "net/socketio/Protocol.h"

namespace pomeloGameClient {
namespace {

using engine::Json;
using engine::Log;

// Servers send a message either as JSON or as a text that contains JSON.
Json Unwrap(const Json& data) {
  return data.IsString() ? PomeloNet::ParseReceived(data.String()) : data;
}

void ProcessMessage(EventManager& events, const Json& data) {
  const Json message = Unwrap(data);
  // Only responses carry an id; a message without one is a push and is found by its route.
  if (message.Members().Contains("id")) {
    events.InvokeCallBack(message);
  } else {
    events.InvokeOnEvent(message);
  }
}

// Handles one message, or an array of messages.
void ProcessData(EventManager& events, const Json& data) {
  const Json messages = Unwrap(data);
  if (!messages.IsArray()) return ProcessMessage(events, messages);
  // An element can itself be a text with JSON, so ProcessMessage unwraps once more.
  for (const Json& message : messages.Elements()) ProcessMessage(events, message);
}

void LogMessage(const std::string& name, const Json& data, const std::string& url) {
  // Checked first, so that no message is serialized when the level is off.
  if (!Log::Accepts(engine::LogLevel::Info)) return;
  // Pass the whole text to the route filter, as it contains the route of a push.
  const std::string text = data.Write();
  if (!PomeloNet::RouteFilterForLog(text)) return;
  PomeloNet::LogTraffic(engine::LogLevel::Info, "[SocketIO] message received: {0} {1}url:{2}", name,
                        PomeloNet::BodyForLog("", std::string_view(text)), url);
}

std::string Text(const Json& data) {
  return data.IsNull() ? "" : data.Write();
}

}  // namespace

void PomeloClient::Opening::End(State next) {
  // The state and both functions are replaced before the call, so a callback that disconnects
  // finds nothing left to report. A close after a successful open reports nothing either: the
  // previous state is Open, so `first` is false.
  const bool first = std::exchange(state, next) == State::Opening;
  const auto succeeded = std::exchange(connected, nullptr), broken = std::exchange(failed, nullptr);
  const auto& report = next == State::Open ? succeeded : broken;
  if (first && report) report();
}

PomeloClient::PomeloClient(const std::string& url, std::function<void()> connected,
                           std::function<void()> failed) {
  opening_->connected = std::move(connected);
  opening_->failed = std::move(failed);
  try {
    socket_ = std::make_shared<net::SocketIoClient>(checkUrl(url));
  } catch (const std::exception& error) {
    Log::Error("Error in new SocketIO:{0}", error.what());
    // socket_ stays null from here on, which is why the other methods test it.
    opening_->End(State::Ended);
    return;
  }
  socket_->On("open", [url, opening = opening_](const std::string& name, const Json& data) {
    Log::Info("[SocketIO] Open received: {0} {1}url:{2}", name, Text(data), url);
    opening->End(State::Open);
  });
  socket_->On("error", [](const std::string& name, const Json& data) {
    Log::Error("[SocketIO] Error received: {0} {1}", name, Text(data));
  });
  socket_->On("close",
              [url, opening = opening_, events = eventManager_](const std::string& name, const Json& data) {
                Log::Info("[SocketIO] Close received: {0} {1}url:{2}", name, Text(data), url);
                // Responses can't come any more, but the push handlers stay registered until
                // disconnect().
                events->DropCallBacks();
                opening->End(State::Ended);
              });
  socket_->On("message", [url, events = eventManager_](const std::string& name, const Json& data) {
    LogMessage(name, data, url);
    ProcessData(*events, data);
  });
  socket_->Connect();
}

std::string PomeloClient::checkUrl(const std::string& url) {
  constexpr const char* header = "ws://";
  return (url.find(header) == std::string::npos ? header : "") + url +
         "/socket.io/?EIO=4&transport=websocket";
}

bool PomeloClient::request(const std::string& route, Json msg, EventManager::Callback action) {
  if (msg.IsNull()) msg = Json::Object();
  using namespace std::chrono;
  msg.Members().Add("timestamp", round<milliseconds>(system_clock::now().time_since_epoch()).count());
  // Incremented before use, so the first request has id 1 and 0 remains free to mark a notify.
  const int32_t id = ++reqId_;
  eventManager_->AddCallBack(id, std::move(action));
  const bool sent = send(id, route, msg);
  // The callback was registered before sending; without this it would wait for an answer that
  // can't come.
  if (!sent) eventManager_->RemoveCallBack(id);
  Log::Info("----- request route:{0},reqId:{1}", route, id);
  return sent;
}

void PomeloClient::notify(const std::string& route, const Json& msg) {
  if (msg.IsNull()) throw std::invalid_argument("A notify needs a message");
  send(0, route, msg);
}

bool PomeloClient::send(int32_t id, const std::string& route, const Json& msg) {
  std::string text;
  try {
    text = Protocol::encode(id, route, msg);
  } catch (const std::exception& error) {
    Log::Error("Error in protocol.encode:{0}", error.what());
  }
  if (socket_) socket_->Emit(text);
  // A message counts as sent while the session is still opening, because the socket queues it
  // until then.
  return !text.empty() && opening_->state != State::Ended;
}

void PomeloClient::On(const std::string& eventName, EventManager::Callback action) {
  eventManager_->AddOnEvent(eventName, std::move(action));
}

void PomeloClient::Update() {
  if (socket_) socket_->Update();
}

void PomeloClient::disconnect() {
  if (socket_) std::exchange(socket_, nullptr)->Close();
  eventManager_->Dispose();
  // Comes last because it may call `failed`, which may destroy this client; no member is used
  // afterwards.
  opening_->End(State::Ended);
}

PomeloClient::~PomeloClient() {
  // Cleared first, as disconnect() would otherwise report a connection that is still opening as
  // failed.
  opening_->failed = nullptr;
  disconnect();
}

}  // namespace pomeloGameClient

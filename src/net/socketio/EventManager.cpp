/*
 * Matches incoming messages to callbacks: a response takes its callback out of the map by id,
 * while a push runs the handlers stored for its route. Nothing here locks, so calls must not
 * overlap on different threads.
 */
#include "net/socketio/EventManager.h"

#include <stdexcept>

#include "net/messages/ReceivedJson.h"

namespace pomeloGameClient {

using engine::Json;

void EventManager::AddCallBack(int32_t id, Callback callback) {
  if (!callBackMap_.try_emplace(id, std::move(callback)).second) {
    throw std::invalid_argument(engine::ToText(int64_t{id}) + " waits for a response already");
  }
}

void EventManager::InvokeCallBack(const Json& msg) {
  const auto found = callBackMap_.find(msg["id"].ToInt32());
  if (found == callBackMap_.end() || !msg.Members().Contains("body")) return;
  // Taken out of the map before the call, so the callback may add, remove or drop callbacks
  // without destroying itself while it runs.
  const Callback callback = std::move(found->second);
  callBackMap_.erase(found);
  const Json& body = msg["body"];
  const Json response = body.IsString() ? PomeloNet::ParseReceived(body.String()) : body;
  response.Members();
  if (callback) callback(response);
}

void EventManager::AddOnEvent(const std::string& eventName, Callback callback) {
  eventMap_[eventName].push_back(std::move(callback));
}

void EventManager::InvokeOnEvent(const Json& msg) {
  if (!msg.Members().Contains("route") || !msg.Members().Contains("body")) return;
  const auto found = eventMap_.find(msg["route"].ToText());
  if (found == eventMap_.end()) return;
  const Json body = msg["body"];
  body.Members();
  // A copy, because a handler may add handlers or dispose this object during the loop.
  const std::vector<Callback> handlers = found->second;
  for (const Callback& handler : handlers) {
    if (handler) handler(body);
  }
}

void EventManager::Dispose() {
  DropCallBacks();
  eventMap_.clear();
}

}  // namespace pomeloGameClient

// The callbacks of one connection: by request id for responses, by route for pushes. Safe from any thread;
// nothing is called under a lock.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

#include "engine/base/Json.h"

namespace PomeloNet {

// Gets the message's data, which is null when its body was not readable, and the request id, 0 for a push.
using NetCallback = std::function<void(const engine::Json& data, uint32_t id)>;

class EventManager {
 public:
  // Id 0 and an empty callback are ignored. An id that is there already throws std::logic_error.
  void AddCallBack(uint32_t id, NetCallback callback);
  void RemoveCallBack(uint32_t id);
  // Lets go of all of them; what they still wait for will not come.
  void DropCallBacks();
  // Takes the callback out and calls it: once, whatever the peer sends.
  void InvokeCallBack(uint32_t id, const engine::Json& data);

  // A callback id that the route has already is refused with a log line.
  void AddOnEvent(std::string_view eventName, uint32_t callbackID, NetCallback callback);
  void RemoveOnEvent(std::string_view eventName, uint32_t callbackID);
  // Calls the route's handlers in the order they were added. They may add and remove handlers.
  void InvokeOnEvent(std::string_view route, const engine::Json& msg);

  // A route's handlers, shared by all connections that they were copied to.
  class HandlerTable;
  using EventMap = std::map<std::string, std::shared_ptr<HandlerTable>, std::less<>>;
  void copyEventMap(EventMap events);
  EventMap getEventMap() const;

  void Dispose();

 private:
  // None for a route without handlers so far.
  std::shared_ptr<HandlerTable> FindTable(std::string_view route) const;

  std::mutex callBackLock_;
  std::unordered_map<uint32_t, NetCallback> callBackMap_;
  mutable std::mutex eventLock_;
  EventMap eventMap_;
};

}  // namespace PomeloNet

// The callbacks of a connection: by request id for responses, by route for pushes. Thread-safe; no lock is
// held during a call.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>

#include "engine/base/Json.h"

namespace PomeloNet {

// Called with the message's data, which is null if its body was unreadable, and the request id, or 0 for a
// push.
using NetCallback = std::function<void(const engine::Json& data, uint32_t id)>;

class EventManager {
 public:
  // Ignores id 0 and empty callbacks. Throws std::logic_error for an id in use.
  void AddCallBack(uint32_t id, NetCallback callback);
  void RemoveCallBack(uint32_t id);
  // Releases all response callbacks without calling them.
  void DropCallBacks();
  // Removes the callback and calls it, so it runs only once, whatever the server sends.
  void InvokeCallBack(uint32_t id, const engine::Json& data);

  // Logs an error and does nothing if the route already has a handler with this id.
  void AddOnEvent(std::string_view eventName, uint32_t callbackID, NetCallback callback);
  void RemoveOnEvent(std::string_view eventName, uint32_t callbackID);
  // Calls the route's handlers in the order of registration. They may add and remove handlers.
  void InvokeOnEvent(std::string_view route, const engine::Json& msg);

  // The handlers of one route. Connections share the table after `copyEventMap`.
  class HandlerTable;
  using EventMap = std::map<std::string, std::shared_ptr<HandlerTable>, std::less<>>;
  void copyEventMap(EventMap events);
  EventMap getEventMap() const;

  void Dispose();

 private:
  // Null for a route that never had handlers.
  std::shared_ptr<HandlerTable> FindTable(std::string_view route) const;

  std::mutex callBackLock_;
  std::unordered_map<uint32_t, NetCallback> callBackMap_;
  mutable std::mutex eventLock_;
  EventMap eventMap_;
};

}  // namespace PomeloNet

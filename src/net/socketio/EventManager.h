// Callbacks of a socket.io connection: by request id for responses, by route for pushes.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Json.h"

namespace pomeloGameClient {

class EventManager {
 public:
  using Callback = std::function<void(const engine::Json& object)>;

  // Throws for an id in use.
  void AddCallBack(int32_t id, Callback callback);
  void RemoveCallBack(int32_t id) { callBackMap_.erase(id); }
  // Releases all response callbacks without calling them.
  void DropCallBacks() { std::map<int32_t, Callback>().swap(callBackMap_); }
  // Calls the callback that waits for this response, with the JSON object in the response's body, and removes
  // the callback.
  void InvokeCallBack(const engine::Json& msg);

  void AddOnEvent(const std::string& eventName, Callback callback);
  // Calls the handlers for the route of this push in the order of registration, with the push's body.
  void InvokeOnEvent(const engine::Json& msg);

  void Dispose();

 private:
  std::map<int32_t, Callback> callBackMap_;
  std::map<std::string, std::vector<Callback>> eventMap_;
};

}  // namespace pomeloGameClient

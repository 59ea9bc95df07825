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
  // Calls the callback for the response's id with the JSON object in its body, and removes it.
  void InvokeCallBack(const engine::Json& msg);

  void AddOnEvent(const std::string& eventName, Callback callback);
  // Calls the handlers of the push's route in the order of registration, with its body.
  void InvokeOnEvent(const engine::Json& msg);

  void Dispose();

 private:
  std::map<int32_t, Callback> callBackMap_;
  std::map<std::string, std::vector<Callback>> eventMap_;
};

}  // namespace pomeloGameClient

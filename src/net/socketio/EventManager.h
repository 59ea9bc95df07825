// Response callbacks by request id and push handlers by route of a socket.io connection.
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

  // An id that is waiting already throws.
  void AddCallBack(int32_t id, Callback callback);
  void RemoveCallBack(int32_t id) { callBackMap_.erase(id); }
  // Lets go of all of them; what they still wait for will not come.
  void DropCallBacks() { std::map<int32_t, Callback>().swap(callBackMap_); }
  // Calls the callback of the response's id, once, with the object whose text is the body.
  void InvokeCallBack(const engine::Json& msg);

  void AddOnEvent(const std::string& eventName, Callback callback);
  // Calls the handlers of the push's route, in the order in which they were added, with its body.
  void InvokeOnEvent(const engine::Json& msg);

  void Dispose();

 private:
  std::map<int32_t, Callback> callBackMap_;
  std::map<std::string, std::vector<Callback>> eventMap_;
};

}  // namespace pomeloGameClient

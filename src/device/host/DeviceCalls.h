// Calls of the device's own services, with JSON both ways. A call that wants a reply carries the number
// "request"; the reply names it and comes once, on the main thread.
#pragma once

#include <functional>

#include "engine/Component.h"
#include "engine/base/Json.h"

namespace device {

class DeviceCalls {
 public:
  using Reply = std::function<void(const engine::Json& reply)>;

  // One that the application can't answer is logged, and its reply is empty.
  static void Call(const std::string& function, const engine::Json& data);
  static void Call(const std::string& function, const engine::Json& data, Reply reply);

  // As the application sends it: a JSON object.
  static void OnReply(const std::string& text);
  // An empty one, for a service that isn't there.
  static void PostReply(int32_t request);
};

// Stands on the object "DeviceMessageReceiver".
class DeviceReplies final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DeviceReplies>& type) {
    type.Base<Component>().Methods<&DeviceReplies::OnDeviceReply>();
  }
  void OnDeviceReply(const std::string& text) { DeviceCalls::OnReply(text); }
};

}  // namespace device

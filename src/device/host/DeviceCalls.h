// Calls functions of the phone, with JSON arguments and results. A call with a reply contains the number
// "request"; the reply repeats it and arrives once, on the main thread.
#pragma once

#include <functional>

#include "engine/Component.h"
#include "engine/base/Json.h"

namespace device {

class DeviceCalls {
 public:
  using Reply = std::function<void(const engine::Json& reply)>;

  // If the application can't execute the call, this is logged and the reply is an empty one.
  static void Call(const std::string& function, const engine::Json& data);
  static void Call(const std::string& function, const engine::Json& data, Reply reply);

  // `text` is a JSON object from the application.
  static void OnReply(const std::string& text);
  // Sends an empty reply, for a service that doesn't exist.
  static void PostReply(int32_t request);
};

// Component of the object "DeviceMessageReceiver", to which the application sends replies.
class DeviceReplies final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DeviceReplies>& type) {
    type.Base<Component>().Methods<&DeviceReplies::OnDeviceReply>();
  }
  void OnDeviceReply(const std::string& text) { DeviceCalls::OnReply(text); }
};

}  // namespace device

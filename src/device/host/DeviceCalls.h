// Calls functions of the phone by name, with JSON arguments. If a reply is wanted, the call contains a
// number, "request". The reply contains the same number, and arrives once, on the main thread.
#pragma once

#include <functional>

#include "engine/Component.h"
#include "engine/base/Json.h"

namespace device {

class DeviceCalls {
 public:
  using Reply = std::function<void(const engine::Json& reply)>;

  // Calls a function of the phone. If the application can't execute it, an error is logged, and `reply` gets
  // an object that contains only the request's number.
  static void Call(const std::string& function, const engine::Json& data);
  static void Call(const std::string& function, const engine::Json& data, Reply reply);

  // Passes the application's reply to the caller. `text` is a JSON object.
  static void OnReply(const std::string& text);
  // Answers a request without a result, for services that this device doesn't have.
  static void PostReply(int32_t request);
};

// Receives the application's replies. Belongs to the object "DeviceMessageReceiver", to which the application
// sends them.
class DeviceReplies final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DeviceReplies>& type) {
    type.Base<Component>().Methods<&DeviceReplies::OnDeviceReply>();
  }
  void OnDeviceReply(const std::string& text) { DeviceCalls::OnReply(text); }
};

}  // namespace device

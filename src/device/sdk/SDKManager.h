// Calls the SDK for accounts, a part of the host application. Its functions are called by name and return at
// once. Some of them send a reply later. Arguments and replies may be secret, so only their length is logged.
#pragma once

#include <functional>
#include <optional>

#include "engine/Component.h"

namespace device {

class SDKManager {
 public:
  static void Describe(engine::TypeBuilder<SDKManager>& type);

  // Values of "code" in replies.
  static constexpr int32_t STATUSCODE_SUCCESS = 0;
  static constexpr int32_t STATUSCODE_FAILED = -1;
  static constexpr int32_t STATUSCODE_CANCEL = 1;
  static constexpr int32_t STATUSCODE_NOT_HANDLED = 2;
  static constexpr int32_t STATUSCODE_ERROR = 4;

  // The Java class of the host application that contains the SDK's functions.
  static inline std::string SDK_JAVA_CLASS = "com.vantorel.sdk.SDKBaseActivity";
  static inline bool inited = false;

  using BeginCallback = std::function<void(bool success, const std::optional<std::string>& channelID)>;
  static void OnGameBegin(BeginCallback callback);
  static void OnGameEnd();

  // Creates the object that receives the SDK's replies.
  static void Init();
  // Calls a function of the SDK. Not every function returns a result. Throws if the SDK doesn't have the
  // function. Builds without an SDK call LocalHost instead, whose reply arrives before this returns.
  using Answer = std::optional<std::string>;
  static Answer CallSDK(const std::string& funcName, const std::string& data);
  // Also calls `callback` with the next reply to this function. If an earlier callback is still waiting for
  // that reply, `callback` is ignored.
  static Answer CallSDK(const std::string& funcName, const std::string& data,
                        const engine::ScriptFunction& callback);
  // Handles a reply. `data` is the whole reply, a JSON object.
  static void OnSDKCallback(const std::string& callbackType, const std::string& data);

  static void OnSDKInit(const std::string& callbackType, const std::string& data);
  static void OnSDKLog(const std::string& callbackType, const std::string& data);
  static void OnSDKLogout(const std::string& callbackType, const std::string& data);

  // Resets everything. For tests, which start the game several times.
  static void Reset();
};

// The player's id in the SDK. Scripts set it; usage statistics contain it.
struct SDKData {
  static void Describe(engine::TypeBuilder<SDKData>& type);
  static inline std::string sdkUid;
};

// Names of the SDK's functions, and of the fields in its replies, for scripts.
struct SDKConstants {
  static void Describe(engine::TypeBuilder<SDKConstants>& type);
};

// Receives the SDK's replies. Belongs to the object "SDKMessageReceiver", to which the application sends
// them.
class SDKCallbackMessage final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<SDKCallbackMessage>& type) {
    type.Base<Component>().Methods<&SDKCallbackMessage::OnGameSDKCallback>();
  }
  void OnGameSDKCallback(const std::string& jsonstr);
};

}  // namespace device

// Calls the application's SDK, which manages accounts: functions are called by name and return at once;
// replies may follow later. Arguments and replies may be secret, so only their length is logged.
#pragma once

#include <functional>
#include <optional>

#include "engine/Component.h"

namespace device {

class SDKManager {
 public:
  static void Describe(engine::TypeBuilder<SDKManager>& type);

  // Status codes of replies.
  static constexpr int32_t STATUSCODE_SUCCESS = 0;
  static constexpr int32_t STATUSCODE_FAILED = -1;
  static constexpr int32_t STATUSCODE_CANCEL = 1;
  static constexpr int32_t STATUSCODE_NOT_HANDLED = 2;
  static constexpr int32_t STATUSCODE_ERROR = 4;

  // The Java class that handles the calls.
  static inline std::string SDK_JAVA_CLASS = "com.vantorel.sdk.SDKBaseActivity";
  static inline bool inited = false;

  using BeginCallback = std::function<void(bool success, const std::optional<std::string>& channelID)>;
  static void OnGameBegin(BeginCallback callback);
  static void OnGameEnd();

  // Creates the receiver of replies.
  static void Init();
  // Builds without an SDK use LocalHost, whose replies arrive inside the call. The result may be missing.
  // Throws if the SDK lacks the function.
  using Answer = std::optional<std::string>;
  static Answer CallSDK(const std::string& funcName, const std::string& data);
  // `callback` gets the next reply to `funcName`. It is ignored if another callback still waits for that.
  static Answer CallSDK(const std::string& funcName, const std::string& data,
                        const engine::ScriptFunction& callback);
  // `data` is the complete reply, a JSON object.
  static void OnSDKCallback(const std::string& callbackType, const std::string& data);

  static void OnSDKInit(const std::string& callbackType, const std::string& data);
  static void OnSDKLog(const std::string& callbackType, const std::string& data);
  static void OnSDKLogout(const std::string& callbackType, const std::string& data);

  // Resets everything; for tests that start the game again.
  static void Reset();
};

// The player's id in the SDK. Scripts set it; telemetry sends it.
struct SDKData {
  static void Describe(engine::TypeBuilder<SDKData>& type);
  static inline std::string sdkUid;
};

// Names of SDK functions and of fields in replies, for scripts.
struct SDKConstants {
  static void Describe(engine::TypeBuilder<SDKConstants>& type);
};

// Component of the object "SDKMessageReceiver", to which the application sends replies.
class SDKCallbackMessage final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<SDKCallbackMessage>& type) {
    type.Base<Component>().Methods<&SDKCallbackMessage::OnGameSDKCallback>();
  }
  void OnGameSDKCallback(const std::string& jsonstr);
};

}  // namespace device

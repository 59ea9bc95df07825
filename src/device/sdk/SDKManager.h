// The game's and the scripts' way to the application's SDK, with its accounts: calls by function name,
// answered at once, and replies that come later. Data and replies may be secret, so the log tells only their
// length.
#pragma once

#include <functional>
#include <optional>

#include "engine/Component.h"

namespace device {

class SDKManager {
 public:
  static void Describe(engine::TypeBuilder<SDKManager>& type);

  // Replies with a status.
  static constexpr int32_t STATUSCODE_SUCCESS = 0;
  static constexpr int32_t STATUSCODE_FAILED = -1;
  static constexpr int32_t STATUSCODE_CANCEL = 1;
  static constexpr int32_t STATUSCODE_NOT_HANDLED = 2;
  static constexpr int32_t STATUSCODE_ERROR = 4;

  // The part of the application that answers.
  static inline std::string SDK_JAVA_CLASS = "com.vantorel.sdk.SDKBaseActivity";
  static inline bool inited = false;

  using Begun = std::function<void(bool success, const std::optional<std::string>& channelID)>;
  static void OnGameBegin(Begun callback);
  static void OnGameEnd();

  // Makes the receiver of replies.
  static void Init();
  // Builds without an SDK get local answers; their replies arrive within the call. An SDK may answer nothing,
  // and one that lacks the function may throw.
  using Answer = std::optional<std::string>;
  static Answer CallSDK(const std::string& funcName, const std::string& data);
  // `callback` gets the next reply to `funcName`, unless another still waits for it.
  static Answer CallSDK(const std::string& funcName, const std::string& data,
                        const engine::ScriptFunction& callback);
  // `data` is the whole reply, a JSON object.
  static void OnSDKCallback(const std::string& callbackType, const std::string& data);

  static void OnSDKInit(const std::string& callbackType, const std::string& data);
  static void OnSDKLog(const std::string& callbackType, const std::string& data);
  static void OnSDKLogout(const std::string& callbackType, const std::string& data);

  // For another start in this process, as in tests.
  static void Reset();
};

// The account of the application's SDK, which scripts set and telemetry tells.
struct SDKData {
  static void Describe(engine::TypeBuilder<SDKData>& type);
  static inline std::string sdkUid;
};

// What scripts call the SDK's functions and the parts of replies.
struct SDKConstants {
  static void Describe(engine::TypeBuilder<SDKConstants>& type);
};

// Stands on the object "SDKMessageReceiver", where the application sends its replies.
class SDKCallbackMessage final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<SDKCallbackMessage>& type) {
    type.Base<Component>().Methods<&SDKCallbackMessage::OnGameSDKCallback>();
  }
  void OnGameSDKCallback(const std::string& jsonstr);
};

}  // namespace device

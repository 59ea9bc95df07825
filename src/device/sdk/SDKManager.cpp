#include "device/sdk/SDKManager.h"

#include <algorithm>
#include <map>

#include "device/host/HostMessages.h"
#include "device/host/LocalHost.h"
#include "engine/Service.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Split.h"
#include "launcher/identity/GameConfig.h"
#include "script_slots/LuaFunctionHelper.h"

namespace device {

using engine::Json;
using engine::Log;
using engine::ReplaceAll;
using engine::ScriptFunction;

namespace {

// These SDK ids mean that the build has no SDK.
constexpr int32_t kSimulateCallSDKs[] = {10000, 10001};

std::map<std::string, ScriptFunction> scriptCallbacks;
SDKManager::BeginCallback onSdkInitCb;

std::string SpellSDK(std::string name) {
  ReplaceAll(name, "sdk", "SDK");
  ReplaceAll(name, "Sdk", "SDK");
  return name;
}

// Returns the name under which the reply's callback is stored, such as "OnSDKLogin". Applications write
// "sdkLogin", "onSdkLogin" or "OnSdkLogin".
std::string NameOfReply(std::string name) {
  if (name.starts_with("on")) {
    ReplaceAll(name, "on", "On");
  } else if (!name.starts_with("On")) {
    name = "On" + name;
  }
  return SpellSDK(std::move(name));
}
std::string NameOfFunction(std::string name) {
  if (name.starts_with("on")) {
    ReplaceAll(name, "on", "On");
  } else {
    name = "On" + name;
  }
  return SpellSDK(std::move(name));
}

int32_t ReadCode(const Json& reply) {
  if (!reply.IsObject() || reply["code"].Kind() != engine::JsonKind::Integer)
    throw std::runtime_error("the SDK's reply has no code");
  return reply["code"].ToInt32();
}

// Reads the reply to the SDK's initialization. Returns whether it has succeeded, and the channel's id if the
// reply contains one.
std::pair<bool, std::optional<std::string>> ReadInit(const std::string& data) {
  const Json reply = Json::Parse(data);
  const int32_t code = ReadCode(reply);
  if (code == SDKManager::STATUSCODE_NOT_HANDLED) {
    Log::Warning("function: ({0}) not handled in SDK, default callback it!!!", "sdkInit");
    return {true, std::nullopt};
  }
  if (code != SDKManager::STATUSCODE_SUCCESS) {
    Log::Info("OnSDKInit init (false, null)");
    return {false, std::nullopt};
  }
  const Json& details = reply["data"];
  if (!details.IsObject()) return {true, std::nullopt};
  std::optional<std::string> channelID;
  if (!details["channelId"].IsNull()) channelID = details["channelId"].ToText();
  Log::Info("OnSDKInit init (true, {0})", channelID.value_or(""));
  return {true, channelID};
}

}  // namespace

void SDKManager::Describe(engine::TypeBuilder<SDKManager>& type) {
  type.StaticProperties<&SDK_JAVA_CLASS, &inited>();
  type.StaticMethods<&Init, &OnSDKCallback, &OnSDKInit, &OnSDKLog, &OnSDKLogout>();
  type.StaticMethod("CallSDK",
                    [](const std::string& funcName, const std::string& data, const ScriptFunction& callback) {
                      const Answer answer = CallSDK(funcName, data, callback);
                      return answer ? engine::Value::Of(*answer) : engine::Value();
                    });
}

// ---- Start and end

void SDKManager::OnGameBegin(BeginCallback callback) {
  onSdkInitCb = std::move(callback);
  Init();
  CallSDK("sdkInit", "");
}

void SDKManager::OnGameEnd() {
  Log::Info("SDKManager.OnGameEnd ... ");
  CallSDK("sdkUnInit", "");
}

void SDKManager::Init() {
  Log::Info("SDKManager.Init");
  device::HostMessages::MakeReceiver<SDKCallbackMessage>("SDKMessageReceiver");
  inited = true;
}

void SDKManager::Reset() {
  scriptCallbacks.clear();
  onSdkInitCb = nullptr;
  inited = false;
}

// ---- Calls

SDKManager::Answer SDKManager::CallSDK(const std::string& funcName, const std::string& data) {
  Log::Info("SDKManager.CallSDK ({0}, {1} bytes)", funcName, data.size());
  const bool simulated =
      std::ranges::find(kSimulateCallSDKs, launcher::GameConfig::sdkID) != std::end(kSimulateCallSDKs);
  device::Host& host = simulated ? engine::Service<device::LocalHost>() : device::AnsweringHost();
  return host.CallSDK(SDK_JAVA_CLASS, funcName, data);
}

SDKManager::Answer SDKManager::CallSDK(const std::string& funcName, const std::string& data,
                                       const ScriptFunction& callback) {
  const std::string name = NameOfFunction(funcName);
  ScriptFunction& waiting = scriptCallbacks[name];
  const bool added = callback && !waiting;
  if (added) {
    Log::Info("SDKManager.CallSDK add luaFunctionCB Name:{0}", name);
    waiting = callback;
  }
  try {
    return CallSDK(funcName, data);
  } catch (...) {
    // Remove the callback: after an exception there will be no reply.
    if (added && scriptCallbacks[name] == callback) scriptCallbacks.erase(name);
    throw;
  }
}

// ---- Replies

void SDKCallbackMessage::OnGameSDKCallback(const std::string& jsonstr) {
  Log::Info("SDKCallbackMessage OnGameSDKCallback jsonstr:{0} bytes", jsonstr.size());
  const Json reply = Json::Parse(jsonstr);
  if (!reply.IsObject() || !reply["callbackType"].IsString())
    throw std::runtime_error("the SDK's reply names no callbackType");
  SDKManager::OnSDKCallback(reply["callbackType"].String(), jsonstr);
}

void SDKManager::OnSDKCallback(const std::string& callbackType, const std::string& data) {
  const std::string name = NameOfReply(callbackType);
  Log::Info("SDKManager.OnSDKCallback callbackType:{0}, data:{1} bytes", name, data.size());
  // Remove the callback before calling it: it may call the same function of the SDK again.
  if (const auto waiting = scriptCallbacks.extract(name); waiting && waiting.mapped()) {
    Log::Info("SDKManager.OnSDKCallback call lua callbackType:{0}", name);
    try {
      const engine::Value argument = engine::Value::Of(data);
      waiting.mapped()({&argument, 1});
    } catch (const std::exception& error) {
      Log::Error("{0}", error.what());
    }
  }
  if (name == "OnSDKInit") OnSDKInit(name, data);
  if (name == "OnSDKLog") OnSDKLog(name, data);
  if (name == "OnSDKLogout") OnSDKLogout(name, data);
}

void SDKManager::OnSDKInit(const std::string&, const std::string& data) {
  Log::Info("OnSDKInit init callback");
  const auto [success, channelID] = ReadInit(data);
  if (onSdkInitCb) onSdkInitCb(success, channelID);
  Log::Info("OnSDKInit init callback end");
}

void SDKManager::OnSDKLog(const std::string&, const std::string& data) {
  Log::Info("{0}", data);
}

void SDKManager::OnSDKLogout(const std::string&, const std::string& data) {
  if (ReadCode(Json::Parse(data)) == STATUSCODE_SUCCESS && script_slots::LuaFunctionHelper::Logout)
    script_slots::LuaFunctionHelper::Logout();
}

// ---- For scripts

void SDKData::Describe(engine::TypeBuilder<SDKData>& type) {
  type.StaticProperties<&sdkUid>();
}

void SDKConstants::Describe(engine::TypeBuilder<SDKConstants>& type) {
  static const std::pair<const char*, const std::string> texts[] = {
      {"SDKInit", "sdkInit"},
      {"SDKUnInit", "sdkUnInit"},
      {"SDKLogin", "sdkLogin"},
      {"SDKLogout", "sdkLogout"},
      {"SDKSwitchAccount", "sdkSwitchAccount"},
      {"SDKVisitorBind", "sdkVisitorBind"},
      {"SDKCheckVisitor", "sdkCheckVisitor"},
      {"SDKGetDeviceModel", "getDeviceModel"},
      {"SDKJoinQQGroup", "joinQQGroup"},
      {"SDKClearLocalNotifications", "clearLocalNotifications"},
      {"RealNameVerified", "realNameVerified"},
      {"PopIDFA", "popIDFA"},
      {"CALLBACKDATA_TYPE", "callbackType"},
      {"CALLBACKDATA_CODE", "code"},
      {"CALLBACKDATA_DATA", "data"},
  };
  for (const auto& [name, text] : texts) type.StaticProperty(name, &text);
}

}  // namespace device

/*
 * Chooses the host for the game's calls, and answers them on a machine without a host application.
 * Notification functions go to `notifications_`, and SDK calls report success through SDKManager.
 */
#include "device/host/LocalHost.h"

#include "core/TextOperations.h"
#include "device/host/DeviceCalls.h"
#include "device/sdk/SDKManager.h"
#include "engine/Device.h"
#include "engine/Service.h"
#include "engine/base/Log.h"

namespace device {

Host& AnsweringHost() {
  return Host::current ? *Host::current : engine::Service<LocalHost>();
}

std::optional<std::string> LocalHost::CallSDK(const std::string&, const std::string& function,
                                              const std::string&) {
  engine::Log::Info("SDKManager.CallSDK simulateCall ({0})", function);
  // The callback is called before CallSDK returns. For the function "login", its name is
  // "OnLogin".
  SDKManager::OnSDKCallback("On" + CommonExtern::FirstCharToUpper(function), R"({"code":0})");
  return "";
}

void LocalHost::CallDevice(const std::string& function, const std::string& data) {
  const engine::Json request = engine::Json::Parse(data);
  if (function == "openWebPage") {
    // Open the page in the browser, and reply below at once: the browser doesn't report when the page is
    // closed.
    engine::Service<engine::Device>().OpenUrl(request["url"].ToText());
  } else if (!notifications_.Call(function, request)) {
    engine::Log::Info("This machine has nothing to answer {0}", function);
  }
  // Functions that do nothing here are answered, too, as their callbacks would otherwise stay in
  // DeviceCalls.
  if (!request["request"].IsNull()) DeviceCalls::PostReply(request["request"].ToInt32());
}

}  // namespace device

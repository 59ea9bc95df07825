/*
 * Forwards the launcher's requests to the managers for logging, plug-ins, the SDK and event
 * tracking. Install connects both sides: it publishes the single instance through `current` and
 * sets the function that creates the default channel.
 */
#include "device/DeviceServices.h"

#include "device/channels/ChannelFactory.h"
#include "device/diagnostics/LogManager.h"
#include "device/host/Host.h"
#include "device/plugins/PluginManager.h"
#include "device/sdk/SDKManager.h"
#include "device/telemetry/DataTrackHelper.h"

namespace device {

void DeviceServices::Install() {
  // Static, because `current` keeps pointing to it after Install returns.
  static DeviceServices services;
  current = &services;
  launcher::DefaultChannel::Create = &ChannelFactory::CreateChannel;
}

void DeviceServices::EnableDebugLog(engine::LogLevel logType) {
  LogManager::EnableDebugLog(logType);
}

void DeviceServices::InitPlugins() {
  PluginManager::Init();
}

void DeviceServices::OnGameBegin(const BeginCallback& begun) {
  SDKManager::OnGameBegin(begun);
}

void DeviceServices::OnGameEnd() {
  SDKManager::OnGameEnd();
}

std::string DeviceServices::CallSDK(const std::string& function, const std::string& data) {
  try {
    // The caller gets an empty string both for a call without a value and for a HostError, and
    // only the latter is logged. Other exceptions pass through.
    return SDKManager::CallSDK(function, data).value_or("");
  } catch (const HostError& error) {
    engine::Log::Warning("The SDK has no answer to {0}: {1}", function, error.what());
    return {};
  }
}

void DeviceServices::ReportEvent(const std::string& event, const std::string& action,
                                 const std::string& reason) {
  // An empty action selects the overload without one, so the event is not sent with a blank
  // action.
  if (action.empty()) return DataTrackHelper::SMEvent(event, reason);
  DataTrackHelper::SMEvent(event, action, reason);
}

void DeviceServices::ReportModule(int32_t module, const std::string& name, const std::string& result) {
  DataTrackHelper::ModuleConversion("", module, name, result);
}

}  // namespace device

#include "device/DeviceServices.h"

#include "device/channels/ChannelFactory.h"
#include "device/plugins/PluginManager.h"
#include "device/sdk/SDKManager.h"

namespace device {

void DeviceServices::Install() {
  static DeviceServices services;
  current = &services;
  DefaultChannel::Create = &ChannelFactory::CreateChannel;
}

void DeviceServices::InitPlugins() {
  PluginManager::Init();
}

void DeviceServices::OnGameBegin(const Begun& begun) {
  SDKManager::OnGameBegin(begun);
}

void DeviceServices::OnGameEnd() {
  SDKManager::OnGameEnd();
}

std::string DeviceServices::CallSDK(const std::string& function, const std::string& data) {
  return SDKManager::CallSDK(function, data);
}

}  // namespace device

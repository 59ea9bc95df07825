#include "device/Types.h"

#include "core/GameQuality.h"
#include "device/QualityManager.h"
#include "device/channels/ChannelFactory.h"
#include "device/diagnostics/ApplicationHelper.h"
#include "device/diagnostics/LogManager.h"
#include "device/facilities/GameCenterManager.h"
#include "device/facilities/PushNotificationManager.h"
#include "device/facilities/ShareHelper.h"
#include "device/facilities/SwitchedOff.h"
#include "device/facilities/WebViewManager.h"
#include "device/host/DeviceCalls.h"
#include "device/plugins/PluginManager.h"
#include "device/sdk/SDKManager.h"
#include "device/telemetry/DataTrackHelper.h"

namespace device {

void RegisterTypes() {
  using engine::Registry;
  Registry::Add<DeviceReplies>();
  Registry::Add<SDKManager>();
  Registry::Add<SDKData>();
  Registry::Add<SDKConstants>();
  Registry::Add<SDKCallbackMessage>();
  Registry::Add<ChannelSettings>();
  Registry::Add<PluginManager>();
  Registry::Add<PushNotificationManager>();
  Registry::Add<GameCenterManager>();
  Registry::Add<ShareHelper>();
  Registry::Add<WebViewManager>();
  Registry::Add<VoiceChatHelper>();
  Registry::Add<ADFunctionManager>();
  Registry::Add<DataTrackHelper>();
  Registry::Add<LogManager>();
  Registry::Add<ApplicationHelper>();
  Registry::Add<GCHelper>();
  Registry::Add<QuitController>();
  Registry::Add<core::GameQuality>();
  Registry::Add<QualityManager>();
}

}  // namespace device

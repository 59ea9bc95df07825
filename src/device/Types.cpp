/*
 * Hands the classes of this layer to the engine's registry in a single call. A class lists its own
 * members in a static Describe, as QualityManager does, so only its name is needed here.
 */
#include "device/Types.h"

#include "core/GameQuality.h"
#include "device/QualityManager.h"
#include "device/channels/ChannelFactory.h"
#include "device/diagnostics/ApplicationHelper.h"
#include "device/diagnostics/LogManager.h"
#include "device/facilities/DisabledServices.h"
#include "device/facilities/GameCenterManager.h"
#include "device/facilities/PushNotificationManager.h"
#include "device/facilities/ShareHelper.h"
#include "device/facilities/WebViewManager.h"
#include "device/host/DeviceCalls.h"
#include "device/plugins/PluginManager.h"
#include "device/sdk/SDKManager.h"
#include "device/telemetry/DataTrackHelper.h"

namespace device {

void RegisterTypes() {
  using engine::Registry;
  // LocalUser needs no entry, because the Describe of GameCenterManager adds it.
  engine::AddTypes<DeviceReplies, SDKManager, SDKData, SDKConstants, SDKCallbackMessage, ChannelSettings,
                   PluginManager, PushNotificationManager, GameCenterManager, ShareHelper, WebViewManager,
                   VoiceChatHelper, ADFunctionManager, DataTrackHelper, LogManager, ApplicationHelper,
                   GCHelper, QuitController, core::GameQuality, QualityManager>();
}

}  // namespace device

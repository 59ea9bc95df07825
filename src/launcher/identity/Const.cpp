#include "launcher/identity/Const.h"

#include "engine/JsonValue.h"

namespace launcher {

void Const::Describe(engine::TypeBuilder<Const>& type) {
  type.StaticProperty("GameFrameRate", &GameFrameRate);
  type.StaticProperty("NetworkSyncFPS", &NetworkSyncFPS).StaticProperty("PlatformName", &PlatformName);
  type.StaticProperty("serverConfig", &serverConfig);
  type.StaticProperty("YvImSdkAppId", &YvImSdkAppId).StaticProperty("TroopsAppId", &TroopsAppId);
  type.StaticProperty("SharePlatformName", &SharePlatformName).StaticProperty("DeviceIdfa", &DeviceIdfa);
  type.StaticProperty("IosVersion", &IosVersion).StaticProperty("CheckServerGroup", &CheckServerGroup);
  type.StaticProperty("LuaReloaderEnabled", &LuaReloaderEnabled);
  type.StaticProperty("IsEditorMode", &IsEditorMode).StaticProperty("IsPrefabMode", &IsPrefabMode);
  type.StaticProperty("BuildVersionFile", &BuildVersionFile);
  type.StaticProperty("VersionFilelistFile", &VersionFilelistFile);
  type.StaticProperty("UpdateZipFile", &UpdateZipFile).StaticProperty("OBBFileName", &OBBFileName);
  type.StaticProperty("DebugPerformance", &DebugPerformance).StaticProperty("logType", &logType);
  type.StaticProperty("ShowFPS", &ShowFPS).StaticProperty("DebugBuild", &DebugBuild);
  type.StaticProperty("SystemLang", &SystemLang).StaticProperty("EnableChangeLogin", &EnableChangeLogin);
  type.StaticProperty("AutoDownloadUpdatezip", &AutoDownloadUpdatezip).StaticProperty("PopIDFA", &PopIDFA);
  type.StaticProperty("EnableGotoUpdate", &EnableGotoUpdate).StaticProperty("IOSAudit", &IOSAudit);
  type.StaticProperty("IOSIDFAVersionCheck", &IOSIDFAVersionCheck);
}

}  // namespace launcher

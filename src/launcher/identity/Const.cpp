/*
 * Registers the static members of Const as properties, which gives scripts access to the shared
 * settings and to the server configuration, from which DefaultChannel also takes the address of
 * the patch server.
 */
#include "launcher/identity/Const.h"

#include "engine/JsonValue.h"

namespace launcher {

void Const::Describe(engine::TypeBuilder<Const>& type) {
  type.StaticProperties<&GameFrameRate, &NetworkSyncFPS, &PlatformName, &serverConfig, &YvImSdkAppId,
                        &TroopsAppId, &SharePlatformName, &DeviceIdfa, &IosVersion, &CheckServerGroup,
                        &LuaReloaderEnabled, &IsEditorMode, &IsPrefabMode, &BuildVersionFile,
                        &VersionFilelistFile, &UpdateZipFile, &OBBFileName, &DebugPerformance, &logType,
                        &ShowFPS, &DebugBuild, &SystemLang, &EnableChangeLogin, &AutoDownloadUpdatezip,
                        &PopIDFA, &EnableGotoUpdate, &IOSAudit, &IOSIDFAVersionCheck>();
}

}  // namespace launcher

// Global constants: file names, build flags, and values from the configuration server.
#pragma once

#include <string>

#include "engine/Device.h"
#include "engine/Service.h"
#include "engine/TypeBuilder.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace launcher {

struct Const {
  static void Describe(engine::TypeBuilder<Const>& type);

  static constexpr int32_t GameFrameRate = 60;
  static constexpr float NetworkSyncFPS = 10.0f;
  static inline const std::string PlatformName = "android";

  // Null until the configuration server has answered.
  static inline engine::Json serverConfig;

  // Values from the host application's SDK layer.
  static inline std::string YvImSdkAppId, TroopsAppId, SharePlatformName, DeviceIdfa, IosVersion;

  static inline std::string CheckServerGroup;
  static inline bool LuaReloaderEnabled = false;
  static inline bool IsEditorMode = false;
  static inline bool IsPrefabMode = true;

  static inline std::string BuildVersionFile = "version.xml";
  static inline std::string VersionFilelistFile = "filelist.txt";
  static inline std::string UpdateZipFile = "assets.zip";
  static inline std::string OBBFileName = "app_release.obb";

  static inline bool DebugPerformance = false;
  static inline engine::LogLevel logType = engine::LogLevel::Error;
  static inline bool DebugBuild = engine::Service<engine::Device>().IsDebugBuild();
  static inline bool ShowFPS = DebugBuild;
  static inline std::string SystemLang = "zh-CN";

  // Flags of the server's configuration.
  static inline bool EnableChangeLogin = false;
  static inline bool AutoDownloadUpdatezip = false;
  static inline bool PopIDFA = true;
  static inline bool EnableGotoUpdate = false;
  static inline bool IOSAudit = false;
  static inline std::string IOSIDFAVersionCheck = "13.4";
};

}  // namespace launcher

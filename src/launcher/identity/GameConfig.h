// Identity of this client: language, channel, SDK and version.
#pragma once

#include <functional>
#include <string>

#include "engine/TypeBuilder.h"
#include "engine/base/Json.h"

namespace launcher {

// The game's version from the configuration table "gameVersion".
struct GameVersionConfig {
  static void Describe(engine::TypeBuilder<GameVersionConfig>& type);
  void ReadConfig(const engine::Json& row);
  std::string main = "1.0";
  std::string full = "1.0.0";
};

// Set by scripts.
struct LuaConfig {
  static void Describe(engine::TypeBuilder<LuaConfig>& type);
  bool enableGateSync = false;
};

class GameConfig {
 public:
  static void Describe(engine::TypeBuilder<GameConfig>& type);

  static inline std::string language = "zh-CN";
  static inline std::string defaultChannelID = "TEST0001";
  static inline std::string channelID = "TEST0001";
  static inline int32_t sdkID = 10000;
  static inline GameVersionConfig gameVersion;
  static inline LuaConfig luaConfig;
  // Set by scripts, for telemetry.
  static inline std::string cultureInfo, regionInfo;

  static std::string appStoreAPPID();
  static std::string deviceID();

  // Reads the game's version, then calls `loaded`. Logs an error and keeps the default version if the table
  // is missing.
  static void Load(const std::function<void()>& loaded);
  static void SetLuaConfig(const engine::ScriptTable& config);
};

}  // namespace launcher

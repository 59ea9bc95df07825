/*
 * Collects what the client knows about itself in static fields and registers them for scripts.
 * Some values are fixed defaults, the version is replaced by Load from the first row of a
 * configuration table, and a script table sets the flag in luaConfig. The store and device
 * identifiers aren't kept here but asked for at each read. Load uses ConfigLoader::Instance
 * directly, so the loader must exist before.
 */
#include "launcher/identity/GameConfig.h"

#include "VTPackSystem/ConfigLoader.h"
#include "core/JsonAccess.h"
#include "core/ScriptTableAccess.h"
#include "engine/Device.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "launcher/identity/AppData.h"

namespace launcher {

using engine::Log;

void GameVersionConfig::Describe(engine::TypeBuilder<GameVersionConfig>& type) {
  type.In("GameConfig").Properties<&GameVersionConfig::main, &GameVersionConfig::full>();
  type.Constructor<>().Methods<&GameVersionConfig::ReadConfig>();
}

void LuaConfig::Describe(engine::TypeBuilder<LuaConfig>& type) {
  type.In("GameConfig").Properties<&LuaConfig::enableGateSync>();
}

void GameConfig::Describe(engine::TypeBuilder<GameConfig>& type) {
  engine::AddTypes<GameVersionConfig, LuaConfig>();
  type.StaticProperties<&language, &defaultChannelID, &channelID, &sdkID, &cultureInfo, &regionInfo,
                        &gameVersion>();
  // Hands out a pointer to the one static object, not a copy of it.
  type.StaticProperty("luaConfig", [] { return &luaConfig; });
  type.StaticProperties<&appStoreAPPID, &deviceID>();
  type.StaticMethods<&SetLuaConfig>();
  // Capturing `loaded` by reference is enough, because Load calls its callback before it returns.
  type.StaticMethod("Load", [](const engine::Delegate<void()>& loaded) {
    Load([&] {
      if (loaded) loaded();
    });
  });
}

void GameVersionConfig::ReadConfig(const engine::Json& row) {
  main = CommonExtern::GetString(row, "main");
  full = CommonExtern::GetString(row, "full");
  Log::Info("GameVersionConfig ReadConfig main:{0} full:{1}", main, full);
}

// Empty as long as no channel is set.
std::string GameConfig::appStoreAPPID() {
  return AppData::gameChannel ? AppData::gameChannel->GetAppStoreAPPID() : std::string();
}

std::string GameConfig::deviceID() {
  return engine::Service<engine::Device>().GetUniqueID();
}

void GameConfig::Load(const std::function<void()>& loaded) {
  const engine::Json rows = VTPackSystem::ConfigLoader::Instance->LoadCSVFileInJson("gameVersion");
  // Rows after the first are ignored.
  if (rows.IsArray() && rows.Elements().Size() > 0) {
    gameVersion.ReadConfig(rows[size_t{0}]);
  } else {
    Log::Warning("The table gameVersion has no row; the version stays {0}", gameVersion.full);
  }
  // Runs on both paths, so a caller that waits for the version goes on with the default one too.
  if (loaded) loaded();
}

void GameConfig::SetLuaConfig(const engine::ScriptTable& config) {
  luaConfig.enableGateSync = CommonExtern::GetBooleanLoosely(config, "enableGateSync");
}

}  // namespace launcher

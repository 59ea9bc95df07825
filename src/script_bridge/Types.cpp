/*
 * Adds the helper classes for scripts to the engine's types in a single call. One of them, a thin
 * wrapper that looks up a server address by key, is defined here because nothing else needs its
 * type.
 */
#include "script_bridge/Types.h"

#include "launcher/identity/Const.h"
#include "net/KetamaHash.h"
#include "script_bridge/JsonTableHelper.h"
#include "script_bridge/MessengerLuaHelper.h"
#include "script_bridge/UtilExForScripts.h"
#include "script_bridge/characters/CharacterHelper.h"
#include "script_bridge/framework/LuaHelper.h"
#include "script_bridge/gm/CheatHelper.h"
#include "script_bridge/gm/GMOrderManager.h"
#include "script_slots/LuaFunctionHelper.h"

namespace script_bridge {
namespace {

// Lets scripts choose one of the servers in the configuration.
struct KetamaHashHelper {
  static void Describe(engine::TypeBuilder<KetamaHashHelper>& type) {
    // Scripts pass only the key. The servers to choose from come from the launcher's
    // configuration, so the answer depends on that as well.
    type.StaticMethod("GetServerIP", [](const std::string& key) {
      return KetamaHash::Utils::KetamaHashHelper::GetServerIP(key, launcher::Const::serverConfig);
    });
  }
};

}  // namespace

void RegisterTypes() {
  using engine::Registry;
  engine::AddTypes<JsonTableHelper, MessengerLuaHelper, UtilExForScripts, KetamaHashHelper, CharacterHelper,
                   GMOrderManager, CheatHelper, script_slots::LuaFunctionHelper, ScriptFramework::LuaHelper,
                   LuaTimeHelper>();
}

}  // namespace script_bridge

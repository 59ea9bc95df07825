// Serves the scripts of the script bundle by their dotted names.
#pragma once

#include <functional>
#include <map>

#include "VTPackSystem/ConfigHolder.h"
#include "engine/lua/ScriptLoader.h"

namespace VTPackSystem {

class LuaLoader final : public engine::ScriptLoader {
 public:
  static void Describe(engine::TypeBuilder<LuaLoader>& type);
  // Loads the bundle, then calls `OnResourceInited`.
  void Init();
  void Load(const LuaHolder& holder);

  // Returns the content of a script. Both "ui/login/LoginPanel.lua" and the same path without extension find
  // the script "ui.login.LoginPanel".
  std::optional<std::string> ReadFile(std::string_view fileName) override;

  // Called once the scripts are loaded; the game manager then starts them.
  static inline std::function<void()> OnResourceInited;

 private:
  std::map<std::string, std::string> luaHolderMap_;
};

}  // namespace VTPackSystem

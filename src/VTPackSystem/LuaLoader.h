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

  // Returns a script by path: "ui/login/LoginPanel.lua", or without extension, finds "ui.login.LoginPanel".
  std::optional<std::string> ReadFile(std::string_view fileName) override;

  // Called once the scripts are loaded; the game manager then starts them.
  static inline std::function<void()> OnResourceInited;

 private:
  std::map<std::string, std::string> luaHolderMap_;
};

}  // namespace VTPackSystem

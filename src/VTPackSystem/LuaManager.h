// Owns the program's only script state; all game code runs scripts through it. The state exists from the
// component's creation; scripts run from InitStart until Close.
#pragma once

#include "VTPackSystem/LuaLoader.h"
#include "core/ScriptHost.h"
#include "engine/Component.h"
#include "engine/lua/LuaState.h"
#include "engine/lua/ScriptLooper.h"

namespace VTPackSystem {

class LuaManager final : public engine::Component, public core::ScriptHost {
 public:
  static void Describe(engine::TypeBuilder<LuaManager>& type);

  // Loads the script bundle.
  void Init();
  void InitStart();
  // Errors of the script are thrown as ScriptError.
  void DoFile(const std::string& filename);
  engine::Value DoString(std::string_view chunk, std::string_view chunkName) override;
  std::vector<engine::Value> CallFunction(std::string_view funcName,
                                          std::span<const engine::Value> args) override;
  engine::ScriptTable NewTable(int32_t narr, int32_t nrec) override;
  void LuaGC();
  void Close();

  // These reload scripts whose files have changed: the first one calls `changed` for each module, the others
  // use the scripts' own reloader. They do nothing without `WatchScripts`.
  void HotfixModules(const engine::Delegate<void(std::string module)>& changed);
  void HotfixModules();
  void HotfixModulesAndReloadView();
  using Reloader = std::function<void(const std::function<void(const std::string& module)>& changed)>;
  // Starts watching script files. Set it before the scripts load; empty in programs that don't reload
  // scripts.
  static inline std::function<Reloader()> WatchScripts;

  LuaLoader& GetLoader() { return *loader_; }

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  bool IsOpen() const { return lua_ && lua_->IsOpen(); }
  bool IsRunning() const { return luaStarted_; }
  // Empty, with a warning, if there is no such function.
  engine::ScriptFunction FindFunction(std::string_view funcName);

  std::unique_ptr<LuaLoader> loader_;
  std::unique_ptr<engine::LuaState> lua_;
  engine::Ref<engine::ScriptLooper> loop_;
  bool luaStarted_ = false;
  Reloader luaReloader_;
};

}  // namespace VTPackSystem

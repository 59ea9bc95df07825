/*
 * Owns the script state and passes calls from the game to it. OnCreated opens the state, Init
 * loads the scripts, InitStart lets calls through and Close ends them. Functions that run scripts
 * check IsRunning and return an empty result outside that span, while those that only need the
 * state check IsOpen.
 */
#include "VTPackSystem/LuaManager.h"

#include "VTPackSystem/Types.h"
#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/ScriptRoutines.h"

namespace VTPackSystem {

using engine::Value;

void LuaManager::Describe(engine::TypeBuilder<LuaManager>& type) {
  using Self = LuaManager;
  type.Base<engine::Component>();
  type.Methods<&Self::DoFile>();
  type.Method("DoString", [](LuaManager& self, std::string chunk, std::string name) {
    return self.DoString(chunk, name);
  });
  // Packs all results of the function into a single value; without such a function the value is
  // empty.
  type.Method("CallFunction", [](LuaManager& self, std::string name, std::vector<Value> args) {
    const engine::ScriptFunction function = self.FindFunction(name);
    return function ? Value::Of(function(args)) : Value();
  });
  type.Method("HotfixModules", static_cast<void (Self::*)()>(&Self::HotfixModules));
  type.Method("HotfixModules",
              static_cast<void (Self::*)(const engine::Delegate<void(std::string)>&)>(&Self::HotfixModules));
  type.Methods<&Self::HotfixModulesAndReloadView, &Self::NewTable, &Self::LuaGC, &Self::Close, &Self::Init,
               &Self::InitStart>();
  type.Property("loop", [](LuaManager& self) { return self.loop_; });
  // Null also on a surplus LuaManager, which never creates a state.
  type.Property("loader", [](LuaManager& self) { return self.IsOpen() ? self.loader_.get() : nullptr; });
  type.Property("lua", [](LuaManager& self) { return self.IsOpen() ? self.lua_.get() : nullptr; });
}

// A second LuaManager returns early and leaves `lua_` null. IsOpen and IsRunning then stay false,
// which turns Init, InitStart and the script calls into no-ops.
void LuaManager::OnCreated() {
  if (engine::LuaState::current) {
    engine::Log::Error("There is a LuaManager already; the one on [{0}] runs nothing",
                       GetSceneObject().GetName());
    return;
  }
  loader_ = std::make_unique<LuaLoader>();
  lua_ = std::make_unique<engine::LuaState>();
  OpenTypes(*lua_);
  engine::HostScriptRoutines(*this);
  // Set last, so that other code finds this host only once its state has the types.
  core::ScriptHost::current = this;
}

// The script's own cleanup must come before Close, after which CallFunction does nothing. Its
// errors are caught so that the rest of the shutdown still happens.
void LuaManager::OnDestroyed() {
  if (IsRunning()) {
    try {
      CallFunction("GameMain.OnDestroy", {});
    } catch (const std::exception& error) {
      engine::Log::Error("{0}", error.what());
    }
  }
  Close();
  // A surplus LuaManager must not unregister the active one.
  if (core::ScriptHost::current == this) core::ScriptHost::current = nullptr;
}

void LuaManager::Init() {
  if (!IsOpen()) return;
  loader_->Init();
  if (WatchScripts) luaReloader_ = WatchScripts();
}

void LuaManager::HotfixModules(const engine::Delegate<void(std::string module)>& changed) {
  if (luaReloader_) luaReloader_([&](const std::string& module) { changed(module); });
}

void LuaManager::HotfixModules() {
  HotfixModules([this](const std::string& module) {
    // For the module "ui.login" this runs require('hotfix.hotfix').hotfix_module('ui.login').
    DoString(engine::Format("require('hotfix.hotfix').hotfix_module('{0}')", module), "hotfix");
  });
}

void LuaManager::HotfixModulesAndReloadView() {
  HotfixModules();
  DoString("m.ViewControllerManager.ReloadCurrentView()", "hotfix");
}

// Does nothing when scripts run already, so there is one looper at a time. The flag is set at the
// end, when search path and looper are in place.
void LuaManager::InitStart() {
  if (IsRunning() || !IsOpen()) return;
  lua_->AddSearchPath(engine::Service<engine::Folders>().persistentData / "app" / "lua");
  loop_ = &GetSceneObject().AddComponent<engine::ScriptLooper>();
  luaStarted_ = true;
}

void LuaManager::DoFile(const std::string& filename) {
  if (IsRunning()) lua_->DoFile(filename);
}

// Returns just the first result of the chunk; CallFunction returns all of them.
Value LuaManager::DoString(std::string_view chunk, std::string_view chunkName) {
  if (!IsRunning()) return {};
  std::vector<Value> results = lua_->DoString(chunk, chunkName);
  return results.empty() ? Value() : std::move(results.front());
}

engine::ScriptFunction LuaManager::FindFunction(std::string_view funcName) {
  if (!IsRunning()) return {};
  engine::ScriptFunction function = lua_->FindFunction(funcName);
  if (!function) engine::Log::Warning("There is no script function {0}", funcName);
  return function;
}

// An empty list can mean a missing function or one without results; only the logged warning tells
// them apart.
std::vector<Value> LuaManager::CallFunction(std::string_view funcName, std::span<const Value> args) {
  const engine::ScriptFunction function = FindFunction(funcName);
  return function ? function(args) : std::vector<Value>();
}

// The size hints are ignored.
engine::ScriptTable LuaManager::NewTable(int32_t, int32_t) {
  return IsOpen() ? lua_->NewTable() : engine::ScriptTable();
}

void LuaManager::LuaGC() {
  if (IsOpen()) lua_->CollectGarbage();
}

// Destroys the looper before the state it belongs to. A repeated call returns at the first line.
void LuaManager::Close() {
  if (!IsRunning()) return;
  if (loop_) engine::Service<engine::World>().Destroy(*loop_);
  // Cleared before the state closes, so that script calls made during closing are turned away.
  luaStarted_ = false;
  lua_->Close();
}

}  // namespace VTPackSystem

#include "VTPackSystem/LuaManager.h"

#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/lua/ScriptRoutines.h"

namespace VTPackSystem {

using engine::Value;

void LuaManager::Describe(engine::TypeBuilder<LuaManager>& type) {
  type.Name("VTPackSystem.LuaManager").Base<engine::Component>();
  type.Method("DoFile", &LuaManager::DoFile);
  type.Method(
      "DoString",
      +[](LuaManager& self, std::string chunk, std::string name) { return self.DoString(chunk, name); });
  type.Method(
      "CallFunction", +[](LuaManager& self, std::string name, std::vector<Value> args) {
        return self.CallFunction(name, args);
      });
  using Self = LuaManager;
  type.Method("HotfixModules", static_cast<void (Self::*)()>(&Self::HotfixModules));
  type.Method("HotfixModules",
              static_cast<void (Self::*)(const engine::Delegate<void(std::string)>&)>(&Self::HotfixModules));
  type.Method("HotfixModulesAndReloadView", &LuaManager::HotfixModulesAndReloadView);
  type.Method("NewTable", &LuaManager::NewTable)
      .Method("LuaGC", &LuaManager::LuaGC)
      .Method("Close", &LuaManager::Close);
  type.Property(
      "loop", +[](LuaManager& self) { return self.loop; });
}

void LuaManager::OnCreated() {
  loader = std::make_unique<LuaLoader>();
  lua = std::make_unique<engine::LuaState>();
  engine::HostScriptRoutines(*this);
  core::ScriptHost::current = this;
}

void LuaManager::OnDestroyed() {
  if (IsRunning()) {
    try {
      CallFunction("GameMain.OnDestroy", {});
    } catch (const std::exception& error) {
      engine::Log::Error("{0}", error.what());
    }
  }
  Close();
  if (core::ScriptHost::current == this) core::ScriptHost::current = nullptr;
}

void LuaManager::Init() {
  loader->Init();
  if (WatchScripts) luaReloader = WatchScripts();
}

void LuaManager::HotfixModules(const engine::Delegate<void(std::string module)>& changed) {
  if (luaReloader) luaReloader([&](const std::string& module) { changed(module); });
}

void LuaManager::HotfixModules() {
  HotfixModules([this](const std::string& module) {
    DoString(engine::Format("require('hotfix.hotfix').hotfix_module('{0}')", module), "hotfix");
  });
}

void LuaManager::HotfixModulesAndReloadView() {
  HotfixModules();
  DoString("m.ViewControllerManager.ReloadCurrentView()", "hotfix");
}

void LuaManager::InitStart() {
  if (IsRunning() || !lua->IsOpen()) return;
  lua->AddSearchPath(engine::Service<engine::Folders>().persistentData / "app" / "lua");
  loop = &GetSceneObject().AddComponent<engine::ScriptLooper>();
  luaStarted = true;
}

void LuaManager::DoFile(const std::string& filename) {
  if (IsRunning()) lua->DoFile(filename);
}

Value LuaManager::DoString(std::string_view chunk, std::string_view chunkName) {
  if (!IsRunning()) return {};
  std::vector<Value> results = lua->DoString(chunk, chunkName);
  return results.empty() ? Value() : std::move(results.front());
}

std::vector<Value> LuaManager::CallFunction(std::string_view funcName, std::span<const Value> args) {
  if (!IsRunning()) return {};
  const engine::ScriptFunction function = lua->FindFunction(funcName);
  if (!function) {
    engine::Log::Warning("There is no script function {0}", funcName);
    return {};
  }
  return function(args);
}

engine::ScriptTable LuaManager::NewTable(int32_t, int32_t) {
  return lua->IsOpen() ? lua->NewTable() : engine::ScriptTable();
}

void LuaManager::LuaGC() {
  if (lua->IsOpen()) lua->CollectGarbage();
}

void LuaManager::Close() {
  if (!IsRunning()) return;
  if (loop) engine::World::Get().Destroy(*loop);
  luaStarted = false;
  lua->Close();
}

}  // namespace VTPackSystem

#include "app/GameStart.h"

#include "VTPackSystem/BundleAssets.h"
#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/ResourceHooks.h"
#include "VTPackSystem/ResourceManager.h"
#include "VTPackSystem/ResourcePathUtil.h"
#include "VTPackSystem/Types.h"
#include "app/BattleConnection.h"
#include "app/LaunchSettings.h"
#include "app/battle/RandomPlayer.h"
#include "app/battle/SampleBattle.h"
#include "core/DispatcherComponent.h"
#include "core/ScriptTypes.h"
#include "engine/Application.h"
#include "engine/Folders.h"
#include "engine/Instantiate.h"
#include "engine/ScriptTypes.h"
#include "engine/Service.h"
#include "engine/base/Log.h"
#include "engine/lua/ScriptBehaviour.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/states/TimerTriggers.h"
#include "net/messages/ProtoManager.h"
#include "script_bridge/JsonTableHelper.h"
#include "script_bridge/MessengerLuaHelper.h"
#include "script_bridge/UtilExForScripts.h"
#include "script_bridge/slots/LuaFunctionHelper.h"

namespace app {

using battle::LockstepManager;
using engine::Registry;
using VTPackSystem::ConfigLoader;
using VTPackSystem::LuaManager;
using VTPackSystem::ResourceHooks;

void RegisterTypes() {
  engine::RegisterScriptTypes();
  core::RegisterScriptTypes();
  VTPackSystem::RegisterTypes();
  Registry::Add<core::DispatcherComponent>();
  Registry::Add<engine::ScriptBehaviour>();
  Registry::Add<net::PomeloClientManager>();
  Registry::Add<LockstepManager>();
  Registry::Add<battle::AIBehaviors>();
  Registry::Add<battle::DelayTrigger>();
  Registry::Add<battle::TimerTrigger>();
  Registry::Add<battle::VTColliderProxy>();
  Registry::Add<script_bridge::JsonTableHelper>();
  Registry::Add<script_bridge::MessengerLuaHelper>();
  Registry::Add<script_bridge::UtilExForScripts>();
  Registry::Add<LuaFunctionHelper>();
  Registry::Add<LaunchSettings>();
  Registry::Add<SampleBattle>();
  Registry::Add<Body>();
  Registry::Add<StandState>();
  Registry::Add<WalkState>();
  Registry::Add<StaggerState>();
  Registry::Add<RandomPlayer>();
}

namespace {

void FillHooks() {
  ResourceHooks::LoadProtos = [] {
    PomeloNet::ProtoManager::LoadProtos([](std::string_view name) {
      const auto kind = name == "proto.dictionary" ? engine::JsonKind::Array : engine::JsonKind::Object;
      return ConfigLoader::Instance().LoadJsonFile(name, kind);
    });
  };
  // Nothing replaces downloaded content until there are updates.
  VTPackSystem::ResourcePathUtil::streamingVersionNewer = [] { return false; };
  ResourceHooks::GetLanguage = [] { return std::string("en"); };
  ResourceHooks::ShowStartError = [](const std::string&) { engine::Service<engine::Application>().Quit(); };
  ResourceHooks::PauseBattle = []() -> std::shared_ptr<void> {
    const LockstepManager* const loop = LockstepManager::Instance.Get();
    return loop ? loop->HoldPaused() : nullptr;
  };
}

// The objects of the first scene come with the program's own bundle.
void MakeFirstScene(const std::filesystem::path& content) {
  static VTPackSystem::BundleAssets built_in;
  const auto bundle = VTPackSystem::AssetBundle::Open(content / "builtin.ab");
  built_in.Add(bundle);
  auto* const manager = built_in.GetContent().Find<engine::SceneObject>("GameManager");
  if (!manager) throw std::runtime_error("The content has no built-in object \"GameManager\"");
  engine::Instantiate(*manager).SetName("GameManager");
}

// A battle is recorded, and its states are written down, when whoever started the program asks for it.
void MakeLockstepLoop(engine::SceneObject& managers) {
  auto& loop = managers.AddComponent<LockstepManager>();
  loop.saveInputsToLog = loop.dumpObjs = LaunchSettings::GetNumber("record", 0) != 0;
  loop.isReplay = LaunchSettings::GetNumber("replay", 0) != 0;
  loop.InitLockstep();
}

void RunScripts(LuaManager& scripts) {
  try {
    scripts.InitStart();
    scripts.DoFile("GameMain.lua");
    const engine::Value testScene = engine::Value::Of(false);
    scripts.CallFunction("GameMain.OnInitOK", {&testScene, 1});
  } catch (const engine::ScriptError& error) {
    engine::Log::Error("{0}", error.what());
    ResourceHooks::ShowStartError(error.what());
  }
}

}  // namespace

void StartGame(engine::World& world, const std::filesystem::path& content) {
  RegisterTypes();
  auto& folders = engine::Service<engine::Folders>();
  folders.shippedAssets = std::filesystem::absolute(content);
  std::filesystem::create_directories(folders.persistentData);
  FillHooks();
  MakeFirstScene(content);

  engine::SceneObject& managers = world.CreateObject("Managers");
  world.KeepAcrossScenes(managers);
  const engine::Ref<LuaManager> scripts(&managers.AddComponent<LuaManager>());
  auto& resources = managers.AddComponent<VTPackSystem::ResourceManager>();
  ConnectBattles(managers.AddComponent<net::PomeloClientManager>());
  managers.AddComponent<core::DispatcherComponent>();
  managers.AddComponent<ConfigLoader>();
  MakeLockstepLoop(managers);

  VTPackSystem::LuaLoader::OnResourceInited = [scripts] {
    if (scripts) RunScripts(*scripts);
  };
  resources.Initialize();
}

}  // namespace app

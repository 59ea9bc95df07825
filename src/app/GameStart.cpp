/*
 * Brings the program from its arguments to a first scene that can run. StartGame goes through the
 * steps in a fixed order: types, folders, switches, hooks, sound and finally the scene. The hooks
 * are static variables through which other modules reach services that they don't know themselves;
 * FillHooks sets them and CheckHooks verifies the essential ones. LaunchSettings must have been
 * read before, as several steps ask it. The rest of the start happens in the components of the
 * first scene, once frames run.
 */
#include "app/GameStart.h"

#include "VTPackSystem/GameServices.h"
#include "VTPackSystem/Types.h"
#include "app/ConsoleLauncher.h"
#include "app/LaunchSettings.h"
#include "app/Ports.h"
#include "app/ScreenFingers.h"
#include "app/Taps.h"
#include "app/Waits.h"
#include "battle/actors/Types.h"
#include "battle/bots/Types.h"
#include "battle/combat/Types.h"
#include "battle/data/DataTypes.h"
#include "battle/effects/Types.h"
#include "battle/fighters/Types.h"
#include "battle/pickups/Types.h"
#include "battle/room/Types.h"
#include "battle/room/ports/LocalClient.h"
#include "battle/stage/Types.h"
#include "collision/Types.h"
#include "core/ScriptTypes.h"
#include "device/DeviceServices.h"
#include "device/Types.h"
#include "device/channels/ChannelFactory.h"
#include "device/diagnostics/LogManager.h"
#include "device/host/Host.h"
#include "engine/FailureReport.h"
#include "engine/Folders.h"
#include "engine/Instantiate.h"
#include "engine/ProjectSettings.h"
#include "engine/ScriptTypes.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scene/SceneTypes.h"
#include "engine/scene/rendering/Shader.h"
#include "engine/sound/SoundListener.h"
#include "engine/sound/SoundSystem.h"
#include "engine/ui/Types.h"
#include "interface/Install.h"
#include "interface/Types.h"
#include "interface/toolkit/UIAutoFit.h"
#include "launcher/BattleServices.h"
#include "launcher/GameInterface.h"
#include "launcher/Types.h"
#include "launcher/framework/BuiltIn.h"
#include "launcher/framework/Facade.h"
#include "launcher/framework/Main.h"
#include "launcher/identity/Const.h"
#include "launcher/update/PatchServer.h"
#include "lockstep/Types.h"
#include "navigation/Types.h"
#include "net/Types.h"
#include "script_bridge/Types.h"
#include "view/Types.h"

namespace app {

using engine::Registry;

// Has to run before content is opened, because MakeFirstScene builds objects whose component types
// must be known by then. A module with new types adds its own call here.
void RegisterTypes() {
  engine::RegisterScriptTypes();
  engine::RegisterSceneTypes();
  engine::ui::RegisterTypes();
  engine::RegisterSoundTypes();
  core::RegisterScriptTypes();
  Lockstep::Collision::RegisterTypes();
  navigation::RegisterTypes();
  battle::RegisterLockstepTypes();
  net::RegisterTypes();
  VTPackSystem::RegisterTypes();
  battle::RegisterDataTypes();
  battle::RegisterFighterTypes();
  battle::RegisterCombatTypes();
  battle::RegisterEffectTypes();
  battle::RegisterActorTypes();
  battle::RegisterPickupTypes();
  battle::RegisterRoomTypes();
  battle::RegisterStageTypes();
  battle::RegisterBotTypes();
  battle::RegisterViewTypes();
  script_bridge::RegisterTypes();
  Registry::Add<engine::PhysicsStep>();
  launcher::RegisterTypes();
  device::RegisterTypes();
  interface::RegisterTypes();
  // The types of this layer itself. Scripts see LaunchSettings under the name "Launch".
  engine::AddTypes<LaunchSettings, ScreenFingers, Taps, Waits, ConsoleLauncher>();
}

namespace {

// Sets the static hooks of the other modules. Call it before the first scene exists, since its
// components may use them as soon as they start.
void FillHooks() {
  FillPorts();
  ScriptFramework::Facade::StartUpCommand = &ScriptFramework::AddManagers;
  device::DeviceServices::Install();
  interface::Install();
  // Only a host application can tell the safe area of the screen. Without one the hook keeps its
  // default.
  if (device::Host::current)
    interface::UIAutoFit::GetScreenSafeArea = [] { return device::AnsweringHost().GetScreenSafeArea(); };
}

// Throws if a service is missing: the game would start and then hang without an error.
void CheckHooks() {
  // Each row pairs the name for the error message with whether the hook is set. A new hook that
  // the start can't do without needs a row here.
  const std::pair<const char*, bool> required[] = {
      {"BattleServices", launcher::BattleServices::current != nullptr},
      {"LocalClient", battle::LocalClient::current != nullptr},
      {"Facade::StartUpCommand", bool(ScriptFramework::Facade::StartUpCommand)},
      {"GameServices", VTPackSystem::GameServices::current != nullptr},
      {"GameInterface", launcher::GameInterface::current != nullptr},
  };
  // Stops at the first missing hook, so the message names one even if several are missing.
  for (const auto& [name, filled] : required) {
    if (!filled) throw std::logic_error(engine::Format("Nobody has filled in {0}", name));
  }
}

void SetFolders(const std::filesystem::path& content) {
  auto& folders = engine::Service<engine::Folders>();
  // An absolute path stays valid if the working directory changes later.
  folders.shippedAssets = std::filesystem::absolute(content);
  // Without "data" the engine's default folder remains. The test matches run several clients at
  // once and give each its own place for data.
  if (const std::string data = LaunchSettings::Get("data"); !data.empty())
    folders.persistentData = std::filesystem::absolute(data);
  // Does nothing if the folder exists, and throws if it can't be created.
  std::filesystem::create_directories(folders.persistentData);
}

// Plays sound only if the game is shown.
void OpenSound() {
  if (LaunchSettings::GetNumber("screen", 0) == 0) return;
  // A missing device is no error: the start goes on without sound.
  if (!engine::Service<engine::SoundSystem>().UseOutput(&engine::SoundOutput::OpenDevice))
    engine::Log::Info("No sound yet: there is no device");
}

// Creates the first scene from the program's built-in bundle.
void MakeFirstScene(const std::filesystem::path& content) {
  // Must come first, as each Find below searches the opened bundle.
  launcher::BuiltIn::Open(content / "builtin.ab");
  const auto* const settings = launcher::BuiltIn::Find<engine::ProjectSettings>("ProjectSettings");
  // Only the project settings and the GameManager are required. Shaders, channels and the GUI are
  // skipped if the bundle lacks them, so reduced content can still start.
  if (!settings) throw std::runtime_error("The content has no built-in record \"ProjectSettings\"");
  settings->Apply();
  if (const auto* const shaders = launcher::BuiltIn::Find<engine::ShaderTable>("Shaders")) shaders->Apply();
  if (const auto* const channels = launcher::BuiltIn::Find<device::ChannelSettings>("Channels"))
    channels->Apply();
  // GameManager searches for an object named "GUI".
  if (auto* const gui = launcher::BuiltIn::Find<engine::SceneObject>("GUI"))
    engine::Instantiate(*gui).SetName("GUI");
  // Comes last, so that the manager's components find the settings applied and the GUI in the
  // world. The copy joins the world only with Place, after it has its name.
  auto* const manager = launcher::BuiltIn::Find<engine::SceneObject>("GameManager");
  if (!manager) throw std::runtime_error("The content has no built-in object \"GameManager\"");
  // Name the object before its components start, as they search for it.
  engine::SceneObject& first = engine::CopyTree(*manager);
  first.SetName("GameManager");
  engine::Service<engine::World>().Place(first);
}

}  // namespace

void StartGame(const std::filesystem::path& content) {
  RegisterTypes();
  SetFolders(content);
  engine::FailureReport::CatchCrashes();
  // Without a host application this is a developer's machine, so log messages of all levels.
  if (!device::Host::current) device::LogManager::releaseLog = engine::LogLevel::Info;
  // Both switches are off unless given with a number other than 0. The test matches pass "http=1",
  // because their local patch server uses plain HTTP.
  launcher::PatchServer::allowPlainHttp = LaunchSettings::GetNumber("http", 0) != 0;
  launcher::Const::LuaReloaderEnabled = LaunchSettings::GetNumber("reload", 0) != 0;
  FillHooks();
  // Checked before the scene is made, so a missing hook shows up here as an exception.
  CheckHooks();
  OpenSound();
  MakeFirstScene(content);
}

}  // namespace app

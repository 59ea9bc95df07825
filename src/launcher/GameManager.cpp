/*
 * Runs the game's start as a chain of callbacks and afterwards passes frames, input, logout and
 * quit on to the services concerned. OnCreated connects the hooks, creates the other managers and
 * hands over to the launcher, whose callback leads to LoadGame; a test scene or a disabled
 * launcher goes there directly. Once the resource system is ready, OnResourceInited loads the
 * configuration and StartScripts enters the Lua code. The hooks must be set before LoadGame, since
 * its last step starts the work that they report. InitGui collects the cameras on which the two
 * switches of the user interface act.
 */
#include "launcher/GameManager.h"

#include "VTPackSystem/GameServices.h"
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/ResourceManager.h"
#include "core/MessengerEvents.h"
#include "engine/Application.h"
#include "engine/Device.h"
#include "engine/Input.h"
#include "engine/Layers.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "launcher/BattleServices.h"
#include "launcher/HostServices.h"
#include "launcher/LauncherManager.h"
#include "launcher/framework/Facade.h"
#include "launcher/framework/LuaReloader.h"
#include "launcher/framework/Util.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameConfig.h"
#include "launcher/identity/GameSettings.h"

namespace Vantorel {

using engine::Log;
using launcher::BattleServices;
using ScriptFramework::Facade;
using ScriptFramework::Util;

void GameManager::Describe(engine::TypeBuilder<GameManager>& type) {
  using Self = GameManager;
  engine::AddTypes<launcher::MainSettings, engine::EventCamera, engine::AudioListener>();
  type.Base<Component>().StaticProperties<&Instance>();
  type.Property("GUIObj", [](GameManager& self) { return self.GUIObj; });
  type.Property("mainSettings", [](GameManager& self) { return &self.mainSettings; });
  type.Properties<&Self::enableEscapeKey, &Self::reporter, &Self::showGMOrder, &Self::showDamageWindow,
                  &Self::resetDamage>();
  type.Methods<&Self::InitGui, &Self::OnResourceInited, &Self::EnableGUIAudioListener,
               &Self::OnEscapeKeyPress, &Self::EnableUIEvent, &Self::EnableGUI, &Self::OnLogout>();
  // Scripts pass a scene event handler or only its name. The handler's type belongs to a higher layer, so its
  // name is read through the type description.
  type.Method("OnEventExecute", [](Self& self, const engine::Value& handler) {
    const engine::Type* const kind = handler.GetType();
    const engine::Property* const name = kind ? kind->FindProperty("name") : nullptr;
    void* const owner = name ? handler.Find(*name->owner) : nullptr;  // null if the handler was destroyed
    // Without an owner the handler's own text is used, which is the name if the script passed only
    // that.
    self.OnEventExecute(owner ? name->get.Call(owner, {}).ToText() : handler.ToText());
  });
}

void GameManager::OnCreated() {
  engine::Service<engine::World>().KeepAcrossScenes(GetTransform().GetRoot().GetSceneObject());
  Instance = this;
  // A mask with the bit of this layer alone: layer 5 gives 1 << 5 = 32. Without the layer it stays
  // 0. The callback of `gui_` compares the cameras' masks with it.
  if (const int32_t top = engine::Layers::Find("UITop"); top >= 0) uiAwaysShowLayer_ = 1u << top;
  // Copied early, because the path of the start below depends on these settings. Without a Main on
  // this object the defaults apply.
  if (const auto* const main = GetComponent<ScriptFramework::Main>()) mainSettings = main->mainSettings;
  Listen(MessengerEvents::LOGOUT, &GameManager::OnLogout);
  // The hook is static and can outlive this object, so it goes through Instance instead of
  // capturing `this`.
  VTPackSystem::LuaLoader::OnResourceInited = [] {
    if (Instance) Instance->OnResourceInited();
  };
  if (launcher::Const::LuaReloaderEnabled) {
    VTPackSystem::LuaManager::WatchScripts = [] {
      // Copies of this callback share one reloader through the shared pointer.
      return [reloader = std::make_shared<launcher::LuaReloader>()](const auto& changed) {
        reloader->DoHotfixModules(changed);
      };
    };
  }
  engine::Service<engine::Screen>().neverSleeps = true;
  Log::Info("~GameManager Init systemLanguage:{0}, GameConfig.language:{1}",
            engine::Service<engine::Device>().GetLanguage(), launcher::GameConfig::language);
  launcher::GameSettings::Init();

  // Runs `Facade::StartUpCommand`, which creates the other managers. Does nothing if that command is creating
  // this manager right now.
  Facade::StartUp();
  // A test scene skips the launcher, InitGui and the frame rate below. Until InitGui is called,
  // `uiCameras_` is empty and both switches have no camera to act on.
  if (mainSettings.testScene) return LoadGame();
  InitGui();
  auto* const launcher = Facade::GetManager<launcher::LauncherManager>("LauncherManager");
  if (mainSettings.showLauncher && launcher) {
    // The launcher may finish many frames later, so the callback tests a reference to this
    // manager. The game's frame rate is set only then, not during the launch.
    launcher->Init([self = engine::Ref(this)] {
      engine::Service<engine::Application>().SetTargetFrameRate(launcher::Const::GameFrameRate);
      if (self) self->LoadGame();
    });
  } else {
    engine::Service<engine::Application>().SetTargetFrameRate(launcher::Const::GameFrameRate);
    LoadGame();
  }
}

void GameManager::LoadGame() {
  if (BattleServices::current) BattleServices::current->InitLockstep();
  // The start continues in OnResourceInited, through the hook set in OnCreated.
  VTPackSystem::ResourceManager::Instance->Initialize();
}

void GameManager::OnResourceInited() {
  launcher::GameConfig::Load([this] {
    if (mainSettings.runLua) StartScripts();
  });
}

void GameManager::StartScripts() {
  auto* const scripts = Facade::GetManager<VTPackSystem::LuaManager>("LuaManager");
  if (!scripts) return;
  try {
    scripts->InitStart();
    scripts->DoFile("GameMain.lua");
    // Must live until the call returns: the argument list is a pointer to this value and the count
    // 1.
    const engine::Value testScene = engine::Value::Of(mainSettings.testScene);
    Util::CallMethod("GameMain", "OnInitOK", {&testScene, 1});
  } catch (const engine::ScriptError& error) {
    Log::Error("{0}", error.what());
    VTPackSystem::GameServices::current->ShowStartError(error.what());
  }
}

// ---- Frames

void GameManager::PollDebugKeys() const {
  const auto& input = engine::Service<engine::Input>();
  // Holds references, so building this table each frame copies no delegate. Empty delegates are
  // skipped below.
  const std::pair<engine::Key, const engine::Delegate<void()>&> keys[] = {
      {engine::Key::F8, showGMOrder},
      {engine::Key::Backquote, showDamageWindow},
      {engine::Key::Q, resetDamage},
  };
  for (const auto& [key, call] : keys) {
    if (call && input.WentDown(key)) call();
  }
}

void GameManager::OnFrame() {
  if (launcher::Const::DebugBuild) PollDebugKeys();
  // Tested after the debug keys, which therefore work even when the back key is disabled or has no
  // callback.
  if (!enableEscapeKey || !onEscapeKeyPressCB_) return;
  if (!engine::Service<engine::Input>().WentDown(engine::Key::Back)) return;
  Log::Info("----- >>>>> GameManager Update Escape pressed");
  onEscapeKeyPressCB_({});
}

void GameManager::OnLateFrame() {
  if (!BattleServices::current) return;
  BattleServices::current->UpdateEffects();
  BattleServices::current->UpdateCamera(mainSettings.testScene);
}

// ---- Switching the user interface and its touches on and off

GameManager::GameManager()
    : uiEvents_([this](bool enabled) {
        ForEachCamera([=](engine::EventCamera& camera) { camera.SetEventMask(enabled ? ~0u : 0); });
      }),
      gui_([this](bool shown) {
        ForEachCamera([&](engine::EventCamera& camera) {
          // Only a camera that shows nothing but "UITop" stays on. With a layer mask of 32, a
          // camera with mask 32 is left alone, but one with 33 is switched, since it shows another
          // layer too.
          if (camera.GetCullingMask() != uiAwaysShowLayer_) camera.GetOwner().SetActive(shown);
        });
      }) {}

void GameManager::InitGui() {
  GUIObj = engine::Service<engine::World>().Find("GUI");
  // Cleared before the test, so a repeated call adds no camera twice and a scene without "GUI"
  // leaves no cameras of the previous one.
  uiCameras_.clear();
  if (!GUIObj) return;
  for (const engine::EventCamera* camera : GUIObj->GetComponentsInChildren<engine::EventCamera>(true))
    uiCameras_.emplace_back(&camera->GetOwner());
}

template <class F>
void GameManager::ForEachCamera(F&& call) const {
  // Skips objects that were destroyed since InitGui or have lost their camera.
  for (const auto& object : uiCameras_) {
    if (auto* const camera = object ? object->GetComponent<engine::EventCamera>() : nullptr) call(*camera);
  }
}

void GameManager::EnableGUIAudioListener(bool enabled) {
  if (!GUIObj) return;
  if (auto* const listener = GUIObj->GetComponentInChildren<engine::AudioListener>(true))
    listener->SetListening(enabled);
}

void GameManager::EnableUIEvent(bool value) {
  uiEvents_.Set(value);
}

void GameManager::EnableGUI(bool enabled) {
  gui_.Set(enabled);
}

void GameManager::OnEventExecute(const std::string& handlerName) {
  // A battle without a room broadcasts nothing either.
  if (BattleServices::current && BattleServices::current->HasRoom())
    core::Messenger::Broadcast(MessengerEvents::ON_EVENT_EXECUTE, handlerName);
}

// ---- Logout and quit

void GameManager::OnLogout() {
  VTPackSystem::ResourceManager::Instance->OnLogout();
}

void GameManager::OnQuit() {
  Log::Info("GameManager OnApplicationQuit");
  // An error in the scripts must not keep OnGameEnd below from being called.
  try {
    Util::CallMethod("GameMain", "OnApplicationQuit");
  } catch (const std::exception& error) {
    Log::Error("{0}", error.what());
  }
  launcher::HostServices::current->OnGameEnd();
}

void GameManager::OnDestroyed() {
  // Don't call scripts here: LuaManager has already called their GameMain.OnDestroy.
  Log::Info("~GameManager was destroyed");
}

}  // namespace Vantorel

/*
 * Connects lower layers to the code above them: four objects implement the lower layers'
 * interfaces, and `FillPorts` puts their addresses into the static `current` pointers through
 * which they are called. The objects keep no data of their own. Their methods mostly forward to
 * singletons that come and go with a battle or the launcher, so many test for the target first and
 * otherwise return null or false or do nothing. `engine::Graphics::current` chooses between the
 * graphical launcher and its console counterpart.
 */
#include "app/Ports.h"

#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/GameServices.h"
#include "app/BattleConnection.h"
#include "app/ConsoleLauncher.h"
#include "app/LaunchSettings.h"
#include "battle/room/Room.h"
#include "battle/room/ports/LocalClient.h"
#include "engine/Application.h"
#include "engine/Service.h"
#include "engine/scene/rendering/Graphics.h"
#include "engine/sound/SoundSystem.h"
#include "engine/ui/Localization.h"
#include "engine/ui/input/EventListener.h"
#include "interface/GrayAtlas.h"
#include "interface/launcher/UILauncher.h"
#include "launcher/BattleServices.h"
#include "launcher/GameInterface.h"
#include "launcher/GameManager.h"
#include "launcher/GameStatusManager.h"
#include "launcher/LauncherManager.h"
#include "launcher/framework/BuiltIn.h"
#include "launcher/identity/AppData.h"
#include "launcher/identity/Const.h"
#include "launcher/identity/GameConfig.h"
#include "launcher/identity/GameSettings.h"
#include "lockstep/loop/LockstepManager.h"
#include "net/messages/ProtoManager.h"
#include "view/BattleView.h"
#include "view/effects/EffectSequencer.h"
#include "view/sound/AudioBankLoader.h"
#include "view/sound/SoundManager.h"

namespace app {

using battle::LockstepManager;
using engine::ui::Localization;

namespace {

class Battles final : public launcher::BattleServices {
 public:
  // The setting "record" records the battle and dumps the state after each tick.
  void InitLockstep() override {
    engine::Service<engine::Application>().SetTargetFrameRate(
        LaunchSettings::GetNumber("fps", launcher::Const::GameFrameRate));
    // The loop is a component of the game manager's object, so that manager must exist by now. The
    // flags below are set between adding the component and `InitLockstep`, so that initialization
    // already sees them.
    auto& loop = Vantorel::GameManager::Instance->GetSceneObject().AddComponent<LockstepManager>();
    // One setting drives both flags: without "record" the default 0 leaves them off, while 1 or
    // another nonzero number turns both on.
    loop.saveInputsToLog = loop.dumpObjs = LaunchSettings::GetNumber("record", 0) != 0;
    // Random draws are recorded only with a setting of their own: recording them takes longer than the battle
    // itself.
    loop.dumpRndDetails = LaunchSettings::GetNumber("draws", 0) != 0;
    loop.isReplay = LaunchSettings::GetNumber("replay", 0) != 0;
    loop.InitLockstep();
    // A loop without this component is left unconnected, and the battle still starts.
    if (auto* const connections = loop.GetComponent<net::PomeloClientManager>()) ConnectBattles(*connections);
  }
  void UpdateEffects() override { battle::BattleView::UpdateEffects(); }
  void UpdateCamera(bool testScene) override { battle::BattleView::UpdateCamera(testScene); }
  bool HasRoom() const override { return static_cast<bool>(battle::Room::current); }
};

class Game final : public VTPackSystem::GameServices {
 public:
  std::shared_ptr<void> PauseBattle() override {
    // The result is null while no loop exists, so a caller has to accept that there was nothing to
    // pause.
    const LockstepManager* const loop = LockstepManager::Instance.Get();
    return loop ? loop->HoldPaused() : nullptr;
  }
  engine::Transform* GetSceneRoot() override {
    // Null outside a room. The transform belongs to the room, so fetch it again rather than keep
    // it across battles.
    return battle::Room::current ? &battle::Room::current->GetSceneRoot() : nullptr;
  }
  std::unique_ptr<engine::Object> MakeGrayAtlas(const std::string& name, engine::Object* atlas) override {
    return interface::MakeGrayAtlas(name, atlas);
  }
  void UnloadLauncherUI() override {
    if (launcher::LauncherManager::Instance) launcher::LauncherManager::Instance->UnloadLauncherUI();
  }

  void LoadProtos() override {
    // The callback keeps the proto manager independent of the config loader. The kind of the JSON
    // root must be given for each file: "proto.dictionary" is read as an array, any other name as
    // an object.
    PomeloNet::ProtoManager::LoadProtos([](std::string_view name) {
      const auto kind = name == "proto.dictionary" ? engine::JsonKind::Array : engine::JsonKind::Object;
      return VTPackSystem::ConfigLoader::Instance->LoadJsonFile(name, kind);
    });
  }
  void LoadBanks() override {
    // Content without sound settings has no banks to load.
    const engine::SoundSettings none;
    const auto* const settings = launcher::BuiltIn::Find<engine::SoundSettings>("SoundSettings");
    battle::AudioBankLoader::LoadBanks(settings ? *settings : none);
  }
  std::string GetLanguage() override { return launcher::GameConfig::language; }
  std::string GetDefaultLanguage() override { return launcher::AppData::appDataInfo.defaultLang; }
  void InstallLocalization(const std::string& data) override {
    // The text is captured by copy because the function stays installed after `data` is gone. It
    // ignores the requested name and gives the same text for any language. It is installed before
    // `SetLanguage`, so that a load begun there finds it.
    Localization::loadFunction = [data](const std::string&) { return data; };
    Localization::SetLanguage("Localization");
  }
  void ShowStartError(const std::string& message) override {
    // The order matters: without graphics the launcher isn't asked at all. The program quits when
    // there is no screen or when the launcher reports that it couldn't show the message.
    if (!engine::Graphics::current || !interface::UILauncher::ShowStartError(message))
      engine::Service<engine::Application>().Quit();
  }
};

class Interface final : public launcher::GameInterface {
 public:
  void LoadScreen(const std::string& name, const std::function<void(engine::SceneObject*)>& loaded) override {
    // `loaded` runs before this method returns, so whatever it uses must be ready before the call.
    loaded(engine::Graphics::current ? interface::UILauncher::Load(name) : ConsoleLauncher::Load(name));
  }
  std::string GetText(const std::string& key) const override {
    // A missing key gives an empty string, which lets the caller notice it. `Client::GetText` has
    // no such test and passes on what `Localization::Get` returns.
    return Localization::Exists(key) ? Localization::Get(key) : std::string();
  }
  void ListenClick(engine::SceneObject& object, std::function<void()> clicked) override {
    auto& onClick = engine::ui::EventListener::Of(object).onClick;
    // Chains handlers instead of replacing them. The capture copies the old handler before the
    // assignment overwrites it; it is empty for the first listener. After adding A and then B, a
    // click runs A, then B. Adding the same handler twice makes it run twice for a click.
    onClick = [before = onClick, clicked = std::move(clicked)](engine::SceneObject* hit) {
      if (before) before(hit);
      clicked();
    };
  }
};

class Client final : public battle::LocalClient {
 public:
  bool IsEnteredScene() const override {
    // False until the status manager exists, so a battle asking early simply sees a scene that
    // isn't entered yet.
    return launcher::GameStatusManager::Instance && launcher::GameStatusManager::Instance->isEnteredScene();
  }
  bool IsLoadingCompleted() const override {
    return launcher::GameStatusManager::Instance &&
           launcher::GameStatusManager::Instance->isLoadingCompleted();
  }
  bool IsTestScene() const override {
    return Vantorel::GameManager::Instance && Vantorel::GameManager::Instance->mainSettings.testScene;
  }
  std::string GetText(const std::string& key) const override { return Localization::Get(key); }
  int32_t GetQuality() const override { return launcher::GameSettings::quality; }

  void EnableGUIAudioListener(bool enabled) override {
    if (Vantorel::GameManager::Instance) Vantorel::GameManager::Instance->EnableGUIAudioListener(enabled);
  }
  void PlayMusic(const battle::AudioEventClip& clip, float volume) override {
    // Without a sound manager the request is dropped, not kept for later.
    if (auto* const sounds = battle::SoundManager::Instance.Get()) sounds->PlayMusic(clip, volume, 0, 0);
  }
  void FadeOutMusic() override {
    if (auto* const sounds = battle::SoundManager::Instance.Get()) sounds->FadeOutMusic(0.0f);
  }

  bool IsFXPooled() const override { return launcher::GameSettings::fxUsePool; }
  void PreloadFX(const engine::SceneObject& effect) override {
    // Preloading is skipped while there is no current effect player, so an effect requested that
    // early isn't preloaded afterwards by this code.
    if (battle::EffectPlayer::current) battle::EffectSequencer::Preload(effect);
  }
};

}  // namespace

// Call it before anything uses the interfaces. The objects are function statics: they are built on
// the first call and live until the program exits, so the raw pointers stay valid. A second call
// only stores the same addresses again.
void FillPorts() {
  static Game game;
  VTPackSystem::GameServices::current = &game;
  static Battles battles;
  launcher::BattleServices::current = &battles;
  static Interface shown;
  launcher::GameInterface::current = &shown;
  static Client client;
  battle::LocalClient::current = &client;
}

}  // namespace app

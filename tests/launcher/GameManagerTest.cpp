#include "launcher/GameManager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "VTPackSystem/ResourceManager.h"
#include "VTPackSystem/Types.h"
#include "core/DispatcherComponent.h"
#include "core/MessengerEvents.h"
#include "engine/Input.h"
#include "engine/Layers.h"
#include "engine/Preferences.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "launcher/BattleServices.h"
#include "launcher/GameStatusManager.h"
#include "launcher/LauncherManager.h"
#include "launcher/Types.h"
#include "launcher/framework/Facade.h"
#include "launcher/identity/GameConsts.h"
#include "launcher/identity/GameSettings.h"
#include "launcher/unused/CDTimeManager.h"
#include "tests/support/Script.h"
#include "tests/support/TestFolder.h"

namespace {

using engine::SceneObject;
using ScriptFramework::Facade;
using testing::ElementsAre;
using Vantorel::GameManager;

class TestCamera final : public engine::Component, public engine::EventCamera {
 public:
  static void Describe(engine::TypeBuilder<TestCamera>& type) {
    type.Name("Test.Camera").Base<Component>().Base<engine::EventCamera>();
  }
  uint32_t GetCullingMask() const override { return mask; }
  void SetEventMask(uint32_t layers) override { events = layers; }
  SceneObject& GetOwner() const override { return GetSceneObject(); }
  uint32_t mask = 1;
  uint32_t events = 7;
};

// The program's first scene, with those managers that the launcher's layer contains.
class GameManagerTest : public testing::Test, launcher::BattleServices {
 protected:
  GameManagerTest() {
    VTPackSystem::RegisterTypes();
    launcher::RegisterTypes();
    engine::Registry::Add<core::DispatcherComponent>();
    engine::Registry::Add<TestCamera>();
    engine::Layers::SetNames({"Default", "UITop"});
    Facade::Reset();
    Facade::StartUpCommand = &ScriptFramework::AddManagers;
    launcher::BattleServices::current = this;
  }
  ~GameManagerTest() override {
    launcher::BattleServices::current = nullptr;
    engine::Layers::SetNames({});
  }

  GameManager& Start(const launcher::MainSettings& settings) {
    world_.CreateObject("GameManager").AddComponent(engine::TypeOf<ScriptFramework::Main>(), [&](auto& main) {
      static_cast<ScriptFramework::Main&>(main).mainSettings = settings;
    });
    world_.Frame(0.1);
    return *GameManager::Instance;
  }

  void InitLockstep() override { ++warmed_; }
  void UpdateEffects() override {}
  void UpdateCamera(bool) override {}
  bool HasRoom() const override { return false; }

  TestFolder folder_;
  engine::Preferences preferences_{folder_.path / "preferences.json"};
  engine::ServiceStandIn<engine::Preferences> standIn_{preferences_};
  engine::World world_;
  int warmed_ = 0;
};

TEST_F(GameManagerTest, MakesEachManagerOnce) {
  Start({.testScene = false, .showLauncher = false});
  std::vector<std::string> names;
  for (const auto* component : world_.Find("GameManager")->GetComponents())
    names.emplace_back(component->GetType().GetName());
  EXPECT_THAT(names, testing::IsSupersetOf({"VTPackSystem.LuaManager", "VTPackSystem.ResourceManager",
                                            "DispatcherEx", "VTPackSystem.ResourceUpdater", "LauncherManager",
                                            "Vantorel.GameManager"}));
  EXPECT_EQ(names.back(), "Vantorel.GameManager");
  EXPECT_EQ(warmed_, 1);
  const size_t count = names.size();
  Facade::StartUp();
  EXPECT_EQ(world_.Find("GameManager")->GetComponents().size(), count);
  EXPECT_EQ(Facade::GetManager("GameManager"), GameManager::Instance.Get());
}

TEST_F(GameManagerTest, KeepsTheOneThatTheSceneHas) {
  SceneObject& object = world_.CreateObject("GameManager");
  object.AddComponent(engine::TypeOf<ScriptFramework::Main>(), [](auto& main) {
    static_cast<ScriptFramework::Main&>(main).mainSettings.testScene = true;
  });
  const GameManager& own = object.AddComponent<GameManager>();
  world_.Frame(0.1);
  EXPECT_EQ(object.GetComponents<GameManager>(), std::vector<GameManager*>{const_cast<GameManager*>(&own)});
  EXPECT_TRUE(Facade::GetManager("LauncherManager"));
  EXPECT_EQ(warmed_, 1);
}

TEST_F(GameManagerTest, SwitchesTheInterface) {
  SceneObject& gui = world_.CreateObject("GUI");
  auto& page = world_.CreateObject("page", &gui.GetTransform()).AddComponent<TestCamera>();
  auto& top = world_.CreateObject("top", &gui.GetTransform()).AddComponent<TestCamera>();
  top.mask = 2;
  GameManager& manager = Start({.testScene = false, .showLauncher = false});
  manager.EnableGUI(false);
  EXPECT_FALSE(page.GetSceneObject().IsActiveSelf());
  EXPECT_TRUE(top.GetSceneObject().IsActiveSelf());
  manager.EnableGUI(true);
  EXPECT_TRUE(page.GetSceneObject().IsActiveSelf());
  manager.EnableUIEvent(false);
  EXPECT_EQ(top.events, 0u);
}

TEST_F(GameManagerTest, TheInterfaceComesBackWithTheLastHoldAndAsScriptsLeftIt) {
  SceneObject& gui = world_.CreateObject("GUI");
  const SceneObject& page =
      world_.CreateObject("page", &gui.GetTransform()).AddComponent<TestCamera>().GetSceneObject();
  GameManager& manager = Start({.testScene = false, .showLauncher = false});
  // A page's own camera, which the page keeps off.
  SceneObject& preview = world_.CreateObject("preview", &gui.GetTransform());
  preview.AddComponent<TestCamera>();
  preview.SetActive(false);

  std::shared_ptr<void> first = manager.HoldGUI(), second = manager.HoldGUI();
  first.reset();
  EXPECT_FALSE(page.IsActiveSelf());
  second.reset();
  EXPECT_TRUE(page.IsActiveSelf());
  EXPECT_FALSE(preview.IsActiveSelf());
  first = manager.HoldGUI();
  manager.EnableGUI(false);
  first.reset();
  EXPECT_FALSE(page.IsActiveSelf());
}

TEST_F(GameManagerTest, BackKeyReachesScriptsWhileItIsEnabled) {
  GameManager& manager = Start({.testScene = true});
  int pressed = 0;
  manager.OnEscapeKeyPress(game_server::Script([&pressed] { ++pressed; }));
  engine::Input input;
  const engine::ServiceStandIn standIn(input);
  const auto press = [&] {
    for (const bool down : {true, false}) {
      input.ReportKey(engine::Key::Back, down);
      input.BeginFrame();
      world_.Frame(0.1);
    }
  };
  press();
  EXPECT_EQ(pressed, 1);
  manager.enableEscapeKey = false;
  press();
  EXPECT_EQ(pressed, 1);
}

TEST_F(GameManagerTest, StatusFollowsTheView) {
  using core::Messenger;
  const auto& status = world_.CreateObject("status").AddComponent<launcher::GameStatusManager>();
  Messenger::Broadcast(MessengerEvents::ON_VIEW_LOADED, std::string("main"));
  Messenger::Broadcast(MessengerEvents::LOADING_COMPLETED);
  Messenger::Broadcast(MessengerEvents::ON_ENTER_SCENE);
  EXPECT_TRUE(status.isViewLoaded() && status.isLoadingCompleted() && status.isEnteredScene());
  Messenger::Broadcast(MessengerEvents::ON_VIEW_UNLOADED, engine::Value::Of(7));
  Messenger::Broadcast(MessengerEvents::ON_ENTER_SCENE);
  EXPECT_TRUE(!status.isViewLoaded() && !status.isLoadingCompleted() && status.isEnteredScene());
}

TEST_F(GameManagerTest, SkillsCountDown) {
  launcher::CDTimeManager skills;
  skills.SetSkillCDTime(1, 0.01f);
  skills.SetSkillCDTime(1, 0.03f);
  skills.SetSkillCDTime(2, 0.01f);
  EXPECT_FLOAT_EQ(skills.GetSkillLeftCDTime(1), 0.01f);
  skills.Update();
  EXPECT_TRUE(skills.IsSkillCDTimeOver(2));
  EXPECT_FLOAT_EQ(skills.GetSkillLeftCDTime(1), 0.01f);
}

TEST(GameSettingsTest, AreStoredAndAnnounced) {
  const TestFolder folder;
  engine::Preferences preferences(folder.path / "preferences.json");
  const engine::ServiceStandIn standIn(preferences);
  launcher::GameSettings::Init();
  EXPECT_EQ(preferences.GetInt("app-QualityMode-1"), 2);
  int joystick = 0, music = 0;
  core::Messenger::AddListener(MessengerEvents::ON_APPLY_JOYSTICK_MODE,
                               core::Callback<>([&joystick] { ++joystick; }));
  core::Messenger::AddListener(MessengerEvents::ON_APPLY_MUSIC, core::Callback<>([&music] { ++music; }));
  launcher::GameSettings::SetJoystickMode(1);
  launcher::GameSettings::SetJoystickMode(3);
  launcher::GameSettings::SetMapIndicator(false);
  launcher::GameSettings::SetMusicFactor(1.5f);
  launcher::GameSettings::SetSoundFactor(-1);
  launcher::GameSettings::SetSoundFactor(std::nanf(""));
  preferences.SetInt("app-EnableSound-1", 2);
  launcher::GameSettings::joystickMode = 0;
  launcher::GameSettings::Init();
  EXPECT_EQ(launcher::GameSettings::joystickMode, 1);
  EXPECT_EQ(launcher::GameSettings::soundFactor, 0);
  EXPECT_FALSE(launcher::GameSettings::mapIndicator);
  EXPECT_FALSE(launcher::GameSettings::enableSound);
  EXPECT_EQ(joystick, 1);
  EXPECT_EQ(music, 1);
  core::Messenger::Cleanup();
}

TEST(GameConstsTest, AttackStates) {
  using States = launcher::GameConsts::AttackStates;
  EXPECT_EQ(States::GetID("Attack03"), 3);
  EXPECT_EQ(States::GetName(7), "");
  EXPECT_FALSE(States::IsAttackState("attack01"));
}

}  // namespace

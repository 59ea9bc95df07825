// The sticks of a battle for one, whose inputs come back confirmed.
#include "VTPackSystem/Types.h"
#include "battle/fighters/Types.h"
#include "battle/fighters/ports/World.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/stage/StageTypes.h"
#include "engine/ui/Types.h"
#include "engine/ui/input/PointerCamera.h"
#include "interface/Types.h"
#include "interface/controls/PlayerController.h"
#include "launcher/GameManager.h"
#include "launcher/identity/GameSettings.h"
#include "tests/lockstep/TestBattle.h"

namespace {

using battle::BattleKeyState;
using battle::BattleKeyType;
using battle::LVector3;
using battle::Player;
using engine::SceneObject;
using engine::Value;
using engine::Vector2;
using testing::ElementsAre;
using testing::IsEmpty;

class SticksTest : public battle::LockstepTest {
 protected:
  struct OnePlayer final : battle::TestBattle, battle::World {
    OnePlayer() { battle::World::current = this; }
    ~OnePlayer() override { battle::World::current = nullptr; }
    Player* GetPlayer(int32_t playerID) const override { return playerID == 1 ? player : nullptr; }
    bool ApplyInputs(int32_t, std::span<const battle::LockstepInput> inputs) override {
      for (const auto& input : inputs) {
        const char* const keys[] = {"attack", "move", "skill", "turn"};
        std::string text = keys[static_cast<size_t>(input.key)];
        if (input.state == BattleKeyState::KeyDown) text += "+";
        if (input.state == BattleKeyState::KeyUp) text += "-";
        if (input.dir != LVector3()) text += input.dir.ToString();
        heard.push_back(text);
      }
      player->GetInputManager().ApplyInputs(inputs, 1);
      return true;
    }
    void OnFixedUpdate() override {}
    Player* player = nullptr;
    std::vector<std::string> heard;
  };

  SticksTest() {
    auto& camera = world.CreateObject("camera").AddComponent<engine::Camera>();
    camera.settings.orthographic = true;
    camera.settings.orthographicSize = 1;
    camera.settings.nearClipPlane = -10;
    player.playerData.playerID = 1;
    one.player = &player;
    one.players = 1;
    Start();
  }

  template <class Stick>
  Stick& Make(UIJoystick::Mode mode = UIJoystick::Mode::Pinned) {
    SceneObject& object = world.CreateObject("stick", &controls.GetTransform());
    SceneObject& pad = world.CreateObject("pad", &object.GetTransform());
    SceneObject& thumb = world.CreateObject("thumb", &pad.GetTransform());
    return static_cast<Stick&>(object.AddComponent(engine::TypeOf<Stick>(), [&](engine::Component& made) {
      auto& stick = static_cast<UIJoystick&>(made);
      stick.mode = mode;
      stick.joystick = &pad.GetTransform();
      stick.thumb = &thumb.GetTransform();
    }));
  }
  void Point(Vector2 place) {
    input.ReportMouse(Vector2{640, 360} + place * 360);
    input.BeginFrame();
  }
  void Press(UIJoystick& stick, bool pressed, Vector2 place = {}) {
    Point(place);
    stick.OnPress(pressed);
  }
  void Drag(UIJoystick& stick, Vector2 place) {
    Point(place);
    stick.OnDrag({});
  }
  std::vector<std::string> Heard(int32_t frames = 4) {
    for (; frames > 0; --frames) Pass(50);
    return std::exchange(one.heard, {});
  }

  struct WithTypes {
    WithTypes() {
      engine::RegisterStageTypes();
      VTPackSystem::RegisterTypes();
      battle::RegisterFighterTypes();
      engine::ui::RegisterTypes();
      interface::RegisterTypes();
    }
  } types;
  engine::Screen screen;
  engine::Input input;
  engine::Replace<engine::Screen> with_screen{screen};
  engine::Replace<engine::Input> with_input{input};
  OnePlayer one;
  Player& player = world.CreateBlank("player").AddComponent<Player>();
  SceneObject& controls = world.CreateObject("controls");
  PlayerController& controller = controls.AddComponent<PlayerController>();
};

TEST_F(SticksTest, ThePlayerRunsWhereTheStickPoints) {
  auto& stick = Make<UIJoystickMove>();
  Press(stick, true, {0.5f, 0});
  EXPECT_THAT(Heard(), IsEmpty()) << "a tap goes nowhere";
  Drag(stick, {0.9f, 0});
  EXPECT_THAT(Heard(), testing::IsSupersetOf({std::string("move+"), "turn" + LVector3::right.ToString()}));
  EXPECT_EQ(player.GetInputManager().MoveDir(), LVector3::right);
  EXPECT_THAT(Heard(), IsEmpty()) << "what is confirmed isn't sent again";
  Press(stick, false, {0.9f, 0});
  EXPECT_THAT(Heard(), testing::Contains("move-"));
  EXPECT_EQ(player.GetInputManager().MoveDir(), LVector3());
}

TEST_F(SticksTest, WhoeverIsLockedOrHiddenStandsStill) {
  auto& stick = Make<UIJoystickMove>();
  for (const bool locks : {true, false}) {
    Press(stick, true);
    Drag(stick, {0, 0.5f});
    Heard();
    EXPECT_TRUE(player.GetInputManager().IsDirectionArrowDown());
    if (locks) {
      controller.Lock(true);
    } else {
      controls.SetActive(false);
    }
    Heard();
    EXPECT_FALSE(player.GetInputManager().IsDirectionArrowDown());
    EXPECT_EQ(player.GetInputManager().MoveDir(), LVector3());
    controller.Lock(false);
  }
}

// The players' choice holds from the next battle on, or at once.
TEST_F(SticksTest, TheyStandAsThePlayerWants) {
  auto& move = Make<UIJoystickMove>();
  auto& attack = Make<UIJoystickAttack>();
  GameSettings::joystickMode = 2;
  core::Messenger::Broadcast("OnBattleStart");
  EXPECT_EQ(move.mode, UIJoystick::Mode::Follow);
  GameSettings::joystickMode = 0;
  core::Messenger::Broadcast("OnApplyPinJoystick");
  EXPECT_EQ(move.mode, UIJoystick::Mode::Fixed);
  EXPECT_EQ(attack.mode, UIJoystick::Mode::Pinned) << "it chooses by the weapon";
}

TEST_F(SticksTest, WhoLeavesWhileABattleLoadsCanTouchTheInterface) {
  engine::Registry::Add<Vantorel::GameManager>();
  SceneObject& gui = world.CreateObject("GUI");
  gui.AddComponent<engine::Camera>();
  const auto& touched = gui.AddComponent<engine::ui::PointerCamera>();
  auto& manager = world.CreateBlank("manager").AddComponent<Vantorel::GameManager>();
  Vantorel::GameManager::Instance = &manager;
  manager.InitGui();
  core::Messenger::Broadcast("LoadingCompleted");
  EXPECT_EQ(touched.eventMask.bits, 0);
  world.Destroy(controls);
  Pass(50);
  EXPECT_NE(touched.eventMask.bits, 0);
}

TEST_F(SticksTest, AFollowingStickKeepsItsAxisWithinOne) {
  struct Noting final : UIJoystick {
    static void Describe(engine::TypeBuilder<Noting>& type) { type.Name("Test.Noting").Base<UIJoystick>(); }
    void OnMoveStart() override { said += "start "; }
    void OnMove(Vector2 axis) override { last = axis; }
    void OnMoveEnd(Vector2) override { said += "end "; }
    std::string said;
    Vector2 last;
  };
  engine::Registry::Add<Noting>();
  auto& stick = Make<Noting>(UIJoystick::Mode::Follow);
  Press(stick, true, {-0.5f, 0});
  Drag(stick, {0.5f, 0});
  Pass(50);
  EXPECT_EQ(stick.last, (Vector2{1, 0}));
  for (int i = 0; i < 40; ++i) Pass(50);
  // Its centre has come after the finger, so that a short way back turns it round.
  Drag(stick, {0.3f, 0});
  Pass(50);
  EXPECT_LT(stick.last.x, 0);
  stick.Stop();
  stick.Stop();
  EXPECT_EQ(stick.said, "start end ");
}

TEST_F(SticksTest, AnAttackIsPressedAimedAndLetGo) {
  auto& stick = Make<UIJoystickAttack>();
  controller.OnSelfPlayerInitialize(player, false);
  Press(stick, true);
  Press(stick, false);
  const auto tap = Heard();
  EXPECT_THAT(tap, ElementsAre("attack+", testing::StartsWith("attack-"))) << "also when it is short";
  Press(stick, true);
  Drag(stick, {0, 0.5f});
  EXPECT_EQ(Heard().back(), "attack+" + LVector3::forward.ToString());
  Press(stick, false, {0, 0.5f});
  EXPECT_THAT(Heard(), ElementsAre("attack-" + LVector3::forward.ToString()));
  Press(stick, true);
  Heard();
  controls.SetActive(false);
  EXPECT_THAT(Heard(), ElementsAre("attack-"));
  controls.SetActive(true);
  controller.Lock(true);
  Press(stick, true);
  Press(stick, false);
  EXPECT_THAT(Heard(), IsEmpty());
}

}  // namespace

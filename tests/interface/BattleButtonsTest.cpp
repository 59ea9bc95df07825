/*
 * Sends OnPress messages to an attack button and watches which inputs come back through a lockstep
 * battle of one player. The battle records each input of a confirmed frame as "down" or "up" and
 * then hands it to the player's input manager. Keys lets time pass, returns the record and empties
 * it, so each check sees only what happened since the one before. The skill tables are shared by
 * the whole program, so the fixture fills them before the panel exists and clears them at the end.
 */
#include "interface/controls/BattleButtons.h"

#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/Types.h"
#include "engine/ui/Types.h"
#include "interface/Types.h"
#include "tests/battle/Table.h"
#include "tests/lockstep/TestBattle.h"

namespace interface {
namespace {

using battle::BattleKeyState;
using battle::Player;
using battle::SkillDataManager;
using battle::Table;
using engine::SceneObject;
using engine::Value;
using testing::ElementsAre;
using testing::IsEmpty;

// A battle with one player. Inputs that the buttons send return as the inputs of a confirmed frame.
class BattleButtonsTest : public battle::LockstepTest {
 protected:
  // ApplyInputs uses player without a check, so it has to be set before the battle starts.
  struct OnePlayer final : battle::TestBattle {
    bool ApplyInputs(int32_t, std::span<const battle::LockstepInput> inputs) override {
      for (const auto& input : inputs) keys.push_back(input.state == BattleKeyState::KeyDown ? "down" : "up");
      player->GetInputManager().ApplyInputs(inputs, 1);
      return true;
    }
    Player* player = nullptr;
    std::vector<std::string> keys;
  };

  BattleButtonsTest() {
    world.CreateObject("GameManager").AddComponent<VTPackSystem::LuaManager>();
    SkillDataManager::InitBasicData(Table("{{skillID = 1, stateName = 'Cut'}}"));
    SkillDataManager::InitInitiativeData(Table("{{skillID = 1, level = 1, cdTime = 40000}}"));
    SkillDataManager::InitPlayerSkillCache(1,
                                           Table("{attackIDs = {{skillID = 1, level = 1, isAttack = 1}}}"));
    player.playerData.playerID = 1;
    one.player = &player;

    // The mask starts hidden and the other two start active, so a mask that shows later was turned
    // on by the panel.
    for (const char* name : {"ReleaseMask", "CDText", "ReadyFX"})
      world.CreateObject(name, &attack.GetTransform()).SetActive(name != std::string_view("ReleaseMask"));
    mask().AddComponent<engine::ui::Sprite>();
    attack.GetTransform().Find("CDText")->GetSceneObject().AddComponent<engine::ui::Label>();
    panel.AddComponent(engine::TypeOf<BattleButtons>(), [this](engine::Component& made) {
      static_cast<BattleButtons&>(made).attack = &attack;
    });
    BattleButtons::OnSelfPlayerReady(&player);
    one.players = 1;
    Start();
  }
  ~BattleButtonsTest() override { SkillDataManager::Clear(); }

  SceneObject& mask() { return attack.GetTransform().Find("ReleaseMask")->GetSceneObject(); }
  void Press(bool pressed) {
    const Value argument = Value::Of(pressed);
    attack.SendMessage("OnPress", {&argument, 1});
  }
  // An input needs some passes to come back confirmed. With too few frames it would turn up in the
  // next call instead.
  std::vector<std::string> Keys(int32_t frames = 10) {
    for (; frames > 0; --frames) Pass(50);
    return std::exchange(one.keys, {});
  }

  // Members are built in the order of their declaration. This one stands before the player and the
  // objects so that the types are registered when their components are made.
  struct WithTypes {
    WithTypes() {
      VTPackSystem::RegisterTypes();
      battle::RegisterFighterTypes();
      engine::ui::RegisterTypes();
      RegisterTypes();
    }
  } types;
  OnePlayer one;
  Player& player = world.CreateBlank("player").AddComponent<Player>();
  SceneObject& panel = world.CreateObject("panel");
  SceneObject& attack = world.CreateObject("Attack", &panel.GetTransform());
};

// Both messages arrive before any time passes, so the release must not overwrite the press. A
// finger that stays down gives one "down" in ten passes, not one for each.
TEST_F(BattleButtonsTest, AShortTapIsAPressAndARelease) {
  Press(true);
  Press(false);
  EXPECT_THAT(Keys(), ElementsAre("down", "up"));
  Press(true);
  EXPECT_THAT(Keys(), ElementsAre("down"));
  Press(false);
  EXPECT_THAT(Keys(), ElementsAre("up"));
  EXPECT_TRUE(BattleButtons::IsBattleButton("Attack"));
}

// Disabled buttons, a hidden panel and a pause each have to send the "up" themselves, since no
// release message comes. The bare Keys() calls take the "down" out of the record first.
TEST_F(BattleButtonsTest, HiddenUnderAFingerItLetsGo) {
  Press(true);
  Keys();
  BattleButtons::SetButtonsEnable(false);
  EXPECT_THAT(Keys(), ElementsAre("up"));
  BattleButtons::SetButtonsEnable(true);
  Press(true);
  Keys();
  panel.SetActive(false);
  EXPECT_THAT(Keys(), ElementsAre("up"));
  panel.SetActive(true);
  Press(true);
  Keys();
  world.Pause(true);
  EXPECT_THAT(Keys(), ElementsAre("up"));
}

TEST_F(BattleButtonsTest, WaitsForTheCooldownThatItShows) {
  player.cooldown.SetupSkillCoolDownData({.skillID = 1, .skillLevel = 1, .cdTime = battle::LFloat(4)});
  player.cooldown.OnCastSkill(1);
  // The attack button holds skill 1. A cast of skill 2 leaves the mask hidden, although the
  // cooldown of skill 1 is already running.
  BattleButtons::OnSelfPlayerCastSkill(2);
  Keys(1);
  EXPECT_FALSE(mask().IsActiveSelf());
  BattleButtons::OnSelfPlayerCastSkill(1);
  Keys(11);
  EXPECT_TRUE(mask().IsActiveSelf());
  // About half a second of the four has gone: 3.5 / 4 = 0.875. The label shows whole seconds.
  EXPECT_NEAR(mask().GetComponent<engine::ui::Sprite>()->GetFillAmount(), 0.875, 0.01);
  EXPECT_EQ(attack.GetTransform().Find("CDText")->GetComponent<engine::ui::Label>()->GetText(), "4");
  // A press during the cooldown is dropped, but its release is still sent, so an "up" can come
  // without a "down".
  Press(true);
  EXPECT_THAT(Keys(), IsEmpty());
  Press(false);
  EXPECT_THAT(Keys(), ElementsAre("up"));
  // Together with the calls above, 102 passes have gone by since the cast, which outlast the
  // cooldown.
  Keys(70);
  EXPECT_FALSE(mask().IsActiveSelf());
}

TEST_F(BattleButtonsTest, WithoutAPanelNothingHappens) {
  BattleButtons::Lock(true);
  EXPECT_TRUE(BattleButtons::IsLocked());
  SceneObject& next = world.CreateObject("next");
  next.AddComponent<BattleButtons>();
  // The newer panel has already become the instance, so the end of the older one must not clear
  // it.
  world.DestroyNow(panel);
  EXPECT_EQ(BattleButtons::instance, next.GetComponent<BattleButtons>()) << "the next scene's stays";
  world.DestroyNow(next);
  EXPECT_FALSE(BattleButtons::HasInstance());
  // Without an instance a lock is not remembered, and the questions below are answered with false.
  // The last call only has to return.
  BattleButtons::Lock(true);
  EXPECT_FALSE(BattleButtons::IsLocked());
  EXPECT_FALSE(BattleButtons::IsSkillCastable(battle::BattleKeyType::Attack));
  BattleButtons::OnSelfPlayerCastSkill(1);
}

}  // namespace
}  // namespace interface

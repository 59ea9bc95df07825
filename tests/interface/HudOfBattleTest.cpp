// The panel that shows the player's target, and the arrows that point to objects outside the screen.
#include "battle/fighters/FighterEvents.h"
#include "battle/room/ports/StageParts.h"
#include "core/MessengerEvents.h"
#include "engine/ObjectPool.h"
#include "engine/Screen.h"
#include "engine/scene/SceneTypes.h"
#include "engine/ui/Types.h"
#include "interface/Types.h"
#include "interface/hud/arrows/ChaosFightUI.h"
#include "interface/hud/arrows/MapIndicator.h"
#include "interface/hud/arrows/UIBattlePrompt.h"
#include "interface/hud/target/CharacterInfoUIHandler.h"
#include "tests/battle/RoomArena.h"
#include "view/camera/GameMainCamera.h"

namespace interface {
namespace {

using battle::ArenaFighter;
using battle::GameMainCamera;
using battle::LVector3;
using battle::Player;
using battle::V;
using core::Messenger;
using engine::SceneObject;
using engine::ui::Label;

// Sets up a camera with a known view and a local player, so that a test can place fighters inside
// or outside the picture by their coordinates.
class HudOfBattleTest : public battle::RoomArena {
 protected:
  HudOfBattleTest() {
    // Looks along z from ten units above and behind the middle.
    engine::Transform& eye = camera.GetTransform();
    eye.SetPosition({0, 10, -10});
    eye.LookAt({0, 0, 0});
    GameMainCamera::Instance->SetGameMainCamera(&camera, nullptr);
    battle::battleValues.selfPlayerID = self.playerID();
  }
  // The instance holds a pointer to this fixture's camera and must let go of it before the world
  // is destroyed.
  ~HudOfBattleTest() override { GameMainCamera::Instance.Release(); }

  // A fighter has one position in the battle's logic and another in the scene. Both are set, so
  // that code reading either one sees the same place.
  static void MoveTo(battle::FightableCharacter& fighter, engine::Vector3 place) {
    fighter.transform3D()->position(V(place.x, place.y, place.z));
    fighter.GetTransform().SetPosition(place);
  }
  SceneObject& Make(const std::string& name, SceneObject& parent) {
    return world.CreateObject(name, &parent.GetTransform());
  }

  // The member of this type stands before the camera and the display because members are built in
  // order, and the types must be registered before components are made.
  struct WithTypes {
    WithTypes() {
      engine::RegisterSceneTypes();
      engine::ui::RegisterTypes();
      RegisterTypes();
    }
  } types;
  engine::Camera& camera = world.CreateObject("eye").AddComponent<engine::Camera>();
  SceneObject& display = world.CreateObject("display");
  Player& self = AddPlayer("self", {}, 1);
};

TEST_F(HudOfBattleTest, ThePanelShowsOneLifeOfItsTarget) {
  auto& health = Make("HP", display);
  auto& text = Make("Label", health).AddComponent<Label>();
  auto& amount = Make("Amount", health).AddComponent<Label>();
  auto& panel = display.AddComponent<CharacterInfoUIHandler>();
  // The script's handler notes the name it is given, so the test can see that the panel reported
  // its target.
  const auto told =
      lua.DoString("told = {} function told:OnSetPlayer(player) self.name = player.name end return told",
                   "test")
          .at(0)
          .As<engine::ScriptTable>();
  panel.SetLuaHandler(told);
  // Health is shown as stacked bars of 1000: 2500 means two full bars and 500 in the third, so
  // "500 / 1000" and "x3".
  panel.SetHPBarBase(1000);
  engine::ObjectPool& pool = engine::ObjectPool::Create("Fighters");
  const SceneObject& original = AddPlayer("rival", {}, 2).GetSceneObject();
  Player& rival = *pool.Spawn(&original)->GetComponent<Player>();
  rival.SetLuaData(lua.DoString("return {name = 'Bob'}", "test").at(0).As<engine::ScriptTable>());
  rival.playerData.maxHP = 3000;
  rival.curHP(2500);
  // The target is set while the panel is hidden, and must be complete once it is shown.
  display.SetActive(false);
  panel.SetCharacter(&rival);
  display.SetActive(true);
  EXPECT_EQ(told->Get("name").ToText(), "Bob");
  EXPECT_EQ(text.GetText(), "500 / 1000");
  EXPECT_EQ(amount.GetText(), "x3");
  rival.curHP(1000);
  world.Frame(0.02);
  // Exactly 1000 is one full bar, not an empty second one, and a single bar needs no amount.
  EXPECT_EQ(text.GetText(), "1000 / 1000");
  EXPECT_EQ(amount.GetText(), "");
  // A pooled object can live again as somebody else. The panel must drop its target here, so the
  // health set afterwards doesn't appear.
  pool.Despawn(rival.GetSceneObject());
  rival.curHP(5);
  world.Frame(0.02);
  EXPECT_EQ(text.GetText(), "1000 / 1000");
  // Scripts that are told of somebody may want nobody.
  const engine::Delegate<void()> leave = [&] { panel.SetCharacter(nullptr); };
  told->Set("OnSetPlayer", engine::Value::Of(leave));
  // The handler calls SetCharacter(nullptr) while this call is still running. The inner call must
  // win: if the panel took up the rival afterwards, the text would show his 5 health.
  panel.SetCharacter(&rival);
  world.Frame(0.02);
  EXPECT_EQ(text.GetText(), "1000 / 1000");
}

TEST_F(HudOfBattleTest, ArrowsLeadToFriendsWhoAreOutOfSight) {
  SceneObject& original = Make("arrow", display);
  // The callback fills in friendArrow before the component starts its work.
  display.AddComponent(engine::TypeOf<ChaosFightUI>(), [&](engine::Component& made) {
    static_cast<ChaosFightUI&>(made).friendArrow = &original;
  });
  Player& mate = AddPlayer("mate", {}, 1);
  AddPlayer("rival", {}, 2);
  Open();
  // The start is announced twice, and the second time must not add another arrow. The two children
  // are the original and the copy for the mate; the rival gets none.
  for (int i = 0; i < 2; ++i) {
    Messenger::Broadcast(MessengerEvents::ON_BATTLE_START);
    world.Frame(0.02);
    ASSERT_EQ(display.GetTransform().GetChildCount(), 2u) << "one friend, one arrow";
  }
  const SceneObject& arrow = display.GetTransform().GetChild(1).GetSceneObject();
  // The mate stands in the middle of the view, so no arrow is needed.
  EXPECT_FALSE(arrow.IsActiveSelf());
  const auto turned = [&](engine::Vector3 place) {
    MoveTo(mate, place);
    world.Frame(0.02);
    // The arrow's up direction points to the friend, so its x is near 1 for the right and -1 for
    // the left. A hidden arrow gives 0 and fails either check.
    return arrow.IsActiveSelf() ? arrow.GetTransform().GetUp().x : 0;
  };
  EXPECT_GT(turned({50, 0, 0}), 0.9f);
  EXPECT_LT(turned({-50, 0, 0}), -0.9f);
  // Projecting a point behind the camera swaps left and right, so the direction has to be
  // corrected for the arrow to stay on the left.
  EXPECT_LT(turned({-50, 0, -40}), -0.5f) << "behind the camera";
  // The player comes again as an object of a pool, and leaves.
  engine::ObjectPool& pool = engine::ObjectPool::Create("Fighters");
  Player& again = *pool.Spawn(&mate.GetSceneObject())->GetComponent<Player>();
  // The same player ID ties the new object to the arrow that is already there.
  again.playerData.playerID = mate.playerID();
  MoveTo(again, {50, 0, 0});
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_INIT, &again);
  world.Frame(0.02);
  EXPECT_TRUE(arrow.IsActiveSelf());
  pool.Despawn(again.GetSceneObject());
  world.Frame(0.02);
  // The arrow must let go of a despawned object, even though its place is still out of sight.
  EXPECT_FALSE(arrow.IsActiveSelf());
}

TEST_F(HudOfBattleTest, OpponentsBesideTheViewAreCounted) {
  SceneObject& frame = Make("Frame", display);
  SceneObject &left = Make("Left", frame), &right = Make("Right", frame);
  SceneObject& amount = Make("Amount", right);
  const auto& text = amount.AddComponent<Label>();
  // The first opponent, at 20, is within this distance and the second, at 40, is not. One opponent
  // lights the side without an amount; with the second at 21 the amount reads "x2".
  display.AddComponent<UIBattlePrompt>().detectDistance = 25;
  ArenaFighter &first = AddFighter("first", {}, 2), &second = AddFighter("second", {}, 2);
  MoveTo(first, {20, 0, 0});
  MoveTo(second, {40, 0, 0});
  world.Frame(0.02);
  EXPECT_FALSE(left.IsActiveSelf());
  EXPECT_TRUE(right.IsActiveSelf());
  EXPECT_FALSE(amount.IsActiveSelf());
  MoveTo(second, {21, 0, 0});
  world.Frame(0.2);
  EXPECT_TRUE(amount.IsActiveSelf());
  EXPECT_EQ(text.GetText(), "x2");
  self.isDead = true;
  world.Frame(0.2);
  EXPECT_FALSE(right.IsActiveSelf()) << "the dead need no warning";
}

TEST_F(HudOfBattleTest, TheWayToTheNextGoalIsShownWhileItIsFar) {
  SceneObject& arrow = Make("arrow", display);
  auto& indicator = display.AddComponent<MapIndicator>();
  indicator.visChangeInterval = 0.1f;
  ArenaFighter& wolf = AddFighter("wolf", V(20, 0, 0), 2);
  Open();
  room->status.mapIndicatorEnabled = true;
  indicator.Setup(&self);
  // Five frames of 0.05 last longer than the interval of 0.1, so the indicator has had time to
  // change its visibility.
  const auto isShown = [&] {
    for (int i = 0; i < 5; ++i) world.Frame(0.05);
    return arrow.IsActiveSelf();
  };
  // The wolf stands 3 units up, yet the arrow must point level along x: height is left out of the
  // direction.
  MoveTo(wolf, {20, 3, 0});
  EXPECT_TRUE(isShown());
  EXPECT_NEAR(arrow.GetTransform().GetForward().x, 1, 1e-5f);
  // At 7 units the goal is near enough to need no arrow, at 20 it needs one.
  MoveTo(wolf, {7, 0, 0});
  EXPECT_FALSE(isShown());
  MoveTo(wolf, {20, 0, 0});
  EXPECT_TRUE(isShown());
  // No player has this ID, so the arrow hides although Setup was given a player who is still
  // there.
  battle::battleValues.selfPlayerID = 99;
  EXPECT_FALSE(isShown()) << "nobody is there to show it to";
}

}  // namespace
}  // namespace interface

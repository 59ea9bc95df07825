/*
 * Checks what goes along when a player's id passes from one body to another, as for a ride or a
 * change of looks: touches, an awaited order, status effects and cloaking in grass. The fixture's
 * Become makes the swap in a fixed order: the state is saved under the id, the new body takes that
 * id and the old body's place in the room, and the saved state is then laid on the new body.
 * RideTest adds the mount component and also swaps bodies without that save and restore, because
 * scripts end rides in different orders.
 */
#include "battle/actors/CharacterCustomization.h"
#include "battle/actors/states/PatrolStateEx.h"
#include "battle/effects/StatusController.h"
#include "battle/effects/StatusEffectEx.h"
#include "battle/effects/StatusEffects.h"
#include "battle/effects/Types.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/ports/CharacterView.h"
#include "tests/battle/RoomArena.h"

namespace battle {
namespace {

class SavedPlayersTest : public RoomArena {
 protected:
  SavedPlayersTest() { RegisterEffectTypes(); }
  void Prepare(engine::SceneObject& fighter) override { fighter.AddComponent<StatusController>(); }
  // A power-up of five seconds.
  void MakeGlow() {
    // The manager and the effect it lists sit on the same object, and StatusEffects is given that
    // object as its source of common effects. This must run before the first AddBuff("Glow").
    engine::SceneObject& templates = world.CreateBlank("Templates");
    auto& glow = templates.AddComponent<StatusEffectEx>();
    glow.name = "Glow";
    glow.duration = F(5);
    templates.AddComponent<StatusEffectManager>().statusEffects.emplace_back(&glow);
    world.CreateObject("StatusEffects").AddComponent<StatusEffects>().commonEffectPrefabs = {&templates};
  }
  // The player's new body, as for a ride.
  Player& Become(Player& old) { return Become(old, AddPlayer("Boar", V(9, 0, 0), 1)); }
  // Saving comes first, while the old body still stands in the room. The id is handed over before
  // AddCharacter and ResetPlayerState, so both already see the new body under the id that the
  // state was saved for. The callback runs between saving and restoring, for tests in which
  // something happens to the old body in that gap.
  Player& Become(Player& old, Player& body, const std::function<void()>& whileLoading = {}) {
    room->SavePlayerState(old.playerID());
    if (whileLoading) whileLoading();
    body.playerData.playerID = old.playerID();
    room->RemoveCharacter(old);
    room->AddCharacter(body);
    room->ResetPlayerState(body.playerID());
    return body;
  }
};

// For instance the mount that the touch has called.
TEST_F(SavedPlayersTest, ATouchThatHasStruckDoesNotStrikeWithANewBody) {
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  // Sends the touch through ApplyInputs, as a lockstep frame would, and not straight into the key
  // state with SetBattleKey.
  const auto send = [](Player& player, BattleKeyState state) {
    const LockstepInput input{BattleKeyType::Attack, state, {}, {}, 0, {}};
    player.GetInputManager().ApplyInputs({&input, 1}, player.playerID());
  };
  send(ann, BattleKeyState::KeyDown);
  // The attack uses up this touch. Neither its press nor its later release may count for the boar,
  // or the boar would strike without a new touch.
  ann.OnCastSkill("Attack", false);
  Player& boar = Become(ann);
  const InputManager& keys = boar.GetInputManager();
  EXPECT_FALSE(keys.IsBattleKeyDown(BattleKeyType::Attack));
  send(boar, BattleKeyState::KeyUp);
  EXPECT_FALSE(keys.IsBattleKeyUp(BattleKeyType::Attack));
  // A fresh press that no cast has used. It has to survive the next swap, so carrying over nothing
  // at all would fail here.
  send(boar, BattleKeyState::KeyDown);
  Become(boar, ann);
  EXPECT_TRUE(ann.GetInputManager().IsBattleKeyDown(BattleKeyType::Attack)) << "this touch hasn't struck yet";
}

TEST_F(SavedPlayersTest, AnAwaitedWalkGoesOnWithTheNextBody) {
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Player& frog = AddPlayer("Frog", V(9, 0, 0), 1);
  for (Player* const body : {&ann, &frog}) {
    AddState<ArenaIdle>(*body, "Idle", 20, "Loop");
    AddState<PatrolStateEx>(*body, "Walk", 20, "Loop");
  }
  Open();
  Tick();
  int32_t ends = 0;
  // The callback counts how often the order is reported as done. Whoever waits for the walk must
  // hear of its end exactly once, however many bodies had a part in it.
  ann.orders.Give({.state = "Walk", .done = [&] { ++ends; }});
  Become(ann, frog);
  Tick(2);
  EXPECT_EQ(StateOf(frog), "Walk");
  // The frog finishes after its state was saved, but before Ann gets that state. Ann then finishes
  // the restored order as well, and the two endings together must still give one call.
  Become(frog, ann, [&] { frog.FinishOrder(); });
  Tick(2);
  ann.FinishOrder();
  EXPECT_EQ(ends, 1);
}

// The mount has no skill, and the rider would cast it when the ride is over.
TEST_F(SavedPlayersTest, ASkillTappedDuringARideIsNotCastAfterwards) {
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  Open();
  const auto tap = [](Player& player) {
    player.GetInputManager().SetBattleKey(BattleKeyType::Skill, BattleKeyState::KeyUp);
  };
  // Both fields are set on Ann before Become saves her state, so this swap counts as the start of
  // a ride.
  ann.lastPlayer = &ann;  // as `CallMount` does
  ann.isMount = true;
  Player& boar = Become(ann);
  tap(boar);
  boar.isMount = false;  // as `MountDead` does
  Become(boar, ann);
  EXPECT_FALSE(ann.GetInputManager().IsBattleKeyUp(BattleKeyType::Skill));
  // The counterpart without a ride: the same tap must now reach the next body. Dropping taps at
  // each swap would pass the check above and fail this one.
  tap(ann);
  EXPECT_TRUE(Become(ann, boar).GetInputManager().IsBattleKeyUp(BattleKeyType::Skill)) << "a change of looks";
}

// Not every effect has a row in the table.
TEST_F(SavedPlayersTest, PowerUpsOutlastAChangeOfBody) {
  MakeGlow();
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  ann.curHP(100);
  Open();
  ASSERT_TRUE(ann.AddBuff("Glow", 1, LFloat::zero, BuffType::FoodBuff, nullptr, {}, true));
  Tick(40);
  const Player& boar = Become(ann);
  ASSERT_TRUE(boar.ContainsStatusEffect("Glow"));
  // 40 ticks before the swap and 50 after it make 90, when the five seconds aren't over yet. The
  // next 15 make 105, when they are. An effect that started anew with the body would still be
  // there then.
  Tick(50);
  EXPECT_TRUE(boar.ContainsStatusEffect("Glow"));
  Tick(15);
  EXPECT_FALSE(boar.ContainsStatusEffect("Glow"));
}

// Scripts may put the rider's own object back into the room.
TEST_F(SavedPlayersTest, APowerUpThatEndedDuringARideIsOverForTheRider) {
  MakeGlow();
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  ann.curHP(100);
  Open();
  // With 40 ticks the power-up is still running when Ann returns, and 65 more bring it to 105,
  // past its end. With 120 it ran out during the ride, and Ann's own object, which still had the
  // effect when she left, must not bring it back. Both rounds end without Glow, so the second
  // starts clean.
  for (const int32_t ticks : {40, 120}) {
    ASSERT_TRUE(ann.AddBuff("Glow", 1, LFloat::zero, BuffType::FoodBuff, nullptr, {}, true));
    Player& boar = Become(ann);
    Tick(ticks);
    Become(boar, ann);
    EXPECT_EQ(ann.ContainsStatusEffect("Glow"), ticks == 40);
    Tick(65);
    EXPECT_FALSE(ann.ContainsStatusEffect("Glow"));
  }
}

TEST_F(SavedPlayersTest, APowerUpThatOutlastsAChangeOfBodyGetsNoLongerAndTheNextOneNoShorter) {
  MakeGlow();
  // With this bonus Glow lasts about twice as long: it is still there after 195 ticks and gone
  // after 205, against 90 and 105 without a bonus.
  SkillDataManager::getBuffTimeBonus = [](std::string, engine::ScriptTable) {
    return engine::Value::Of(10000);
  };
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  ann.curHP(100);
  Open();
  const auto eat = [](Player& player) {
    return player.AddBuff("Glow", 1, LFloat::zero, BuffType::FoodBuff, nullptr, {}, true);
  };
  ASSERT_TRUE(eat(ann));
  // The swap comes at tick 160, beyond the plain five seconds, so the effect lives on its bonus
  // alone. 35 more ticks make 195 and 10 more make 205. Adding the bonus again at the restore
  // would keep Glow past that.
  Tick(160);
  Player& boar = Become(ann);
  Tick(35);
  EXPECT_TRUE(boar.ContainsStatusEffect("Glow"));
  Tick(10);
  EXPECT_FALSE(boar.ContainsStatusEffect("Glow")) << "the bonus counts once";
  // A second helping on the same body must get its full time, with nothing taken off for the one
  // that was carried over.
  ASSERT_TRUE(eat(boar));
  Tick(195);
  EXPECT_TRUE(boar.ContainsStatusEffect("Glow"));
  Tick(10);
  EXPECT_FALSE(boar.ContainsStatusEffect("Glow"));
}

class RideTest : public SavedPlayersTest {
 protected:
  void Prepare(engine::SceneObject& fighter) override {
    SavedPlayersTest::Prepare(fighter);
    fighter.AddComponent<CharacterCustomization>();
  }
  // `CharacterHelper.MountDead` does this for the body that has the player's id now.
  void EndRide() { room->GetPlayer(1)->GetComponent<CharacterCustomization>()->MountDead(); }
};

// Scripts may put the rider's own body back before they end the ride, or afterwards.
TEST_F(RideTest, ARiderWithoutAWeaponIsFreeAgainInWhateverOrderScriptsEndTheRide) {
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  AddState<ArenaIdle>(ann, "Idle", 40, "Loop");
  AddState<ArenaIdle>(ann, "RideIdle", 40, "Loop");
  Open();
  for (const bool isBackFirst : {false, true}) {
    // The arrow is pressed on Ann, but its release goes to the boar further down. Ann's own input
    // would keep the arrow down for good if the end of the ride didn't clear it.
    ann.GetInputManager().SetBattleKey(BattleKeyType::Move, BattleKeyState::KeyDown);
    ann.GetComponent<CharacterCustomization>()->CallMount();
    Player& boar = Become(ann);
    auto& model = *boar.GetComponent<CharacterCustomization>();
    model.playerOfMountRoot = &world.CreateObject("Saddle", &boar.GetTransform()).GetTransform();
    ASSERT_TRUE(model.SetPlayerPosInMount(ann.GetSceneObject()));
    // `LoadRidePlayerAI` does the same.
    ann.isMount = false;
    ann.ChangeStateByName("RideIdle");
    boar.GetInputManager().SetBattleKey(BattleKeyType::Move, BattleKeyState::KeyUp);
    // EndRide looks the body up by its id. Without isBackFirst it finds the boar, which is still
    // in the room, and no state is saved or restored. With it, the state is saved first, Ann is
    // back under the id when MountDead runs, and the restore comes last, so it must not make her a
    // rider again.
    if (isBackFirst) {
      room->SavePlayerState(1);
    } else {
      EndRide();
    }
    ann.GetTransform().SetParent(&root->GetTransform());
    room->RemoveCharacter(boar);
    room->AddCharacter(ann);
    if (isBackFirst) {
      EndRide();
      room->ResetPlayerState(1);
    }
    Tick();
    EXPECT_FALSE(ann.IsCarried() || ann.isMount) << isBackFirst;
    EXPECT_TRUE(ann.transform3D()->canSetPostion) << isBackFirst;
    EXPECT_FALSE(ann.GetInputManager().IsDirectionArrowDown()) << isBackFirst;
    EXPECT_EQ(StateOf(ann), "Idle") << isBackFirst;
    // The next round calls a new mount. Ann was put back under the root before this, so she
    // doesn't hang on the boar's Saddle when it goes.
    world.DestroyNow(boar.GetSceneObject());
  }
}

// The mount gets the release of the touch that has called it.
TEST_F(RideTest, TapsFromBeforeARideAreForgottenAfterwards) {
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  AddState<ArenaIdle>(ann, "Idle", 40, "Loop");
  Open();
  InputManager& keys = ann.GetInputManager();
  const auto press = [&] {
    const LockstepInput input{BattleKeyType::Attack, BattleKeyState::KeyDown, {}, {}, 0, {}};
    keys.ApplyInputs({&input, 1}, 1);
  };
  press();
  // Uses up the first press. Its release never reaches Ann's keys, so the second press below comes
  // without a KeyUp in between and must still count as a new one.
  ann.OnCastSkill("Attack", false);
  keys.SetBattleKey(BattleKeyType::Skill, BattleKeyState::KeyUp);
  ann.GetComponent<CharacterCustomization>()->CallMount();
  ann.IsCarried(true);
  // The same body leaves the room and comes back without SavePlayerState or ResetPlayerState, so
  // the tap on Skill has to be dropped by the ride itself.
  room->RemoveCharacter(ann);
  room->AddCharacter(ann);
  EXPECT_FALSE(keys.IsBattleKeyUp(BattleKeyType::Skill));
  Tick(20);
  press();
  EXPECT_TRUE(keys.IsAttackHeld());
}

// The new body may be moved away before any grass knows of it.
TEST_F(SavedPlayersTest, ANewBodyIsSeenThroughOnlyInTheGrass) {
  // Stands in for the game's view and remembers the last object that was cloaked. It is a local of
  // the test, so current is null again before the fixture is taken down.
  struct View final : CharacterView {
    View() { current = this; }
    ~View() override { current = nullptr; }
    std::shared_ptr<void> Cloak(engine::SceneObject& object, int32_t, const std::string&, float) override {
      cloaked = &object;
      return nullptr;
    }
    void OnDamaged(FightableCharacter&) override {}
    HeadEffects* GetHeadEffects(FightableCharacter&, bool) override { return nullptr; }
    HeadInfo* GetLoadedHeadInfo(engine::SceneObject&) override { return nullptr; }
    void CastShadows(engine::SceneObject&, bool) override {}
    void AddMiniMapMark(FightableCharacter&) override {}
    void ListenClick(engine::SceneObject&, std::function<void()>) override {}
    const engine::SceneObject* cloaked = nullptr;
  } view;
  Player& ann = AddPlayer("Ann", V(0, 0, 0), 1);
  ann.curHP(100);
  Open();
  auto& grass = world.CreateObject("Grass").AddComponent<CloakGrass>();
  grass.AddPlayerToGrass(ann);
  Player& boar = Become(ann);
  // Cleared before each check, because the swap or the step into the grass may already have
  // cloaked somebody. What is seen afterwards comes from OnChangeWeapon alone.
  view.cloaked = nullptr;
  boar.stealth.OnChangeWeapon();
  EXPECT_FALSE(view.cloaked);
  grass.AddPlayerToGrass(boar);
  view.cloaked = nullptr;
  boar.stealth.OnChangeWeapon();
  EXPECT_TRUE(view.cloaked);
}

}  // namespace
}  // namespace battle

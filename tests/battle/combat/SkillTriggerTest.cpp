/*
 * Drives a player through a small battle arena and checks which state the pressed and released
 * keys lead to. The fixture gives the player idle, run, attack and skill states and hangs skill
 * triggers on most of them; a test then changes triggers, weapon or tables, feeds in keys, ticks
 * the simulation and compares the name of the current state. Keys enter either straight through
 * the input manager or as confirmed lockstep inputs. Calling Enter puts the player back in a state
 * by force, so what follows shows whether a touch is used up. The skill tables and SKILL_KEYS are
 * static and outlive a single step, so changes to them have to be undone or written over.
 */
#include "battle/combat/triggers/SkillTrigger.h"

#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/combat/AttackStateEx.h"
#include "battle/combat/triggers/PlayerTriggers.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Scroll.h"
#include "battle/fighters/Weapon.h"
#include "tests/battle/Arena.h"
#include "tests/battle/Table.h"

namespace battle {
namespace {

using Key = BattleKeyType;
using Mask = SkillTrigger::TransitionMask;

constexpr int32_t kLongestWay = 12;  // ticks until the release of a tap has arrived over a slow link

// Differs from its base in its kind alone, so that code which asks for StateKind::Run takes the
// player for a runner.
class ArenaRun final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<ArenaRun>& type) {
    type.Name("Test.ArenaRun").Base<CharacterBaseState>();
  }
  StateKind GetKind() const override { return StateKind::Run; }
};

// Rolls before its strike.
class ArenaRoll final : public CharacterBaseState {
 public:
  static void Describe(engine::TypeBuilder<ArenaRoll>& type) {
    type.Name("Test.ArenaRoll").Base<CharacterBaseState>();
  }
};

// Can be opened at any time and does nothing when it is. The callback is dropped, so the one
// visible trace of opening it is the state that the settings name for "Chest".
class ArenaChest final : public engine::Component, public Interactive {
 public:
  static void Describe(engine::TypeBuilder<ArenaChest>& type) {
    type.Name("Test.ArenaChest").Base<Component>();
  }
  bool available() const override { return true; }
  bool IsReadyToInteract(Player&) const override { return true; }
  void Interact(Player&, std::function<void()>) override {}
  std::string ClassName() const override { return "Chest"; }
};

// A player with an attack, a skill with a cooldown of two seconds, and triggers in each state that start
// them.
class Skills : public Arena {
 protected:
  // The order matters: types are registered before objects use them, the script manager exists
  // before the first table is built, and the skill tables are filled before the player is made and
  // its cooldowns are set up.
  Skills() {
    VTPackSystem::RegisterTypes();
    engine::AddTypes<ArenaRun, ArenaRoll, ArenaChest>();
    world.CreateObject("Scripts").AddComponent<VTPackSystem::LuaManager>();
    SkillDataManager::InitBasicData(
        Table("{{skillID = 1, stateName = 'Attack01'}, {skillID = 2, stateName = 'Skill01'},"
              " {skillID = 3, stateName = 'Skill02'}, {skillID = 4, stateName = 'Shot'},"
              " {skillID = 5, stateName = 'Roll'}}"));
    // The ammoCost of 2 for "Shot" is what the ammunition test at the end counts on. "Skill02" and
    // "Roll" have rows here but aren't among the player's own skills below, so tests reach them by
    // replacing or resetting.
    SkillDataManager::InitInitiativeData(
        Table("{{skillID = 1, level = 1}, {skillID = 2, level = 1, cdTime = 20000}, {skillID = 3, level = 1},"
              " {skillID = 4, level = 1, ammoCost = 2}, {skillID = 5, level = 1}}"));
    SkillDataManager::InitPlayerSkillCache(
        1, Table("{skillIDs = {{skillID = 2, level = 1}, {skillID = 4, level = 1}}, attackIDs = {{skillID = "
                 "1, level = 1, isAttack = 1}}}"));
    player = &AddPlayer("Player", V(0, 0, 0), 1);
    player->playerData.luaData = Table("{}");
    player->cooldown.Init(player.Get());
    // Skill 2 rests for two seconds, which are 40 ticks, as a second has 20.
    player->cooldown.SetupSkillCoolDownData({2, 1, LFloat(2), false});
    idle = &AddTrigger(AddState<ArenaIdle>(*player, "Idle", 40, "Loop"));
    run = &AddTrigger(AddState<ArenaRun>(*player, "Run", 40, "Loop"));
    attack = &AddState<AttackStateEx>(*player, "Attack01", 30);
    onAttack = &AddTrigger(*attack);
    AddTrigger(AddState<AttackStateEx>(*player, "Skill01", 10));
    // Gets no trigger, so no key leads out of this state; a test leaves it through Enter.
    AddState<AttackStateEx>(*player, "Skill02", 10);
    Tick();
  }
  // Appends, so a trigger added later to the same state comes after the earlier ones; tests of two
  // triggers rely on that order. The mask leaves out RunAttack, which a test has to set itself.
  SkillTrigger& AddTrigger(BaseState& state) {
    auto& trigger = state.GetSceneObject().AddComponent<SkillTrigger>();
    trigger.transitionMask = Mask::Attack | Mask::Skill | Mask::Run | Mask::Idle;
    state.triggers.emplace_back(&trigger);
    return trigger;
  }
  // A maxFrame of 0 doesn't close the window: Scope(20, 0) still lets a run begin after frame 20.
  static SkillTrigger::FrameScope Scope(int32_t minFrame, int32_t maxFrame) {
    SkillTrigger::FrameScope scope;
    scope.minFrame = minFrame;
    scope.maxFrame = maxFrame;
    return scope;
  }
  // Applies a confirmed state of a key, as the simulation gets it from the player's device.
  void Send(BattleKeyState state, Key key = Key::Attack, const LVector3& aim = {}) {
    // Without an aim the input carries the zero vector, as a tap does that points nowhere.
    const LockstepInput input{key, state, aim, {}, 0, {}};
    player->GetInputManager().ApplyInputs({&input, 1}, 1);
  }
  // Its attack costs no ammunition, so that a release may begin it, too.
  void HoldSword() {
    // Uses the same state name as the player's own attack, and leaves ammunition and charging at
    // their defaults. Tests that need a cost or a charge change the skill data through
    // player->weapon afterwards. Both weapon and equipObj are set, because the code under test
    // reads the one or the other.
    auto& sword = world.CreateObject("Sword").AddComponent<Weapon>();
    sword.attackSkillData = std::make_shared<SkillInitiativeData>();
    sword.attackSkillData->stateName = "Attack01";
    player->weapon = &sword;
    player->equipObj = &sword;
  }
  // Opens in the state "Roll" when the player presses the attack key beside it.
  ArenaChest& AddChest() {
    // The key of this pair has to match ClassName of the chest; the value is the state that
    // opening it leads to.
    settings->characterOptions.interactStateInfos = {{"Chest", "Roll"}};
    AddState<ArenaRoll>(*player, "Roll", 10);
    BaseState& start = *player->fsm()->GetStateByName("Idle");
    // Goes in front of the skill trigger, since both answer to the attack key and the chest has to
    // win when the player stands beside it.
    start.triggers.insert(start.triggers.begin(),
                          &player->GetSceneObject().AddComponent<PlayerInteractTrigger>());
    Enter(*player, "Idle");
    return world.CreateObject("Chest").AddComponent<ArenaChest>();
  }
  // A condition of `trigger` that holds while the player runs.
  void AddCondition(SkillTrigger& trigger) {
    auto& condition = trigger.GetSceneObject().AddComponent<BattleKeyStateTrigger>();
    condition.battleKeyType = Key::Move;
    trigger.subTriggers.emplace_back(&condition);
  }
  // Press and Let set the key in the input manager directly, without a confirmed input. The state
  // stays there until a tick uses it or the keys are cleared.
  void Press(Key key) { player->GetInputManager().SetBattleKey(key, BattleKeyState::KeyDown); }
  void Let(Key key) { player->GetInputManager().SetBattleKey(key, BattleKeyState::KeyUp); }
  // Ticks first and reads the state afterwards, so After() tells what the next tick makes of the
  // keys set before it.
  std::string After(int32_t ticks = 1) {
    Tick(ticks);
    return StateOf(*player);
  }

  engine::Ref<Player> player;
  engine::Ref<AttackStateEx> attack;
  // Kept so that tests can narrow frames, masks and conditions. The trigger on "Skill01" isn't
  // kept and stays as AddTrigger made it.
  engine::Ref<SkillTrigger> idle, run, onAttack;
};

}  // namespace

TEST_F(Skills, KeysLeadFromStateToState) {
  Press(Key::Move);
  EXPECT_EQ(After(), "Run");
  Let(Key::Move);
  EXPECT_EQ(After(), "Idle");
  Press(Key::Attack);
  EXPECT_EQ(After(), "Attack01");
  // The attack is left by force, so the release below meets an idle player. It must start nothing,
  // and must still be used up, which the KeyNone check shows.
  Enter(*player, "Idle");
  Let(Key::Attack);
  EXPECT_EQ(After(), "Idle") << "a plain attack begins as the key goes down";
  EXPECT_TRUE(player->GetInputManager().IsBattkeKeyInState(Key::Attack, BattleKeyState::KeyNone));
  // Sets the flag itself instead of calling LockCharacter, so this shows that the flag alone keeps
  // a press from starting an attack.
  player->locked = true;
  Press(Key::Attack);
  EXPECT_EQ(After(), "Idle");
}

// A room that locks its players clears their keys.
TEST_F(Skills, ARunnerStopsWhoseKeysAreClearedAsHeLetsGo) {
  // The release and the clearing fall into the same tick, so the run trigger finds no released
  // key. The runner must stop because the move key isn't down, not because it saw it go up.
  Press(Key::Move);
  ASSERT_EQ(After(), "Run");
  Let(Key::Move);
  player->LockCharacterAI(true);
  player->LockCharacterAI(false);
  EXPECT_EQ(After(), "Idle");
}

// Reads the state right after the lock, with no tick between, so the lock itself has to leave the
// run. Both kinds of lock are tried, and each is lifted again so that the next round can run.
TEST_F(Skills, ALockedRunnerStands) {
  for (const auto lock : {&Character::LockCharacterAI, &Character::LockCharacter}) {
    Press(Key::Move);
    ASSERT_EQ(After(), "Run");
    (player.Get()->*lock)(true);
    EXPECT_EQ(StateOf(*player), "Idle");
    (player.Get()->*lock)(false);
  }
}

TEST_F(Skills, FollowersOpenInTheirFrames) {
  // The offset is added to the attack window alone. An attack that opens at frame 10 opens at 10 +
  // 3 = 13, while a run that opens at frame 20 does so at 20.
  settings->playerOptions.attackTriggerFrameOffset = 3;
  onAttack->attackFrames = {Scope(10, 15)};
  onAttack->runFrames = {Scope(20, 0)};
  Press(Key::Attack);
  ASSERT_EQ(After(), "Attack01");
  const int32_t window = 13;
  // After 13 ticks the first attack is still playing at frame 13. The key is still down, so the
  // next tick starts the attack again and the frame goes back to 0.
  Tick(window);
  EXPECT_EQ(attack->curAnimFrame, window);
  Tick();
  EXPECT_EQ(attack->curAnimFrame, 0) << "entered anew";
  player->GetInputManager().ClearBattleKeys();
  Press(Key::Move);
  // The new attack stands at frame 20 after these ticks; the trigger acts on the tick after that.
  EXPECT_EQ(After(20), "Attack01");
  EXPECT_EQ(After(), "Run");
}

// The second tap comes too early; running and attacking must go on all the same.
TEST_F(Skills, AReleasedSkillKeyIsUsedUp) {
  Let(Key::Skill);
  EXPECT_EQ(After(), "Skill01");
  // Starts the cooldown of skill 2 by hand, so the next release comes while it rests. That release
  // has to be dropped instead of waiting, or it would hold back the run.
  player->OnCastSkill("Skill01", true);
  Enter(*player, "Idle");
  Let(Key::Skill);
  EXPECT_EQ(After(), "Idle");
  Press(Key::Move);
  EXPECT_EQ(After(), "Run");
  // Waits out the two seconds of the cooldown, 40 ticks at 20 a second. The skill then begins from
  // the run, whose trigger has the same mask as the idle one.
  Tick(40);
  Let(Key::Skill);
  EXPECT_EQ(After(), "Skill01");

  // Replaces skill 2 by skill 3 for this trigger, so the same key now leads to "Skill02".
  idle->skillTransfroms = {{2, 3}};
  Enter(*player, "Idle");
  Let(Key::Skill);
  EXPECT_EQ(After(), "Skill02");

  player->GetInputManager().GetAttackPress().OnAttack();
  // SKILL_KEYS decides which released keys cast a skill. With an empty list, or a bit that no key
  // here uses, both releases do nothing; with the attack key listed, its release casts the skill,
  // which the transform above turns into "Skill02".
  for (const auto& [keys, state] : {std::pair(std::vector<Key>(), "Idle"),
                                    {{static_cast<Key>(1 << 28)}, "Idle"},
                                    {{Key::Attack}, "Skill02"}}) {
    SkillDataManager::SKILL_KEYS = keys;
    player->GetInputManager().ClearBattleKeys();
    Enter(*player, "Idle");
    Let(Key::Attack);
    Let(Key::Skill);
    EXPECT_EQ(After(), state);
  }
  // The list is static, so it is put back for the tests that follow. The loop uses EXPECT, which
  // doesn't return on failure, so this line is reached.
  SkillDataManager::SKILL_KEYS = {Key::Skill};
}

TEST_F(Skills, ASkillReleasedDuringAnAttackGoesWhereItWasAimed) {
  // The skill waits for frame 5 of the attack, and the tick after that begins it, which makes six
  // ticks. Its aim has to survive the wait.
  onAttack->skillFrames = {Scope(5, 0)};
  Press(Key::Attack);
  ASSERT_EQ(After(), "Attack01");
  InputManager& input = player->GetInputManager();
  input.ClearBattleKeys();
  input.SetSkillAxis(V(1, 0, 0));
  Let(Key::Skill);
  ASSERT_EQ(After(6), "Skill01");
  EXPECT_EQ(input.SkillAxis(), V(1, 0, 0));
  // A plain attack clears the aim of the skill, or a later skill without an aim would go the old
  // way.
  Press(Key::Attack);
  ASSERT_EQ(After(), "Attack01");
  EXPECT_EQ(input.SkillAxis(), LVector3::zero);
}

// The attack of a mount goes on when the weapon changes.
TEST_F(Skills, ATapOnAMountBesideAWeaponChangeIsOneAttack) {
  // The change of weapon falls between press and release of one touch. Neither the key that is
  // still held nor its release may count as a second attack.
  player->isMount = true;
  Send(BattleKeyState::KeyDown);
  ASSERT_EQ(After(), "Attack01");
  player->GetInputManager().OnChangeWeapon();
  Enter(*player, "Idle");
  EXPECT_EQ(After(), "Idle");
  Send(BattleKeyState::KeyUp);
  EXPECT_EQ(After(), "Idle");
}

// Tries four cases: whether the touch struck before the lock, and whether the stick sends another
// press after it. Without that press the held key must stay without effect, although no release
// has come.
TEST_F(Skills, ALockEndsATouchUntilTheStickSendsAnotherPress) {
  HoldSword();
  for (const bool strikes : {false, true}) {
    for (const bool aims : {false, true}) {
      Send(BattleKeyState::KeyDown);
      if (strikes) {
        ASSERT_EQ(After(), "Attack01");
      }
      player->LockCharacterAI(true);
      Tick();
      player->LockCharacterAI(false);
      Enter(*player, "Idle");
      EXPECT_EQ(After(), "Idle") << strikes << aims;
      if (aims) {
        Send(BattleKeyState::KeyDown);
        // After a touch that struck, a further press may still belong to the same tap, so the
        // attack may take up to 12 ticks to begin. After one that didn't strike, the press counts
        // on the next tick.
        EXPECT_EQ(After(strikes ? kLongestWay : 1), "Attack01") << strikes;
        Enter(*player, "Idle");
      }
      // The sword costs no ammunition, so a release could begin an attack as well. Here it must
      // not, whether or not the aimed press has struck.
      Send(BattleKeyState::KeyUp);
      EXPECT_EQ(After(), "Idle") << strikes << aims;
    }
  }
}

// The last press and the release may still be on their way when the lock begins, or when it ends.
TEST_F(Skills, AnAimedTapBesideALockHasOneEffect) {
  HoldSword();
  auto& chest = AddChest();
  for (const bool opens : {false, true}) {
    // The second press comes at tick 2. With a lock of one tick it arrives after the lock, with 4
    // or 8 during it.
    for (const int32_t ticksLocked : {1, 4, 8}) {
      if (opens) player->RegisterInteractiveObject(PartRef<Interactive>(chest));
      Send(BattleKeyState::KeyDown);
      ASSERT_EQ(After(), opens ? "Roll" : "Attack01");
      // The chest is taken away once it has been opened, so that the late press can't simply open
      // it again.
      player->UnregisterInteractiveObject(PartRef<Interactive>(chest));
      // The release follows after 12 ticks, the longest way it may take. Until then nothing tells
      // a late tap from a held stick, and the touch must have no second effect.
      for (int32_t tick = 0; tick < kLongestWay; ++tick) {
        if (tick == 0) player->LockCharacterAI(true);
        if (tick == 2) Send(BattleKeyState::KeyDown);
        if (tick == ticksLocked) {
          player->LockCharacterAI(false);
          Enter(*player, "Idle");
        }
        Tick();
      }
      Send(BattleKeyState::KeyUp);
      EXPECT_EQ(After(2), "Idle") << opens << " " << ticksLocked;
    }
  }
}

TEST_F(Skills, AStickThatIsHeldThroughALockAttacksOnWhereItAims) {
  HoldSword();
  for (const bool getsWeapon : {false, true}) {
    Send(BattleKeyState::KeyDown);
    ASSERT_EQ(After(), "Attack01");
    player->LockCharacterAI(true);
    Tick(3);
    // The repeated press carries a new aim, and the attack after the lock has to go there. A
    // weapon gained meanwhile must not end the touch.
    Send(BattleKeyState::KeyDown, Key::Attack, V(1, 0, 0));
    if (getsWeapon) player->GetInputManager().OnNewWeapon();
    // Waits as long as a late release could take. As none has come, the stick counts as held, and
    // the attack begins on the first tick after the lock.
    Tick(kLongestWay);
    player->LockCharacterAI(false);
    Enter(*player, "Idle");
    EXPECT_EQ(After(), "Attack01") << getsWeapon;
    EXPECT_EQ(player->GetInputManager().AttackAxis(), V(1, 0, 0));
    Send(BattleKeyState::KeyUp);
    Enter(*player, "Idle");
    EXPECT_EQ(After(), "Idle");
  }
}

TEST_F(Skills, ANewTouchAfterALockStrikesAtOnce) {
  HoldSword();
  Send(BattleKeyState::KeyDown);
  ASSERT_EQ(After(), "Attack01");
  player->LockCharacterAI(true);
  // The release arrives during the lock and ends the touch. The next press is therefore a new one
  // and strikes on the next tick, without the wait that a repeated press would need.
  Send(BattleKeyState::KeyUp);
  player->LockCharacterAI(false);
  Enter(*player, "Idle");
  Send(BattleKeyState::KeyDown);
  EXPECT_EQ(After(), "Attack01");
}

// A hammer strikes as its key is pressed, and once more when a charge is released.
TEST_F(Skills, AChargeThatIsAimedAfterALockShoots) {
  HoldSword();
  SkillInitiativeData& skill = *player->weapon->attackSkillData;
  player->weapon->ammo = player->weapon->maxAmmo = 9;
  // In the first round the weapon charges from the start, so the press leads nowhere. In the
  // second it strikes on the press, and is switched to charging before the lock, so both rounds go
  // on in the same way.
  for (const bool strikes : {false, true}) {
    skill.ammoCost = 1;
    skill.storagePowerType = strikes ? StoragePowerType::None : StoragePowerType::Always;
    Send(BattleKeyState::KeyDown);
    ASSERT_EQ(After(), strikes ? "Attack01" : "Idle");
    skill.storagePowerType = StoragePowerType::Always;
    // Marks the touch as a charge. The press after the lock then only aims, and the release
    // shoots, once.
    player->GetInputManager().GetAttackPress().OnCharge();
    player->LockCharacterAI(true);
    Tick();
    player->LockCharacterAI(false);
    Enter(*player, "Idle");
    Send(BattleKeyState::KeyDown);
    EXPECT_EQ(After(), "Idle");
    Send(BattleKeyState::KeyUp);
    EXPECT_EQ(After(), "Attack01") << strikes;
    Enter(*player, "Idle");
    EXPECT_EQ(After(), "Idle");
  }
}

// An entrance may lock the players while a tap is on its way.
TEST_F(Skills, ATapDuringALockDoesNothingAfterIt) {
  // Takes both ways of starting: an attack begins on the press and a skill on the release. Press
  // and release fall into the lock, so nothing may be left over when it ends.
  for (const Key key : {Key::Attack, Key::Skill}) {
    player->LockCharacterAI(true);
    Send(BattleKeyState::KeyDown, key);
    Tick();
    Send(BattleKeyState::KeyUp, key);
    Tick();
    player->LockCharacterAI(false);
    EXPECT_EQ(After(), "Idle");
  }
}

TEST_F(Skills, AnAttackPressedBesideASkillFollowsIt) {
  // "Shot" has no trigger, so nothing leads out of it while the attack key goes up. The cache is
  // reset to leave skill 4 as the player's only skill.
  AddState<AttackStateEx>(*player, "Shot", 10);
  SkillDataManager::ResetPlayerSkillCache(
      1,
      Table("{skillIDs = {{skillID = 4, level = 1}}, attackIDs = {{skillID = 1, level = 1, isAttack = 1}}}"));
  // Both inputs fall into the same tick. The skill goes first, and the press has to be remembered
  // past its own release until the player is idle again.
  Send(BattleKeyState::KeyDown);
  Send(BattleKeyState::KeyUp, Key::Skill);
  ASSERT_EQ(After(), "Shot");
  Send(BattleKeyState::KeyUp);
  Tick();
  Enter(*player, "Idle");
  EXPECT_EQ(After(), "Attack01");
}

// An attack may have any state: one that is named like a skill, or one that is no strike, as a leap.
TEST_F(Skills, ATouchIsOneAttackWhateverItsState) {
  HoldSword();
  AddState<ArenaRoll>(*player, "Roll", 10);
  // With no cost a release may begin an attack too, and with a cost the weapon goes by its
  // ammunition. In both cases the release after the strike must do nothing.
  for (const int32_t cost : {0, 1}) {
    player->weapon->attackSkillData->ammoCost = cost;
    player->weapon->ammo = player->weapon->maxAmmo = 9;
    // "Skill02" is also the state of skill 3, and "Roll" isn't an AttackStateEx. The touch has to
    // be counted as used by what started it, not by the name or type of the state.
    for (const char* const state : {"Attack01", "Skill02", "Roll"}) {
      player->weapon->attackSkillData->stateName = state;
      Send(BattleKeyState::KeyDown);
      ASSERT_EQ(After(), state);
      Send(BattleKeyState::KeyUp);
      Tick();
      Enter(*player, "Idle");
      EXPECT_EQ(After(), "Idle") << state << " " << cost;
      Enter(*player, "Idle");
    }
  }
}

TEST_F(Skills, AnAttackThatFollowsASkillByItsKeyIsTheDeedOfItsTouch) {
  // Left at its own key settings, this trigger answers to the press of the attack key. With the
  // other triggers of both states removed, the attack begins without a skill trigger, and the
  // touch must count as used all the same.
  auto& follows = player->GetSceneObject().AddComponent<BattleKeyStateTrigger>();
  follows.transitionState = attack;
  attack->triggers.clear();
  player->fsm()->GetStateByName("Skill01")->triggers = {&follows};
  Send(BattleKeyState::KeyUp, Key::Skill);
  ASSERT_EQ(After(), "Skill01");
  Send(BattleKeyState::KeyDown);
  ASSERT_EQ(After(), "Attack01");
  Send(BattleKeyState::KeyUp);
  Tick();
  Enter(*player, "Idle");
  EXPECT_EQ(After(), "Idle");
}

TEST_F(Skills, AWeaponMayAimAsItsKeyIsPressedAndShootAsItIsReleased) {
  HoldSword();
  player->weapon->attackSkillData->storagePowerType = StoragePowerType::Always;
  player->weapon->attackSkillData->ammoCost = 1;
  player->weapon->ammo = player->weapon->maxAmmo = 9;
  auto& aims = player->GetSceneObject().AddComponent<BattleKeyStateTrigger>();
  // The press leads to "Roll", which stands for aiming, and the skill trigger on that state
  // answers to the release. The change of state between the two must not use up the touch. The
  // state lasts 40 frames, so it outlives the five ticks of the wait.
  aims.transitionState = &AddState<ArenaRoll>(*player, "Roll", 40);
  AddTrigger(*player->fsm()->GetStateByName("Roll"));
  BaseState& start = *player->fsm()->GetStateByName("Idle");
  start.triggers.insert(start.triggers.begin(), &aims);
  attack->triggers.clear();
  Enter(*player, "Idle");
  Send(BattleKeyState::KeyDown);
  ASSERT_EQ(After(5), "Roll");
  Send(BattleKeyState::KeyUp);
  EXPECT_EQ(After(), "Attack01");
  Enter(*player, "Idle");
  EXPECT_EQ(After(), "Idle");
}

TEST_F(Skills, ATouchThatOpensSomethingDoesNotAttack) {
  auto& chest = AddChest();
  HoldSword();
  // In the first round the chest is gone and the key released before the player is idle again; in
  // the second the key stays down beside the chest. Neither may attack, nor open the chest twice.
  for (const bool isHeld : {false, true}) {
    Enter(*player, "Idle");
    player->RegisterInteractiveObject(PartRef<Interactive>(chest));
    Send(BattleKeyState::KeyDown);
    ASSERT_EQ(After(), "Roll");
    if (!isHeld) {
      player->UnregisterInteractiveObject(PartRef<Interactive>(chest));
      Send(BattleKeyState::KeyUp);
    }
    Enter(*player, "Idle");
    EXPECT_EQ(After(), "Idle") << isHeld;
    Send(BattleKeyState::KeyUp);
  }
  player->RegisterInteractiveObject(PartRef<Interactive>(chest));
  Send(BattleKeyState::KeyUp);
  EXPECT_EQ(After(), "Roll") << "a tap during a blow opens it afterwards";
  Enter(*player, "Idle");
  EXPECT_EQ(After(), "Idle");
}

TEST_F(Skills, ATriggerLeavesASkillThatItDoesNotAllowToTheNextOne) {
  // The first trigger refuses the skill and the second has no such limit. The first must leave the
  // released key as it is, or the second would find nothing to start.
  idle->limitedSkillMask = SkillTrigger::SkillMask::InvincibleSkill;
  AddTrigger(*player->fsm()->GetStateByName("Idle"));
  Enter(*player, "Idle");
  Let(Key::Skill);
  EXPECT_EQ(After(), "Skill01");
}

// As for a stance that replaces the skill.
TEST_F(Skills, ATapForASkillIsForTheTriggerWhoseConditionsHold) {
  AddCondition(*idle);
  // With Skill as the only transition, the held move key serves as a condition and doesn't start a
  // run.
  idle->transitionMask = Mask::Skill;
  idle->skillTransfroms = {{2, 3}};
  SkillTrigger& other = AddTrigger(*player->fsm()->GetStateByName("Idle"));
  other.transitionMask = Mask::Skill;
  player->cooldown.SetupSkillCoolDownData({3, 1, LFloat(2), false});
  // Clears the keys before entering the state, so that no round inherits a key from the one
  // before.
  const auto tap = [&](bool holds) {
    player->GetInputManager().ClearBattleKeys();
    Enter(*player, "Idle");
    if (holds) Press(Key::Move);
    Let(Key::Skill);
    return After();
  };
  EXPECT_EQ(tap(false), "Skill01");
  EXPECT_EQ(tap(true), "Skill02");
  // Skill 3 now rests, while the trigger that would cast it has its condition met. The tap belongs
  // to that trigger and is lost; it must not fall through to the other one, nor come back once the
  // two seconds are over, for which 60 ticks are enough.
  player->cooldown.OnCastSkill(3);
  EXPECT_EQ(tap(true), "Idle") << "the other stance's skill stays ready";
  EXPECT_EQ(After(60), "Idle");
  EXPECT_EQ(tap(false), "Skill01");

  // Now both triggers ask for the move key. A tap that meets neither condition is lost, and
  // pressing the move key later must not bring it back.
  AddCondition(other);
  EXPECT_EQ(tap(false), "Idle");
  Press(Key::Move);
  EXPECT_EQ(After(), "Idle") << "no skill begins later by itself";
}

TEST_F(Skills, AReleasedShotIsForTheTriggerWhoseConditionsHold) {
  auto& bow = world.CreateObject("Bow").AddComponent<Weapon>();
  bow.attackSkillData = std::make_shared<SkillInitiativeData>();
  bow.attackSkillData->stateName = "Attack01";
  bow.attackSkillData->storagePowerType = StoragePowerType::Always;
  bow.attackSkillData->ammoCost = 1;
  bow.ammo = 1;
  player->weapon = &bow;
  player->equipObj = &bow;
  // The first trigger's condition fails as nobody runs, so the release has to reach the second.
  // The single round of ammunition covers the cost of 1.
  AddCondition(*idle);
  AddTrigger(*player->fsm()->GetStateByName("Idle"));
  Enter(*player, "Idle");
  Let(Key::Attack);
  EXPECT_EQ(After(), "Attack01");
}

TEST_F(Skills, ASkillReleasedDuringAnAttackWaitsForTheTriggerWhoseConditionsHold) {
  onAttack->transitionMask = Mask::Skill;
  // Nobody runs in this test, so this trigger can't act, but it comes first and must not use up
  // the tap. The attack stands at frame 3 after the first three ticks, short of the 5 that the
  // other trigger asks for; four more ticks take it past that.
  AddCondition(*onAttack);
  SkillTrigger& other = AddTrigger(*attack);
  other.transitionMask = Mask::Skill;
  other.skillFrames = {Scope(5, 0)};
  Enter(*player, "Attack01");
  Tick();
  Let(Key::Skill);
  EXPECT_EQ(After(2), "Attack01");
  EXPECT_EQ(After(4), "Skill01");
}

TEST_F(Skills, ATriggerThatIsAConditionUsesItsTapOnce) {
  auto& parent = player->GetSceneObject().AddComponent<BattleKeyStateTrigger>();
  parent.battleKeyType = Key::Move;
  parent.transitionState = player->fsm()->GetStateByName("Skill02");
  // The skill trigger serves as a condition here, so the state comes from the parent: "Skill02",
  // not the "Skill01" of the tap. The move key stays down to the end, so the last check fails if
  // the tap holds twice.
  parent.subTriggers.emplace_back(idle);
  idle->transitionMask = Mask::Skill;
  AddCondition(*idle);
  player->fsm()->GetStateByName("Idle")->triggers = {&parent};
  Enter(*player, "Idle");
  Press(Key::Move);
  EXPECT_EQ(After(), "Idle");
  Let(Key::Skill);
  EXPECT_EQ(After(), "Skill02");
  Enter(*player, "Idle");
  EXPECT_EQ(After(), "Idle");
}

TEST_F(Skills, AnAttackThatCoolsDownStopsNobodyElse) {
  idle->attackTransitionState = run->attackTransitionState = attack;
  // The attack key stays down throughout. While the attack rests, the pending press must not keep
  // the player from running or standing still, and after one second, 20 ticks, it strikes again.
  attack->cooldownable = true;
  attack->cooldownTime = LFloat::one;
  Press(Key::Attack);
  ASSERT_EQ(After(), "Attack01");
  Enter(*player, "Idle");
  Press(Key::Move);
  EXPECT_EQ(After(), "Run");
  Let(Key::Move);
  EXPECT_EQ(After(), "Idle");
  EXPECT_EQ(After(20), "Attack01");
}

// A choice that a sub-trigger turned down must not close the trigger while that attack cools down or is
// forbidden.
TEST_F(Skills, ARefusedChoiceIsForgotten) {
  auto& condition = idle->GetSceneObject().AddComponent<BattleKeyStateTrigger>();
  condition.battleKeyType = Key::Move;
  idle->subTriggers.emplace_back(&condition);
  idle->attackTransitionState = attack;
  // Nine seconds are 180 ticks, far longer than the test runs.
  attack->cooldownTime = LFloat(9);
  for (const bool coolsDown : {false, true}) {
    player->GetInputManager().ClearBattleKeys();
    Enter(*player, "Idle");
    // The trigger chooses the attack, and the condition then refuses it, as the move key is up.
    Press(Key::Attack);
    ASSERT_EQ(After(), "Idle");
    player->fsm()->transitionRules.clear();
    if (coolsDown) {
      attack->cooldownable = true;
      attack->TriggerCooldown();
    } else {
      // Lets any state lead to "Idle" and "Run", which shuts out the attack.
      player->fsm()->transitionRules = {{{"*"}, {"Idle", "Run"}}};
      Let(Key::Attack);
      Tick();
    }
    // Now the condition holds, so a choice kept from before would pass it and then fail on the
    // attack. The trigger has to choose afresh and find the run.
    Press(Key::Move);
    EXPECT_EQ(After(), "Run") << coolsDown;
  }
}

TEST_F(Skills, AnAttackGoesOnInPlaceWhileItCoolsDown) {
  attack->allowLoop = true;
  attack->loopChangeState = false;
  attack->loopBeginFrame = 5;
  attack->loopEndFrame = 10;
  attack->cooldownable = true;
  // The cooldown starts with the attack and lasts 180 ticks. The held key must keep the loop
  // between frames 5 and 10 all the same, since going on in place isn't a new start. Without the
  // loop the frame would pass 11 well within the 60 ticks.
  attack->cooldownMode = CooldownBaseState::CooldownMode::ResetOnStart;
  attack->cooldownTime = LFloat(9);
  Press(Key::Attack);
  ASSERT_EQ(After(), "Attack01");
  for (int32_t i = 0; i < 60; ++i) {
    Tick();
    ASSERT_LE(attack->curAnimFrame, 11);
  }
}

TEST_F(Skills, AnAttackThatWasBrokenOffInItsLoopBeginsAnew) {
  attack->allowLoop = true;
  attack->loopChangeState = false;
  attack->loopBeginFrame = 5;
  attack->loopEndFrame = 10;
  Press(Key::Attack);
  ASSERT_EQ(After(4), "Attack01");
  // The key stays down, so the attack starts again on the next tick. It has to begin ahead of the
  // loop, below frame 5, and not where the loop would go on.
  Enter(*player, "Idle");
  ASSERT_EQ(After(), "Attack01");
  EXPECT_LT(attack->curAnimFrame, 5);
}

TEST_F(Skills, AWeaponBringsItsStatesAndItsAmmunition) {
  auto& weapon = world.CreateObject("Bow").AddComponent<Weapon>();
  weapon.aiDetail = std::make_shared<AIDetail>();
  // Names an attack state as the way of running, so that the result can't be confused with the
  // player's own "Run".
  weapon.aiDetail->runStateName = "Attack01";
  weapon.attackSkillData = std::make_shared<SkillInitiativeData>();
  weapon.attackSkillData->stateName = "Skill02";
  weapon.attackSkillData->ammoCost = 1;
  player->weapon = &weapon;
  player->equipObj = &weapon;
  Enter(*player, "Idle");
  Press(Key::Attack);
  EXPECT_EQ(After(), "Idle");
  // The key is still down from the press that found the weapon empty, so ammunition alone is
  // enough to begin the attack.
  weapon.ammo = 1;
  EXPECT_EQ(After(), "Skill02");

  // Charged, it begins as the key goes up; a state of its own follows a charge.
  weapon.attackSkillData->storagePowerType = 1;
  Enter(*player, "Idle");
  EXPECT_EQ(After(), "Idle");
  Send(BattleKeyState::KeyUp);
  EXPECT_EQ(After(), "Idle");
  weapon.attackSkillData->storagePowerType = 9;
  weapon.ammo = 1;
  Send(BattleKeyState::KeyUp);
  EXPECT_EQ(After(), "Skill02");

  player->GetInputManager().ClearBattleKeys();
  Enter(*player, "Idle");
  Press(Key::Move);
  EXPECT_EQ(After(), "Attack01") << "its way of running";
  // The weapon field still points to the bow. Taking away equipObj is enough to bring back the
  // player's own run.
  player->equipObj = nullptr;
  Enter(*player, "Idle");
  EXPECT_EQ(After(), "Run");
}

// Scripts may take a weapon away between two presses of the key.
TEST_F(Skills, WhoHasLostTheWeaponAttacksAsWithoutOne) {
  auto& weapon = world.CreateObject("Bow").AddComponent<Weapon>();
  weapon.attackSkillData = std::make_shared<SkillInitiativeData>();
  weapon.attackSkillData->stateName = "Skill02";
  weapon.attackSkillData->ammoCost = 1;
  player->weapon = &weapon;
  player->equipObj = &weapon;
  Press(Key::Attack);
  ASSERT_EQ(After(), "Idle") << "the weapon is empty";
  // The press was chosen for the weapon's "Skill02" and waits for ammunition. The choice must not
  // outlive the weapon: the key, still held, starts the player's own attack.
  player->weapon = nullptr;
  player->equipObj = nullptr;
  EXPECT_EQ(After(), "Attack01");
}

TEST_F(Skills, ARunnerWhoHasLostTheWeaponNoLongerAttacksWithIt) {
  // Leaves the run with no other way out, so a plain attack can't take the place of the weapon's.
  run->transitionMask = Mask::RunAttack;
  auto& weapon = world.CreateObject("Bow").AddComponent<Weapon>();
  weapon.attackSkillData = weapon.runAttackSkillData = std::make_shared<SkillInitiativeData>();
  weapon.attackSkillData->stateName = "Skill02";
  weapon.attackSkillData->ammoCost = 1;
  player->weapon = &weapon;
  player->equipObj = &weapon;
  Press(Key::Move);
  ASSERT_EQ(After(), "Run");
  Press(Key::Attack);
  ASSERT_EQ(After(), "Run") << "the weapon is empty";
  player->weapon = nullptr;
  player->equipObj = nullptr;
  EXPECT_EQ(After(), "Run") << "the player has no attack of its own while running";
}

TEST_F(Skills, OnlyAttacksWithAScrollCallTheMount) {
  AddState<AttackStateEx>(*player, "Shot", 10);
  auto& next = AddState<AttackStateEx>(*player, "SecondShot", 10);
  // One trigger serves both states: at the end of "Shot" or "Roll" it leads to "SecondShot". That
  // is an attack state too, so it shows whether an attack state that follows a skill is mistaken
  // for an attack.
  auto& end = player->GetSceneObject().AddComponent<StateEndTrigger>();
  end.transitionState = &next;
  player->fsm()->GetStateByName("Shot")->triggers.emplace_back(&end);
  AddState<ArenaRoll>(*player, "Roll", 10).triggers.emplace_back(&end);
  auto& scroll = world.CreateObject("Scroll").AddComponent<Scroll>();
  scroll.player = player;
  player->Initialize({}, {});
  player->playerData.playerID = 1;
  battleValues.selfPlayerID = 1;
  int32_t calls = 0;
  core::Messenger::AddListener(MessengerEvents::ON_PLAYER_CALLMOUNT,
                               core::Callback<int32_t>([&](int32_t) { ++calls; }));
  const struct {
    const char* name;
    Key key;
    int32_t ownSkill;
    std::vector<SkillTrigger::SkillTransform> transforms;
    const char* state;
    int32_t calls;
    bool isScrollLate = false;
  } cases[] = {{"an attack", Key::Attack, 2, {}, "Attack01", 1},
               {"the own skill", Key::Skill, 4, {}, "Shot", 0},
               {"what replaces it", Key::Skill, 2, {{2, 4}}, "Shot", 0},
               {"an attack after it", Key::Attack, 4, {}, "Attack01", 1},
               {"a skill that doesn't begin with a strike", Key::Skill, 5, {}, "Roll", 0},
               {"a skill during which the scroll arrives", Key::Skill, 4, {}, "Shot", 0, true}};
  for (const auto& one : cases) {
    // Format halves the doubled braces and puts in the number, so for skill 4 the table reads
    // {skillIDs = {{skillID = 4, level = 1}}, and so on.
    SkillDataManager::ResetPlayerSkillCache(
        1, Table(engine::Format("{{skillIDs = {{{{skillID = {0}, level = 1}}}}, attackIDs = {{{{skillID = 1, "
                                "level = 1, isAttack = 1}}}}}}",
                                one.ownSkill)));
    idle->skillTransfroms = one.transforms;
    player->GetInputManager().ClearBattleKeys();
    Enter(*player, "Idle");
    calls = 0;
    // In the last case the skill begins without a scroll and gets it one tick later, which must
    // not call the mount either.
    player->scroll = one.isScrollLate ? nullptr : &scroll;
    player->equipObj = player->scroll;
    if (one.key == Key::Attack) {
      Press(one.key);
    } else {
      Let(one.key);
    }
    EXPECT_EQ(After(), one.state) << one.name;
    player->scroll = &scroll;
    player->equipObj = &scroll;
    // Clears the keys so that the held attack doesn't strike again and add a call. The 15 ticks
    // outlast the states of 10 frames, so "SecondShot" begins within them.
    player->GetInputManager().ClearBattleKeys();
    Tick(15);
    EXPECT_EQ(calls, one.calls) << one.name;
  }
}

// A weapon's template names the player's states by placeholders of its own.
TEST_F(Skills, TriggersUseTheStateThatTookItsPlaceholdersName) {
  // Shares its name with the real attack but isn't in the player's state machine. The transition
  // has to find its target by name, or the player would enter a state that doesn't belong to it.
  auto& placeholder = player->GetSceneObject().AddComponent<AttackStateEx>();
  placeholder.name = attack->name;
  idle->attackTransitionState = &placeholder;
  Press(Key::Attack);
  Tick();
  EXPECT_EQ(player->GetCurrentState(), attack.Get());

  auto& rested = player->GetSceneObject().AddComponent<CooldownFinishedTrigger>();
  rested.observingState = &placeholder;
  attack->cooldownable = true;
  attack->cooldownTime = LFloat::one;
  // The real attack rests, the placeholder doesn't. The trigger has to look at the state that
  // bears the name, and so reports that the cooldown isn't over.
  attack->TriggerCooldown();
  EXPECT_FALSE(rested.Evaluate(*player->fsm()));
}

TEST_F(Skills, AnEmptyWeaponWithoutAnIdleStateKeepsThePlayers) {
  auto& weapon = world.CreateObject("Bow").AddComponent<Weapon>();
  // Names no idle state. With an empty weapon the player would change to the weapon's idle state,
  // and without a name its own must stay.
  weapon.aiDetail = std::make_shared<AIDetail>();
  player->Initialize({}, {});
  player->weapon = &weapon;
  player->weaponCount = 1;
  Enter(*player, "Run");
  ASSERT_FALSE(weapon.IsCastable());
  Enter(*player, "Idle");
  EXPECT_EQ(StateOf(*player), "Idle");
}

TEST_F(Skills, OnlyAnAttackWithATableRowCostsAmmunition) {
  auto& weapon = world.CreateObject("Bow").AddComponent<Weapon>();
  weapon.ammo = weapon.maxAmmo = 5;
  weapon.cooldownable = true;
  weapon.maxCDTime = LFloat::one;
  player->weapon = &weapon;
  player->equipObj = &weapon;
  for (const char* const state : {"Shot", "Kick"}) {
    // The first round spends the 2 of the "Shot" row, 5 - 2 = 3. "Kick" has no row, so the count
    // stays at 3, while the cooldown of the weapon starts in both rounds; it is set to zero here
    // to show that.
    weapon.cdTime = LFloat::zero;
    player->OnCastSkill(state, true);
    EXPECT_EQ(weapon.ammo, 3) << state;
    EXPECT_EQ(weapon.cdTime, weapon.maxCDTime) << state;
  }
}

}  // namespace battle

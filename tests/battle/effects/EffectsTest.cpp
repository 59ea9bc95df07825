/*
 * Plays short battles in a small world to pin down how status effects begin, run, stack and end on
 * fighters. A test describes its effects on one shared templates object and links logics,
 * conditions and actions to them, and the fighters it adds then carry copies. From there it gives
 * effects, changes HP, enters states or lets ticks pass, and reads the outcome from the fighter.
 * Twenty ticks make one second, so a duration in seconds can be checked against a count of ticks.
 */
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/combat/states/AttackStateAI.h"
#include "battle/combat/states/LifeStates.h"
#include "battle/combat/states/PlainStates.h"
#include "battle/data/LandedHit.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/effects/BuffActions.h"
#include "battle/effects/ChangeAttrAction.h"
#include "battle/effects/ControlLogics.h"
#include "battle/effects/EnhancementLogics.h"
#include "battle/effects/LogicConditions.h"
#include "battle/effects/ShieldLogic.h"
#include "battle/effects/ShotLogics.h"
#include "battle/effects/StatusController.h"
#include "battle/effects/StatusEffectState.h"
#include "battle/effects/StatusEffects.h"
#include "battle/effects/TriggerActionLogic.h"
#include "battle/effects/Types.h"
#include "battle/effects/ValueLogics.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/FighterEvents.h"
#include "engine/As.h"
#include "tests/battle/Arena.h"
#include "tests/battle/Table.h"

namespace battle {
namespace {

using testing::ElementsAre;

// Tests first describe the status effects, and then add fighters: each fighter gets its own copies of the
// effects.
class Effects : public Arena {
 protected:
  // The effect types are registered before components of them are added. StatusEffects gets the
  // templates object while its manager still lists nothing; that is enough, because it holds a
  // pointer and the tests fill the same manager later.
  Effects() {
    RegisterEffectTypes();
    templates_ = &world.CreateBlank("Templates");
    manager_ = &templates_->AddComponent<StatusEffectManager>();
    world.CreateObject("StatusEffects").AddComponent<StatusEffects>().commonEffectPrefabs = {templates_};
  }

  // A fighter needs this controller to carry effects. Adding it here spares the tests from doing
  // so for each body or player.
  void Prepare(engine::SceneObject& fighter) override { fighter.AddComponent<StatusController>(); }

  // Being a component of the templates is not enough for an effect: the manager must list it as
  // well, or it could not be given by name. The returned reference is the template itself, so
  // settings changed through it count for fighters that are added later.
  StatusEffectEx& Describe(const std::string& name, double seconds) {
    auto& effect = templates_->AddComponent<StatusEffectEx>();
    effect.name = name;
    effect.duration = F(seconds);
    manager_->statusEffects.emplace_back(&effect);
    return effect;
  }
  // Logics are appended, so an effect keeps them in the order of the calls. That order can matter,
  // as when the first logic of an effect kills its carrier and the second must not start.
  template <class Logic>
  Logic& AddLogic(StatusEffectEx& effect) {
    auto& logic = templates_->AddComponent<Logic>();
    effect.subLogics.emplace_back(&logic);
    return logic;
  }
  // Creates a condition or an action without linking it to anything. The test has to put its
  // address into the lists of a trigger or of another condition; until then it has no effect.
  template <class Part>
  Part& AddPart() {
    return templates_->AddComponent<Part>();
  }

  // With 100 HP, a ratio reads as a percentage: -0.1 takes 10 and a shield of 0.5 holds 50. Bodies
  // start at the origin and, unless told otherwise, in faction 1, so they are friends within reach
  // of each other until a test moves them.
  ArenaFighter& AddBody(const std::string& name = "Body", int32_t faction = 1) {
    ArenaFighter& fighter = AddFighter(name, V(0, 0, 0), faction);
    fighter.maxHP(100);
    fighter.curHP(100);
    return fighter;
  }
  static std::vector<std::string> Running(const ArenaFighter& fighter) {
    std::vector<std::string> names;
    fighter.GetAllStatusEffectNames(names);
    return names;
  }

 private:
  engine::SceneObject* templates_;
  StatusEffectManager* manager_;
};

}  // namespace

TEST_F(Effects, PoisonTakesItsPartAgainAndAgain) {
  auto& poison = AddLogic<ChangeHPLogic>(Describe("Poison", 3));
  // A ratio of the maximum, not of what is left: the steps stay at 10 HP each while the HP shrink.
  poison.value = F(-0.1);
  poison.interval = F(1);
  ArenaFighter& fighter = AddBody();
  ASSERT_TRUE(fighter.AddStatusEffect("Poison", nullptr));
  std::vector<int32_t> hp;
  for (int32_t second = 0; second < 4; ++second) {
    Tick(20);
    hp.push_back(fighter.curHP());
  }
  // The first loss comes at the start and the next after one second, hence 80 and not 90 after the
  // first 20 ticks. The effect takes HP at 0, 1, 2 and 3 seconds, four times 10 in all, and is
  // then over, so the fourth second changes nothing.
  EXPECT_THAT(hp, ElementsAre(80, 70, 60, 60));
  EXPECT_THAT(Running(fighter), ElementsAre());
}

TEST_F(Effects, ASecondOneIsTakenInAsItsKindSays) {
  using Deal = CharacterEffect::DuplicateDealType;
  const struct {
    Deal deal;
    // Each effect lasts 2 seconds, or 40 ticks. Discard ignores the second one and ends at 40.
    // ResetDuration and Restart count 40 afresh from tick 20 and end at 60. AddDuration puts 40 on
    // top of the first 40 and ends at 80.
    int32_t ticks;  // that both together last, the second given after one second
  } cases[] = {{Deal::Discard, 40}, {Deal::ResetDuration, 60}, {Deal::AddDuration, 80}, {Deal::Restart, 60}};
  for (const auto& [deal, ticks] : cases) {
    Describe(engine::Format("Effect{0}", static_cast<int>(deal)), 2).duplicateDealType = deal;
  }
  ArenaFighter& fighter = AddBody();
  for (const auto& [deal, ticks] : cases) {
    const std::string name = engine::Format("Effect{0}", static_cast<int>(deal));
    fighter.AddStatusEffect(name, nullptr);
    Tick(20);
    fighter.AddStatusEffect(name, nullptr);
    int32_t lasted = 20;
    // The bound of 200 lets the test fail instead of hanging if an effect does not end.
    while (fighter.ContainsStatusEffect(name) && lasted < 200) {
      Tick();
      ++lasted;
    }
    EXPECT_EQ(lasted, ticks) << name;
  }
}

TEST_F(Effects, AShieldTakesWhatItCanAndEndsItsEffect) {
  auto& shield = AddLogic<ShieldLogic>(Describe("Shield", 60));
  shield.value = F(0.5);
  // Makes the whole effect end with the shield, long before its 60 seconds are over.
  shield.removeBuff = true;
  ArenaFighter& fighter = AddBody();
  fighter.AddStatusEffect("Shield", nullptr);
  EXPECT_EQ(fighter.curShield(), 50);
  int32_t resisted = 0;
  EXPECT_EQ(fighter.CorrectDamage(30, resisted), 0);
  EXPECT_EQ(fighter.curShield(), 20);
  // Only 20 of the shield are left, so it absorbs 20 of the 30 and lets 10 through. The out
  // parameter tells of this call alone: it is 20 here, not the sum of both calls.
  EXPECT_EQ(fighter.CorrectDamage(30, resisted), 10);
  EXPECT_EQ(resisted, 20);
  EXPECT_EQ(fighter.curShield(), 0);
  EXPECT_THAT(Running(fighter), ElementsAre());
}

TEST_F(Effects, ATriggerRunsItsActionsWhenAnEventFits) {
  Describe("Rage", 5);
  auto& trigger = AddLogic<TriggerActionLogic>(Describe("Revenge", 60));
  trigger.logicCooldownTime = F(1);
  // Lies above 1, so that the tests need not reckon with chance: they expect the actions to run
  // whenever a condition fits and no cooldown is on.
  trigger.triggerRatio = F(2);
  auto& condition = AddPart<LogicBattleEventCondition>();
  condition.eventType = BattleEventFlag::OnHPChanged;
  auto& action = AddPart<AddBuffAction>();
  action.buffNames = {"Rage"};
  // There is no data table in this test, so the action must not look for settings of "Rage" there.
  action.loadDataFromConfig = false;
  trigger.conditions = {&condition};
  trigger.actions = {&action};
  ArenaFighter& fighter = AddBody();
  fighter.AddStatusEffect("Revenge", nullptr);
  Tick();
  // Giving the effect and letting time pass must not set the trigger off; only the change of HP
  // does. The actions run inside ChangeHP, which is why the next check needs no tick.
  EXPECT_FALSE(fighter.ContainsStatusEffect("Rage"));
  fighter.ChangeHP(-10, nullptr, ChangeStatus::None);
  EXPECT_TRUE(fighter.ContainsStatusEffect("Rage"));
  // The cooldown keeps the next one back.
  fighter.RemoveStatusEffect("Rage");
  // No tick has passed since the first run, so the cooldown of one second is still on. "Rage" was
  // removed before, or the check could not tell an old one from a new one.
  fighter.ChangeHP(-10, nullptr, ChangeStatus::None);
  EXPECT_FALSE(fighter.ContainsStatusEffect("Rage"));
}

// As a bomber does, or a summon whose time is up.
TEST_F(Effects, WhoEntersAStateOfTheDeadDiesAlsoIfAnEffectHeals) {
  // Both effects react to the HP reaching zero, but one gives HP and the other SP. The first
  // tempts the fighter back to life, while the second leaves a trace that shows whether effects
  // still heard of the death.
  for (const auto& [name, attribute] : {std::pair("SecondWind", AttrName::HP), {"LastWill", AttrName::SP}}) {
    auto& trigger = AddLogic<TriggerActionLogic>(Describe(name, 60));
    trigger.triggerRatio = F(2);
    auto& condition = AddPart<LogicBattleEventCondition>();
    condition.eventType = BattleEventFlag::OnHPChanged;
    auto& dying = AddPart<LogicAttrCondition>();
    dying.compareType = CompareType::LessOrEqual;
    // Without this the condition would not count for a fighter at the point of death, which is
    // just when both effects are meant to act.
    dying.checkEvenDying = true;
    condition.subConditions = {&dying};
    trigger.conditions = {&condition};
    auto& action = AddPart<ChangeAttrAction>();
    action.attrName = attribute;
    action.valueType = AttrValueType::Value;
    action.value = F(7);
    trigger.actions = {&action};
  }
  for (const char* const state : {"Dead", "Explode"}) {
    ArenaFighter& fighter = AddBody(state);
    AddState<ArenaIdle>(fighter, "Idle", 20, "Loop");
    AddState<DeadStateEx>(fighter, "Dead", 20);
    AddState<DeadAttackState>(fighter, "Explode", 20);
    fighter.maxSP(100);
    Tick();
    for (const char* const effect : {"SecondWind", "LastWill"}) fighter.AddStatusEffect(effect, nullptr);
    int32_t deaths = 0;
    fighter.onDead.Add([&](FightableCharacter*, FightableCharacter&) { ++deaths; });
    // Takes the HP to 0, upon which "SecondWind" gives 7 back within the same call. The fighter
    // therefore lives on, and the death counted below can come only from the state.
    fighter.ChangeHP(-100, nullptr, ChangeStatus::None);
    EXPECT_EQ(fighter.curHP(), 7) << "effects still save from deadly hits";
    // "LastWill" has answered the blow as well. Clearing the SP makes the 7 found at the end proof
    // of a second run, caused by entering the state.
    fighter.curSP(0);
    Enter(fighter, state);
    Tick(5);
    EXPECT_TRUE(fighter.isDead) << state;
    // The healing effect must neither prevent the death nor cause a second one, so the event is
    // raised exactly once.
    EXPECT_EQ(deaths, 1) << state;
    EXPECT_EQ(fighter.curSP(), 7) << state;
    EXPECT_THAT(Running(fighter), ElementsAre());
  }
}

// Entering a state of the dead changes the HP, "Frail" answers with "Stun", and the stun asks for
// its own state in the middle of that change. The state of the dead has to win.
TEST_F(Effects, AStunUponADeathDoesNotEndTheStateOfTheDead) {
  auto& stun = AddLogic<StunLogic>(Describe("Stun", 9));
  stun.stunState = "Stunned";
  // A rule pairs the states one may leave with those one may enter. This one allows no way out of
  // "Stunned", so a fighter that got there would never finish dying.
  stun.transitionRules = {{{"Stunned"}, {"Stunned"}}};
  auto& trigger = AddLogic<TriggerActionLogic>(Describe("Frail", 60));
  trigger.triggerRatio = F(2);
  auto& condition = AddPart<LogicBattleEventCondition>();
  condition.eventType = BattleEventFlag::OnHPChanged;
  auto& action = AddPart<AddBuffAction>();
  action.buffNames = {"Stun"};
  action.loadDataFromConfig = false;
  trigger.conditions = {&condition};
  trigger.actions = {&action};
  for (const char* const state : {"Dead", "Explode"}) {
    ArenaFighter& fighter = AddBody(state);
    AddState<ArenaIdle>(fighter, "Idle", 20, "Loop");
    AddState<GotHitStateEx>(fighter, "Stunned", 20, "Loop");
    AddState<DeadStateEx>(fighter, "Dead", 20);
    AddState<DeadAttackState>(fighter, "Explode", 20);
    Tick();
    fighter.AddStatusEffect("Frail", nullptr);
    Enter(fighter, state);
    EXPECT_EQ(StateOf(fighter), state);
    // Five ticks more than the 20 frames of the state, so that it can run to its end and leave its
    // note.
    Tick(25);
    EXPECT_EQ(fighter.notes.back(), "dead state over");
    EXPECT_THAT(Running(fighter), ElementsAre());
  }
}

TEST_F(Effects, AStunnedFighterDiesInAnyState) {
  // The rule knows only "Idle", while the fighter is in "Show". Death must get through although no
  // rule allows a change from there to "Dead".
  AddLogic<FreezeLogic>(Describe("Frost", 9)).transitionRules = {{{"Idle"}, {"Idle"}}};
  ArenaFighter& fighter = AddBody();
  AddState<ArenaIdle>(fighter, "Idle", 20, "Loop");
  AddState<BlankState>(fighter, "Show", 20, "Loop");
  AddState<DeadStateEx>(fighter, "Dead", 20);
  Tick();
  Enter(fighter, "Show");
  fighter.AddStatusEffect("Frost", nullptr);
  fighter.ChangeHP(-100, nullptr, ChangeStatus::None);
  Tick();
  EXPECT_EQ(StateOf(fighter), "Dead");
}

TEST_F(Effects, AConditionOnAnUnknownAttributeFails) {
  auto& condition = AddPart<LogicAttrCondition>();
  condition.compareType = CompareType::GreaterOrEqual;
  ArenaFighter& fighter = AddBody();
  // The values 0 to 2 are known attributes and pass the comparison. 3 is none, and has to fail
  // even though a default of zero would satisfy GreaterOrEqual.
  for (const int32_t attribute : {0, 1, 2, 3}) {
    condition.attrName = static_cast<AttrName>(attribute);
    EXPECT_EQ(condition.HandleEvaluate(&fighter, ConditionArgs::INVALID), attribute <= 2) << attribute;
  }
}

TEST_F(Effects, ScriptsReadTheSourceOfARunningEffect) {
  engine::LuaState lua;
  // AddBuff takes a level, and the table supplies the entry for that name and level.
  StatusEffectDataManager::Init(Table("{{name = 'Feast', level = 1}}"));
  Describe("Feast", 5);
  ArenaFighter& fighter = AddBody();
  ASSERT_TRUE(fighter.AddBuff("Feast", 1, LFloat::zero, BuffType::FoodBuff, nullptr, {}, false));
  EXPECT_EQ(fighter.GetStatusEffect("Feast")->effectData->assistData.buffType, BuffType::FoodBuff);
  // The table was set through a static call and would otherwise outlast this test. It is dropped
  // while the Lua state still exists.
  StatusEffectDataManager::Clear();
}

// Each gain of SP raises the event that grants more SP, and with no cooldown nothing in the
// settings ends this.
TEST_F(Effects, ATriggerThatCausesItselfStops) {
  auto& trigger = AddLogic<TriggerActionLogic>(Describe("Loop", 60));
  trigger.logicCooldownTime = LFloat::zero;
  trigger.triggerRatio = F(2);
  auto& condition = AddPart<LogicBattleEventCondition>();
  condition.eventType = BattleEventFlag::OnSPChanged;
  auto& action = AddPart<ChangeAttrAction>();
  action.attrName = AttrName::SP;
  action.valueType = AttrValueType::Value;
  action.value = LFloat::one;
  trigger.conditions = {&condition};
  // The same action twice doubles the events at each level: 2, 4, 8 and so on. A bound on the
  // depth alone would still allow a huge number of runs, so the check below limits the total gain.
  trigger.actions = {&action, &action};
  ArenaFighter& fighter = AddBody();
  // Set so high that a full SP bar cannot be what ends the chain.
  fighter.maxSP(1000000);
  fighter.AddStatusEffect("Loop", nullptr);
  engine::LogCapture log;
  fighter.ChangeSP(1, ChangeStatus::RecSPCommon);
  EXPECT_TRUE(log.Contains("Status effect [Loop] triggers itself without end"));
  EXPECT_LT(fighter.curSP(), 200);
}

TEST_F(Effects, BonusesEndWithTheirEffectAndStacksAddUp) {
  auto& effect = Describe("Strength", 2);
  effect.duplicateDealType = CharacterEffect::DuplicateDealType::Accumulate;
  effect.maxAccumulateTimes = 3;
  AddLogic<EnhancementLogic>(effect).enhancement.attackEnh = F(0.25);
  ArenaFighter& fighter = AddBody();
  fighter.AddStatusEffect("Strength", nullptr);
  Tick(10);
  EXPECT_EQ(fighter.enhancement.attackEnh, F(0.25));
  fighter.AddStatusEffect("Strength", nullptr);
  EXPECT_EQ(fighter.enhancement.attackEnh, F(0.5));
  // Each stack keeps its own time. The first was given at tick 0 and ends at 40, so at tick 41 one
  // bonus of 0.25 is left; the second, given at tick 10, is gone by tick 61.
  Tick(31);
  EXPECT_EQ(fighter.enhancement.attackEnh, F(0.25));
  Tick(20);
  EXPECT_EQ(fighter.enhancement.attackEnh, LFloat::zero);
}

TEST_F(Effects, WhoIsSlowedTwiceStandsStill) {
  for (const char* const name : {"Mud", "Frost"}) {
    // Two times -0.6 makes -1.2, which leaves a speed factor of 1 - 1.2 = -0.2. It has to count as
    // zero, or the player would walk backwards.
    AddLogic<EnhancementLogic>(Describe(name, 60)).enhancement.moveSpeedEnh = F(-0.6);
  }
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  AddState<ArenaIdle>(player, "Idle", 20, "Loop");
  player.movable = true;
  // The direction comes first and the key second; the key stays down, so the player would keep
  // walking without further input.
  const LockstepInput inputs[] = {
      {BattleKeyType::ChangeDir, BattleKeyState::KeyNone, LVector3::right, {}, 0, {}},
      {BattleKeyType::Move, BattleKeyState::KeyDown, {}, {}, 0, {}}};
  player.GetInputManager().ApplyInputs(inputs, player.playerID());
  Tick(5);
  EXPECT_GT(At(player).x, LFloat::zero);
  for (const char* const name : {"Mud", "Frost"}) player.AddStatusEffect(name, nullptr);
  // Gives the slowing time to take hold before the place is noted, so that a last step does not
  // spoil the comparison.
  Tick(2);
  const LVector3 stuck = At(player);
  Tick(5);
  EXPECT_EQ(At(player), stuck);
}

// Even if its rules forbid "Idle".
TEST_F(Effects, AFrozenRunnerStands) {
  struct Run final : CharacterBaseState {
    static void Describe(engine::TypeBuilder<Run>& type) { type.Name("Test.Run").Base<CharacterBaseState>(); }
    StateKind GetKind() const override { return StateKind::Run; }
  };
  engine::AddTypes<Run>();
  // Allows only "Run" to "Run", so the freeze must put the runner into "Idle" past its own rule,
  // and at once: no tick follows.
  AddLogic<FreezeLogic>(Describe("Frost", 1)).transitionRules = {{{"Run"}, {"Run"}}};
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  AddState<ArenaIdle>(player, "Idle", 20, "Loop");
  AddState<Run>(player, "Run", 20, "Loop");
  Tick();
  Enter(player, "Run");
  player.AddStatusEffect("Frost", nullptr);
  EXPECT_EQ(StateOf(player), "Idle");
}

TEST_F(Effects, AFrozenMonsterStandsInsteadOfWalkingButItsAttackGoesOn) {
  struct Walk final : CharacterBaseState {
    static void Describe(engine::TypeBuilder<Walk>& type) {
      type.Name("Test.Walk").Base<CharacterBaseState>();
    }
    bool HasGoal() const override { return true; }
    void DoAction(AIBehaviors& machine) override {
      CharacterBaseState::DoAction(machine);
      WalkTo(V(9, 0, 0));
    }
  };
  engine::AddTypes<Walk>();
  // Fits none of the states used here, so the outcome depends on the freeze itself and not on a
  // permitted change.
  AddLogic<FreezeLogic>(Describe("Frost", 9)).transitionRules = {{{"Dead"}, {"Dead"}}};
  ArenaFighter& wolf = AddBody();
  AddState<ArenaIdle>(wolf, "Idle", 20, "Loop");
  AddState<Walk>(wolf, "Walk", 20, "Loop");
  // Long enough that the attack cannot end by itself within the four ticks of its case.
  AddState<AttackStateEx>(wolf, "Bite", 60);
  Tick();
  for (const auto& [before, after] : {std::pair("Walk", "Idle"), {"Bite", "Bite"}}) {
    Enter(wolf, before);
    Tick(2);
    wolf.AddStatusEffect("Frost", nullptr);
    Tick(2);
    EXPECT_EQ(StateOf(wolf), after);
    // The next round enters "Bite", which the rules of a remaining freeze would forbid.
    wolf.RemoveStatusEffect("Frost");
  }
}

TEST_F(Effects, AChangeMustFitARuleOfEachEffect) {
  const auto bind = [&](StatusEffectEx& effect, const char* allowed) {
    auto& logic = AddLogic<StunLogic>(effect);
    logic.stunState = "Idle";
    // From any state one may go to "Idle" or to the one allowed state. "Idle" is in every rule
    // because the check returns there between its attempts.
    logic.transitionRules = {{{"*"}, {"Idle", allowed}}};
  };
  bind(Describe("Root", 9), "Strike");
  bind(Describe("Silence", 9), "Run");
  // Two logics in one effect are alternatives: a change needs to fit only one of them. Different
  // effects add up instead, as each must agree. "Dizzy" alone thus allows both states, while
  // together with "Root" it leaves only "Strike".
  StatusEffectEx& dizzy = Describe("Dizzy", 9);
  bind(dizzy, "Strike");
  bind(dizzy, "Run");
  ArenaFighter& fighter = AddBody();
  for (const char* const state : {"Idle", "Run", "Strike"}) AddState<ArenaIdle>(fighter, state, 20, "Loop");
  Tick();
  const auto possible = [&] {
    std::string states;
    for (const char* const state : {"Run", "Strike"}) {
      Enter(fighter, state);
      if (StateOf(fighter) == state) states += state;
      Enter(fighter, "Idle");
    }
    return states;
  };
  const std::pair<std::vector<std::string>, std::string> cases[] = {
      {{}, "RunStrike"},         {{"Root"}, "Strike"},     {{"Silence"}, "Run"},
      {{"Root", "Silence"}, ""}, {{"Dizzy"}, "RunStrike"}, {{"Dizzy", "Root"}, "Strike"}};
  for (const auto& [effects, expected] : cases) {
    for (const std::string& effect : effects) fighter.AddStatusEffect(effect, nullptr);
    EXPECT_EQ(possible(), expected) << testing::PrintToString(effects);
    for (const std::string& effect : effects) fighter.RemoveStatusEffect(effect);
  }
  // Once the effects are removed, none of their rules may linger.
  EXPECT_EQ(possible(), "RunStrike");
}

TEST_F(Effects, AStunHoldsItsCarrierInOneStateAndLetsItGo) {
  auto& stun = AddLogic<StunLogic>(Describe("Stun", 1));
  stun.stunState = "Stunned";
  stun.transitionRules = {{{"Stunned"}, {"Stunned"}}};
  ArenaFighter& fighter = AddBody();
  AddState<ArenaIdle>(fighter, "Idle", 20, "Loop");
  AddState<ArenaIdle>(fighter, "Stunned", 20, "Loop");
  Tick();
  fighter.AddStatusEffect("Stun", nullptr);
  // The request is refused without an error; the fighter simply stays in "Stunned".
  Enter(fighter, "Idle");
  EXPECT_EQ(StateOf(fighter), "Stunned");
  EXPECT_TRUE(fighter.IsBlocked());
  Tick(20);
  Enter(fighter, "Idle");
  EXPECT_EQ(StateOf(fighter), "Idle");
}

// Friends nearby feel it from the start frame on, and lose it where they leave, or with the state.
TEST_F(Effects, AStateKeepsAnEffectOnThoseAround) {
  Describe("Blessing", 60);
  ArenaFighter& priest = AddBody("Priest");
  ArenaFighter& friendNear = AddBody("Near");
  ArenaFighter& friendFar = AddBody("Far");
  ArenaFighter& enemy = AddBody("Enemy", 2);
  // Near stands 2 away and Far 9, with a radius of 3 between them. The enemy is still at the
  // origin and so within reach, which shows that distance alone does not decide.
  friendNear.transform3D()->position(V(2, 0, 0));
  friendFar.transform3D()->position(V(9, 0, 0));
  AddState<ArenaIdle>(priest, "Idle", 20, "Loop");
  auto& prayer = AddState<StatusEffectState>(priest, "Prayer", 100);
  prayer.targetType = StatusEffectState::TargetType::Friend;
  prayer.affectSelf = false;
  prayer.startFrame = 6;
  prayer.executionMode = StatusEffectState::ExecutionMode::Loop;
  prayer.interval = 3;
  prayer.removeOnAway = prayer.removeOnEnd = true;
  prayer.detectionRadius = LFloat::three;
  prayer.effectName = "Blessing";
  prayer.OnCreated();  // takes its settings over
  Tick();
  Enter(priest, "Prayer");
  // Names come in the order in which the fighters were added, each followed by a space.
  const auto blessed = [&] {
    std::string names;
    for (const auto& fighter : fighters) {
      if (fighter->ContainsStatusEffect("Blessing")) names += fighter->GetSceneObject().GetName() + " ";
    }
    return names;
  };
  Tick(2);
  EXPECT_EQ(blessed(), "");
  Tick(4);
  EXPECT_EQ(blessed(), "Near ");
  friendNear.transform3D()->position(V(20, 0, 0));
  friendFar.transform3D()->position(V(0, 0, 1));
  enemy.transform3D()->position(V(1, 0, 0));
  // One tick more than the interval of 3, so at least one new search falls into this time. It must
  // find Far, now 1 away, drop Near at 20 and pass over the enemy beside the priest.
  Tick(4);
  EXPECT_EQ(blessed(), "Far ");
  Enter(priest, "Idle");
  EXPECT_EQ(blessed(), "");
}

// A state that begins again, in place or by a change, ends what its last pass gave.
TEST_F(Effects, ALoopingAuraLetsGoOfThoseItHeld) {
  for (const char* const name : {"First", "Second"}) Describe(name, 60);
  ArenaFighter& priest = AddBody("Priest");
  ArenaFighter& other = AddBody("Friend");
  AddState<ArenaIdle>(priest, "Idle", 20, "Loop");
  auto& prayer = AddState<StatusEffectState>(priest, "Prayer", 100);
  prayer.removeOnEnd = true;
  prayer.detectionRadius = LFloat::three;
  prayer.effectName = "First";
  prayer.allowLoop = true;
  prayer.loopEndFrame = 100;
  prayer.maxLoopTimes = 5;
  auto& next = prayer.stateLoopInfos.emplace_back();
  // From the second pass on, a change into the state gives "Second" in place of "First".
  next.stateLoopedTimes = 1;
  next.executionInfo.effectName = "Second";
  prayer.OnCreated();
  Tick();
  for (const bool inPlace : {false, true}) {
    Enter(priest, "Idle");
    Enter(priest, "Prayer");
    Tick(5);
    EXPECT_THAT(Running(other), ElementsAre("First"));
    prayer.loopState = inPlace;
    // The first round begins again by a change of state, the second in place by a direct call of
    // DoLoop. The settings are changed only after the first pass has given its effect.
    prayer.loopEndFrame = inPlace ? 0 : 100;
    if (inPlace) {
      prayer.DoLoop(*priest.fsm());
    } else {
      Enter(priest, "Prayer");
    }
    Tick(5);
    // A change moves on to "Second", while the loop in place gives "First" again. One name alone
    // also proves that the effect of the earlier pass is gone.
    EXPECT_THAT(Running(other), ElementsAre(inPlace ? "First" : "Second"));
    Enter(priest, "Idle");
    EXPECT_THAT(Running(other), testing::IsEmpty());
  }
}

// Else what begins after the deadly blow would wait for the revival.
TEST_F(Effects, OneThatKillsAsItStartsLeavesNothing) {
  auto& curse = Describe("Curse", 60);
  auto& blow = AddLogic<TriggerActionLogic>(curse);
  // Runs the blow while the effect is still being added, which is why AddStatusEffect itself can
  // report the failure.
  blow.triggerOnStart = true;
  blow.triggerRatio = F(2);
  auto& damage = AddPart<ChangeAttrAction>();
  damage.valueType = AttrValueType::Value;
  damage.value = F(-1000);
  blow.actions = {&damage};
  // Comes after the blow in the list, so it would start on a dead player. The status must not be
  // set, since nothing would be left to take it away.
  AddLogic<CharacterStatusLogic>(curse).statusMask = CharacterStatusMask::Furious;
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  player.curHP(100);
  EXPECT_FALSE(player.AddStatusEffect("Curse", nullptr));
  EXPECT_TRUE(player.isDead);
  EXPECT_FALSE(player.ContainsStatusEffect("Curse"));
  EXPECT_FALSE(player.ContainsStatus(CharacterStatusMask::Furious));
}

// Grass goes on hiding whom an effect hid.
TEST_F(Effects, InvisibilityEndsWhereNoGrassHides) {
  AddLogic<InvisibilityLogic>(Describe("Hidden", 60));
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  CloakGrass& grass = world.CreateObject("Grass").AddComponent<CloakGrass>();
  bool shown = false;
  core::Messenger::AddListener(
      MessengerEvents::ON_PLAY_CLOAK,
      core::Callback<FightableCharacter*, bool>([&](FightableCharacter*, bool now) { shown = now; }));
  for (const bool inGrass : {false, true}) {
    // In the second round the player is hidden twice over. The end of the effect must then not
    // show it, and the expected value is the opposite of the first round.
    if (inGrass) grass.AddPlayerToGrass(player);
    player.AddStatusEffect("Hidden", nullptr);
    EXPECT_FALSE(shown);
    player.RemoveStatusEffect("Hidden");
    EXPECT_EQ(shown, !inGrass);
  }
}

// For instance by the end of a ride.
TEST_F(Effects, InvisibilityOutlastsNewDataOfThePlayer) {
  AddLogic<InvisibilityLogic>(Describe("Hidden", 60));
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  player.AddStatusEffect("Hidden", nullptr);
  // Sets the player up anew while the effect runs. The cloak must survive this, yet still be taken
  // off by the end of the effect.
  player.InitController();
  EXPECT_TRUE(player.cloaking);
  player.RemoveStatusEffect("Hidden");
  EXPECT_FALSE(player.cloaking);
}

TEST_F(Effects, OnlyTheLastOfTwoInvisibilityEffectsRevealsThePlayer) {
  for (const char* const name : {"Hidden", "Veiled"}) AddLogic<InvisibilityLogic>(Describe(name, 60));
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  // Both orders are tried, because a logic that merely restores what it found at its start would
  // pass in one of them and fail in the other.
  for (const auto& [first, last] : {std::pair("Hidden", "Veiled"), std::pair("Veiled", "Hidden")}) {
    for (const char* const name : {"Hidden", "Veiled"}) player.AddStatusEffect(name, nullptr);
    player.RemoveStatusEffect(first);
    EXPECT_TRUE(player.cloaking) << last;
    player.RemoveStatusEffect(last);
    EXPECT_FALSE(player.cloaking) << last;
  }
}

TEST_F(Effects, OnlyTheLastOfTwoEffectsThatDoubleShotsEndsThat) {
  engine::LuaState lua;
  StatusEffectDataManager::Init(Table("{{name = 'Twin', level = 1}, {name = 'Echo', level = 1}}"));
  for (const char* const name : {"Twin", "Echo"}) AddLogic<WeaponDoubleAttackLogic>(Describe(name, 60));
  Player& player = AddPlayer("Player", V(0, 0, 0), 1);
  for (const auto& [first, last] : {std::pair("Twin", "Echo"), std::pair("Echo", "Twin")}) {
    for (const char* const name : {"Twin", "Echo"})
      player.AddBuff(name, 1, LFloat::zero, BuffType::None, nullptr, {}, false);
    player.RemoveStatusEffect(first);
    // The flag and its data belong together: both have to stay while one effect is left, and both
    // must be gone after the last.
    EXPECT_TRUE(player.doubleAttack && player.weaponDoubleAttackData) << last;
    player.RemoveStatusEffect(last);
    EXPECT_FALSE(player.doubleAttack || player.weaponDoubleAttackData) << last;
  }
}

TEST_F(Effects, AllActionsOfATriggerMeetTheFighterOfItsEvent) {
  Describe("Mark", 60);
  auto& trigger = AddLogic<TriggerActionLogic>(Describe("Thorns", 60));
  trigger.triggerRatio = F(2);
  // One event is never of both kinds, so a single fitting condition is enough to run the actions.
  for (const BattleEventFlag event : {BattleEventFlag::OnAttacked, BattleEventFlag::OnHPChanged}) {
    auto& condition = AddPart<LogicBattleEventCondition>();
    condition.eventType = event;
    trigger.conditions.emplace_back(&condition);
  }
  auto& pain = AddPart<ChangeAttrAction>();  // raises an event that the trigger hears, too
  pain.valueType = AttrValueType::Value;
  pain.value = -LFloat::one;
  auto& mark = AddPart<AddBuffAction>();
  mark.actionTarget = LogicActionBase::ActionTarget::Target;
  mark.buffNames = {"Mark"};
  mark.loadDataFromConfig = false;
  // The order is the point. The pain raises an HP event without the attacker in the middle of the
  // list, and the mark after it must still reach the fighter of the outer event.
  trigger.actions = {&pain, &mark};
  ArenaFighter& fighter = AddBody();
  ArenaFighter& attacker = AddBody("Attacker", 2);
  fighter.AddStatusEffect("Thorns", nullptr);
  fighter.OnAttacked({.attacker = attacker, .defender = fighter, .attackStateName = "Attack01"});
  EXPECT_THAT(Running(attacker), ElementsAre("Mark"));
}

TEST_F(Effects, AnAttackLooksForItsKindOfTargetThoughAnotherOneIsLocked) {
  Describe("Mark", 60);
  ArenaFighter& monster = AddBody("Monster");
  ArenaFighter& mate = AddBody("Mate");
  ArenaFighter& plain = AddBody("Plain", 2);
  ArenaFighter& marked = AddBody("Marked", 2);
  AddState<ArenaIdle>(monster, "Idle", 20, "Loop");
  auto& attack = AddState<AttackStateAI>(monster, "Attack01", 40);
  attack.targetFilterMode = AttackStateAI::TargetFilterMode::OwnsBuff;
  attack.targetFilterBuffName = "Mark";
  Tick();
  marked.AddStatusEffect("Mark", nullptr);
  // A rejected friend stays locked, for healers.
  const std::pair<ArenaFighter*, int32_t> cases[] = {{&plain, marked.networkID()}, {&mate, 0}};
  for (const auto& [locked, target] : cases) {
    Enter(monster, "Idle");
    monster.lockedOpponent(locked);
    // Clears the target of the previous round, which could otherwise be mistaken for a new one.
    attack.initParam.SetInt(0);
    Enter(monster, "Attack01");
    EXPECT_EQ(attack.initParam.GetInt(), target) << locked->GetSceneObject().GetName();
  }
  EXPECT_EQ(monster.lockedOpponent(), &mate);
}

TEST_F(Effects, OneThatAHitGivesTellsOfThatHitAfterAnotherOneInsideIt) {
  VTPackSystem::RegisterTypes();
  world.CreateObject("Scripts").AddComponent<VTPackSystem::LuaManager>();
  Describe("Mark", 60);
  // The tables form a chain: the state name leads to skill 1, the player owns that skill at level
  // 1, and its initiative data names effect item 1, which gives "Mark".
  SkillDataManager::InitBasicData(Table("{{skillID = 1, stateName = 'Attack01'}}"));
  SkillDataManager::InitAttackEffectItems(
      Table("{{effectID = 1, statusEffectName = 'Mark', statusEffectProbability = 20000}}"));
  SkillDataManager::InitPlayerSkillCache(1, Table("{attackIDs = {{skillID = 1, level = 1, isAttack = 1}}}"));
  Player& attacker = AddPlayer("Attacker", V(0, 0, -1), 1);
  ArenaFighter& first = AddBody("First", 2);
  ArenaFighter& second = AddBody("Second", 2);
  const auto strike = [&](ArenaFighter& victim) {
    AttackInfo info;
    info.stateName = "Attack01";
    std::optional<DamageResult> result;
    victim.GetComponent<Damage>()->OnAttacked(
        {info, attacker, *attacker.GetComponent<CharacterAttackController>(), {}, {}}, result);
  };
  std::vector<std::string> marked;
  attacker.onAttackingBuff.Add([&](const FightContext& hit, const std::string&, StatusEffectType) {
    marked.push_back(hit.character->GetSceneObject().GetName());
  });
  // Strikes the second victim while the first hit is still being handled. Only the first has this
  // listener, so the nesting ends there.
  first.onAttacked.Add([&](const FightContext&) { strike(second); });
  SkillDataManager::InitInitiativeData(Table("{{skillID = 1, level = 1, effectIDs = '1'}}"));
  strike(first);
  // The inner hit finishes first and reports "Second". The outer one gives its effect afterwards
  // and must still name its own victim, not the one of the hit in between.
  EXPECT_THAT(marked, ElementsAre("Second", "First"));
}

}  // namespace battle

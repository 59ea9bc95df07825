// Transitions that may and may not move dead fighters out of their states.
#include "battle/combat/states/AttackStateAI.h"
#include "battle/combat/states/LifeStates.h"
#include "battle/combat/triggers/CharacterTriggers.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

// Makes a match that is already over the current battle for as long as the object lives.
struct EndedMatch final : Battle {
  EndedMatch() { current = this; }
  ~EndedMatch() override { current = nullptr; }
  int32_t GetRealPlayerCount() const override { return 0; }
  bool ApplyInputs(int32_t, std::span<const LockstepInput>) override { return false; }
  void OnFixedUpdate() override {}
  void GetObjects(BattleList, std::vector<BattleObjectRef>&) const override {}
  bool IsOver() const override { return true; }
};

class DeadFighters : public Arena {
 protected:
  DeadFighters() {
    boss = &AddFighter("Boss", V(0, 0, 0), 2);
    for (const char* const state : {"Idle", "Rage", "Injury", "Win"})
      AddState<ArenaIdle>(*boss, state, 20, "Loop");
    dead = &AddState<DeadStateEx>(*boss, "Dead", 20);
    // Long enough that the state does not end by itself in the tests that tick only a few times.
    dead->duration = LFloat(5);
    AddState<DestroyState>(*boss, "Vanish", 100);
    AddState<DeadAttackState>(*boss, "Explode", 100).duration = LFloat(5);
    Tick();
  }
  void Revive() {
    // This has to come before Enter, because a dead fighter in a state of the dead does not follow
    // a call into Idle. A failed ASSERT below leaves only this helper, not the test that called
    // it.
    boss->isDead = false;
    boss->curHP(boss->maxHP());
    Enter(*boss, "Idle");
    Tick();
    ASSERT_EQ(StateOf(*boss), "Idle");
  }
  // Makes a trigger for low health and leaves it to the caller where it works: in the list of the
  // state machine it is asked in other states too, in the list of a state only there. The boss's
  // object holds the component, and the lists keep just its address.
  BaseTrigger& Wounded(const char* next) {
    auto& trigger = boss->GetSceneObject().AddComponent<CharacterHPTrigger>();
    trigger.value = LFloat::half;
    trigger.transitionState = boss->GetStateByName(next);
    trigger.HandleInit(*boss->fsm());
    return trigger;
  }

  engine::Ref<ArenaFighter> boss;
  engine::Ref<DeadStateEx> dead;
};

}  // namespace

TEST_F(DeadFighters, StayDeadWhateverOthersWant) {
  // With one point left, the blow of 2 below breaks the balance, which would bring a living boss
  // into Injury.
  boss->resilience = 1;
  const struct {
    const char* name;
    std::function<void()> act;
  } cases[] = {{"a script", [&] { Enter(*boss, "Rage"); }},
               {"a revived state machine", [&] { boss->StartAI(); }},
               {"broken armour", [&] { boss->GetComponent<Damage>()->OnResilienceDamage(2, nullptr); }},
               {"a global trigger", [&] { boss->fsm()->triggers = {&Wounded("Rage")}; }}};
  for (const char* const state : {"Dead", "Vanish"}) {
    for (const auto& [name, act] : cases) {
      boss->Kill(true);
      // Kill(true) leaves the boss in the state it was in, so the state of the dead is entered
      // separately.
      Enter(*boss, state);
      Tick();
      act();
      Tick();
      EXPECT_EQ(StateOf(*boss), state) << name;
      boss->fsm()->triggers.clear();
      Revive();
    }
  }
}

TEST_F(DeadFighters, LeaveTheirStateByItsOwnTriggerOrEnd) {
  dead->triggers = {&Wounded("Rage")};
  Enter(*boss, "Dead");
  Tick();
  EXPECT_EQ(StateOf(*boss), "Rage");
  dead->triggers.clear();
  Revive();

  // Even without a duration the state lasts 20 ticks. It ends in the one after, and its end may
  // start Rage although the boss is dead.
  dead->duration = LFloat::zero;
  dead->onStateFinished.Add([&] { Enter(*boss, "Rage"); });
  Enter(*boss, "Dead");
  Tick(20);
  EXPECT_EQ(StateOf(*boss), "Dead");
  Tick();
  EXPECT_EQ(StateOf(*boss), "Rage");
}

// Otherwise the trigger would let the state begin again and again, and the body would never go.
TEST_F(DeadFighters, AreGoneInTimeAlsoIfATriggerLeadsToTheirState) {
  // The run without Vanish comes first, because the trigger set for the other one stays in the
  // list of the dead state.
  for (const bool vanishes : {false, true}) {
    boss->notes.clear();
    if (vanishes) dead->triggers = {&Wounded("Vanish")};
    boss->fsm()->triggers = {&Wounded("Dead")};
    // Unlike Kill(true), this leads into the dead state. The trigger to Dead still holds there,
    // yet each note may appear only once.
    boss->Kill(false);
    Tick(103);
    EXPECT_THAT(boss->notes, testing::ElementsAre("dead state", "dead state over")) << StateOf(*boss);
    boss->fsm()->triggers.clear();
    Revive();
  }
}

TEST_F(DeadFighters, MayEnterAnotherStateOfTheDeadAndPoseAfterTheMatch) {
  boss->fsm()->triggers = {&Wounded("Vanish")};
  Enter(*boss, "Dead");
  Tick();
  EXPECT_EQ(StateOf(*boss), "Vanish");
  boss->fsm()->triggers = {&Wounded("Rage")};
  // The end of the match opens Win to the dead but not Rage, so the trigger above still must not
  // move the boss.
  const EndedMatch match;
  // Fighters still finish the tick in which the match ends.
  Tick();
  EXPECT_EQ(StateOf(*boss), "Vanish");
  Enter(*boss, "Win");
  EXPECT_EQ(StateOf(*boss), "Win");
}

TEST_F(DeadFighters, ExplodeAlsoIfTheyDiedWhileHeld) {
  AddFighter("Prey", V(1, 0, 0), 1);
  boss->GetComponent<Damage>()->defaultDeadStateName = "Explode";
  boss->LockCharacter(true);
  // The rules allow nothing but Idle and the boss is locked as well; its death has to get past
  // both.
  boss->fsm()->transitionRules = {{{"*"}, {"Idle"}}};
  boss->Kill(false);
  Tick();
  EXPECT_EQ(StateOf(*boss), "Explode");
}

TEST_F(DeadFighters, ATowerWithoutHealthStillCollapses) {
  boss->Kill(true);
  EXPECT_EQ(StateOf(*boss), "Idle");
  // The boss is dead but still in Idle, so a trigger can move it. Being dead alone does not hold a
  // fighter, only together with a state of the dead.
  boss->fsm()->triggers = {&Wounded("Rage")};
  Tick();
  EXPECT_EQ(StateOf(*boss), "Rage");
}

TEST_F(DeadFighters, WhoVanishesAliveMayReturn) {
  // The boss was not killed, so the same state that holds the dead lets it go.
  Enter(*boss, "Vanish");
  Tick();
  Enter(*boss, "Idle");
  EXPECT_EQ(StateOf(*boss), "Idle");
}

}  // namespace battle

// Triggers whose change of state is refused, and dead fighters, who refuse most changes.
#include "battle/combat/AttackStateEx.h"
#include "battle/combat/states/AttackStateAI.h"
#include "battle/combat/states/LifeStates.h"
#include "battle/combat/triggers/CharacterTriggers.h"
#include "battle/combat/triggers/PlayerTriggers.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

// Gives a boss two idle states and an attack, so that a test can hang triggers on one state and
// see which other state they lead to.
class RefusedTriggers : public Arena {
 protected:
  RefusedTriggers() {
    // While locked, the boss may enter "Idle" only, so a change to "Rage" is refused.
    settings->characterOptions.allowedStatesOnLock = {"Idle"};
    boss = &AddPlayer("Boss", V(0, 0, 0), 1);
    prey = &AddFighter("Prey", V(9, 0, 0), 2);
    idle = &AddState<ArenaIdle>(*boss, "Idle", 20, "Loop");
    rage = &AddState<ArenaIdle>(*boss, "Rage", 20, "Loop");
    slash = &AddState<AttackStateEx>(*boss, "Slash", 20);
    boss->curHP(100);
    Tick();
  }
  // Without `next` the trigger leads nowhere by itself. That suits gates and sub-triggers, where
  // only the outermost trigger names the state.
  template <class Trigger>
  Trigger& Make(BaseState* next = nullptr) {
    auto& trigger = boss->GetSceneObject().AddComponent<Trigger>();
    trigger.transitionState = next;
    return trigger;
  }
  void Mark(bool isSet) {
    // Removed first, so that setting the mark twice doesn't add it twice.
    boss->RemoveStateGlobalMark("open", GameplayObject::MarkScope::Character);
    if (isSet) boss->AddStateGlobalMark("open", GameplayObject::MarkScope::Character);
  }

  engine::Ref<Player> boss;
  engine::Ref<ArenaFighter> prey;
  engine::Ref<BaseState> idle, rage, slash;
};

}  // namespace

// Runs each kind of trigger against each obstacle, directly and as a sub-trigger. A trigger has
// something to spend: its one use, the skill points, the time gathered or the hit. While the
// change is refused it must keep that, or it could not fire once the way is free. After the change
// it must have spent it, or it would fire again at once.
TEST_F(RefusedTriggers, ATriggerPaysOnceItsStateIsEntered) {
  const struct {
    const char* name;
    std::function<BaseTrigger&()> make;
    std::function<void()> prepare;
  } triggers[] = {{"health",
                   [&]() -> BaseTrigger& {
                     auto& trigger = Make<CharacterHPTrigger>();
                     trigger.value = LFloat::half;
                     trigger.triggerOnce = true;
                     return trigger;
                   },
                   [&] { boss->curHP(40); }},
                  {"skill points", [&]() -> BaseTrigger& { return Make<CheckSPTrigger>(); },
                   [&] { boss->curSP(boss->maxSP()); }},
                  {"time",
                   [&]() -> BaseTrigger& {
                     auto& trigger = Make<AccumulatedTimerTrigger>();
                     // Two ticks. The five ticks of waiting behind the obstacle are more than
                     // enough, so there is nothing to prepare.
                     trigger.duration = F(0.1);
                     return trigger;
                   },
                   [&] {}},
                  {"a hit",
                   [&]() -> BaseTrigger& {
                     auto& trigger = Make<SpecifiedHitTrigger>();
                     trigger.checkState = slash;
                     return trigger;
                   },
                   [&] {
                     // Together these two say that "Slash" has hit the prey, without an actual
                     // fight.
                     boss->injuredCharacter = prey.Get();
                     boss->attackState = "Slash";
                   }}};
  const struct {
    const char* name;
    // The first obstacle makes the condition itself fail, as the gate asks for the mark. The other
    // two leave it true and refuse only the change of state.
    std::function<void()> begin, end;
  } obstacles[] = {{"a sub-trigger", [&] { Mark(false); }, [&] { Mark(true); }},
                   {"the rules of an effect",
                    [&] {
                      // From any state, only "Idle" may follow.
                      boss->fsm()->transitionRules = {{{"*"}, {"Idle"}}};
                    },
                    [&] { boss->fsm()->transitionRules.clear(); }},
                   {"a lock", [&] { boss->LockCharacterAI(true); }, [&] { boss->LockCharacterAI(false); }}};
  boss->playerData.maxSP = 50;
  for (const auto& kind : triggers) {
    for (const auto& obstacle : obstacles) {
      for (const bool isSub : {false, true}) {
        SCOPED_TRACE(std::string(kind.name) + ", " + obstacle.name + (isSub ? ", as a sub-trigger" : ""));
        BaseTrigger& trigger = kind.make();
        BaseTrigger& outer = isSub ? Make<InBattleStageTrigger>() : trigger;
        if (isSub) outer.subTriggers = {&trigger};
        // Set on the outer trigger only. If the tested trigger is nested, it has to learn from the
        // outer one whether the change took place.
        outer.transitionState = rage;
        auto& gate = Make<GlobalMarkTrigger>();
        gate.marks = {"open"};
        trigger.subTriggers = {&gate};
        Mark(true);
        idle->triggers = {&outer};
        Enter(*boss, "Idle");
        // The obstacle comes before the condition is met, so the trigger doesn't get a tick in
        // which it could pass freely.
        obstacle.begin();
        kind.prepare();
        Tick(5);
        EXPECT_EQ(StateOf(*boss), "Idle");
        obstacle.end();
        Tick(2);
        EXPECT_EQ(StateOf(*boss), "Rage");
        Enter(*boss, "Idle");
        Tick(5);
        // "Idle" is entered afresh with the same trigger still in place, and five ticks would be
        // time enough to fire again.
        EXPECT_EQ(StateOf(*boss), "Idle") << "it has paid";
        idle->triggers.clear();
      }
    }
  }
}

// Otherwise a fighter whom an effect keeps from one state would do nothing at all.
TEST_F(RefusedTriggers, AForbiddenTriggerDoesNotKeepTheStateFromActing) {
  // The first trigger holds at any health, but the rules below forbid its state. The second leads
  // to a state they allow, and it must get its turn in the same tick.
  auto& wounded = Make<CharacterHPTrigger>(rage.Get());
  wounded.value = LFloat::one;
  wounded.triggerOnce = true;
  idle->triggers = {&wounded, &Make<InBattleStageTrigger>(slash.Get())};
  boss->fsm()->transitionRules = {{{"*"}, {"Idle", "Slash"}}};
  Enter(*boss, "Idle");
  Tick();
  EXPECT_EQ(StateOf(*boss), "Slash");
}

TEST_F(RefusedTriggers, AnInvertedTriggerPaysNothing) {
  auto& trigger = Make<CheckSPTrigger>(rage.Get());
  trigger.invertResult = true;
  boss->playerData.maxSP = 50;
  // One point short of full, so the plain condition fails and the inverted one holds. The change
  // takes place, yet the 49 points stay, since they are not what it was waiting for.
  boss->curSP(49);
  idle->triggers = {&trigger};
  Enter(*boss, "Idle");
  Tick();
  EXPECT_EQ(StateOf(*boss), "Rage");
  EXPECT_EQ(boss->curSP(), 49);
}

TEST_F(RefusedTriggers, AnIdleStateInPlaceOfAnotherCountsAsEntered) {
  BaseState& own = AddState<ArenaIdle>(*boss, "BowIdle", 20, "Loop");
  // Swaps "Idle" for the boss's own idle state and leaves other changes as they are. The trigger
  // asked for "Idle" and finds itself in "BowIdle"; if it took that for a refusal, the points
  // would not be spent.
  boss->fsm()->stateChangeHandler = [&](BaseState*, BaseState& next) {
    return next.name == "Idle" ? std::optional(&own) : std::nullopt;
  };
  boss->playerData.maxSP = 50;
  rage->triggers = {&Make<CheckSPTrigger>(idle.Get())};
  Enter(*boss, "Rage");
  boss->curSP(50);
  Tick();
  EXPECT_EQ(StateOf(*boss), "BowIdle");
  EXPECT_EQ(boss->curSP(), 0);
}

TEST_F(RefusedTriggers, AnAttackThatBeginsAgainForgetsItsLastHit) {
  AddState<AttackStateEx>(*boss, "Stab", 20);
  // Pretends that "Slash" has hit the prey, enters the given state and tells whether the hit is
  // still known. Entering "Slash" itself clears it, entering "Stab" does not.
  const auto strike = [&](const char* state) {
    boss->injuredCharacter = prey.Get();
    boss->attackState = "Slash";
    Enter(*boss, state);
    return static_cast<bool>(boss->injuredCharacter);
  };
  EXPECT_FALSE(strike("Slash"));
  EXPECT_TRUE(strike("Stab")) << "triggers of the next state may ask for it";
}

}  // namespace battle

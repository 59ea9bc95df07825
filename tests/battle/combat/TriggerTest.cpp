/*
 * Checks when the triggers of a state pass and what a pass uses up or changes. Add hangs a trigger
 * on a fighter's initial state, Enter makes that state start it, the test then alters health,
 * marks, time or positions, and Passes evaluates the trigger and takes it on success. Order
 * matters: a command given before the first entry goes unheard, and a pass can spend skill points,
 * a remembered hit or the timer, or move the locked opponent. The last two tests also compare the
 * lock with what FactionManager finds.
 */
#include "battle/combat/triggers/CharacterTriggers.h"
#include "battle/combat/triggers/DistanceToTargetTrigger.h"
#include "battle/combat/triggers/PlayerTriggers.h"
#include "battle/combat/triggers/StateTriggers.h"
#include "battle/data/LandedHit.h"
#include "battle/fighters/Weapon.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

class Triggers : public Arena {
 protected:
  Triggers() {
    own = &AddFighter("Own", V(0, 0, 0), 1);
    AddState<ArenaIdle>(*own, "Idle", 20, "Loop");
    AddState<ArenaIdle>(*own, "Wait", 20, "Loop");
    Tick();
  }
  // On the first state, from its next entry on.
  template <class Trigger>
  Trigger& Add(FightableCharacter& fighter) {
    auto& trigger = fighter.GetSceneObject().AddComponent<Trigger>();
    fighter.fsm()->initialState->triggers.emplace_back(&trigger);
    return trigger;
  }
  // Take has lasting effects, so it runs just after a successful check; calling this twice in a
  // row shows whether the trigger is spent. It evaluates on the fsm of own even when the trigger
  // sits on another fighter.
  bool Passes(BaseTrigger& trigger) {
    if (!trigger.CheckEvaluate(*own->fsm())) return false;
    trigger.Take(*own->fsm());
    return true;
  }

  engine::Ref<ArenaFighter> own;
};

}  // namespace

TEST_F(Triggers, AHealthLimitPassesOnceInALife) {
  auto& trigger = Add<CharacterHPTrigger>(*own);
  trigger.value = F(0.3);
  trigger.triggerOnce = true;
  own->maxHP(1001);
  // 0.3 of 1001 is 300.3, so 301 is still above the limit and 300 is below it.
  own->curHP(301);
  Enter(*own, "Idle");
  EXPECT_FALSE(Passes(trigger));
  own->curHP(300);
  EXPECT_TRUE(Passes(trigger));
  // Health is still low, but triggerOnce keeps the trigger spent until OnReset.
  EXPECT_FALSE(Passes(trigger));
  trigger.OnReset();
  EXPECT_TRUE(Passes(trigger));
}

TEST_F(Triggers, SpendsAllSkillPointsAtOnce) {
  auto& trigger = Add<CheckSPTrigger>(*own);
  own->maxSP(50);
  // One point short of 50 is not enough; the pass at 50 then leaves 0.
  own->curSP(49);
  Enter(*own, "Idle");
  EXPECT_FALSE(Passes(trigger));
  own->curSP(50);
  EXPECT_TRUE(Passes(trigger));
  EXPECT_EQ(own->curSP(), 0);
}

TEST_F(Triggers, WithoutAListOfMarksItAlwaysPasses) {
  auto& trigger = Add<GlobalMarkTrigger>(*own);
  Enter(*own, "Idle");
  EXPECT_FALSE(Passes(trigger)) << "nobody has set up its marks";
  trigger.marks = {"a", "b"};
  own->AddStateGlobalMark("b", GameplayObject::MarkScope::Character);
  // One mark of the two is enough under the default checkType, while ContainsAll fails for want of
  // "a".
  EXPECT_TRUE(Passes(trigger));
  trigger.checkType = GlobalMarkTrigger::CheckType::ContainsAll;
  EXPECT_FALSE(Passes(trigger));
  // A list that was set and then emptied passes, unlike the one that had not been set up.
  trigger.marks.clear();
  EXPECT_TRUE(Passes(trigger));
}

TEST_F(Triggers, AFightIsHeardOfOnce) {
  ArenaFighter& other = AddFighter("Other", V(1, 0, 0), 2);
  auto& trigger = Add<FightingTrigger>(*own);
  trigger.listenMode = FightingTrigger::ListenMode::ListenAttacked;
  trigger.listenAttackType = AttackType::AmmoAttack;
  Enter(*own, "Idle");
  const auto hit = [&](AttackType type) {
    own->OnAttacked({.attacker = other,
                     .defender = *own,
                     .attackStateName = "Attack01",
                     .attackType = type,
                     .damage = 1,
                     .actualDamage = 1});
  };
  hit(AttackType::NormalAttack);
  EXPECT_FALSE(Passes(trigger));
  hit(AttackType::AmmoAttack);
  EXPECT_TRUE(Passes(trigger));
  EXPECT_FALSE(Passes(trigger));
  hit(AttackType::AmmoAttack);
  // Entering the state again drops a hit that was still waiting, so the state does not react to an
  // earlier fight.
  Enter(*own, "Idle");
  EXPECT_FALSE(Passes(trigger));
}

TEST_F(Triggers, AnAccumulatedTimerRunsOnBetweenEntries) {
  auto& trigger = Add<AccumulatedTimerTrigger>(*own);
  trigger.duration = LFloat::one;
  // rndCalls is a running total, hence the comparison with its value before the first entry. That
  // entry draws twice, and coming back from Wait draws nothing more.
  const int32_t draws = UtilEx::rndCalls;
  Enter(*own, "Idle");
  EXPECT_EQ(UtilEx::rndCalls, draws + 2);
  Tick(15);
  Enter(*own, "Wait");
  Enter(*own, "Idle");
  EXPECT_EQ(UtilEx::rndCalls, draws + 2);
  // The 15 ticks before the detour through Wait count towards the duration. With these 5 it is not
  // yet over; one more step of BattleTime ends it, and the pass starts the wait afresh.
  Tick(5);
  EXPECT_FALSE(Passes(trigger));
  BattleTime::Tick();
  EXPECT_TRUE(Passes(trigger));
  EXPECT_FALSE(Passes(trigger));
}

TEST_F(Triggers, ACommandIsHeardFromTheFirstEntryOn) {
  auto& trigger = Add<CharacterCommandTrigger>(*own);
  trigger.listeningCommand = "Go";
  trigger.resetMode = CharacterCommandTrigger::ResetMode::resetOnUninit;
  own->onCharacterCommand("Go");
  Enter(*own, "Idle");
  EXPECT_FALSE(Passes(trigger));
  Enter(*own, "Wait");
  // Listening goes on while the fighter is in Wait, and with resetOnUninit the next entry keeps
  // what was heard.
  own->onCharacterCommand("Go");
  Enter(*own, "Idle");
  EXPECT_TRUE(Passes(trigger));
}

TEST_F(Triggers, AmmunitionHasAnUpperBound) {
  Player& player = AddPlayer("Player", V(5, 0, 0), 1);
  AddState<ArenaIdle>(player, "Idle", 20, "Loop");
  auto& trigger = Add<AmmoCountTrigger>(player);
  trigger.compareMode = AmmoCountTrigger::CompareMode::BetweenInclusive;
  trigger.ammoCount = 3;
  Enter(player, "Idle");
  // Without a weapon there is no ammunition to compare, so the trigger fails.
  EXPECT_FALSE(Passes(trigger));
  auto& weapon = world.CreateObject("Bow").AddComponent<Weapon>();
  player.weapon = &weapon;
  // The lower bound 3 is set above, while the upper bound 10 is the trigger's own default. Both
  // ends count, so 2 and 11 fail.
  for (const int32_t ammo : {2, 3, 10, 11}) {
    weapon.ammo = ammo;
    EXPECT_EQ(Passes(trigger), ammo == 3 || ammo == 10) << ammo;
  }
}

TEST_F(Triggers, DistancesCountFromTheBody) {
  using T = DistanceToTargetTrigger;
  auto& trigger = Add<T>(*own);
  trigger.compareMode = T::CompareMode::LessThan;
  trigger.distance = LFloat::two;
  trigger.checkMode = T::CheckMode::Any;
  std::vector<ArenaFighter*> foes;
  // With a limit of 2, the foe at 2.4 counts as near and the one at 2.5 does not, so bodies take
  // off more than 0.4 and at most 0.5: 2.5 - 0.5 = 2 is not less than 2. The foe at 1.0 comes
  // after the one at 2.4 and so ends up locked.
  for (const double x : {2.4, 1.0, 2.5}) foes.push_back(&AddFighter("Foe", V(x, 0, 0), 2));
  ArenaFighter& mate = AddFighter("Mate", V(0, 0, 2), 1);
  Enter(*own, "Idle");
  EXPECT_TRUE(Passes(trigger));
  EXPECT_EQ(own->lockedOpponent(), foes[1]) << "the last one that is near enough";

  own->lockedOpponent(nullptr);
  trigger.checkMode = T::CheckMode::All;
  EXPECT_FALSE(Passes(trigger));
  // The foe at 2.5 was what failed All. The dead are left out, and those at 2.4 and 1.0 pass.
  foes[2]->isDead = true;
  EXPECT_TRUE(Passes(trigger));
  trigger.targetType = T::TargetType::Friend;
  EXPECT_TRUE(Passes(trigger));
  EXPECT_EQ(own->lockedOpponent(), &mate);

  // Measures to initialPosition, first 9 away and then 1, and leaves the locked opponent as it
  // was.
  trigger.targetType = T::TargetType::BornPos;
  own->initialPosition = V(9, 0, 0);
  EXPECT_FALSE(Passes(trigger));
  own->initialPosition = V(0, 0, 1);
  EXPECT_TRUE(Passes(trigger));
  EXPECT_EQ(own->lockedOpponent(), &mate);
}

TEST_F(Triggers, ALockedFriendIsAimedAtUntilAnOpponentIsWanted) {
  using T = DistanceToTargetTrigger;
  ArenaFighter& mate = AddFighter("Mate", V(0, 0, 1), 1);
  ArenaFighter& near = AddFighter("Near", V(0, 0, 2), 2);
  const FactionManager& factions = *FactionManager::Instance;
  auto& trigger = Add<T>(*own);
  trigger.compareMode = T::CompareMode::LessThan;
  trigger.distance = F(5);
  Enter(*own, "Idle");
  const std::pair<T::TargetType, FightableCharacter*> cases[] = {
      {T::TargetType::Friend, &mate}, {T::TargetType::Opponent, &near}, {T::TargetType::Monster, &near}};
  for (const auto& [type, target] : cases) {
    // Locked again for each case, because a pass can move the lock: Friend keeps mate, the other
    // two types switch to near.
    own->lockedOpponent(&mate);
    trigger.targetType = type;
    EXPECT_TRUE(Passes(trigger));
    EXPECT_EQ(own->lockedOpponent(), target) << static_cast<int32_t>(type);
    // FindLTarget follows the lock even to a friend. FindLOpponent gives near in the Friend case
    // too, although mate is both locked and closer, at 1 against 2.
    EXPECT_EQ(factions.FindLTarget(own.Get(), {}, {}, CharacterFindMode::Closest), target)
        << static_cast<int32_t>(type);
    EXPECT_EQ(factions.FindLOpponent(own.Get(), {}, {}, CharacterFindMode::Closest), &near)
        << static_cast<int32_t>(type);
  }
}

TEST_F(Triggers, NobodyHuntsWhoHasDiedMeanwhile) {
  ArenaFighter& near = AddFighter("Near", V(0, 0, 2), 2);
  ArenaFighter& far = AddFighter("Far", V(0, 0, 9), 2);
  const auto hunted = [&] {
    return FactionManager::Instance->FindLOpponent(own.Get(), {}, {}, CharacterFindMode::Closest);
  };
  // A lock outweighs distance: far at 9 is chosen over near at 2.
  own->lockedOpponent(&far);
  EXPECT_EQ(hunted(), &far);
  far.Kill(false);
  for (int32_t death = 0; death < 2; ++death) {
    // The flag is turned back so that a check of isDead during the search cannot be what yields
    // near. The first pass covers a lock held when far was killed, the second a lock set while far
    // was flagged dead.
    far.isDead = false;
    EXPECT_EQ(hunted(), &near);
    far.isDead = true;
    own->lockedOpponent(&far);
  }
}

}  // namespace battle

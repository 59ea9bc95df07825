/*
 * Lets one fighter strike another through the receiver's Damage component and checks what follows:
 * health, death, broken balance, parries and the order in which listeners hear of hits. The
 * fixture places both fighters and ticks once, and Strike then sends a new hit from the attacker.
 * Bonuses, angles and listeners have to be set on the fighters before the strike.
 */
#include "battle/combat/Damage.h"

#include "battle/data/AttackInfo.h"
#include "battle/fighters/FighterEvents.h"
#include "tests/battle/Arena.h"

namespace battle {
namespace {

using testing::ElementsAre;

class Hits : public Arena {
 protected:
  Hits() {
    attacker = &AddFighter("Attacker", V(0, 0, 0), 1);
    victim = &AddFighter("Victim", V(0, 0, 1.5), 2);
    // Only the victim gets states. The attacker has none, which the test of balance that breaks
    // without an injury relies on.
    for (const char* const state : {"Idle", "Dead", "Injury"})
      AddState<ArenaIdle>(*victim, state, 20, "Loop");
    Tick();
  }
  // The result stays empty if the hit comes to no damage at all, so it may be dereferenced only
  // where damage is certain.
  std::optional<DamageResult> Strike() {
    AttackInfo info;
    info.stateName = "Attack01";
    std::optional<DamageResult> result;
    Receiver().OnAttacked({info, *attacker, *attacker->GetComponent<CharacterAttackController>(), {}, {}},
                          result);
    return result;
  }
  Damage& Receiver() { return *victim->GetComponent<Damage>(); }

  engine::Ref<ArenaFighter> attacker;
  engine::Ref<ArenaFighter> victim;
};

}  // namespace

TEST_F(Hits, BothSidesBringTheirBonuses) {
  attacker->attack(100);
  victim->defence(40);
  // 100 x 1.2 + 5 = 125, and the defence of 40 leaves 85. The resistance makes that 76.5, which is
  // cut to 76.
  CharacterEnhancement strength;
  strength.attackValueEnh = LFloat(5);
  strength.attackEnh = F(0.2);
  attacker->RegisterEnhancement("strength", strength);
  CharacterEnhancement armour;
  armour.damResistEnh = F(0.1);
  victim->RegisterEnhancement("armour", armour);
  EXPECT_EQ(Strike()->damage, 76);  // 85 x 0.9
  EXPECT_EQ(victim->curHP(), 24);
}

TEST_F(Hits, TheDeadFallAlsoWhenTheirKillerIsGone) {
  victim->curHP(5);
  // The killer is destroyed while its own strike is still running, and the victim must reach its
  // dead state without it.
  victim->onDead.Add(
      [&](FightableCharacter*, FightableCharacter&) { world.Destroy(attacker->GetSceneObject()); });
  Strike();
  EXPECT_EQ(StateOf(*victim), "Dead");
}

TEST_F(Hits, WhoeverHearsOfALossMayAddToItButDeathIsToldOnce) {
  Player& player = AddPlayer("Player", V(5, 0, 0), 1);
  player.curHP(20);
  std::vector<std::string> told;
  // The loss of 10 leads to a kill from inside the outer ChangeHP, which then goes on with a
  // player who is dead already. The list at the end is exact, so telling of the death twice would
  // fail.
  player.onHPChanged.Add([&](ChangeStatus, int32_t change) {
    if (change == -10) player.Kill(true);
  });
  player.onDead.Add([&](FightableCharacter*, FightableCharacter&) { told.push_back("dead"); });
  core::Messenger::AddListener(
      MessengerEvents::ON_PLAYER_DEAD,
      core::Callback<battle::Player*>([&](battle::Player*) { told.push_back("player dead"); }));
  player.ChangeHP(-10, nullptr, ChangeStatus::None);
  EXPECT_THAT(told, ElementsAre("dead", "player dead"));
}

TEST_F(Hits, ABrokenBalanceComesBackWithTheEndOfTheInjury) {
  victim->resilience = victim->maxResilience = 10;
  // 10 - 6 = 4 holds, and 4 - 6 = -2 breaks. The third blow finds the balance already broken and
  // reports no new break.
  EXPECT_FALSE(Receiver().OnResilienceDamage(6, nullptr));
  EXPECT_TRUE(Receiver().OnResilienceDamage(6, nullptr));
  EXPECT_EQ(StateOf(*victim), "Injury");
  EXPECT_FALSE(Receiver().OnResilienceDamage(6, nullptr));
  Enter(*victim, "Idle");
  EXPECT_EQ(victim->resilience, 10);
  EXPECT_TRUE(victim->canGoOnResilienceState);
}

TEST_F(Hits, BalanceThatBreaksWithoutAnInjuryComesBackAtOnce) {
  victim->resilience = victim->maxResilience = 10;
  // By this rule only Dead may follow any state, so Injury is refused. As no injury can end and
  // restore the balance, it must be refilled at once.
  victim->fsm()->transitionRules = {{{"*"}, {"Dead"}}};
  EXPECT_TRUE(Receiver().OnResilienceDamage(12, nullptr));
  EXPECT_EQ(victim->resilience, 10);
  // Without a state for it, it stays lost.
  attacker->resilience = attacker->maxResilience = 10;
  EXPECT_TRUE(attacker->GetComponent<Damage>()->OnResilienceDamage(12, nullptr));
  EXPECT_EQ(attacker->resilience, -2);
}

TEST_F(Hits, AFighterParriesWithinItsAngleOnly) {
  int32_t parried = 0;
  victim->onParried.Add([&](const FightContext&) { ++parried; });
  const LVector3 toAttacker = LVector3::back, away = LVector3::forward;
  // The angle is the whole width around the facing, half to each side with the edge included. So
  // 180 still covers an attacker 90 degrees aside, 359 reaches 179.5 and misses one straight
  // behind, and 360 covers it. Zero parries nothing, not even from the front.
  const struct {
    int32_t angle;
    LVector3 facing;
    bool parries;
  } cases[] = {{0, toAttacker, false},  {1, toAttacker, true}, {180, toAttacker, true}, {180, away, false},
               {180, V(1, 0, 0), true}, {359, away, false},    {360, away, true}};
  for (const auto& [angle, facing, parries] : cases) {
    Receiver().parry.parryAngle = LFloat(angle);
    Receiver().OnCreated();
    victim->transform3D()->LookRotation(facing);
    victim->curHP(100);
    parried = 0;
    Strike();
    // The count is compared with a bool, so a parry has to be told exactly once.
    EXPECT_EQ(parried, parries) << angle << " degrees, facing " << facing.x.ToInt() << " "
                                << facing.z.ToInt();
  }
}

TEST_F(Hits, ListenersLearnOfTheirHitAfterAnotherOneInsideIt) {
  victim->transform3D()->LookRotation(LVector3::back);  // so that it parries
  std::vector<int32_t> heard;
  const auto answer = [&](const FightContext&) {
    // This ends the recursion: the hit of 10 raises the attack to 20 and strikes again, and the
    // inner hit returns here.
    if (attacker->attack() == 20) return;
    attacker->attack(20);
    Strike();
  };
  const auto hear = [&](const FightContext& hit) { heard.push_back(hit.damage); };
  const struct {
    const char* name;
    engine::Event<const FightContext&>&answered, &listened;
  } cases[] = {{"attacking", attacker->onAttacking, attacker->onAttacking},
               {"attacked", victim->onAttacked, victim->onAttacked},
               {"damaged", victim->onAttacked, victim->onDamaged},
               {"parried", victim->onAttacked, victim->onParried}};
  for (const auto& [name, answered, listened] : cases) {
    for (const auto& one : cases) one.answered.Clear(), one.listened.Clear();
    // Where both listeners share one event, the answer must be added first, so that the inner
    // strike is over before the outer hit is heard.
    answered.Add(answer);
    listened.Add(hear);
    heard.clear();
    victim->curHP(100);
    attacker->attack(10);
    Strike();
    // The outer hit still reports its own 10, although the attack has become 20 in the meantime.
    EXPECT_THAT(heard, ElementsAre(20, 10)) << name;
  }
}

}  // namespace battle

// The whole path of a hit, from the attacker's skill to the target's new state. The expected numbers were
// calculated by hand.
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "battle/data/AttackInfo.h"
#include "tests/battle/Arena.h"
#include "tests/battle/Table.h"

namespace battle {
namespace {

// Case needs the name for its function pointer, before Pair itself can be defined.
struct Pair;

struct Case {
  const char* name;
  // A plain function pointer, so the lambdas in the table cannot capture anything and reach the
  // fight through the Pair alone.
  void (*change)(Pair& pair);
  // What comes of it. No damage for a hit without a result.
  std::optional<int32_t> damage = 60;
  // The defaults describe the plain hit: 100 - 40 = 60 damage, which leaves 940 of 1000, an injury
  // and a push by 2. A case has to spell out the fields up to the last one that differs.
  int32_t hp = 940;
  const char* state = "Injury";
  int32_t pushedTo = 5;  // from 3
  // What OnAttacked returns. A hit that only pushes is accepted although it has no result.
  bool accepted = true;
  int32_t attackerAt = 0;
};

// GoogleTest prints the parameter of a failed case with this, so the name shows up instead of raw
// bytes.
std::ostream& operator<<(std::ostream& out, const Case& wanted) {
  return out << wanted.name;
}

// The attacker has an attack of 100, the victim a defence of 40, and the hit comes from behind. Test cases
// change what they need.
struct Pair {
  // These refer to objects in the body of the test, so a Pair must not outlive it.
  Player& attacker;
  ArenaFighter& victim;
  AttackInfo& info;
  LVector3 center{};  // to which the hit pulls

  void Enhance(FightableCharacter& fighter, LFloat CharacterEnhancement::*what, double value) const {
    // Starts from what the fighter already has and registers it under the same name again. A
    // second call thus keeps the value set by the first and replaces the bundle instead of adding
    // to it.
    CharacterEnhancement bundle = fighter.enhancement;
    bundle.*what = F(value);
    fighter.RegisterEnhancement("case", bundle);
  }
  // Takes at most the damage there is, so the rest never falls below zero. The strength is a copy
  // and does not wear down from hit to hit.
  void Shield(int32_t strength) const {
    victim.damageCorrector.Add(
        [strength](int32_t& damage, std::string&) { damage -= std::min(damage, strength); });
  }
};

using E = CharacterEnhancement;

// The result tells the damage before shields: with 60 damage and a shield of 45 only 15 health is
// lost, but the result still says 60. It is not cut to the remaining health either.
const Case kCases[] = {
    {"Plain", [](Pair&) {}},
    // 100 x 1.2 + 5 = 125, less 40 is 85, x 1.5 = 127.5, x 0.9 = 114.3
    {"EveryFactor",
     [](Pair& p) {
       p.Enhance(p.attacker, &E::attackEnh, 0.2);
       p.Enhance(p.attacker, &E::attackValueEnh, 5);
       p.Enhance(p.victim, &E::damResistEnh, 0.1);
       // The index counts from one, so 2 picks the 15000 in the skill table, an efficiency of 1.5.
       p.info.specifiedAttackIndex = 2;
     },
     114, 886},
    // 40 x 1.5 + 10 = 70
    {"Defence",
     [](Pair& p) {
       p.Enhance(p.victim, &E::defenceEnh, 0.5);
       p.Enhance(p.victim, &E::defenceValueEnh, 10);
     },
     30, 970},
    {"EfficiencyOfZeroIsOne", [](Pair& p) { p.info.specifiedAttackIndex = 3; }},
    {"EfficiencyBelowZeroOnlyPushes", [](Pair& p) { p.info.specifiedAttackIndex = 4; }, {}, 1000, "Idle"},
    // Beyond the list the last one counts.
    {"EfficiencyBeyondTheList", [](Pair& p) { p.info.specifiedAttackIndex = 9; }, {}, 1000, "Idle"},
    // 1 + (3 - 1) x 0.5 = 2
    {"HalfCharged",
     [](Pair& p) {
       p.info.storageValue = LFloat::half;
       p.info.maxStoreMultiple = LFloat::three;
     },
     120, 880},
    {"StrongDefence", [](Pair& p) { p.victim.defence(500); }, 1, 999},
    {"ResistanceNeverHeals", [](Pair& p) { p.Enhance(p.victim, &E::damResistEnh, 1.5); }, 1, 999},
    // Hurt all the same, but it stands; the attacker is pushed back by 2.
    {"Parried", [](Pair& p) { p.victim.transform3D()->LookRotation(LVector3::back); }, 60, 940, "Idle", 3,
     true, -2},
    {"ShieldTakesAll", [](Pair& p) { p.Shield(100); }, 60, 1000},
    {"ShieldTakesPart", [](Pair& p) { p.Shield(45); }, 60, 985},
    {"Balance",
     [](Pair& p) {
       // While there is balance to lose, the hit costs health but neither moves the victim nor
       // changes its state.
       p.victim.maxTP(5);
       p.victim.curTP(5);
     },
     60, 940, "Idle", 3},
    {"BalanceAgainstAShot",
     [](Pair& p) {
       p.victim.maxTP(5);
       p.victim.curTP(5);
       // A shot still pushes the victim from 3 to 5, but the balance keeps it out of Injury.
       p.info.attackType = AttackType::AmmoAttack;
     },
     60, 940, "Idle", 5},
    {"Unshakable",
     [](Pair& p) { p.victim.SetInvincibleStatusMaskAlways(InvincibleStatusMask::FlinchImmune); }, 60, 940,
     "Injury", 3},
    // To one unit before the centre, which is 2 away: 1 - min(5, 2) = -1
    {"Pull",
     [](Pair& p) {
       // This effect has a negative flinch, which pulls towards the centre instead of pushing.
       p.info.effectID = 2;
       p.center = V(0, 0, 1);
     },
     60, 940, "Idle", 2},
    // A parried pull pushes the attacker back by the same distance.
    {"ParriedPull",
     [](Pair& p) {
       p.info.effectID = 2;
       p.center = V(0, 0, 1);
       p.victim.transform3D()->LookRotation(LVector3::back);
     },
     60, 940, "Idle", 3, true, -1},
    {"Death", [](Pair& p) { p.victim.curHP(60); }, 60, 0, "Flung", 3},
    {"DeathWithoutAStateOfItsOwn",
     [](Pair& p) {
       p.victim.curHP(10);
       // The second effect names no state for the dead, so the victim falls back to Dead instead
       // of Flung. In neither case of death is the body pushed.
       p.info.effectID = 2;
     },
     60, 0, "Dead", 3},
    {"Invincible",
     [](Pair& p) { p.victim.OverrideInvincibleStatus(InvincibleStatusMask::Invincible); },
     {},
     1000,
     "Idle",
     3,
     false},
    {"UnknownSkill", [](Pair& p) { p.info.stateName = "Taunt"; }, 60, 940, "Idle", 3},
};

class HitPipeline : public Arena, public testing::WithParamInterface<Case> {
 protected:
  HitPipeline() {
    // The tables below are written as Lua text, so the types and the manager have to be there
    // before the first one is read.
    VTPackSystem::RegisterTypes();
    world.CreateObject("Scripts").AddComponent<VTPackSystem::LuaManager>();
    SkillDataManager::InitBasicData(Table("{{skillID = 1, stateName = 'Attack01'}}"));
    // Table values are in ten thousandths: 15000 is 1.5, and a flinch of 20000 moves by 2.
    SkillDataManager::InitInitiativeData(
        Table("{{skillID = 1, level = 1, efficiencies = {10000, 15000, 0, -10000}, effectIDs = '1;2'}}"));
    SkillDataManager::InitAttackEffectItems(
        Table("{{effectID = 1, attackFlinch = 20000, attackFlinchTime = 1000, nextStateName = 'Injury',"
              "  deadStateName = 'Flung'},"
              " {effectID = 2, attackFlinch = -50000, attackFlinchTime = 1000}}"));
    SkillDataManager::InitPlayerSkillCache(1,
                                           Table("{attackIDs = {{skillID = 1, level = 1, isAttack = 1}}}"));
  }
};

}  // namespace

TEST_P(HitPipeline, ComesToWhatWasWorkedOut) {
  const Case& expected = GetParam();
  Player& attacker = AddPlayer("Attacker", V(0, 0, 0), 1);
  attacker.playerData.attack = 100;
  ArenaFighter& victim = AddFighter("Victim", V(0, 0, 3), 2);
  victim.maxHP(1000);
  victim.curHP(1000);
  victim.defence(40);
  for (const char* const state : {"Idle", "Injury", "Dead", "Flung"})
    AddState<ArenaIdle>(victim, state, 20, "Loop");
  // The case changes the fighters after this tick and before the hit is built, so its values win
  // over the common ones above.
  Tick();
  AttackInfo info;
  info.stateName = "Attack01";
  Pair pair{attacker, victim, info};
  expected.change(pair);

  std::optional<DamageResult> result;
  // The hit comes along the z axis. The victim was not turned and looks the same way, so it is
  // struck from behind and parries only if a case turns it round.
  const Hit hit{info, attacker, *attacker.GetComponent<CharacterAttackController>(), LVector3::forward,
                pair.center};
  EXPECT_EQ(victim.GetComponent<Damage>()->OnAttacked(hit, result), expected.accepted);
  EXPECT_EQ(result ? std::optional(result->damage) : std::nullopt, expected.damage);
  EXPECT_EQ(victim.curHP(), expected.hp);
  EXPECT_EQ(StateOf(victim), expected.state);
  // A push is spread over time, so the places are compared only after it has run out, while health
  // and state are checked at once.
  Tick(5);
  EXPECT_EQ(At(victim).z, LFloat(expected.pushedTo));
  EXPECT_EQ(At(attacker).z, LFloat(expected.attackerAt));
}

// GoogleTest accepts only letters, digits and underscores here, and no name twice, which binds the
// names in the table.
INSTANTIATE_TEST_SUITE_P(Cases, HitPipeline, testing::ValuesIn(kCases),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace battle

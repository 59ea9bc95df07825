/*
 * Reads single records from Lua text and checks how each kind of cell is parsed, which default
 * remains when a cell can't be read, and what is logged. Most tests go through the base's Read,
 * which names the row test[1] in messages. Fixed-point columns mostly hold raw units, of which
 * 10000 make one, but some text lists hold decimals. The last three tests need no script and check
 * enhancement sums, the flight of a parabola and flag values.
 */
#include "battle/data/AttackScopeInfo.h"
#include "battle/data/BattleEventFlag.h"
#include "battle/data/DropInfo.h"
#include "battle/data/GameLayer.h"
#include "tests/battle/data/TablesTest.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class RecordsTest : public TablesTest {};

TEST_F(RecordsTest, AnUnreadableValueIsLoggedAndKeepsItsDefault) {
  // The word and the table are unreadable: two errors, and both fields keep their defaults. Empty
  // text gives zero without a complaint, and a number in quotes is read as raw units.
  const auto effect = Read<AttackEffectItem>(
      "{effectID = 7, turnAround = 'left', statusEffectProbability = {}, attackFlinch = '', attackFlinchTime "
      "= '2500'}");
  EXPECT_EQ(effect.id, 7);
  EXPECT_EQ(effect.turnAround, 0);
  EXPECT_EQ(effect.statusEffectProbability, LFloat::one);
  EXPECT_EQ(effect.attackFlinch, LFloat::zero);
  EXPECT_EQ(effect.attackFlinchTime, LFloat::FromRaw(2500));
  EXPECT_EQ(Errors(), 2u);
  EXPECT_TRUE(log.Contains("test[1]: \"turnAround\""));
}

TEST_F(RecordsTest, Skills) {
  // Lists in text keep their places, so '3;;x;5' has zeros for the empty and the unreadable part.
  // The list written as a table drops 'x' instead and closes up. A raw attackDistance of 50000
  // becomes a lock distance of 5 and turns the automatic lock on.
  const auto skill = Read<SkillInitiativeData>(
      "{skillID = 1, level = 2, attackDistance = 50000, effectIDs = '3;;x;5', efficiencies = {15000, 'x', "
      "20000},"
      " statusEffects = '10~1~Burn;bad;;0~0~Slow'}");
  EXPECT_EQ(skill.lockTargetDistance, LFloat::five);
  EXPECT_TRUE(skill.autoLockTarget);
  EXPECT_THAT(skill.effectIDs, ElementsAre(3, 0, 0, 5));
  EXPECT_THAT(skill.efficiencies, ElementsAre(LFloat::FromRaw(15000), LFloat::two));
  // 'bad' is logged and dropped and the empty part is skipped, which leaves Burn and Slow.
  ASSERT_EQ(skill.statusEffects.size(), 2u);
  EXPECT_EQ(skill.statusEffects[0].startFrame, 10);
  EXPECT_TRUE(skill.statusEffects[0].autoRemove);
  EXPECT_EQ(skill.statusEffects[1].effectName, "Slow");
  EXPECT_TRUE(log.Contains(
      "Invlid skill status effect bad, it should be formatted as 'StartFrame~AutoRemove~EffectName'"));

  // An effect without a level takes that of the skill, so Slow gets 3. The part without a name and
  // the one at level 0 are dropped.
  const auto passive =
      Read<SkillPassiveData>("{skillID = 1, level = 3, statusEffects = 'Poison~2;Slow;~2;Haste~0'}");
  ASSERT_EQ(passive.statusEffects.size(), 2u);
  EXPECT_EQ(passive.statusEffects[0].level, 2);
  EXPECT_EQ(passive.statusEffects[1].level, 3);

  // A single number is the upper bound, so '4' means at most 4, and '1~2' gives both ends. Naming
  // hpLessThan is what turns checkHP on.
  const auto ai = Read<SkillAIData>("{hpLessThan = 0.3, distanceByStrategyLevels = '4;1~2'}");
  EXPECT_TRUE(ai.checkHP);
  EXPECT_FLOAT_EQ(ai.hpLessThan, 0.3f);
  ASSERT_EQ(ai.distanceByStrategyLevels.size(), 2u);
  EXPECT_EQ(ai.distanceByStrategyLevels[0].max, 4);
  EXPECT_EQ(ai.distanceByStrategyLevels[1].min, 1);
}

TEST_F(RecordsTest, StatusEffects) {
  // The bonus list has decimals, so 0.5 is a half, while changeHP is raw and -500000 means -50. Of
  // the bonuses only Poison has both name and number. Flags differ in how they take a 2: false for
  // showForEnemy, true for visOnHud below.
  const auto effect = Read<StatusEffectData>(
      "{changeHP = -500000, puppetIDs = '3;;7', extraBuffTimeBonus = 'Poison~0.5;;~1;Slow', showForEnemy = 2,"
      " extraImmnueBuffs = 'a;', moveSpeedEnh = 2000}");
  EXPECT_EQ(effect.changeHP, LFloat(-50));
  EXPECT_THAT(effect.puppetIDs, ElementsAre(3, 0, 7));
  ASSERT_EQ(effect.extraBuffTimeBonus.size(), 1u);
  EXPECT_EQ(effect.extraBuffTimeBonus[0].bonus, LFloat::half);
  EXPECT_THAT(effect.extraImmnueBuffs, ElementsAre("a", ""));
  EXPECT_EQ(effect.enhancement.moveSpeedEnh, LFloat::FromRaw(2000));
  EXPECT_FALSE(effect.showForEnemy);
  EXPECT_EQ(Errors(), 1u) << "of the bonus without a number";

  const auto show =
      Read<StatusEffectShowData>("{hudSymCodeNames = 'a;b', hudSymCodeIcons = 'x;y', visOnHud = 2}");
  // The icons come before the names, and the separators vanish.
  EXPECT_EQ(show.hudIconName, "xyab");
  EXPECT_TRUE(show.visOnHud);
}

TEST_F(RecordsTest, EmptyFactorsChangeNothing) {
  // Zero and an empty cell both count as a factor of one, since multiplying by zero would wipe out
  // the value it scales. 30000 is a plain 3.
  for (const auto& [cell, factor] : {std::pair("", 1), {"0", 1}, {"30000", 3}}) {
    const auto skill =
        Read<SkillInitiativeData>(engine::Format("{{skillID = 1, maxStoreMultiple = '{0}'}}", cell));
    EXPECT_EQ(skill.maxStoreMultiple, LFloat(factor)) << cell;
    const auto effect = Read<StatusEffectData>(engine::Format(
        "{{name = 'Hunt', duoAmmoCoefficient = '{0}', followTargetCoefficient = '{0}'}}", cell));
    EXPECT_EQ(effect.duoAmmoCoefficient, LFloat(factor)) << cell;
    EXPECT_EQ(effect.followTargetCoefficient, LFloat(factor)) << cell;
  }
}

TEST_F(RecordsTest, Monsters) {
  // Skill ids skip the empty part, unlike the effect ids below, which keep a 0 in its place. The
  // missing third scale is 1, and the unknown weight falls back to Imm. The time bonus is raw
  // here: 1500 is 0.15.
  const auto monster = Read<MonsterData>(
      "{skillIDs = '3;;5', fxScale = '1;2', race = 'Hero', weight = 'Heavy', buffTimeBonuses = "
      "'Burn~1500;Burn'}");
  EXPECT_THAT(monster.skillIDs, ElementsAre(3, 5));
  EXPECT_EQ(monster.fxScale, (engine::Vector3{1, 2, 1}));
  EXPECT_EQ(monster.race, Race::Hero);
  EXPECT_EQ(monster.weight, CharacterWeight::Imm);
  ASSERT_EQ(monster.buffTimeBonuses.size(), 1u);
  EXPECT_EQ(monster.buffTimeBonuses[0].timeBonus, LFloat::FromRaw(1500));
  EXPECT_EQ(Errors(), 2u);

  // The empty end of tpDamages counts as 0. Of the bonus effects only the first has all its parts,
  // so one remains.
  const auto skill = Read<MonsterSkillData>(
      "{effectIDs = '3;;5', tpDamages = '1.5;', attackBoxBuffInfo = '1~Poison', statusEffectBonusEffects = "
      "'Slow~0.5~3~1;~1~2;Slow~1'}");
  EXPECT_THAT(skill.effectIDs, ElementsAre(3, 0, 5));
  EXPECT_THAT(skill.tpDamages, ElementsAre(1.5f, 0));
  EXPECT_EQ(skill.attackBoxBuffInfo.targetType, AttackBoxBuffInfo::TargetType::Defender);
  ASSERT_EQ(skill.statusEffectBonusEffects.size(), 1u);
  EXPECT_TRUE(skill.statusEffectBonusEffects[0].autoRemove);
}

TEST_F(RecordsTest, ARefreshOfAPlayerKeepsItsIdAndAmmoBonus) {
  PlayerData player;
  // A single number for fxScale applies to all three axes.
  player.From(
      Table("{playerID = 4, moveSpeed = 60000, skillIDs = {1, 2}, fxScale = '2', aiEnabled = true,"
            " isMonster = true, strategyLevel = 3, unlockWeaponEnhance = {ammoRecoverySpeedBonus = 5000}}"));
  EXPECT_EQ(player.moveSpeed, LFloat(6));
  EXPECT_TRUE(player.aiEnabled && player.isMonster);
  EXPECT_EQ(player.strategyLevel, 3);
  EXPECT_EQ(player.fxScale, (engine::Vector3{2, 2, 2}));

  // A refresh starts from defaults for whatever the new table leaves out, apart from the id and
  // the ammo bonus. The id stays 4 in luaData too, although the table says 5, so scripts and the
  // record agree.
  player.RefreshData(Table("{playerID = 5, level = 2}"));
  EXPECT_EQ(player.playerID, 4);
  EXPECT_EQ(player.luaData->Get("playerID").ToInt32(), 4);
  EXPECT_EQ(player.ammoRecoverySpeedBonus, LFloat::half);
  EXPECT_EQ(player.fxScale, engine::Vector3::One());
  EXPECT_THAT(player.skillIDs, IsEmpty());
  EXPECT_FALSE(player.aiEnabled || player.isMonster);
}

TEST_F(RecordsTest, Spawns) {
  auto monster = Read<MonsterSpawnInfo>(
      "{monsterID = 1, level = 2, hpBonus = 5000, effects = {'Haste'}, foodInfos = {{foodID = 1, networkID = "
      "9}},"
      " rewardData = {rewardItemInfos = {{rewardID = 3, rewardGuid = 4}}}}");
  EXPECT_TRUE(monster.IsValid());
  EXPECT_EQ(monster.bonusInfo.hpBonus, LFloat::half);
  EXPECT_EQ(monster.rewardData.rewardItemInfos.at(0).rewardGuid, 4);
  EXPECT_TRUE(monster.foodSpawnInfos.at(0).IsValid());
  // Reading again into the same spawn record keeps lists the new table doesn't name.
  // PlayerDropFood below behaves the other way and empties its list.
  monster.From(TableRow(Table("{monsterID = 1}")));
  EXPECT_THAT(monster.effects, ElementsAre("Haste")) << "stays when the answer doesn't name it";

  PlayerDropFood drop;
  drop.From(TableRow(Table("{playerID = 1, foodInfos = {{foodID = 1}, {foodID = 2}}}")));
  EXPECT_EQ(drop.foodInfos.size(), 2u);
  drop.From(TableRow(Table("{playerID = 1}")));
  EXPECT_THAT(drop.foodInfos, IsEmpty());
}

TEST(CharacterEnhancement, AddsUpAndScalesTowardZero) {
  CharacterEnhancement a, b;
  a.attackEnh = LFloat::FromRaw(3);
  a.recoverAmmoEnh = LFloat::FromRaw(-3);
  b.Merge(a);
  b.Merge(a);
  b.Subtract(a);
  EXPECT_EQ(b, a);
  // Half of raw 3 is 1.5 and becomes 1, half of -3 becomes -1: the fraction is cut toward zero on
  // both sides.
  b.Multiply(LFloat::half);
  EXPECT_EQ(b.attackEnh, LFloat::FromRaw(1));
  EXPECT_EQ(b.recoverAmmoEnh, LFloat::FromRaw(-1));

  const auto array = a.ToArray();
  EXPECT_EQ(array[13], LFloat::FromRaw(-3));
  b.FromArray(array);
  EXPECT_EQ(b, a);
  const engine::LogCapture log;
  // Twelve values are too few, as index 13 is in use. The call must log and leave b as it was
  // instead of filling a part of it.
  b.FromArray(std::span(array).first(12));
  EXPECT_EQ(b, a);
  EXPECT_TRUE(log.Contains("Given data is not valid to set character enhancement!"));
}

TEST(ParabolaInfo, LandsAtTheHeightWhereItBegan) {
  ParabolaInfo flight;
  EXPECT_FALSE(flight.IsVaild());
  flight.moveRange = LFloat(10);
  flight.totalMoveTime = LFloat::two;
  // An aim of zero still gives a fifth of the total time of 2, which is 0.4. An aim of two gives
  // the full time.
  EXPECT_EQ(flight.CalculMoveTime(LFloat::zero), LFloat::FromRaw(4000)) << "the least aim";
  const LFloat time = flight.CalculMoveTime(LFloat::two);
  EXPECT_EQ(time, LFloat::two);
  // The speeds are read after CalculMoveTime. A range of 10 in a time of 2 needs a vCos near 5,
  // and rise less fall must cancel out on landing. The tolerance absorbs fixed-point rounding.
  EXPECT_NEAR((flight.vCos * time).ToFloat(), 10, 0.01);
  EXPECT_NEAR((flight.vSin * time - flight.gravity * time * time / LFloat::two).ToFloat(), 0, 0.01);
}

TEST(BattleTypes, FlagsAndLayers) {
  EXPECT_EQ(AttackTypeConverter::ToFlag(AttackType::SecretAttack), AttackFlag::SecretAttack);
  // A value outside the enum falls back to the normal attack.
  EXPECT_EQ(AttackTypeConverter::From(7), AttackType::NormalAttack);
  EXPECT_EQ(WeaponTypeConverter::ToFlag(WeaponType::Bow), 262144);
  // INT32_MIN is bit 31 alone, so None still has a flag of its own, apart from the bit of every
  // real weapon such as Bow's bit 18.
  EXPECT_EQ(WeaponTypeConverter::ToFlag(WeaponType::None), INT32_MIN);
  // These sums pin the bits of combined flags; 5376, for example, is 4096 + 1024 + 256. Moving a
  // single flag shows up here.
  EXPECT_EQ(static_cast<int32_t>(Flags::ChangeStatus), 17663);
  EXPECT_EQ(static_cast<int32_t>(Flags::WeaponType), 1776);
  EXPECT_EQ(static_cast<int32_t>(Flags::SelfStates), 18160);
  EXPECT_EQ(static_cast<int32_t>(Flags::BuffType), 5376);
  // Only the low five bits of a layer count, and 33 leaves 1.
  EXPECT_EQ(GameLayer::MB(33), GameLayer::MB(1));
  EXPECT_EQ(PoolKey::MakePoolName(PoolKey::MONSTER), "MonsterPool");
}

}  // namespace
}  // namespace battle

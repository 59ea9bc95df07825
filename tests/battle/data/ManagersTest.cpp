/*
 * Loads small tables, written as Lua text, into the static data managers and checks what their
 * lookups return, log and keep between calls. The skill tests start from rows loaded by their
 * fixture's constructor, while the others fill what they need themselves. Because the managers are
 * static, a second Init call in a test adds to the rows already there, and an answer kept by one
 * lookup is seen by the next. Several tests count captured errors, so an extra complaint during
 * loading changes their result.
 */
#include "battle/data/ScriptDataManagers.h"
#include "digest/SampleContent.h"
#include "tests/battle/data/TablesTest.h"

namespace battle {
namespace {

using engine::ScriptTable;
using engine::Value;
using testing::ElementsAre;

// Three skills with four level rows: skill 1 has levels 1 and 2, skills 2 and 3 only level 1. Only
// skill 1 at level 1 has a cost, efficiencies and effects.
class SkillTablesTest : public TablesTest {
 protected:
  SkillTablesTest() {
    // State names and masks stand only in these rows. A lookup of level data must bring them
    // along, which is how the first test gets a skillMask of 4.
    SkillDataManager::InitBasicData(
        Table("{{skillID = 1, stateName = 'Cut', skillMask = 4}, {skillID = 2, stateName = 'Stab'},"
              " {skillID = 3, stateName = 'Roll'}}"));
    SkillDataManager::InitInitiativeData(
        Table("{{skillID = 1, level = 1, spRequirement = 5, efficiencies = {10000}, effectIDs = '1'},"
              " {skillID = 1, level = 2}, {skillID = 2, level = 1}, {skillID = 3, level = 1}}"));
    // Must stay the 8 under which the player tests fill the skill cache, and which the expected
    // "player:8" message names.
    player.playerID = 8;
    player.luaData = Table("{}");
  }
  PlayerData player;
  SkillInitiativeData data;
};

TEST_F(SkillTablesTest, TheFirstRowOfAKeyStays) {
  // Loading merges row by row. The row for level 1 meets an existing key and is logged and
  // dropped, so spRequirement stays 5 and not 9, while level 3 is new and gets in.
  SkillDataManager::InitInitiativeData(
      Table("{{skillID = 1, level = 1, spRequirement = 9}, {skillID = 1, level = 3}}"));
  EXPECT_TRUE(log.Contains("Duplicated skill initiative data. skillID = 1, level = 1"));
  ASSERT_TRUE(SkillDataManager::GetSkillInitiativeData(1, 1, data));
  EXPECT_EQ(data.spRequirement, 5);
  EXPECT_EQ(data.skillMask, 4) << "from the basic data";
  // Callers change the record they were given, as CorrectSkillDataByMode does, so emptying this
  // list must leave the single efficiency of the stored row alone.
  data.efficiencies.clear();
  EXPECT_EQ(SkillDataManager::FindSkillInitiativeData(1, 1)->efficiencies.size(), 1u) << "a copy of its own";
  EXPECT_TRUE(SkillDataManager::GetSkillInitiativeData(1, 3, data));

  // The 5 is no table and makes the load throw, but nothing is rolled back: the row for skill 7
  // before it has already been stored.
  EXPECT_THROW(SkillDataManager::InitInitiativeData(Table("{{skillID = 7, level = 1}, 5}")),
               engine::ConversionError);
  EXPECT_TRUE(SkillDataManager::FindSkillInitiativeData(7, 1));
}

TEST_F(SkillTablesTest, APlayersSkillsByPlaceStateAndId) {
  // Places in attackIDs and runAttackIDs count from 1, places in skillIDs from 0. Attack 1 is thus
  // skill 2, while equipped place 0 is skill 3. Skill 99 has no basic row and is only logged.
  SkillDataManager::InitPlayerSkillCache(
      8,
      Table("{skillIDs = {{skillID = 3, level = 1}, {skillID = 99}},"
            " attackIDs = {{skillID = 2, level = 1, isAttack = 1}, {skillID = 1, level = 2, isAttack = 1}},"
            " runAttackIDs = {{skillID = 1, level = 1, isRunAttack = 1}}}"));
  EXPECT_TRUE(log.Contains("no SkillBasicData skillID: 99"));
  // The lookup passed as argument runs before the body, so data already holds its answer. A failed
  // lookup gives (0, 0), or else the record of the previous lookup could pass for a hit.
  const auto skill = [this](bool found) {
    return found ? std::pair(data.skillID, data.level) : std::pair(0, 0);
  };
  using S = SkillDataManager;
  EXPECT_EQ(skill(S::GetAttackSkillData(1, player, data, true)), std::pair(2, 1));
  // Skill 1 is named at level 2 among the attacks and then at level 1 among the running attacks. A
  // skill has one level per player, so the attack gives level 1 too.
  EXPECT_EQ(skill(S::GetAttackSkillData(2, player, data, true)), std::pair(1, 1)) << "the later level counts";
  EXPECT_EQ(skill(S::GetRunAttackSkillData(1, player, data, true)), std::pair(1, 1));
  EXPECT_EQ(skill(S::GetEquippedSkillData(0, player, data, true)), std::pair(3, 1));
  EXPECT_EQ(skill(S::GetSkillInitiativeData("Stab", player, data)), std::pair(2, 1));
  EXPECT_EQ(S::GetSkillBasicData("Stab", player)->skillID, 2);

  // A refresh replaces the lists the table names and keeps the others, so the running attack
  // survives. The reset below starts from nothing, and the same empty answer then loses it.
  S::RefreshPlayerSkillCache(8, Table("{skillIDs = {{skillID = 2, level = 1}}}"));
  EXPECT_EQ(skill(S::GetEquippedSkillData(0, player, data, true)), std::pair(2, 1));
  EXPECT_TRUE(S::GetRunAttackSkillData(1, player, data, true));
  S::ResetPlayerSkillCache(8, Table("{}"));
  EXPECT_FALSE(S::GetRunAttackSkillData(1, player, data, true));
  // With the cache reset, skill 1 has no learned level, and the lookup by id falls back to level
  // 1.
  EXPECT_TRUE(S::GetSkillInitiativeData(1, player, data)) << "at level 1 without having learned it";
}

TEST_F(SkillTablesTest, WhatIsMissingIsLoggedOnce) {
  // The second round shows that a repeated miss stays quiet. The attack and the state name give
  // one error each, the lookup at level 0 gives none, which makes two.
  for (int i = 0; i < 2; ++i) {
    EXPECT_FALSE(SkillDataManager::GetAttackSkillData(5, player, data, true));
    EXPECT_FALSE(SkillDataManager::GetSkillInitiativeData("Jump", player, data));
    EXPECT_FALSE(SkillDataManager::GetSkillInitiativeData(1, 0, data));
  }
  EXPECT_EQ(Errors(), 2u);
  EXPECT_TRUE(log.Contains("GetAttackSkillData attackIndex:5 no attackinfo, call programer"));
  EXPECT_TRUE(log.Contains(
      "player:8 GetSkillID skillStateName:Jump no skillID. you can write in attackInfo(skillID)"));
  // Unlike level 0, a level above those in the table is reported, with id and level in the
  // message.
  EXPECT_FALSE(SkillDataManager::GetSkillInitiativeData(1, 9, data));
  EXPECT_TRUE(log.Contains("Cannot find skill initialive data for [1-9]"));
}

TEST_F(SkillTablesTest, MonstersFindTheirSkillByState) {
  MonsterData monster;
  // Skill 77 has no row and is passed over, skill 2 has another state, so "Cut" ends at skill 1.
  // "Roll" exists as skill 3, but this monster doesn't carry it.
  monster.skillIDs = {77, 2, 1};
  ASSERT_TRUE(SkillDataManager::GetMonsterSkillData("Cut", monster, data));
  EXPECT_EQ(data.skillID, 1);
  EXPECT_FALSE(SkillDataManager::GetMonsterSkillData("Roll", monster, data));
}

TEST_F(SkillTablesTest, ScriptsAreAskedOnce) {
  // The dodge function clears the player cache while the manager waits for its answer. The lookup
  // must survive this and still keep the answer afterwards.
  engine::LuaState::current->DoString(R"(
    asked = 0
    SkillDataManager.getSkillMode = function(id, player)
      asked = asked + 1
      return id == 1 and {spRequirementBonus = -0.5, efficiencyBonus = 0.5, effectIDs = "7;8"} or nil
    end
    SkillDataManager.getDodgeSkillInfo = function(kind, player)
      asked = asked + 1
      SkillDataManager.ClearPlayerSkillCache()
      return kind == 0 and {skillID = 3, level = 1} or nil
    end
    SkillDataManager.getBuffTimeBonus = function(buff, player) return 2500 end)",
                                      "test");
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(SkillDataManager::GetDodgeSkillData(0, player, data));
  }
  for (int i = 0; i < 2; ++i) {
    // The correction works in place, so each round fetches a fresh record; otherwise the bonuses
    // would add up. A cost of 5 less half is 2.5 and ends as 3, raw efficiency 10000 grows to
    // 15000, and the effect ids are replaced.
    ASSERT_TRUE(SkillDataManager::GetSkillInitiativeData(1, 1, data));
    SkillDataManager::CorrectSkillDataByMode(data, player);
    EXPECT_EQ(data.spRequirement, 3);
    EXPECT_THAT(data.efficiencies, ElementsAre(LFloat::FromRaw(15000)));
    EXPECT_THAT(data.effectIDs, ElementsAre(7, 8));
  }
  // One question for the mode and one for the dodge over both rounds; without kept answers it
  // would be four.
  EXPECT_EQ(engine::LuaState::current->Get("asked").ToInt32(), 2);
  EXPECT_EQ(SkillDataManager::GetBuffTimeBonus("Slow", player), LFloat::FromRaw(2500));
  EXPECT_FALSE(SkillDataManager::TestBuffImmune("Slow", player)) << "nobody answers";
}

class DataManagersTest : public TablesTest {};

TEST_F(DataManagersTest, AMonstersRecordFollowsTheLevel) {
  using M = MonsterDataManager;
  M::InitMonsterBaseFXConfigs(Table("{{configID = 'a', bone = 'Head'}}"));
  M::InitMonsterBuffImmune(Table("{{buffImmuneID = 1, buffs = 'Slow;;Stun'}}"));
  // 'b' has no effect config and is left out of baseFXs without an error, so only 'a' is found
  // below.
  M::InitMonsterData(Table("{{monsterID = 1, tag = 'A', buffImmuneID = 1, baseFXConfigs = 'b;a'}}"));
  // The digits after "level" give the level, so levelUp is an error. The fraction of 100.9 is cut
  // off, not rounded.
  M::InitMonsterDataHP(Table("{{tag = 'A', level1 = 100.9, level2 = 150, levelUp = 3}}"));
  // Here the later row of a tag wins, 1600 over 1500, contrary to the skill tables, where the
  // first one stays.
  M::InitMonsterDatCritResist(Table("{{tag = 'A', level2 = 1500}, {tag = 'A', level2 = 1600}}"));
  EXPECT_EQ(Errors(), 1u) << "of the column that names no level";

  M::InitMonsterDataAttack(Table("{{tag = 'A', level1 = '', level2 = 30, level3 = ''}}"));
  EXPECT_EQ(Errors(), 1u) << "an empty cell makes no level";

  const MonsterData* const monster = M::GetMonsterData(1, 1);
  ASSERT_TRUE(monster);
  EXPECT_EQ(monster->basicHP, 100);
  EXPECT_EQ(monster->maxSP, 100);
  EXPECT_THAT(*monster->immnueBuffs, ElementsAre("Slow", "Stun"));
  EXPECT_THAT(monster->baseFXs, ElementsAre(M::GetMonsterBaseFXConfig("a")));
  // There is one record per monster, rewritten for the level asked last. The pointer fetched for
  // level 1 now shows the 150 of level 2, so nobody may hold it across lookups and expect the old
  // level.
  EXPECT_EQ(M::GetMonsterData(1, 2), monster);
  EXPECT_EQ(monster->basicHP, 150);
  EXPECT_EQ(monster->basicCritResist, LFloat::FromRaw(1600));

  EXPECT_FALSE(M::GetMonsterData(1, 3));
  EXPECT_TRUE(log.Contains("No attr config for monster: [tag = A, level = 3]"));
  EXPECT_FALSE(M::GetMonsterData(2, 1));
  EXPECT_TRUE(log.Contains("No data config for monsterID: [2]"));
}

TEST_F(DataManagersTest, StatusEffectsShareTheirRows) {
  using S = StatusEffectDataManager;
  S::Init(Table(
      "{{name = 'Burn', level = 1, time = 1}, {name = 'Burn', level = 2}, {name = 'Burn', level = 1}}"));
  EXPECT_TRUE(log.Contains("Duplicated status effect data. name = Burn, level = 1"));
  StatusEffectData* const burn = S::GetStatusEffectData("Burn", 1);
  ASSERT_TRUE(burn);
  // Each lookup hands out the shared row with assistData reset. What a caller writes there lasts
  // only until the next lookup of the same name and level.
  burn->assistData.buffType = BuffType::FoodBuff;
  EXPECT_EQ(S::GetStatusEffectData("Burn", 1), burn);
  EXPECT_EQ(burn->assistData.buffType, BuffType::None);
  EXPECT_FALSE(S::GetStatusEffectData("", 1));

  S::InitEffectStateBuff(Table(
      "{{effectName = 'a', affectPuppets = {3, 5}}, {effectName = 'b', affectProjectiles = {'Arrow'}}}"));
  // The three lookups gather in one vector. Puppets 4 and 5 together add one rule, and the
  // projectile's rule follows it.
  S::Rules rules;
  S::GetEffectForStateDatasByPuppetID(4, rules);
  S::GetEffectForStateDatasByPuppetID(5, rules);
  S::GetEffectForStateDatasByProjectileName("Arrow", rules);
  ASSERT_EQ(rules.size(), 2u);
  EXPECT_EQ(rules[0]->effectName + rules[1]->effectName, "ab");
}

TEST_F(DataManagersTest, WeaponsFoodAndProperties) {
  WeaponDataManager::InitWeaponDataMap(Table(
      "{{weaponID = 2, weaponType = 1}, {weaponID = 1, weaponType = 1}, {weaponID = 3, weaponType = 2}}"));
  // The ammo row of weapon 9 creates no weapon: the count below stays at 3. Weapons of one type
  // come in table order, 2 before 1, not sorted by id.
  WeaponDataManager::InitWeaponAmmoDataMap(Table("{{weaponID = 1, ammo = 6}, {weaponID = 9, ammo = 6}}"));
  EXPECT_EQ(WeaponDataManager::GetWeaponData(1)->ammo, 6);
  const auto* const second = WeaponDataManager::GetWeaponData(2);
  EXPECT_THAT(WeaponDataManager::GetAllWeaponByType(EWeaponType::Weapon),
              ElementsAre(second, WeaponDataManager::GetWeaponData(1)));
  EXPECT_EQ(WeaponDataManager::GetAllWeapons().size(), 3u);

  PropertyDataManager::InitPropertyData(Table("{{property = 1, upToProperty = 2}}"));
  EXPECT_TRUE(PropertyDataManager::IsPropertyUpTo(1, 2));
  EXPECT_FALSE(PropertyDataManager::IsPropertyDownTo(1, 0));
  EXPECT_FALSE(NpcDataManager::GetNpcData(4));
  EXPECT_TRUE(log.Contains("No npc data match with npcID: [4]"));
}

TEST_F(DataManagersTest, ScriptsKeepTablesAndAnswerForTexts) {
  std::string text = "none";
  const UIDataManager::TextCallback take([&text](std::string answer) { text = answer; });
  // With no script function set, the callback is still called, with an empty text, so whoever
  // waits for it isn't left hanging.
  UIDataManager::GetNPCText("hello", take);
  EXPECT_EQ(text, "");
  engine::LuaState::current->DoString(
      "UIDataManager.getNPCText = function(id, done) UIDataManager.OnNPCTextCallback(done, id .. '!') end",
      "test");
  UIDataManager::GetNPCText("hello", take);
  EXPECT_EQ(text, "hello!");
  // This static holds a function of the test's own script runtime, so it is let go before the
  // fixture ends.
  UIDataManager::getNPCText = {};

  const ScriptTable table = Table("{}");
  DataManager::SetRecord("a", table);
  DataManager::SetRecord("", table);
  DataManager::SetRecordArray("b", {});
  EXPECT_TRUE(log.Contains("try to set a null record \"b\""));
  EXPECT_EQ(DataManager::GetRecord("a"), table);
  EXPECT_FALSE(DataManager::GetRecord(""));
  DataManager::RemoveRecord("a");
  EXPECT_FALSE(DataManager::GetRecord("a"));
  DataManager::ClearAll();
}

// The sample's script reads all of the sample's tables, with nothing to complain about.
TEST_F(DataManagersTest, ARowWithoutAReadableKeyIsLeftOut) {
  // An unreadable key drops the whole row instead of filing it under 0. An unreadable heroID costs
  // only that field, so monster 2 stays. Each gives one error.
  MonsterDataManager::InitMonsterData(
      Table("{{monsterID = 'one', prefab = 'A'}, {monsterID = 2, prefab = 'B', heroID = 'x'}}"));
  EXPECT_EQ(Errors(), 2u);
  EXPECT_FALSE(MonsterDataManager::GetMonsterPrefab(0));
  EXPECT_EQ(*MonsterDataManager::GetMonsterPrefab(2), "B");
}

TEST_F(DataManagersTest, TheSampleFillsEveryTable) {
  digest::LoadSampleTables();
  EXPECT_EQ(Errors(), 0u) << (log.Lines().empty() ? "" : log.Lines().front().text);
  SkillInitiativeData skill;
  ASSERT_TRUE(SkillDataManager::GetSkillInitiativeData(201, 2, skill));
  EXPECT_EQ(skill.efficiencies.size(), skill.effectIDs.size());
  EXPECT_EQ(skill.stateName, "Whirlwind");
  EXPECT_EQ(MonsterDataManager::GetMonsterData(2, 3)->baseFXs.size(), 1u);
  EXPECT_THAT(WeaponDataManager::GetWeaponData(2)->attackIDs, ElementsAre(102, 101));
  EXPECT_TRUE(PuppetDataManager::GetPuppetData(1) && NpcDataManager::GetNpcData(1));
}

}  // namespace
}  // namespace battle

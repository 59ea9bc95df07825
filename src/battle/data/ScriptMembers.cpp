// The members of the tables' records and managers that scripts can access.
#include "battle/data/DataTypes.h"
#include "battle/data/DialogueManager.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/ScriptDataManagers.h"
#include "battle/data/SkillDataManager.h"
#include "battle/data/SpawnInfo.h"
#include "battle/data/StatusEffectDataManager.h"
#include "script_slots/AddCallable.h"

namespace battle {

using engine::TypeBuilder;

namespace {

// Scripts see the fields of `enhancement` as members of StatusEffectData.
template <LFloat CharacterEnhancement::*... kParts>
void DescribeEnhancement(TypeBuilder<StatusEffectData>& type) {
  (type.Property(
       std::string(engine::detail::MemberName<kParts>()),
       [](StatusEffectData& self) { return self.enhancement.*kParts; },
       [](StatusEffectData& self, const LFloat& value) { self.enhancement.*kParts = value; }),
   ...);
}

}  // namespace

// `Constructor<>()` lets scripts make such a record without arguments. Records described without
// it, such as SkillBasicData, offer scripts just their members.
void DescribeType(TypeBuilder<StatusEffectInfo>& type) {
  using Self = StatusEffectInfo;
  type.Constructor<>().Properties<&Self::startFrame, &Self::autoRemove, &Self::effectName>();
}

void DescribeType(TypeBuilder<StatusEffectBonusEffect>& type) {
  using Self = StatusEffectBonusEffect;
  type.Constructor<>()
      .Properties<&Self::statusEffectName, &Self::bonusEfficiency, &Self::bonusEffectID, &Self::autoRemove>();
}

void DescribeType(TypeBuilder<AttackBoxBuffInfo>& type) {
  type.Constructor<>().Properties<&AttackBoxBuffInfo::targetType, &AttackBoxBuffInfo::effectName>();
}

void DescribeType(TypeBuilder<BuffTimeBonus>& type) {
  type.Constructor<>().Properties<&BuffTimeBonus::buffName, &BuffTimeBonus::timeBonus>();
}

void DescribeType(TypeBuilder<TimeBonusBuffData>& type) {
  // Register as "StatusEffectData.TimeBonusBuffData": in stored content the plain name belongs to
  // ExtraBuffTimeBonusLogic::TimeBonus.
  type.In("StatusEffectData").Constructor<>();
  type.Properties<&TimeBonusBuffData::buffName, &TimeBonusBuffData::bonus>();
}

// Has no constructor here. Scripts reach it through the `assistData` property of StatusEffectData.
void DescribeType(TypeBuilder<BuffAssistData>& type) {
  type.Properties<&BuffAssistData::buffType>().Methods<&BuffAssistData::Reset>();
}

// Scripts make one of these and pass it to the look-ups of SkillDataManager, which take it by
// reference. That is why it has a constructor, while the records that those look-ups return have
// none.
void DescribeType(TypeBuilder<SkillInitiativeData>& type) {
  using Self = SkillInitiativeData;
  type.Constructor<>();
  type.Properties<&Self::skillID, &Self::level, &Self::toSkillID, &Self::attackRangeType,
                  &Self::storageCanBreak, &Self::attackRangeValue, &Self::storagePowerType,
                  &Self::indicatorBreakAttack, &Self::spRequirement, &Self::maxStoreTimes,
                  &Self::maxStoreMultiple, &Self::cdTime, &Self::critRatio, &Self::attackDistance,
                  &Self::lockTargetDistance, &Self::alertDistance>();
  // The calls of Properties add to the same type, so the split into three groups has no meaning
  // for scripts.
  type.Properties<&Self::tpDamages, &Self::buffDamages, &Self::efficiencies, &Self::effectIDs,
                  &Self::projectileBuffDamages, &Self::projectileTPDamages, &Self::projectileEfficiencies,
                  &Self::projectileEffectIDs, &Self::forbiddenStages, &Self::statusEffects,
                  &Self::statusEffectBonusEffects, &Self::statusEffectAgainstBonusEffects,
                  &Self::attackBoxBuffInfo>();
  type.Properties<&Self::stateName, &Self::skillMask, &Self::forceCast, &Self::cdAdjustable,
                  &Self::addFuryImmediately, &Self::autoLockTarget, &Self::ammoCost>();
  // IsValid is a method in C++ but a property for scripts, which read it without a call.
  // MonsterSpawnInfo offers its IsValid as a method instead.
  type.Property("IsValid", &Self::IsValid).Methods<&Self::CopyFrom, &Self::Reset>();
}

void DescribeType(TypeBuilder<SkillBasicData>& type) {
  using Self = SkillBasicData;
  type.Properties<&Self::skillID, &Self::attackID, &Self::stateName, &Self::skillMask, &Self::attackType,
                  &Self::attackSkillType, &Self::forceCast, &Self::cdAdjustable, &Self::dialogueTexts>();
}

void DescribeType(TypeBuilder<SkillPassiveData>& type) {
  using Self = SkillPassiveData;
  type.Properties<&Self::skillID, &Self::level, &Self::statusEffects>();
}

void DescribeType(TypeBuilder<SkillPassiveData::EffectInfo>& type) {
  using Self = SkillPassiveData::EffectInfo;
  type.Properties<&Self::effectName, &Self::level>();
}

void DescribeType(TypeBuilder<AttackEffectItem>& type) {
  using Self = AttackEffectItem;
  type.Properties<&Self::id, &Self::turnAround, &Self::attackFlinch, &Self::attackFlinchTime,
                  &Self::statusEffectName, &Self::statusEffectTime, &Self::statusEffectLevel,
                  &Self::statusEffectProbability, &Self::statusEffectProbabilityAtBack,
                  &Self::applyStatusEffectByDir, &Self::backDamageBonus, &Self::nextStateName,
                  &Self::deadStateName>();
}

// The nested DistanceInfo needs a description and a registration of its own; describing
// SkillAIData doesn't cover it.
void DescribeType(TypeBuilder<SkillAIData>& type) {
  using Self = SkillAIData;
  type.Properties<&Self::skillID, &Self::shapType, &Self::needTarget, &Self::minDistance, &Self::maxDistance,
                  &Self::checkHP, &Self::hpLessThan, &Self::noBuffs, &Self::distanceByStrategyLevels>();
}

void DescribeType(TypeBuilder<SkillAIData::DistanceInfo>& type) {
  type.Properties<&SkillAIData::DistanceInfo::min, &SkillAIData::DistanceInfo::max>();
}

// Described apart from MonsterData, which names it as its base. Scripts read `basicHP` and the
// others from a MonsterData as if they were its own members.
void DescribeType(TypeBuilder<MonsterAttrData>& type) {
  using Self = MonsterAttrData;
  type.Properties<&Self::basicArmor, &Self::basicHP, &Self::basicAttack, &Self::basicDefence,
                  &Self::basicCrit, &Self::basicCritResist>();
}

void DescribeType(TypeBuilder<MonsterData>& type) {
  using Self = MonsterData;
  type.Base<MonsterAttrData>()
      .Properties<&Self::monsterID, &Self::tag, &Self::prefab, &Self::heroID, &Self::heroMoveSpeed,
                  &Self::gender, &Self::name, &Self::fxClass, &Self::armorRecoveryTime, &Self::bossValue,
                  &Self::buffResistID, &Self::buffImmuneID, &Self::description, &Self::icon, &Self::skillIDs,
                  &Self::race, &Self::weight, &Self::maxSP, &Self::fxScale, &Self::baseFXs,
                  &Self::buffTimeBonuses>();
  // The member can be null, so it takes a getter of its own: scripts get the list it points to, or
  // an empty value. There is no setter, so scripts can't replace the list through this property.
  type.Property("immnueBuffs", [](Self& self) {
    return self.immnueBuffs ? engine::Value::Of(*self.immnueBuffs) : engine::Value();
  });
}

// Covers all fields of the struct. A new column for monster skills takes three steps: a field in
// the struct, a read in MonsterSkillData::From and an entry here. Without the last one the value
// is loaded but scripts can't see it.
void DescribeType(TypeBuilder<MonsterSkillData>& type) {
  using Self = MonsterSkillData;
  type.Properties<&Self::monsterID, &Self::stateName, &Self::hitBlood, &Self::hitBloodHPRatio,
                  &Self::attackType, &Self::attackSkillType, &Self::efficiencies, &Self::effectIDs,
                  &Self::tpDamages, &Self::projectileTPDamages, &Self::buffDamages, &Self::attackBoxBuffInfo,
                  &Self::projectileBuffDamages, &Self::projectileEfficiencies, &Self::projectileEffectIDs,
                  &Self::statusEffects, &Self::statusEffectBonusEffects,
                  &Self::statusEffectAgainstBonusEffects>();
}

void DescribeType(TypeBuilder<MonsterHeroCorrectionData>& type) {
  using Self = MonsterHeroCorrectionData;
  type.Properties<&Self::heroID, &Self::hpFactor, &Self::attackFactor>();
}

void DescribeType(TypeBuilder<BaseFXConfig>& type) {
  using Self = BaseFXConfig;
  // `bindType` is a stored value that BaseFXConfig::From derives from `bone`. It isn't worked out
  // again when it is read.
  type.Properties<&Self::configID, &Self::fxName, &Self::bone, &Self::grounded, &Self::bindType>();
}

void DescribeType(TypeBuilder<StatusEffectData>& type) {
  using Self = StatusEffectData;
  type.Properties<&Self::name, &Self::level, &Self::specifiedLevelBuff, &Self::weaponType, &Self::time,
                  &Self::logicCooldownTime, &Self::triggerRatio, &Self::maxTriggerTimes, &Self::changeHP,
                  &Self::changeXP, &Self::changeGold, &Self::changeSP, &Self::changeTP,
                  &Self::damageCounteraction, &Self::minHP, &Self::attrConValueHP, &Self::attrConValueSP,
                  &Self::attrConValueTP, &Self::attrActValueHP, &Self::attrActValueSP, &Self::attrActValueTP,
                  &Self::creatrueID, &Self::continueTime, &Self::extraImmnueBuffs, &Self::puppetIDs,
                  &Self::buffDamages, &Self::followTargetCoefficient, &Self::followRatio,
                  &Self::duoAmmoCoefficient, &Self::showForEnemy, &Self::extraBuffTimeBonus,
                  &Self::assistData>();
  using Parts = CharacterEnhancement;
  // Adds one property for each listed part, named after the C++ member, so scripts write
  // `data.attackEnh` and not `data.enhancement.attackEnh`. Renaming a member of
  // CharacterEnhancement therefore renames the property as well, and a new part stays hidden from
  // scripts until it is added to this list.
  DescribeEnhancement<&Parts::attackValueEnh, &Parts::attackEnh, &Parts::defenceValueEnh, &Parts::defenceEnh,
                      &Parts::attackSpeedEnh, &Parts::damResistEnh, &Parts::foodExpEnh, &Parts::moveSpeedEnh,
                      &Parts::foodAutoPickRadiusEnh, &Parts::skillCDRecEnh, &Parts::healCoefficientEnh,
                      &Parts::addHPCoefficientEnh, &Parts::addXPCoefficientEnh, &Parts::recoverAmmoEnh>(type);
}

void DescribeType(TypeBuilder<StatusEffectShowData>& type) {
  using Self = StatusEffectShowData;
  type.Properties<&Self::name, &Self::showName, &Self::icon, &Self::headFX, &Self::buffTagIcon,
                  &Self::hudFontSize, &Self::visOnBattleCharInfo, &Self::visOnHeadInfo, &Self::visOnHud,
                  &Self::visOnBuffTag, &Self::damageStatus, &Self::hudName, &Self::hudIcon,
                  &Self::hudIconName>();
}

void DescribeType(TypeBuilder<StageRandomEffectData>& type) {
  using Self = StageRandomEffectData;
  type.Properties<&Self::name, &Self::level, &Self::targetType, &Self::isLoop, &Self::interval,
                  &Self::awayThreshold>();
}

void DescribeType(TypeBuilder<BuffForEffectStateData>& type) {
  using Self = BuffForEffectStateData;
  type.Properties<&Self::requiredBuff, &Self::targetType, &Self::effectName, &Self::effectLevel,
                  &Self::affectPuppets, &Self::affectProjectiles>();
}

void DescribeType(TypeBuilder<EquipObjData>& type) {
  using Self = EquipObjData;
  type.Properties<&Self::prefab, &Self::aiName, &Self::name>();
}

void DescribeType(TypeBuilder<WeaponAmmoData>& type) {
  using Self = WeaponAmmoData;
  type.Properties<&Self::weaponID, &Self::ammo, &Self::ammoPerFloatingGrid, &Self::ammoRecoverInterval,
                  &Self::hideOnNoAmmo, &Self::recoverAmmoType, &Self::recoverIntervalTime,
                  &Self::recoverWaitTime>();
}

// A weapon has two bases, so scripts find `prefab` and `name` from EquipObjData and `ammo` from
// WeaponAmmoData on the same object. Only what WeaponData itself adds is listed.
void DescribeType(TypeBuilder<WeaponData>& type) {
  using Self = WeaponData;
  type.Base<EquipObjData>()
      .Base<WeaponAmmoData>()
      .Properties<&Self::addEXP, &Self::cdTime, &Self::dropPrefab, &Self::weaponType, &Self::weaponRuneType,
                  &Self::pickRadius, &Self::runeCDTime, &Self::attackIDs, &Self::effectIDs>();
}

void DescribeType(TypeBuilder<ScrollData>& type) {
  type.Base<EquipObjData>().Properties<&ScrollData::scrollID, &ScrollData::mountID>();
}

// Food has no base here, so `prefab` is listed directly, unlike with weapons and scrolls.
void DescribeType(TypeBuilder<FoodData>& type) {
  using Self = FoodData;
  type.Properties<&Self::foodID, &Self::addEXP, &Self::prefab, &Self::foodType, &Self::runeType,
                  &Self::foodPickRadius, &Self::runeCDTime, &Self::effectIDs>();
}

void DescribeType(TypeBuilder<PuppetData>& type) {
  using Self = PuppetData;
  type.Properties<&Self::puppetID, &Self::puppetType, &Self::prefab, &Self::name, &Self::hpOfOwner,
                  &Self::attackOfOwner, &Self::weight>();
}

void DescribeType(TypeBuilder<FoodSpawnInfo>& type) {
  type.Copied().Constructor<>().Properties<&FoodSpawnInfo::foodID, &FoodSpawnInfo::networkID>();
}

void DescribeType(TypeBuilder<WeaponSpawnInfo>& type) {
  type.Copied().Constructor<>().Properties<&WeaponSpawnInfo::weaponID, &WeaponSpawnInfo::networkID>();
}

void DescribeType(TypeBuilder<RewardItemInfo>& type) {
  type.Constructor<>().Properties<&RewardItemInfo::rewardID, &RewardItemInfo::rewardGuid>();
}

void DescribeType(TypeBuilder<RoomRewardData>& type) {
  type.Constructor<>().Properties<&RoomRewardData::rewardItemInfos>();
}

// Scripts can build the bonuses themselves. In C++ they can also be copied from a
// DifficultyBonusInfo by MonsterBonusInfo::From.
void DescribeType(TypeBuilder<MonsterBonusInfo>& type) {
  using Self = MonsterBonusInfo;
  type.Constructor<>().Properties<&Self::hpBonus, &Self::attBonus, &Self::defBonus, &Self::armorBonus>();
}

void DescribeType(TypeBuilder<MonsterSpawnInfo>& type) {
  using Self = MonsterSpawnInfo;
  type.Constructor<>()
      .Properties<&Self::monsterID, &Self::networkID, &Self::groupID, &Self::groupIndex, &Self::level,
                  &Self::strategyLevel, &Self::faction, &Self::isBoss, &Self::bonusInfo, &Self::rewardData,
                  &Self::effects, &Self::foodSpawnInfos, &Self::weaponSpawnInfos>();
  // The C++ method takes a TableRow, which scripts don't have, so the wrapper accepts their table
  // and builds the row from it. The row is a temporary and ends with the call.
  type.Methods<&Self::IsValid>().Method(
      "From", [](Self& self, engine::ScriptTable lt) { self.From(TableRow(std::move(lt))); });
}

void DescribeType(TypeBuilder<ItemData>& type) {
  type.Properties<&ItemData::itemID, &ItemData::name>();
}

void DescribeType(TypeBuilder<NpcData>& type) {
  type.Properties<&NpcData::npcID>();
}

void DescribeType(TypeBuilder<PropertyData>& type) {
  using Self = PropertyData;
  type.Properties<&Self::property, &Self::upToProperty, &Self::downToProperty>();
}

void MonsterDataManager::Describe(TypeBuilder<MonsterDataManager>& type) {
  using Self = MonsterDataManager;
  // Scripts decide the order of these calls, and one order matters: InitMonsterBaseFXConfigs has
  // to come before InitMonsterData. Reading a monster looks up its FX configs at once and drops
  // those that aren't there yet, without a second try later.
  type.StaticMethods<&InitMonsterBaseFXConfigs, &InitMonsterData, &InitMonsterBuffImmune,
                     &InitMonsterSkillData, &InitMonsterHeroCorrectData, &InitMonsterDataArmor,
                     &InitMonsterDataHP, &InitMonsterDataAttack, &InitMonsterDataDefence, &InitMonsterDatCrit,
                     &InitMonsterDatCritResist, &GetMonsterData, &GetMonsterSkillData,
                     &GetMonsterBaseFXConfig>();
  // The C++ function returns a pointer, null if there is no prefab to give. The wrapper turns it
  // into a string value or an empty value, so scripts never handle the pointer.
  type.StaticMethod("GetMonsterPrefab", [](int32_t monsterID) {
    const std::string* const prefab = GetMonsterPrefab(monsterID);
    return prefab ? engine::Value::Of(*prefab) : engine::Value();
  });
  // Follows the same pattern as GetMonsterPrefab, with a list: no list gives an empty value, which
  // scripts can tell from an empty list.
  type.StaticMethod("GetMonsterBaseFXs", [](int32_t monsterID) {
    const auto* const effects = GetMonsterBaseFXs(monsterID);
    return effects ? engine::Value::Of(*effects) : engine::Value();
  });
  type.StaticMethods<&GetMonsterHeroCorrectionData>();
  // These two properties and the two methods after them differ only in the case of their first
  // letter, so scripts must spell them exactly.
  type.StaticProperties<&Self::preloadMonsterPlayer, &Self::setupMonsterPlayer>();
  type.StaticMethods<&PreloadMonsterPlayer, &SetupMonsterPlayer>();
}

namespace {

using SkillUser = SkillDataManager::SkillUser;

// Finds the player or monster data behind a component through the `getUser` hook. A null character
// and an unset hook both give an empty SkillUser, so the callers below need just one check, on the
// pointer that they want.
SkillUser UserOf(engine::Component* character) {
  return character && SkillDataManager::getUser ? SkillDataManager::getUser(*character) : SkillUser();
}

// Null also for a character whose user has no player data, such as a monster. The data belongs to
// someone else; use the pointer within the call and don't keep it.
const PlayerData* PlayerOf(engine::Component* character) {
  return UserOf(character).player;
}

// The result of `ask` for the player `character`; empty if it is no player.
template <class Ask>
auto AskForPlayer(engine::Component* character, Ask&& ask) {
  const PlayerData* const player = PlayerOf(character);
  // The second `ask(*player)` stands inside decltype and is never run, so a null player isn't
  // dereferenced. The result type must have a default value: a bool gives false, a number 0 and a
  // pointer null. Scripts can't tell this default from a real answer with the same value.
  return player ? ask(*player) : decltype(ask(*player))();
}

}  // namespace

// Offers the look-ups to scripts, which know characters as components, while the C++ functions
// want PlayerData or MonsterData. The lambdas make that step. They also pick one overload where a
// C++ name has several, since a plain pointer to such a function would be ambiguous. Repeated
// names differ in their parameters.
void SkillDataManager::DescribeLookUps(TypeBuilder<SkillDataManager>& type) {
  using Character = engine::Component*;
  using Data = SkillInitiativeData&;
  type.StaticMethod("GetSkillID", [](const std::string& state, Character character) {
    return AskForPlayer(character, [&](const PlayerData& player) { return GetSkillID(state, player); });
  });
  // An ID is enough to find the data, so this form needs no character. The form with a state name
  // does, because the player's data takes part in the search.
  type.StaticMethod("GetSkillBasicData", [](int32_t skillID) { return GetSkillBasicData(skillID); });
  type.StaticMethod("GetSkillBasicData", [](const std::string& state, Character character) {
    return AskForPlayer(character,
                        [&](const PlayerData& player) { return GetSkillBasicData(state, player); });
  });
  type.StaticMethod("GetSkillAIData", [](int32_t skillID) { return GetSkillAIData(skillID); });
  type.StaticMethod("GetSkillAIData", [](const std::string& state, Character character) {
    return AskForPlayer(character, [&](const PlayerData& player) { return GetSkillAIData(state, player); });
  });
  type.StaticMethod("GetSkillPassiveData",
                    [](int32_t skillID, int32_t level) { return GetSkillPassiveData(skillID, level); });
  // Takes ID and level as one key: a SkillKey with `skillID` 7 and `level` 2 asks for the same as
  // the arguments 7 and 2 in the form above.
  type.StaticMethod("GetSkillPassiveData", [](const SkillKey& key) { return GetSkillPassiveData(key); });
  type.StaticMethods<&GetAttackEffectItem>();

  // `data` is a reference to the script's own record. The look-up gets that record to work on, and
  // the return value is a bool.
  type.StaticMethod("GetSkillInitiativeData", [](int32_t skillID, int32_t level, Data data) {
    return GetSkillInitiativeData(skillID, level, data);
  });
  // The character is accepted but not used, since the level is given. The call does the same as
  // the form without it.
  type.StaticMethod("GetSkillInitiativeData", [](int32_t skillID, int32_t level, Character, Data data) {
    return GetSkillInitiativeData(skillID, level, data);
  });
  // Without a level the character decides. Player data is tried first, then monster data. For a
  // monster just the skill ID is passed on. A character with neither gives false, and `data` isn't
  // touched.
  type.StaticMethod("GetSkillInitiativeData", [](int32_t skillID, Character character, Data data) {
    const SkillUser user = UserOf(character);
    return user.player    ? GetSkillInitiativeData(skillID, *user.player, data)
           : user.monster ? GetMonsterSkillData(skillID, data)
                          : false;
  });
  // Makes the same choice by state name. Here the monster's data is passed on as well, because a
  // state name alone doesn't say whose skill is meant.
  type.StaticMethod("GetSkillInitiativeData", [](const std::string& state, Character character, Data data) {
    const SkillUser user = UserOf(character);
    return user.player    ? GetSkillInitiativeData(state, *user.player, data)
           : user.monster ? GetMonsterSkillData(state, *user.monster, data)
                          : false;
  });
  type.StaticMethod("GetMonsterSkillData",
                    [](int32_t skillID, Data data) { return GetMonsterSkillData(skillID, data); });
  // Unlike GetSkillInitiativeData, this never falls back on player data: a character without
  // monster data gets false.
  type.StaticMethod("GetMonsterSkillData", [](const std::string& state, Character character, Data data) {
    const MonsterData* const monster = UserOf(character).monster;
    return monster && GetMonsterSkillData(state, *monster, data);
  });
  type.StaticMethod("GetAttackSkillData",
                    [](int32_t attackIndex, Character character, Data data, bool berror) {
                      const PlayerData* const player = PlayerOf(character);
                      // `berror` reaches the look-up only if there is a player. Without one the
                      // result is false at once, and the flag has no effect. GetRunAttackSkillData
                      // and GetEquippedSkillData work the same way.
                      return player && GetAttackSkillData(attackIndex, *player, data, berror);
                    });
  type.StaticMethod("GetRunAttackSkillData", [](int32_t index, Character character, Data data, bool berror) {
    const PlayerData* const player = PlayerOf(character);
    return player && GetRunAttackSkillData(index, *player, data, berror);
  });
  type.StaticMethod("GetEquippedSkillData",
                    [](int32_t slotIndex, Character character, Data data, bool berror) {
                      const PlayerData* const player = PlayerOf(character);
                      return player && GetEquippedSkillData(slotIndex, *player, data, berror);
                    });
  // Takes no `berror`, unlike the three look-ups before it.
  type.StaticMethod("GetDodgeSkillData", [](int32_t dodgeType, Character character, Data data) {
    const PlayerData* const player = PlayerOf(character);
    return player && GetDodgeSkillData(dodgeType, *player, data);
  });

  type.StaticMethod("GetPassiveSkills", [](Character character) {
    // The explicit vector makes the result a list of its own, which AskForPlayer can also return
    // empty for a character without player data.
    return AskForPlayer(character,
                        [](const PlayerData& player) { return std::vector(GetPassiveSkills(player)); });
  });
  type.StaticMethod("GetMaxSPRequirementBySkillConfig", [](Character character) {
    // The function already takes a player and nothing else, so it is passed as it is, without a
    // lambda.
    return AskForPlayer(character, &GetMaxSPRequirementBySkillConfig);
  });
  // Asks for players only. A monster gets the default answer, which says nothing about its own
  // immunities.
  type.StaticMethod("TestBuffImmune", [](const std::string& buffID, Character character) {
    return AskForPlayer(character, [&](const PlayerData& player) { return TestBuffImmune(buffID, player); });
  });
  type.StaticMethod("GetBuffTimeBonus", [](const std::string& buffID, Character character) {
    return AskForPlayer(character,
                        [&](const PlayerData& player) { return GetBuffTimeBonus(buffID, player); });
  });
  type.StaticMethod("CorrectSkillDataByMode", [](Data raw, Character character) {
    // `raw` is handed on by reference. Without player data it stays as it was, and the script gets
    // no sign of that.
    if (const PlayerData* const player = PlayerOf(character)) CorrectSkillDataByMode(raw, *player);
  });
  type.StaticMethods<&CorrectSkillData>();
}

void SkillDataManager::Describe(TypeBuilder<SkillDataManager>& type) {
  // SkillKey is registered here and not in RegisterDataManagers. Scripts need it for the
  // GetSkillPassiveData form that takes a key.
  engine::Registry::Add<SkillKey>();
  type.StaticMethods<&InitBasicData, &InitInitiativeData, &InitAttackEffectItems, &InitPassiveData,
                     &InitAIData, &InitPlayerSkillCache, &RefreshPlayerSkillCache, &ResetPlayerSkillCache,
                     &ClearPlayerSkillCache>();
  DescribeLookUps(type);
  // `getUser` isn't in this list, so scripts can't set through this type the hook that UserOf
  // depends on. Some of these names, such as `testBuffImmune`, differ from a method only in the
  // case of the first letter.
  type.StaticProperties<&SKILL_KEYS, &SKILL_EQUIP_SLOT_COUNT, &getSkillMode, &testBuffImmune,
                        &getBuffTimeBonus, &getDodgeSkillInfo, &getMeleeBuff, &getDamBuff,
                        &getDamOnByTargetBuffs, &getDamByByTargetBuffs, &getDamOnBySelfBuffs,
                        &getDamByBySelfBuffs, &getAttackSkillInfo, &getSkillIDByStateName>();
}

void DescribeType(TypeBuilder<SkillDataManager::SkillKey>& type) {
  using Self = SkillDataManager::SkillKey;
  type.Constructor<>().Properties<&Self::skillID, &Self::level>();
}

namespace {

// Gives the same items in two ways: added to the caller's list in order, and returned as a copy.
// Entries that the list already has stay in front, because it isn't cleared here.
template <class T>
std::vector<T> Fill(const engine::FilledList& list, const std::vector<T>& items) {
  for (const T& item : items) list.Add(item);
  return items;
}

}  // namespace

void StatusEffectDataManager::Describe(TypeBuilder<StatusEffectDataManager>& type) {
  type.StaticMethods<&Init, &InitShow, &InitStagerandomEffect, &InitEffectStateBuff, &GetStatusEffectData,
                     &GetStatusEffectShowData, &GetStageRandomEffectData>();
  // The next two functions also return the rules, for scripts that pass no list.
  type.StaticMethod("GetEffectForStateDatasByPuppetID", [](int32_t puppetID, engine::FilledList list) {
    // A fresh local for each call, so results of earlier calls don't mix in. Fill returns a copy,
    // which outlives it.
    Rules rules;
    GetEffectForStateDatasByPuppetID(puppetID, rules);
    return Fill(list, rules);
  });
  type.StaticMethod("GetEffectForStateDatasByProjectileName",
                    [](std::string projName, engine::FilledList list) {
                      Rules rules;
                      GetEffectForStateDatasByProjectileName(projName, rules);
                      return Fill(list, rules);
                    });
}

// As a member, Describe can name the manager's functions without a prefix. The records have a free
// DescribeType instead, so their structs need no declaration for it.
void WeaponDataManager::Describe(TypeBuilder<WeaponDataManager>& type) {
  type.StaticMethods<&InitWeaponDataMap, &InitWeaponAmmoDataMap, &GetWeaponData, &GetAllWeaponByType,
                     &GetAllWeapons>();
}

void FoodDataManager::Describe(TypeBuilder<FoodDataManager>& type) {
  type.StaticMethods<&InitFoodDataMap, &GetFoodData, &GetAllFoodByType>();
}

void ScrollDataManager::Describe(TypeBuilder<ScrollDataManager>& type) {
  type.StaticMethods<&InitScrollDataMap, &GetScrollData, &GetAllScrollData>();
}

void PuppetDataManager::Describe(TypeBuilder<PuppetDataManager>& type) {
  type.StaticMethods<&Init, &GetPuppetData>();
}

void NpcDataManager::Describe(TypeBuilder<NpcDataManager>& type) {
  type.StaticMethods<&InitNpcData, &GetNpcData>();
}

void ItemDataManager::Describe(TypeBuilder<ItemDataManager>& type) {
  type.StaticMethods<&Init, &GetItemData>();
}

void PropertyDataManager::Describe(TypeBuilder<PropertyDataManager>& type) {
  type.StaticMethods<&InitPropertyData, &GetPropertyData, &IsPropertyUpTo, &IsPropertyDownTo>();
}

void GuideBoardDataManager::Describe(TypeBuilder<GuideBoardDataManager>& type) {
  // Init fills the table that GetGuideBoardText searches. Before that call the text for any ID is
  // empty.
  type.StaticMethods<&Init, &GetGuideBoardText>();
}

void UIDataManager::Describe(TypeBuilder<UIDataManager>& type) {
  // Scripts set `getNPCText` to supply the texts. GetNPCText then calls it with the ID and a
  // callback, and the scripts can hand their text to that callback through OnNPCTextCallback,
  // which tolerates an empty one.
  type.StaticProperties<&getNPCText>();
  type.StaticMethods<&GetNPCText, &OnNPCTextCallback>();
}

void Dialogue3DData::Describe(TypeBuilder<Dialogue3DData>& type) {
  using Self = Dialogue3DData;
  // Registers the record under DialogueManager, so its full name for scripts is
  // "DialogueManager.Dialogue3DData".
  type.In("DialogueManager")
      .Properties<&Self::dialogueID, &Self::randomly, &Self::allTexts, &Self::valid, &Self::texts>();
}

void DialogueManager::Describe(TypeBuilder<DialogueManager>& type) {
  using Self = DialogueManager;
  type.StaticProperties<&Self::showDialogueAction, &Self::closeDialogueAction,
                        &Self::isDialogueTriggeredAction, &Self::recordTriggeredDialogueAction,
                        &Self::showTipAction, &Self::closeTipAction, &Self::isTipTriggeredAction,
                        &Self::recordTriggeredTipAction>();
  // The two delegate types are added under fixed names next to the actions. The strings are what
  // scripts see, so they have to stay even if the C++ types are renamed.
  script_slots::AddCallable<DialogueDelegate>(type, "DialogueDelegate");
  script_slots::AddCallable<DialogueDelegateWithCallback>(type, "DialogueDelegateWithCallback");
  type.StaticMethods<&ShowDialogue, &CloseDialogue, &IsDialogueTriggered, &ShowTip, &CloseTip,
                     &IsTipTriggered, &OnTipFinished, &InitDialogue3D, &GetDialogue3DData>();
}

void DataManager::Describe(TypeBuilder<DataManager>& type) {
  type.StaticMethods<&SetRecord, &GetRecord, &SetRecordArray, &GetRecordArray, &RemoveRecord, &ClearAll>();
}

// Registers the types described above; a description alone doesn't do that. A new record or
// manager therefore needs an entry in one of these lists as well. Base records such as
// MonsterAttrData, EquipObjData and WeaponAmmoData stand before the records that extend them.
void RegisterDataManagers() {
  engine::AddTypes<SkillBasicData, SkillPassiveData, AttackEffectItem, SkillAIData, MonsterAttrData,
                   MonsterData, MonsterSkillData, MonsterHeroCorrectionData, BaseFXConfig, StatusEffectData,
                   StatusEffectShowData, StageRandomEffectData, BuffForEffectStateData, EquipObjData,
                   WeaponAmmoData, WeaponData, ScrollData, FoodData, PuppetData, ItemData, NpcData,
                   PropertyData>();
  // Mostly parts of other records, such as the nested EffectInfo and DistanceInfo. They are
  // registered too, because scripts read their members after getting them from a larger record.
  engine::AddTypes<SkillInitiativeData, SkillPassiveData::EffectInfo, SkillAIData::DistanceInfo,
                   StatusEffectInfo, StatusEffectBonusEffect, AttackBoxBuffInfo, BuffTimeBonus,
                   TimeBonusBuffData, BuffAssistData>();
  engine::AddTypes<FoodSpawnInfo, WeaponSpawnInfo, RewardItemInfo, RoomRewardData, MonsterBonusInfo,
                   MonsterSpawnInfo>();
  // Apart from Dialogue3DData, these are the managers, which offer scripts static members and no
  // objects.
  engine::AddTypes<SkillDataManager, MonsterDataManager, StatusEffectDataManager, WeaponDataManager,
                   FoodDataManager, ScrollDataManager, PuppetDataManager, NpcDataManager, ItemDataManager,
                   PropertyDataManager, GuideBoardDataManager, UIDataManager, Dialogue3DData, DialogueManager,
                   DataManager>();
}

}  // namespace battle

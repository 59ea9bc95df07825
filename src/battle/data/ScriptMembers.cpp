// What scripts see of the tables: the records, and the classes that keep them.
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

void DescribeType(TypeBuilder<SkillBasicData>& type) {
  using Self = SkillBasicData;
  type.Properties<&Self::skillID, &Self::attackID, &Self::stateName, &Self::skillMask, &Self::attackType,
                  &Self::attackSkillType, &Self::forceCast, &Self::cdAdjustable, &Self::dialogueTexts>();
}

void DescribeType(TypeBuilder<SkillPassiveData>& type) {
  type.Properties<&SkillPassiveData::skillID, &SkillPassiveData::level>();
}

void DescribeType(TypeBuilder<AttackEffectItem>& type) {
  using Self = AttackEffectItem;
  type.Properties<&Self::id, &Self::turnAround, &Self::attackFlinch, &Self::attackFlinchTime,
                  &Self::statusEffectName, &Self::statusEffectTime, &Self::statusEffectLevel,
                  &Self::statusEffectProbability, &Self::statusEffectProbabilityAtBack,
                  &Self::applyStatusEffectByDir, &Self::backDamageBonus, &Self::nextStateName,
                  &Self::deadStateName>();
}

void DescribeType(TypeBuilder<SkillAIData>& type) {
  using Self = SkillAIData;
  type.Properties<&Self::skillID, &Self::shapType, &Self::needTarget, &Self::minDistance, &Self::maxDistance,
                  &Self::checkHP, &Self::hpLessThan, &Self::noBuffs>();
}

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
                  &Self::race, &Self::weight, &Self::maxSP>();
}

void DescribeType(TypeBuilder<MonsterSkillData>& type) {
  using Self = MonsterSkillData;
  type.Properties<&Self::monsterID, &Self::stateName, &Self::hitBlood, &Self::hitBloodHPRatio,
                  &Self::attackType, &Self::attackSkillType>();
}

void DescribeType(TypeBuilder<MonsterHeroCorrectionData>& type) {
  using Self = MonsterHeroCorrectionData;
  type.Properties<&Self::heroID, &Self::hpFactor, &Self::attackFactor>();
}

void DescribeType(TypeBuilder<BaseFXConfig>& type) {
  using Self = BaseFXConfig;
  type.Properties<&Self::configID, &Self::fxName, &Self::bone, &Self::grounded>();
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
                  &Self::duoAmmoCoefficient, &Self::showForEnemy>();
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
  type.Constructor<>().Properties<&FoodSpawnInfo::foodID, &FoodSpawnInfo::networkID>();
}

void DescribeType(TypeBuilder<WeaponSpawnInfo>& type) {
  type.Constructor<>().Properties<&WeaponSpawnInfo::weaponID, &WeaponSpawnInfo::networkID>();
}

void DescribeType(TypeBuilder<RewardItemInfo>& type) {
  type.Constructor<>().Properties<&RewardItemInfo::rewardID, &RewardItemInfo::rewardGuid>();
}

void DescribeType(TypeBuilder<RoomRewardData>& type) {
  type.Constructor<>().Properties<&RoomRewardData::rewardItemInfos>();
}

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
  type.StaticMethod("InitMonsterBaseFXConfigs", &InitMonsterBaseFXConfigs);
  type.StaticMethod("InitMonsterData", &InitMonsterData);
  type.StaticMethod("InitMonsterBuffImmune", &InitMonsterBuffImmune);
  type.StaticMethod("InitMonsterSkillData", &InitMonsterSkillData);
  type.StaticMethod("InitMonsterHeroCorrectData", &InitMonsterHeroCorrectData);
  type.StaticMethod("InitMonsterDataArmor", &InitMonsterDataArmor);
  type.StaticMethod("InitMonsterDataHP", &InitMonsterDataHP);
  type.StaticMethod("InitMonsterDataAttack", &InitMonsterDataAttack);
  type.StaticMethod("InitMonsterDataDefence", &InitMonsterDataDefence);
  type.StaticMethod("InitMonsterDatCrit", &InitMonsterDatCrit);
  type.StaticMethod("InitMonsterDatCritResist", &InitMonsterDatCritResist);
  type.StaticMethod("GetMonsterData", &GetMonsterData);
  type.StaticMethod("GetMonsterSkillData", &GetMonsterSkillData);
  type.StaticMethod("GetMonsterBaseFXConfig", &GetMonsterBaseFXConfig);
  type.StaticMethod("GetMonsterPrefab", [](int32_t monsterID) {
    const std::string* const prefab = GetMonsterPrefab(monsterID);
    return prefab ? engine::Value::Of(*prefab) : engine::Value();
  });
  type.StaticMethod("GetMonsterBaseFXs", [](int32_t monsterID) {
    const auto* const effects = GetMonsterBaseFXs(monsterID);
    return effects ? engine::Value::Of(*effects) : engine::Value();
  });
  type.StaticMethod("GetMonsterHeroCorrectionData", &GetMonsterHeroCorrectionData);
  type.StaticProperty("preloadMonsterPlayer", &Self::preloadMonsterPlayer);
  type.StaticProperty("setupMonsterPlayer", &Self::setupMonsterPlayer);
  type.StaticMethod("PreloadMonsterPlayer", &PreloadMonsterPlayer);
  type.StaticMethod("SetupMonsterPlayer", &SetupMonsterPlayer);
}

void SkillDataManager::Describe(TypeBuilder<SkillDataManager>& type) {
  type.StaticMethod("InitBasicData", &InitBasicData).StaticMethod("InitInitiativeData", &InitInitiativeData);
  type.StaticMethod("InitAttackEffectItems", &InitAttackEffectItems);
  type.StaticMethod("InitPassiveData", &InitPassiveData).StaticMethod("InitAIData", &InitAIData);
  type.StaticMethod("InitPlayerSkillCache", &InitPlayerSkillCache);
  type.StaticMethod("RefreshPlayerSkillCache", &RefreshPlayerSkillCache);
  type.StaticMethod("ResetPlayerSkillCache", &ResetPlayerSkillCache);
  type.StaticMethod("ClearPlayerSkillCache", &ClearPlayerSkillCache);
  type.StaticMethod("GetSkillBasicData", [](int32_t skillID) { return GetSkillBasicData(skillID); });
  type.StaticMethod("GetSkillPassiveData",
                    [](int32_t skillID, int32_t level) { return GetSkillPassiveData(skillID, level); });
  type.StaticMethod("GetSkillAIData", [](int32_t skillID) { return GetSkillAIData(skillID); });
  type.StaticMethod("GetAttackEffectItem", &GetAttackEffectItem);
  type.StaticProperty("SKILL_KEYS", &SKILL_KEYS);
  type.StaticProperty("SKILL_EQUIP_SLOT_COUNT", &SKILL_EQUIP_SLOT_COUNT);
  type.StaticProperty("getSkillMode", &getSkillMode).StaticProperty("testBuffImmune", &testBuffImmune);
  type.StaticProperty("getBuffTimeBonus", &getBuffTimeBonus);
  type.StaticProperty("getDodgeSkillInfo", &getDodgeSkillInfo).StaticProperty("getMeleeBuff", &getMeleeBuff);
  type.StaticProperty("getDamBuff", &getDamBuff)
      .StaticProperty("getDamOnByTargetBuffs", &getDamOnByTargetBuffs);
  type.StaticProperty("getDamByByTargetBuffs", &getDamByByTargetBuffs);
  type.StaticProperty("getDamOnBySelfBuffs", &getDamOnBySelfBuffs);
  type.StaticProperty("getDamByBySelfBuffs", &getDamByBySelfBuffs);
  type.StaticProperty("getAttackSkillInfo", &getAttackSkillInfo);
  type.StaticProperty("getSkillIDByStateName", &getSkillIDByStateName);
}

void StatusEffectDataManager::Describe(TypeBuilder<StatusEffectDataManager>& type) {
  type.StaticMethod("Init", &Init).StaticMethod("InitShow", &InitShow);
  type.StaticMethod("InitStagerandomEffect", &InitStagerandomEffect);
  type.StaticMethod("InitEffectStateBuff", &InitEffectStateBuff);
  type.StaticMethod("GetStatusEffectData", &GetStatusEffectData);
  type.StaticMethod("GetStatusEffectShowData", &GetStatusEffectShowData);
  type.StaticMethod("GetStageRandomEffectData", &GetStageRandomEffectData);
  // Scripts get a list of their own.
  type.StaticMethod("GetEffectForStateDatasByPuppetID", [](int32_t puppetID) {
    Rules list;
    GetEffectForStateDatasByPuppetID(puppetID, list);
    return list;
  });
  type.StaticMethod("GetEffectForStateDatasByProjectileName", [](std::string projName) {
    Rules list;
    GetEffectForStateDatasByProjectileName(projName, list);
    return list;
  });
}

void WeaponDataManager::Describe(TypeBuilder<WeaponDataManager>& type) {
  type.StaticMethod("InitWeaponDataMap", &InitWeaponDataMap);
  type.StaticMethod("InitWeaponAmmoDataMap", &InitWeaponAmmoDataMap);
  type.StaticMethod("GetWeaponData", &GetWeaponData).StaticMethod("GetAllWeaponByType", &GetAllWeaponByType);
  type.StaticMethod("GetAllWeapons", &GetAllWeapons);
}

void FoodDataManager::Describe(TypeBuilder<FoodDataManager>& type) {
  type.StaticMethod("InitFoodDataMap", &InitFoodDataMap);
  type.StaticMethod("GetFoodData", &GetFoodData).StaticMethod("GetAllFoodByType", &GetAllFoodByType);
}

void ScrollDataManager::Describe(TypeBuilder<ScrollDataManager>& type) {
  type.StaticMethod("InitScrollDataMap", &InitScrollDataMap);
  type.StaticMethod("GetScrollData", &GetScrollData).StaticMethod("GetAllScrollData", &GetAllScrollData);
}

void PuppetDataManager::Describe(TypeBuilder<PuppetDataManager>& type) {
  type.StaticMethod("Init", &Init).StaticMethod("GetPuppetData", &GetPuppetData);
}

void NpcDataManager::Describe(TypeBuilder<NpcDataManager>& type) {
  type.StaticMethod("InitNpcData", &InitNpcData).StaticMethod("GetNpcData", &GetNpcData);
}

void ItemDataManager::Describe(TypeBuilder<ItemDataManager>& type) {
  type.StaticMethod("Init", &Init).StaticMethod("GetItemData", &GetItemData);
}

void PropertyDataManager::Describe(TypeBuilder<PropertyDataManager>& type) {
  type.StaticMethod("InitPropertyData", &InitPropertyData);
  type.StaticMethod("GetPropertyData", &GetPropertyData);
  type.StaticMethod("IsPropertyUpTo", &IsPropertyUpTo).StaticMethod("IsPropertyDownTo", &IsPropertyDownTo);
}

void GuideBoardDataManager::Describe(TypeBuilder<GuideBoardDataManager>& type) {
  type.StaticMethod("Init", &Init);
  type.StaticMethod("GetGuideBoardText", &GetGuideBoardText);
}

void UIDataManager::Describe(TypeBuilder<UIDataManager>& type) {
  type.StaticProperty("getNPCText", &getNPCText);
  type.StaticMethod("GetNPCText", &GetNPCText).StaticMethod("OnNPCTextCallback", &OnNPCTextCallback);
}

void Dialogue3DData::Describe(TypeBuilder<Dialogue3DData>& type) {
  using Self = Dialogue3DData;
  type.Name("DialogueManager.Dialogue3DData")
      .Properties<&Self::dialogueID, &Self::randomly, &Self::allTexts, &Self::valid, &Self::texts>();
}

void DialogueManager::Describe(TypeBuilder<DialogueManager>& type) {
  using Self = DialogueManager;
  type.StaticProperty("showDialogueAction", &Self::showDialogueAction);
  type.StaticProperty("closeDialogueAction", &Self::closeDialogueAction);
  type.StaticProperty("isDialogueTriggeredAction", &Self::isDialogueTriggeredAction);
  type.StaticProperty("recordTriggeredDialogueAction", &Self::recordTriggeredDialogueAction);
  type.StaticProperty("showTipAction", &Self::showTipAction);
  type.StaticProperty("closeTipAction", &Self::closeTipAction);
  type.StaticProperty("isTipTriggeredAction", &Self::isTipTriggeredAction);
  type.StaticProperty("recordTriggeredTipAction", &Self::recordTriggeredTipAction);
  script_slots::AddCallable<DialogueDelegate>(type, "DialogueDelegate");
  script_slots::AddCallable<DialogueDelegateWithCallback>(type, "DialogueDelegateWithCallback");
  type.StaticMethod("ShowDialogue", &ShowDialogue).StaticMethod("CloseDialogue", &CloseDialogue);
  type.StaticMethod("IsDialogueTriggered", &IsDialogueTriggered);
  type.StaticMethod("ShowTip", &ShowTip).StaticMethod("CloseTip", &CloseTip);
  type.StaticMethod("IsTipTriggered", &IsTipTriggered).StaticMethod("OnTipFinished", &OnTipFinished);
  type.StaticMethod("InitDialogue3D", &InitDialogue3D);
  type.StaticMethod("GetDialogue3DData", &GetDialogue3DData);
}

void DataManager::Describe(TypeBuilder<DataManager>& type) {
  type.StaticMethod("SetRecord", &SetRecord).StaticMethod("GetRecord", &GetRecord);
  type.StaticMethod("SetRecordArray", &SetRecordArray).StaticMethod("GetRecordArray", &GetRecordArray);
  type.StaticMethod("RemoveRecord", &RemoveRecord).StaticMethod("ClearAll", &ClearAll);
}

void RegisterDataManagers() {
  AddTypes<SkillBasicData, SkillPassiveData, AttackEffectItem, SkillAIData, MonsterAttrData, MonsterData,
           MonsterSkillData, MonsterHeroCorrectionData, BaseFXConfig, StatusEffectData, StatusEffectShowData,
           StageRandomEffectData, BuffForEffectStateData, EquipObjData, WeaponAmmoData, WeaponData,
           ScrollData, FoodData, PuppetData, ItemData, NpcData, PropertyData>();
  AddTypes<FoodSpawnInfo, WeaponSpawnInfo, RewardItemInfo, RoomRewardData, MonsterBonusInfo,
           MonsterSpawnInfo>();
  AddTypes<SkillDataManager, MonsterDataManager, StatusEffectDataManager, WeaponDataManager, FoodDataManager,
           ScrollDataManager, PuppetDataManager, NpcDataManager, ItemDataManager, PropertyDataManager,
           GuideBoardDataManager, UIDataManager, Dialogue3DData, DialogueManager, DataManager>();
}

}  // namespace battle

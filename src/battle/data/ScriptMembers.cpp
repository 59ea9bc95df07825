// What scripts see of the tables: the records, and the classes that keep them.
#include "battle/data/DataTypes.h"
#include "battle/data/DialogueManager.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/ScriptDataManagers.h"
#include "battle/data/SkillDataManager.h"
#include "battle/data/SpawnInfo.h"
#include "battle/data/StatusEffectDataManager.h"
#include "script_bridge/slots/AddCallable.h"

namespace battle {

using engine::TypeBuilder;

void DescribeType(TypeBuilder<SkillBasicData>& type) {
  type.Name("SkillBasicData").Property("skillID", &SkillBasicData::skillID);
  type.Property("attackID", &SkillBasicData::attackID).Property("stateName", &SkillBasicData::stateName);
  type.Property("skillMask", &SkillBasicData::skillMask).Property("attackType", &SkillBasicData::attackType);
  type.Property("attackSkillType", &SkillBasicData::attackSkillType);
  type.Property("forceCast", &SkillBasicData::forceCast);
  type.Property("cdAdjustable", &SkillBasicData::cdAdjustable);
  type.Property("dialogueTexts", &SkillBasicData::dialogueTexts);
}

void DescribeType(TypeBuilder<SkillPassiveData>& type) {
  type.Name("SkillPassiveData").Property("skillID", &SkillPassiveData::skillID);
  type.Property("level", &SkillPassiveData::level);
}

void DescribeType(TypeBuilder<AttackEffectItem>& type) {
  type.Name("AttackEffectItem").Property("id", &AttackEffectItem::id);
  type.Property("turnAround", &AttackEffectItem::turnAround);
  type.Property("attackFlinch", &AttackEffectItem::attackFlinch);
  type.Property("attackFlinchTime", &AttackEffectItem::attackFlinchTime);
  type.Property("statusEffectName", &AttackEffectItem::statusEffectName);
  type.Property("statusEffectTime", &AttackEffectItem::statusEffectTime);
  type.Property("statusEffectLevel", &AttackEffectItem::statusEffectLevel);
  type.Property("statusEffectProbability", &AttackEffectItem::statusEffectProbability);
  type.Property("statusEffectProbabilityAtBack", &AttackEffectItem::statusEffectProbabilityAtBack);
  type.Property("applyStatusEffectByDir", &AttackEffectItem::applyStatusEffectByDir);
  type.Property("backDamageBonus", &AttackEffectItem::backDamageBonus);
  type.Property("nextStateName", &AttackEffectItem::nextStateName);
  type.Property("deadStateName", &AttackEffectItem::deadStateName);
}

void DescribeType(TypeBuilder<SkillAIData>& type) {
  type.Name("SkillAIData").Property("skillID", &SkillAIData::skillID);
  type.Property("shapType", &SkillAIData::shapType).Property("needTarget", &SkillAIData::needTarget);
  type.Property("minDistance", &SkillAIData::minDistance).Property("maxDistance", &SkillAIData::maxDistance);
  type.Property("checkHP", &SkillAIData::checkHP).Property("hpLessThan", &SkillAIData::hpLessThan);
  type.Property("noBuffs", &SkillAIData::noBuffs);
}

void DescribeType(TypeBuilder<MonsterAttrData>& type) {
  type.Name("MonsterAttrData").Property("basicArmor", &MonsterAttrData::basicArmor);
  type.Property("basicHP", &MonsterAttrData::basicHP).Property("basicAttack", &MonsterAttrData::basicAttack);
  type.Property("basicDefence", &MonsterAttrData::basicDefence);
  type.Property("basicCrit", &MonsterAttrData::basicCrit);
  type.Property("basicCritResist", &MonsterAttrData::basicCritResist);
}

void DescribeType(TypeBuilder<MonsterData>& type) {
  type.Name("MonsterData").Base<MonsterAttrData>().Property("monsterID", &MonsterData::monsterID);
  type.Property("tag", &MonsterData::tag).Property("prefab", &MonsterData::prefab);
  type.Property("heroID", &MonsterData::heroID).Property("heroMoveSpeed", &MonsterData::heroMoveSpeed);
  type.Property("gender", &MonsterData::gender).Property("name", &MonsterData::name);
  type.Property("fxClass", &MonsterData::fxClass);
  type.Property("armorRecoveryTime", &MonsterData::armorRecoveryTime);
  type.Property("bossValue", &MonsterData::bossValue).Property("buffResistID", &MonsterData::buffResistID);
  type.Property("buffImmuneID", &MonsterData::buffImmuneID);
  type.Property("description", &MonsterData::description).Property("icon", &MonsterData::icon);
  type.Property("skillIDs", &MonsterData::skillIDs).Property("race", &MonsterData::race);
  type.Property("weight", &MonsterData::weight).Property("maxSP", &MonsterData::maxSP);
}

void DescribeType(TypeBuilder<MonsterSkillData>& type) {
  type.Name("MonsterSkillData").Property("monsterID", &MonsterSkillData::monsterID);
  type.Property("stateName", &MonsterSkillData::stateName).Property("hitBlood", &MonsterSkillData::hitBlood);
  type.Property("hitBloodHPRatio", &MonsterSkillData::hitBloodHPRatio);
  type.Property("attackType", &MonsterSkillData::attackType);
  type.Property("attackSkillType", &MonsterSkillData::attackSkillType);
}

void DescribeType(TypeBuilder<MonsterHeroCorrectionData>& type) {
  type.Name("MonsterHeroCorrectionData").Property("heroID", &MonsterHeroCorrectionData::heroID);
  type.Property("hpFactor", &MonsterHeroCorrectionData::hpFactor);
  type.Property("attackFactor", &MonsterHeroCorrectionData::attackFactor);
}

void DescribeType(TypeBuilder<BaseFXConfig>& type) {
  type.Name("BaseFXConfig").Property("configID", &BaseFXConfig::configID);
  type.Property("fxName", &BaseFXConfig::fxName).Property("bone", &BaseFXConfig::bone);
  type.Property("grounded", &BaseFXConfig::grounded);
}

void DescribeType(TypeBuilder<StatusEffectData>& type) {
  type.Name("StatusEffectData").Property("name", &StatusEffectData::name);
  type.Property("level", &StatusEffectData::level);
  type.Property("specifiedLevelBuff", &StatusEffectData::specifiedLevelBuff);
  type.Property("weaponType", &StatusEffectData::weaponType).Property("time", &StatusEffectData::time);
  type.Property("logicCooldownTime", &StatusEffectData::logicCooldownTime);
  type.Property("triggerRatio", &StatusEffectData::triggerRatio);
  type.Property("maxTriggerTimes", &StatusEffectData::maxTriggerTimes);
  type.Property("changeHP", &StatusEffectData::changeHP).Property("changeXP", &StatusEffectData::changeXP);
  type.Property("changeGold", &StatusEffectData::changeGold);
  type.Property("changeSP", &StatusEffectData::changeSP).Property("changeTP", &StatusEffectData::changeTP);
  type.Property("damageCounteraction", &StatusEffectData::damageCounteraction);
  type.Property("minHP", &StatusEffectData::minHP);
  type.Property("attrConValueHP", &StatusEffectData::attrConValueHP);
  type.Property("attrConValueSP", &StatusEffectData::attrConValueSP);
  type.Property("attrConValueTP", &StatusEffectData::attrConValueTP);
  type.Property("attrActValueHP", &StatusEffectData::attrActValueHP);
  type.Property("attrActValueSP", &StatusEffectData::attrActValueSP);
  type.Property("attrActValueTP", &StatusEffectData::attrActValueTP);
  type.Property("creatrueID", &StatusEffectData::creatrueID);
  type.Property("continueTime", &StatusEffectData::continueTime);
  type.Property("extraImmnueBuffs", &StatusEffectData::extraImmnueBuffs);
  type.Property("puppetIDs", &StatusEffectData::puppetIDs);
  type.Property("buffDamages", &StatusEffectData::buffDamages);
  type.Property("followTargetCoefficient", &StatusEffectData::followTargetCoefficient);
  type.Property("followRatio", &StatusEffectData::followRatio);
  type.Property("duoAmmoCoefficient", &StatusEffectData::duoAmmoCoefficient);
  type.Property("showForEnemy", &StatusEffectData::showForEnemy);
}

void DescribeType(TypeBuilder<StatusEffectShowData>& type) {
  type.Name("StatusEffectShowData").Property("name", &StatusEffectShowData::name);
  type.Property("showName", &StatusEffectShowData::showName).Property("icon", &StatusEffectShowData::icon);
  type.Property("headFX", &StatusEffectShowData::headFX);
  type.Property("buffTagIcon", &StatusEffectShowData::buffTagIcon);
  type.Property("hudFontSize", &StatusEffectShowData::hudFontSize);
  type.Property("visOnBattleCharInfo", &StatusEffectShowData::visOnBattleCharInfo);
  type.Property("visOnHeadInfo", &StatusEffectShowData::visOnHeadInfo);
  type.Property("visOnHud", &StatusEffectShowData::visOnHud);
  type.Property("visOnBuffTag", &StatusEffectShowData::visOnBuffTag);
  type.Property("damageStatus", &StatusEffectShowData::damageStatus);
  type.Property("hudName", &StatusEffectShowData::hudName);
  type.Property("hudIcon", &StatusEffectShowData::hudIcon);
  type.Property("hudIconName", &StatusEffectShowData::hudIconName);
}

void DescribeType(TypeBuilder<StageRandomEffectData>& type) {
  type.Name("StageRandomEffectData").Property("name", &StageRandomEffectData::name);
  type.Property("level", &StageRandomEffectData::level);
  type.Property("targetType", &StageRandomEffectData::targetType);
  type.Property("isLoop", &StageRandomEffectData::isLoop);
  type.Property("interval", &StageRandomEffectData::interval);
  type.Property("awayThreshold", &StageRandomEffectData::awayThreshold);
}

void DescribeType(TypeBuilder<BuffForEffectStateData>& type) {
  type.Name("BuffForEffectStateData").Property("requiredBuff", &BuffForEffectStateData::requiredBuff);
  type.Property("targetType", &BuffForEffectStateData::targetType);
  type.Property("effectName", &BuffForEffectStateData::effectName);
  type.Property("effectLevel", &BuffForEffectStateData::effectLevel);
  type.Property("affectPuppets", &BuffForEffectStateData::affectPuppets);
  type.Property("affectProjectiles", &BuffForEffectStateData::affectProjectiles);
}

void DescribeType(TypeBuilder<EquipObjData>& type) {
  type.Name("EquipObjData").Property("prefab", &EquipObjData::prefab);
  type.Property("aiName", &EquipObjData::aiName).Property("name", &EquipObjData::name);
}

void DescribeType(TypeBuilder<WeaponAmmoData>& type) {
  type.Name("WeaponAmmoData").Property("weaponID", &WeaponAmmoData::weaponID);
  type.Property("ammo", &WeaponAmmoData::ammo);
  type.Property("ammoPerFloatingGrid", &WeaponAmmoData::ammoPerFloatingGrid);
  type.Property("ammoRecoverInterval", &WeaponAmmoData::ammoRecoverInterval);
  type.Property("hideOnNoAmmo", &WeaponAmmoData::hideOnNoAmmo);
  type.Property("recoverAmmoType", &WeaponAmmoData::recoverAmmoType);
  type.Property("recoverIntervalTime", &WeaponAmmoData::recoverIntervalTime);
  type.Property("recoverWaitTime", &WeaponAmmoData::recoverWaitTime);
}

void DescribeType(TypeBuilder<WeaponData>& type) {
  type.Name("WeaponData").Base<EquipObjData>().Base<WeaponAmmoData>().Property("addEXP", &WeaponData::addEXP);
  type.Property("cdTime", &WeaponData::cdTime).Property("dropPrefab", &WeaponData::dropPrefab);
  type.Property("weaponType", &WeaponData::weaponType);
  type.Property("weaponRuneType", &WeaponData::weaponRuneType);
  type.Property("pickRadius", &WeaponData::pickRadius).Property("runeCDTime", &WeaponData::runeCDTime);
  type.Property("attackIDs", &WeaponData::attackIDs).Property("effectIDs", &WeaponData::effectIDs);
}

void DescribeType(TypeBuilder<ScrollData>& type) {
  type.Name("ScrollData").Base<EquipObjData>().Property("scrollID", &ScrollData::scrollID);
  type.Property("mountID", &ScrollData::mountID);
}

void DescribeType(TypeBuilder<FoodData>& type) {
  type.Name("FoodData").Property("foodID", &FoodData::foodID).Property("addEXP", &FoodData::addEXP);
  type.Property("prefab", &FoodData::prefab).Property("foodType", &FoodData::foodType);
  type.Property("runeType", &FoodData::runeType).Property("foodPickRadius", &FoodData::foodPickRadius);
  type.Property("runeCDTime", &FoodData::runeCDTime).Property("effectIDs", &FoodData::effectIDs);
}

void DescribeType(TypeBuilder<PuppetData>& type) {
  type.Name("PuppetData").Property("puppetID", &PuppetData::puppetID);
  type.Property("puppetType", &PuppetData::puppetType).Property("prefab", &PuppetData::prefab);
  type.Property("name", &PuppetData::name).Property("hpOfOwner", &PuppetData::hpOfOwner);
  type.Property("attackOfOwner", &PuppetData::attackOfOwner).Property("weight", &PuppetData::weight);
}

void DescribeType(TypeBuilder<FoodSpawnInfo>& type) {
  type.Name("FoodSpawnInfo").Constructor<>().Property("foodID", &FoodSpawnInfo::foodID);
  type.Property("networkID", &FoodSpawnInfo::networkID);
}

void DescribeType(TypeBuilder<WeaponSpawnInfo>& type) {
  type.Name("WeaponSpawnInfo").Constructor<>().Property("weaponID", &WeaponSpawnInfo::weaponID);
  type.Property("networkID", &WeaponSpawnInfo::networkID);
}

void DescribeType(TypeBuilder<RewardItemInfo>& type) {
  type.Name("RewardItemInfo").Constructor<>().Property("rewardID", &RewardItemInfo::rewardID);
  type.Property("rewardGuid", &RewardItemInfo::rewardGuid);
}

void DescribeType(TypeBuilder<RoomRewardData>& type) {
  type.Name("RoomRewardData").Constructor<>().Property("rewardItemInfos", &RoomRewardData::rewardItemInfos);
}

void DescribeType(TypeBuilder<MonsterBonusInfo>& type) {
  type.Name("MonsterBonusInfo").Constructor<>().Property("hpBonus", &MonsterBonusInfo::hpBonus);
  type.Property("attBonus", &MonsterBonusInfo::attBonus).Property("defBonus", &MonsterBonusInfo::defBonus);
  type.Property("armorBonus", &MonsterBonusInfo::armorBonus);
}

void DescribeType(TypeBuilder<MonsterSpawnInfo>& type) {
  using Self = MonsterSpawnInfo;
  type.Name("MonsterSpawnInfo").Constructor<>().Property("monsterID", &Self::monsterID);
  type.Property("networkID", &Self::networkID).Property("groupID", &Self::groupID);
  type.Property("groupIndex", &Self::groupIndex).Property("level", &Self::level);
  type.Property("strategyLevel", &Self::strategyLevel).Property("faction", &Self::faction);
  type.Property("isBoss", &Self::isBoss).Property("bonusInfo", &Self::bonusInfo);
  type.Property("rewardData", &Self::rewardData).Property("effects", &Self::effects);
  type.Property("foodSpawnInfos", &Self::foodSpawnInfos);
  type.Property("weaponSpawnInfos", &Self::weaponSpawnInfos);
  type.Method("IsValid", &Self::IsValid)
      .Method(
          "From", +[](Self& self, engine::ScriptTable lt) { self.From(TableRow(std::move(lt))); });
}

void DescribeType(TypeBuilder<ItemData>& type) {
  type.Name("ItemData").Property("itemID", &ItemData::itemID).Property("name", &ItemData::name);
}

void DescribeType(TypeBuilder<NpcData>& type) {
  type.Name("NpcData").Property("npcID", &NpcData::npcID);
}

void DescribeType(TypeBuilder<PropertyData>& type) {
  type.Name("PropertyData").Property("property", &PropertyData::property);
  type.Property("upToProperty", &PropertyData::upToProperty);
  type.Property("downToProperty", &PropertyData::downToProperty);
}

void MonsterDataManager::Describe(TypeBuilder<MonsterDataManager>& type) {
  using Self = MonsterDataManager;
  type.Name("MonsterDataManager");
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
  type.StaticMethod(
      "GetMonsterPrefab", +[](int32_t monsterID) {
        const std::string* const prefab = GetMonsterPrefab(monsterID);
        return prefab ? engine::Value::Of(*prefab) : engine::Value();
      });
  type.StaticMethod(
      "GetMonsterBaseFXs", +[](int32_t monsterID) {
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
  type.Name("SkillDataManager");
  type.StaticMethod("InitBasicData", &InitBasicData).StaticMethod("InitInitiativeData", &InitInitiativeData);
  type.StaticMethod("InitAttackEffectItems", &InitAttackEffectItems);
  type.StaticMethod("InitPassiveData", &InitPassiveData).StaticMethod("InitAIData", &InitAIData);
  type.StaticMethod("InitPlayerSkillCache", &InitPlayerSkillCache);
  type.StaticMethod("RefreshPlayerSkillCache", &RefreshPlayerSkillCache);
  type.StaticMethod("ResetPlayerSkillCache", &ResetPlayerSkillCache);
  type.StaticMethod("ClearPlayerSkillCache", &ClearPlayerSkillCache);
  type.StaticMethod(
      "GetSkillBasicData", +[](int32_t skillID) { return GetSkillBasicData(skillID); });
  type.StaticMethod(
      "GetSkillPassiveData",
      +[](int32_t skillID, int32_t level) { return GetSkillPassiveData(skillID, level); });
  type.StaticMethod(
      "GetSkillAIData", +[](int32_t skillID) { return GetSkillAIData(skillID); });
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
  type.Name("StatusEffectDataManager");
  type.StaticMethod("Init", &Init).StaticMethod("InitShow", &InitShow);
  type.StaticMethod("InitStagerandomEffect", &InitStagerandomEffect);
  type.StaticMethod("InitEffectStateBuff", &InitEffectStateBuff);
  type.StaticMethod("GetStatusEffectData", &GetStatusEffectData);
  type.StaticMethod("GetStatusEffectShowData", &GetStatusEffectShowData);
  type.StaticMethod("GetStageRandomEffectData", &GetStageRandomEffectData);
  // Scripts get a list of their own.
  type.StaticMethod(
      "GetEffectForStateDatasByPuppetID", +[](int32_t puppetID) {
        Rules list;
        GetEffectForStateDatasByPuppetID(puppetID, list);
        return list;
      });
  type.StaticMethod(
      "GetEffectForStateDatasByProjectileName", +[](std::string projName) {
        Rules list;
        GetEffectForStateDatasByProjectileName(projName, list);
        return list;
      });
}

void WeaponDataManager::Describe(TypeBuilder<WeaponDataManager>& type) {
  type.Name("WeaponDataManager").StaticMethod("InitWeaponDataMap", &InitWeaponDataMap);
  type.StaticMethod("InitWeaponAmmoDataMap", &InitWeaponAmmoDataMap);
  type.StaticMethod("GetWeaponData", &GetWeaponData).StaticMethod("GetAllWeaponByType", &GetAllWeaponByType);
  type.StaticMethod("GetAllWeapons", &GetAllWeapons);
}

void FoodDataManager::Describe(TypeBuilder<FoodDataManager>& type) {
  type.Name("FoodDataManager").StaticMethod("InitFoodDataMap", &InitFoodDataMap);
  type.StaticMethod("GetFoodData", &GetFoodData).StaticMethod("GetAllFoodByType", &GetAllFoodByType);
}

void ScrollDataManager::Describe(TypeBuilder<ScrollDataManager>& type) {
  type.Name("ScrollDataManager").StaticMethod("InitScrollDataMap", &InitScrollDataMap);
  type.StaticMethod("GetScrollData", &GetScrollData).StaticMethod("GetAllScrollData", &GetAllScrollData);
}

void PuppetDataManager::Describe(TypeBuilder<PuppetDataManager>& type) {
  type.Name("PuppetDataManager").StaticMethod("Init", &Init).StaticMethod("GetPuppetData", &GetPuppetData);
}

void NpcDataManager::Describe(TypeBuilder<NpcDataManager>& type) {
  type.Name("NpcDataManager")
      .StaticMethod("InitNpcData", &InitNpcData)
      .StaticMethod("GetNpcData", &GetNpcData);
}

void ItemDataManager::Describe(TypeBuilder<ItemDataManager>& type) {
  type.Name("ItemDataManager").StaticMethod("Init", &Init).StaticMethod("GetItemData", &GetItemData);
}

void PropertyDataManager::Describe(TypeBuilder<PropertyDataManager>& type) {
  type.Name("PropertyDataManager").StaticMethod("InitPropertyData", &InitPropertyData);
  type.StaticMethod("GetPropertyData", &GetPropertyData);
  type.StaticMethod("IsPropertyUpTo", &IsPropertyUpTo).StaticMethod("IsPropertyDownTo", &IsPropertyDownTo);
}

void GuideBoardDataManager::Describe(TypeBuilder<GuideBoardDataManager>& type) {
  type.Name("GuideBoardDataManager").StaticMethod("Init", &Init);
  type.StaticMethod("GetGuideBoardText", &GetGuideBoardText);
}

void UIDataManager::Describe(TypeBuilder<UIDataManager>& type) {
  type.Name("UIDataManager").StaticProperty("getNPCText", &getNPCText);
  type.StaticMethod("GetNPCText", &GetNPCText).StaticMethod("OnNPCTextCallback", &OnNPCTextCallback);
}

void Dialogue3DData::Describe(TypeBuilder<Dialogue3DData>& type) {
  using Self = Dialogue3DData;
  type.Name("DialogueManager.Dialogue3DData").Property("dialogueID", &Self::dialogueID);
  type.Property("randomly", &Self::randomly).Property("allTexts", &Self::allTexts);
  type.Property("valid", &Self::valid).Property("texts", &Self::texts);
}

void DialogueManager::Describe(TypeBuilder<DialogueManager>& type) {
  using Self = DialogueManager;
  type.Name("DialogueManager");
  type.StaticProperty("showDialogueAction", &Self::showDialogueAction);
  type.StaticProperty("closeDialogueAction", &Self::closeDialogueAction);
  type.StaticProperty("isDialogueTriggeredAction", &Self::isDialogueTriggeredAction);
  type.StaticProperty("recordTriggeredDialogueAction", &Self::recordTriggeredDialogueAction);
  type.StaticProperty("showTipAction", &Self::showTipAction);
  type.StaticProperty("closeTipAction", &Self::closeTipAction);
  type.StaticProperty("isTipTriggeredAction", &Self::isTipTriggeredAction);
  type.StaticProperty("recordTriggeredTipAction", &Self::recordTriggeredTipAction);
  AddCallable<DialogueDelegate>(type, "DialogueDelegate");
  AddCallable<DialogueDelegateWithCallback>(type, "DialogueDelegateWithCallback");
  type.StaticMethod("ShowDialogue", &ShowDialogue).StaticMethod("CloseDialogue", &CloseDialogue);
  type.StaticMethod("IsDialogueTriggered", &IsDialogueTriggered);
  type.StaticMethod("ShowTip", &ShowTip).StaticMethod("CloseTip", &CloseTip);
  type.StaticMethod("IsTipTriggered", &IsTipTriggered).StaticMethod("OnTipFinished", &OnTipFinished);
  type.StaticMethod("InitDialogue3D", &InitDialogue3D);
  type.StaticMethod("GetDialogue3DData", &GetDialogue3DData);
}

void DataManager::Describe(TypeBuilder<DataManager>& type) {
  type.Name("DataManager").StaticMethod("SetRecord", &SetRecord).StaticMethod("GetRecord", &GetRecord);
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

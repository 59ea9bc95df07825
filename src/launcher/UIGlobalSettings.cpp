/*
 * Publishes the settings of the user interface to the engine's type registry and gives code access
 * to the loaded values. The Describe functions bind registered names to C++ members, and a type
 * that contains other setting types adds those to the registry first. When the component is
 * created, OnCreated makes it reachable through Instance and fills the lookup of team settings by
 * faction. Code that uses Instance or that lookup must therefore run after OnCreated.
 */
#include "launcher/UIGlobalSettings.h"

#include <algorithm>

#include "engine/SceneObject.h"

using engine::TypeBuilder;

// The registered name differs from the C++ name here and in the other settings. Data and scripts
// that go by registered names depend on the strings, so a C++ member can be renamed freely, but a
// string can't.
void UIOptions::CommonBattle::Describe(TypeBuilder<CommonBattle>& type) {
  type.Name("UIGlobalSettings.CommonBattleUISetting").Field("hpBarBgColor", &CommonBattle::hpBarBgColor);
  type.Field("hpBarColors", &CommonBattle::hpBarColors)
      .Field("hpBarFormatStr", &CommonBattle::hpBarFormatStr);
  type.Field("hpBarFormatStrWithShield", &CommonBattle::hpBarFormatStrWithShield);
  type.Field("hpValuePerGrid", &CommonBattle::hpValuePerGrid);
  type.Field("ammoValuePerGrid", &CommonBattle::ammoValuePerGrid);
  type.Field("expGainTipSprite", &CommonBattle::expGainTipSprite);
  type.Field("xpBarSpriteBaseName", &CommonBattle::xpBarSpriteBaseName);
  type.Field("xpBgSpriteBaseName", &CommonBattle::xpBgSpriteBaseName);
}

void UIOptions::LowHp::Describe(TypeBuilder<LowHp>& type) {
  type.Name("UIGlobalSettings.LowHpSetting").Field("lowHpRatio", &LowHp::lowHpRatio);
  type.Field("lowHpChangeColor", &LowHp::lowHpChangeColor).Field("changeSpeed", &LowHp::changeSpeed);
}

void UIOptions::SelfHp::Describe(TypeBuilder<SelfHp>& type) {
  // Adds the type of its own field, so whoever registers SelfHp needn't know about LowHp.
  engine::Registry::Add<LowHp>();
  type.Name("UIGlobalSettings.SelfBattleUIHPSetting").Field("lowHpSetting", &SelfHp::lowHpSetting);
}

void UIOptions::SingleMode::Describe(TypeBuilder<SingleMode>& type) {
  type.Name("UIGlobalSettings.SingleModeBattleUISetting");
  type.Field("selfHpTableSprite", &SingleMode::selfHpTableSprite);
  type.Field("enemyHpTableSprite", &SingleMode::enemyHpTableSprite);
  type.Field("selfNameColor", &SingleMode::selfNameColor)
      .Field("friendNameColor", &SingleMode::friendNameColor);
  type.Field("oppoNameColor", &SingleMode::oppoNameColor).Field("selfHPColor", &SingleMode::selfHPColor);
  type.Field("friendHPColor", &SingleMode::friendHPColor).Field("oppoHPColor", &SingleMode::oppoHPColor);
}

// Has no fields for opponents, unlike SingleMode: this one distinguishes only the player and
// friends.
void UIOptions::SelfTeam::Describe(TypeBuilder<SelfTeam>& type) {
  type.Name("UIGlobalSettings.SelfTeamBattleUISetting")
      .Field("selfHpTableSprite", &SelfTeam::selfHpTableSprite);
  type.Field("friendHpTableSprite", &SelfTeam::friendHpTableSprite);
  type.Field("selfNameColor", &SelfTeam::selfNameColor).Field("friendNameColor", &SelfTeam::friendNameColor);
  type.Field("selfHPColor", &SelfTeam::selfHPColor).Field("friendHPColor", &SelfTeam::friendHPColor);
}

void UIOptions::TeamLook::Describe(TypeBuilder<TeamLook>& type) {
  type.Name("UIGlobalSettings.TeamUISetting").Field("hpTableSprite", &TeamLook::hpTableSprite);
  type.Field("nameColor", &TeamLook::nameColor).Field("hPColor", &TeamLook::hPColor);
}

void UIOptions::TeamMode::Describe(TypeBuilder<TeamMode>& type) {
  // TeamLook is the type behind "uiSetting", so it is added before the field that uses it is
  // described.
  engine::Registry::Add<TeamLook>();
  // The faction is also the key under which UIGlobalSettings::OnCreated files this entry.
  type.Name("UIGlobalSettings.TeamModeBattleUISetting").Field("teamFaction", &TeamMode::teamFaction);
  type.Field("uiSetting", &TeamMode::uiSetting);
}

void UIOptions::Flow::Describe(TypeBuilder<Flow>& type) {
  // GetUIFlowSetting searches by this name, so it should be unique among the flow settings.
  type.Name("UIGlobalSettings.FlowSetting").Field("atlasName", &Flow::atlasName);
  type.Field("frameTexture", &Flow::frameTexture)
      .Field("speedX", &Flow::speedX)
      .Field("speedY", &Flow::speedY);
}

void UIOptions::CloseMask::Describe(TypeBuilder<CloseMask>& type) {
  type.Name("UIGlobalSettings.CloseMask").Field("name", &CloseMask::name).Field("atlas", &CloseMask::atlas);
  type.Field("sprite", &CloseMask::sprite).Field("defaultColor", &CloseMask::defaultColor);
  type.Field("colorForUI", &CloseMask::colorForUI);
  type.Field("colorForSecondaryUI", &CloseMask::colorForSecondaryUI);
}

void UIOptions::Effect::Describe(TypeBuilder<Effect>& type) {
  type.Name("UIGlobalSettings.UIEffectSetting").Field("timeInteval", &Effect::timeInteval);
  type.Field("flowTimes", &Effect::flowTimes);
}

// Registering UIOptions brings in the whole tree of settings. LowHp and TeamLook are missing from
// the list below because SelfHp and TeamMode add them.
void UIOptions::Describe(TypeBuilder<UIOptions>& type) {
  engine::Registry::Add<CommonBattle>();
  engine::Registry::Add<SelfHp>();
  engine::Registry::Add<SingleMode>();
  engine::Registry::Add<SelfTeam>();
  engine::Registry::Add<TeamMode>();
  engine::Registry::Add<Flow>();
  engine::Registry::Add<CloseMask>();
  engine::Registry::Add<Effect>();
  type.Name("UIGlobalSettings.UIOptions").Field("commonBattleUISetting", &UIOptions::commonBattleUISetting);
  type.Field("selfBattleUIHPSetting", &UIOptions::selfBattleUIHPSetting);
  type.Field("singleModeBattleUISetting", &UIOptions::singleModeBattleUISetting);
  type.Field("selfTeamBattleUISetting", &UIOptions::selfTeamBattleUISetting);
  // This registers the plain list only. The similarly named teamModeBattleUISettings, with an "s"
  // at the end, isn't a registered field; OnCreated fills it from this list.
  type.Field("teamModeBattleUISetting", &UIOptions::teamModeBattleUISetting);
  // The member reminderPrefab is known to the registry as "reminderSetting".
  type.Field("flowSettings", &UIOptions::flowSettings).Field("reminderSetting", &UIOptions::reminderPrefab);
  type.Field("closeMask", &UIOptions::closeMask)
      .Field("blackEquipMaterials", &UIOptions::blackEquipMaterials);
  type.Field("uiEffectSetting", &UIOptions::uiEffectSetting);
  type.Field("enableSkillShowFury", &UIOptions::enableSkillShowFury);
  type.Field("enableSkillShowAssist", &UIOptions::enableSkillShowAssist);
}

void UIGlobalSettings::Describe(TypeBuilder<UIGlobalSettings>& type) {
  // The one call that starts the registration of all setting types, as UIOptions adds the others
  // in turn.
  engine::Registry::Add<UIOptions>();
  type.Name("UIGlobalSettings").Base<Component>().Field("uiOptions", &UIGlobalSettings::uiOptions);
  // Instance is registered as a static property, so it can be reached by name without an object.
  type.Field("functionLockRoot", &UIGlobalSettings::functionLockRoot).StaticProperty("Instance", &Instance);
}

// Needs the list of team settings to be loaded already: entries added to it later don't reach the
// lookup by faction. If a second component is created, Instance points to that one from then on.
void UIGlobalSettings::OnCreated() {
  Instance = this;
  for (const UIOptions::TeamMode& team : uiOptions.teamModeBattleUISetting)
    uiOptions.teamModeBattleUISettings.emplace(team.teamFaction, team);
}

// Compares names exactly and returns the first match, or null if there is none. The pointer leads
// into flowSettings itself, so it must not be kept across changes to that list.
const UIOptions::Flow* UIGlobalSettings::GetUIFlowSetting(std::string_view atlasName) const {
  const auto found = std::ranges::find(uiOptions.flowSettings, atlasName, &UIOptions::Flow::atlasName);
  return found == uiOptions.flowSettings.end() ? nullptr : &*found;
}

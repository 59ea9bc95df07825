#include "interface/settings/UIGlobalSettings.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/Service.h"
#include "engine/ui/input/Button.h"
#include "engine/ui/input/ClickSound.h"
#include "engine/ui/input/Pointers.h"
#include "engine/ui/input/Toggle.h"
#include "interface/widgets/ClickBehaviours.h"
#include "interface/widgets/Markers.h"
#include "view/sound/RoomSounds.h"
#include "view/sound/SoundManager.h"

using engine::TypeBuilder;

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
  engine::Registry::Add<TeamLook>();
  type.Name("UIGlobalSettings.TeamModeBattleUISetting").Field("teamFaction", &TeamMode::teamFaction);
  type.Field("uiSetting", &TeamMode::uiSetting);
}

void UIOptions::Flow::Describe(TypeBuilder<Flow>& type) {
  type.Name("UIGlobalSettings.FlowSetting").Field("atlasName", &Flow::atlasName);
  type.Field("frameTexture", &Flow::frameTexture)
      .Field("speedX", &Flow::speedX)
      .Field("speedY", &Flow::speedY);
}

void UIOptions::Reminder::Describe(TypeBuilder<Reminder>& type) {
  type.Name("UIGlobalSettings.ReminderSetting").Field("prefab", &Reminder::prefab);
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

void UIOptions::Describe(TypeBuilder<UIOptions>& type) {
  engine::Registry::Add<CommonBattle>();
  engine::Registry::Add<SelfHp>();
  engine::Registry::Add<SingleMode>();
  engine::Registry::Add<SelfTeam>();
  engine::Registry::Add<TeamMode>();
  engine::Registry::Add<Flow>();
  engine::Registry::Add<Reminder>();
  engine::Registry::Add<CloseMask>();
  engine::Registry::Add<Effect>();
  type.Name("UIGlobalSettings.UIOptions").Field("commonBattleUISetting", &UIOptions::commonBattleUISetting);
  type.Field("selfBattleUIHPSetting", &UIOptions::selfBattleUIHPSetting);
  type.Field("singleModeBattleUISetting", &UIOptions::singleModeBattleUISetting);
  type.Field("selfTeamBattleUISetting", &UIOptions::selfTeamBattleUISetting);
  type.Field("teamModeBattleUISetting", &UIOptions::teamModeBattleUISetting);
  type.Field("flowSettings", &UIOptions::flowSettings).Field("reminderSetting", &UIOptions::reminderSetting);
  type.Field("closeMask", &UIOptions::closeMask)
      .Field("blackEquipMaterials", &UIOptions::blackEquipMaterials);
  type.Field("uiEffectSetting", &UIOptions::uiEffectSetting);
  type.Field("enableSkillShowFury", &UIOptions::enableSkillShowFury);
  type.Field("enableSkillShowAssist", &UIOptions::enableSkillShowAssist);
}

void UISoundOptions::CloseMask::Describe(TypeBuilder<CloseMask>& type) {
  type.Name("UIGlobalSettings.CloseMaskSounds").Field("openUI", &CloseMask::openUI);
  type.Field("closeUI", &CloseMask::closeUI).Field("openSecondaryUI", &CloseMask::openSecondaryUI);
  type.Field("closeSecondaryUI", &CloseMask::closeSecondaryUI);
}

void UISoundOptions::Describe(TypeBuilder<UISoundOptions>& type) {
  engine::Registry::Add<CloseMask>();
  type.Name("UIGlobalSettings.SoundOptions").Field("clickTab", &UISoundOptions::clickTab);
  type.Field("clickButton", &UISoundOptions::clickButton).Field("clickToggle", &UISoundOptions::clickToggle);
  type.Field("closeMask", &UISoundOptions::closeMask);
}

void UIFunctionOptions::Describe(TypeBuilder<UIFunctionOptions>& type) {
  type.Name("UIGlobalSettings.FunctionOptions");
  type.Field("functionLockRoot", &UIFunctionOptions::functionLockRoot);
}

void UIGlobalSettings::Describe(TypeBuilder<UIGlobalSettings>& type) {
  engine::Registry::Add<UIOptions>();
  engine::Registry::Add<UISoundOptions>();
  engine::Registry::Add<UIFunctionOptions>();
  type.Name("UIGlobalSettings").Base<Component>().Field("uiOptions", &UIGlobalSettings::uiOptions);
  type.Field("soundOptions", &UIGlobalSettings::soundOptions);
  type.Field("functionOptions", &UIGlobalSettings::functionOptions).StaticProperty("Instance", &Instance);
}

void UIGlobalSettings::OnCreated() {
  Instance = this;
  for (const UIOptions::TeamMode& team : uiOptions.teamModeBattleUISetting)
    uiOptions.teamModeBattleUISettings.emplace(team.teamFaction, team);
  Listen(engine::Service<engine::ui::Pointers>().onClick, &UIGlobalSettings::PlayClickSound);
}

const UISoundOptions::Clip* UIGlobalSettings::ChooseClickSound(const engine::SceneObject& clicked) const {
  if (clicked.GetComponent<engine::ui::ClickSound>() || clicked.GetComponent<UIPlaySoundEx>()) return nullptr;
  if (clicked.GetComponent<Tab>()) return &soundOptions.clickTab;
  if (clicked.GetComponent<battle::ButtonSound>()) return &soundOptions.clickButton;
  if (clicked.GetComponent<engine::ui::Toggle>()) return &soundOptions.clickToggle;
  return clicked.GetComponent<engine::ui::Button>() ? &soundOptions.clickButton : nullptr;
}

void UIGlobalSettings::PlayClickSound(engine::SceneObject* clicked) {
  const auto* const clip = clicked ? ChooseClickSound(*clicked) : nullptr;
  if (clip && battle::SoundManager::Instance) battle::SoundManager::Instance->PlayUISound(*clip, 1);
}

const UIOptions::Flow* UIGlobalSettings::GetUIFlowSetting(std::string_view atlasName) const {
  const auto found = std::ranges::find(uiOptions.flowSettings, atlasName, &UIOptions::Flow::atlasName);
  return found == uiOptions.flowSettings.end() ? nullptr : &*found;
}

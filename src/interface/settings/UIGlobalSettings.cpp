/*
 * Describes the interface settings to the engine's type registry and plays the sounds of clicks.
 * Registration runs from the outside inwards: the component adds its option groups, and these add
 * the types nested in them. When the component is created, it makes itself the shared Instance,
 * indexes the team settings by faction and starts to listen to the pointers' click event. From
 * then on a click goes to PlayClickSound, which has ChooseClickSound pick a clip by the components
 * of the clicked object and passes it to the sound manager.
 */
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

namespace interface {

using engine::TypeBuilder;

// The registered name is a text of its own that differs from the C++ name. Renaming the struct
// doesn't change it, and the same is true of the other types here that call Name.
void UIOptions::CommonBattle::Describe(TypeBuilder<CommonBattle>& type) {
  using Self = CommonBattle;
  type.Name("UIGlobalSettings.CommonBattleUISetting")
      .Fields<&Self::hpBarBgColor, &Self::hpBarColors, &Self::hpBarFormatStr, &Self::hpBarFormatStrWithShield,
              &Self::hpValuePerGrid, &Self::ammoValuePerGrid>()
      .InertFields<&Self::expGainTipSprite, &Self::xpBarSpriteBaseName, &Self::xpBgSpriteBaseName>();
}

void UIOptions::LowHp::Describe(TypeBuilder<LowHp>& type) {
  using Self = LowHp;
  type.Name("UIGlobalSettings.LowHpSetting")
      .Fields<&Self::lowHpRatio, &Self::lowHpChangeColor, &Self::changeSpeed>();
}

void UIOptions::SelfHp::Describe(TypeBuilder<SelfHp>& type) {
  // Adds the type of its own field, so whoever registers SelfHp needn't know about LowHp.
  engine::Registry::Add<LowHp>();
  type.Name("UIGlobalSettings.SelfBattleUIHPSetting").Fields<&SelfHp::lowHpSetting>();
}

void UIOptions::SingleMode::Describe(TypeBuilder<SingleMode>& type) {
  using Self = SingleMode;
  type.Name("UIGlobalSettings.SingleModeBattleUISetting");
  type.Fields<&Self::selfNameColor, &Self::friendNameColor, &Self::oppoNameColor, &Self::selfHPColor,
              &Self::friendHPColor, &Self::oppoHPColor>()
      .InertFields<&Self::selfHpTableSprite, &Self::enemyHpTableSprite>();
}

void UIOptions::SelfTeam::Describe(TypeBuilder<SelfTeam>& type) {
  using Self = SelfTeam;
  type.Name("UIGlobalSettings.SelfTeamBattleUISetting")
      .Fields<&Self::selfNameColor, &Self::friendNameColor, &Self::selfHPColor, &Self::friendHPColor>()
      .InertFields<&Self::selfHpTableSprite, &Self::friendHpTableSprite>();
}

void UIOptions::TeamLook::Describe(TypeBuilder<TeamLook>& type) {
  using Self = TeamLook;
  type.Name("UIGlobalSettings.TeamUISetting")
      .Fields<&Self::nameColor, &Self::hPColor>()
      .InertFields<&Self::hpTableSprite>();
}

void UIOptions::TeamMode::Describe(TypeBuilder<TeamMode>& type) {
  // TeamLook is used inside TeamMode and is therefore registered together with it.
  engine::Registry::Add<TeamLook>();
  type.Name("UIGlobalSettings.TeamModeBattleUISetting")
      .Fields<&TeamMode::teamFaction, &TeamMode::uiSetting>();
}

void UIOptions::Flow::Describe(TypeBuilder<Flow>& type) {
  // `atlasName` is the key by which GetUIFlowSetting finds an entry.
  type.Name("UIGlobalSettings.FlowSetting")
      .Fields<&Flow::atlasName, &Flow::frameTexture, &Flow::speedX, &Flow::speedY>();
}

void UIOptions::Reminder::Describe(TypeBuilder<Reminder>& type) {
  type.Name("UIGlobalSettings.ReminderSetting").Fields<&Reminder::prefab>();
}

void UIOptions::CloseMask::Describe(TypeBuilder<CloseMask>& type) {
  using Self = CloseMask;
  type.In("UIGlobalSettings")
      .Fields<&Self::name, &Self::atlas, &Self::sprite, &Self::defaultColor, &Self::colorForUI,
              &Self::colorForSecondaryUI>();
}

void UIOptions::Effect::Describe(TypeBuilder<Effect>& type) {
  type.Name("UIGlobalSettings.UIEffectSetting").Fields<&Effect::timeInteval, &Effect::flowTimes>();
}

void UIOptions::Describe(TypeBuilder<UIOptions>& type) {
  using Self = UIOptions;
  // LowHp and TeamLook are not in this list because SelfHp and TeamMode add them. A new nested
  // type has to be added either here or by the type that contains it.
  engine::AddTypes<CommonBattle, SelfHp, SingleMode, SelfTeam, TeamMode, Flow, Reminder, CloseMask, Effect>();
  type.In("UIGlobalSettings")
      .Fields<&Self::commonBattleUISetting, &Self::selfBattleUIHPSetting, &Self::singleModeBattleUISetting,
              &Self::selfTeamBattleUISetting, &Self::teamModeBattleUISetting, &Self::reminderSetting,
              &Self::closeMask, &Self::blackEquipMaterials, &Self::uiEffectSetting>()
      .InertFields<&Self::flowSettings, &Self::enableSkillShowFury, &Self::enableSkillShowAssist>();
}

void UISoundOptions::CloseMask::Describe(TypeBuilder<CloseMask>& type) {
  using Self = CloseMask;
  // There are two C++ types called CloseMask, one for looks and one for sounds. The name given
  // here keeps them apart in the registry.
  type.Name("UIGlobalSettings.CloseMaskSounds")
      .Fields<&Self::openUI, &Self::closeUI, &Self::openSecondaryUI, &Self::closeSecondaryUI>();
}

void UISoundOptions::Describe(TypeBuilder<UISoundOptions>& type) {
  using Self = UISoundOptions;
  engine::Registry::Add<CloseMask>();
  type.Name("UIGlobalSettings.SoundOptions")
      .Fields<&Self::clickTab, &Self::clickButton, &Self::clickToggle, &Self::closeMask>();
}

void UIFunctionOptions::Describe(TypeBuilder<UIFunctionOptions>& type) {
  type.Name("UIGlobalSettings.FunctionOptions");
  type.Fields<&UIFunctionOptions::functionLockRoot>();
}

void UIGlobalSettings::Describe(TypeBuilder<UIGlobalSettings>& type) {
  using Self = UIGlobalSettings;
  // Adding these three groups brings in all the nested types as well, so registering the component
  // is enough.
  engine::AddTypes<UIOptions, UISoundOptions, UIFunctionOptions>();
  type.Base<Component>()
      .Fields<&Self::uiOptions, &Self::soundOptions, &Self::functionOptions>()
      .StaticProperties<&Instance>();
}

// The options must be filled in before this runs, since the index by faction is built from them
// here.
void UIGlobalSettings::OnCreated() {
  Instance = this;
  // The index is built once. A team that is added to the list later is not found in it unless it
  // is added there too.
  for (const UIOptions::TeamMode& team : uiOptions.teamModeBattleUISetting)
    uiOptions.teamModeBattleUISettings.emplace(team.teamFaction, team);
  // One listener on the shared pointers serves all clickable objects, so the buttons need no sound
  // code of their own.
  Listen(engine::Service<engine::ui::Pointers>().onClick, &UIGlobalSettings::PlayClickSound);
}

// The order of the checks decides which sound wins when an object has several of these components.
// An object with both Tab and Button gets the tab sound, one with both Toggle and Button the
// toggle sound. Null means that no sound is played from here.
const UISoundOptions::Clip* UIGlobalSettings::ChooseClickSound(const engine::SceneObject& clicked) const {
  // Comes first so that an object with one of these two components gets no common sound, even if
  // it is also a tab or a button.
  if (clicked.GetComponent<engine::ui::ClickSound>() || clicked.GetComponent<UIPlaySoundEx>()) return nullptr;
  if (clicked.GetComponent<Tab>()) return &soundOptions.clickTab;
  // Scripts add this marker with AddButtonSoundSafe to objects without a Button. They then sound
  // like a real button.
  if (clicked.GetComponent<battle::ButtonSound>()) return &soundOptions.clickButton;
  if (clicked.GetComponent<engine::ui::Toggle>()) return &soundOptions.clickToggle;
  return clicked.GetComponent<engine::ui::Button>() ? &soundOptions.clickButton : nullptr;
}

// `clicked` may be null, and then there is no sound. The clip is a pointer into `soundOptions` and
// is used at once, not stored.
void UIGlobalSettings::PlayClickSound(engine::SceneObject* clicked) {
  const auto* const clip = clicked ? ChooseClickSound(*clicked) : nullptr;
  if (clip && battle::SoundManager::Instance) battle::SoundManager::Instance->PlayUISound(*clip, 1);
}

// Searches from the front, so the first of several entries with the same atlas name counts. The
// result points into the list itself: don't keep it beyond a change of the list. An unknown name
// gives null.
const UIOptions::Flow* UIGlobalSettings::GetUIFlowSetting(std::string_view atlasName) const {
  const auto found = std::ranges::find(uiOptions.flowSettings, atlasName, &UIOptions::Flow::atlasName);
  return found == uiOptions.flowSettings.end() ? nullptr : &*found;
}

}  // namespace interface

/*
 * Passes a fighter's values on to the widgets over its head. `Load` finds the widgets by name and
 * must run first; templates may lack parts, as the setters test for them. While the opening
 * animation runs, new values for health and resilience wait in `missed` and are drawn when it
 * ends. Icons arrive later through a callback, which checks that they are still wanted. Colours
 * depend on the own player and on the kind of stage, so they need a running battle.
 */
#include "interface/heads/CharacterHeadInfo.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/combat/states/CharacterFilter.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/room/RoomStatic.h"
#include "core/SceneOperations.h"
#include "core/TimeInfoManager.h"
#include "engine/As.h"
#include "engine/Guard.h"
#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/ui/Picture.h"
#include "interface/controls/FindPart.h"
#include "interface/settings/UIGlobalSettings.h"
#include "script_slots/LuaFunctionHelper.h"

namespace interface {

using battle::FightableCharacter;
using engine::SceneObject;
using engine::ui::Label;
using engine::ui::Picture;
using engine::ui::Sprite;

namespace {

// Name under which the routine is started and stopped; both calls must use the same one.
constexpr const char* kOpening = "UpdateOpenAnimation";
constexpr int32_t kHideDelayMs = 100;

}  // namespace

void CharacterHeadInfo::Describe(engine::TypeBuilder<CharacterHeadInfo>& type) {
  type.Base<battle::HeadInfo>();
  type.Fields<&CharacterHeadInfo::ammoInitPos>();
}

// ---- Parts

template <class T>
T* CharacterHeadInfo::FindPart(std::string_view name) const {
  // Needs the qualified name, because this member hides the free function.
  return interface::FindPart<T>(&GetSceneObject(), name);
}

void CharacterHeadInfo::Load() {
  // A second pass would build the tables again, with new copies of their pieces.
  if (std::exchange(isLoaded_, true)) return;
  const auto find = [this](const char* name) { return CommonExtern::FindChild(&GetSceneObject(), name); };
  labTitle_ = FindPart<Label>("Title");
  labName_ = FindPart<Label>("Name");
  labLevel_ = FindPart<Label>("Level");
  // Sprite and picture share one object name, so a template can use either kind for the icon. The
  // same goes for `HP`.
  sprHeadIcon_ = FindPart<Sprite>("HeadIcon");
  texHeadIcon_ = FindPart<Picture>("HeadIcon");
  sprClassType_ = FindPart<Sprite>("ClassType");
  skyArenaIcon_ = FindPart<Picture>("SkyArenaIcon");

  if (auto* const root = find("HPRoot")) hpTableRoot_.emplace(*root);
  if (auto* const root = find("FirstShieldRoot")) firstShieldTableRoot_.emplace(*root);
  if (auto* const root = find("SecondShieldRoot")) secondShieldTableRoot_.emplace(*root);
  if (auto* const root = find("AmmoRoot")) ammoTableRoot.emplace(*root);

  proHP_ = Progress(find("HP"));
  proResilience_ = Progress(find("Resilience"));
  proCast_ = Progress(find("Cast"));
  proTP_ = Progress(find("TP"));
  proArmorHP_ = Progress(find("ArmorHP"));
  ammoRecoverProgress_ = Progress(find("AmmoRecoverProgress"));
  sprHP_ = FindPart<Sprite>("HP");
  hpTexture_ = FindPart<Picture>("HP");
  sprResilience_ = FindPart<Sprite>("Resilience");
  sprCast_ = FindPart<Sprite>("Cast");
  if (proHP_) hpGridSplit_ = proHP_.go->GetComponentInChildren<UISplitGrid>(true);
  // A tiled health sprite without a grid component gets one here, so that its cells can follow the
  // maximum health.
  if (!hpGridSplit_ && sprHP_ && sprHP_->GetKind() == Sprite::Kind::Tiled)
    hpGridSplit_ = &sprHP_->GetSceneObject().AddComponent<UISplitGrid>();
  if (SceneObject* const exp = find("Exp")) {
    spriteExp_ = exp->GetComponent<Sprite>();
    // Searched only below `Exp`, since other parts may have a child of the same name.
    spriteExpBg_ = interface::FindPart<Sprite>(exp, "Bg");
  }

  devilsTip = find("DevilsTip");
  friendTip_ = find("FriendTip");
  if (devilsTip) devilsTip->SetActive(false);
  if (friendTip_) friendTip_->SetActive(false);
}

void CharacterHeadInfo::player(battle::Player* value) {
  player_ = value;
  // Reaches the table only once `Load` has created it.
  if (ammoTableRoot) ammoTableRoot->player = value;
}

void CharacterHeadInfo::OnDestroyed() {
  // The timer would otherwise call back into a destroyed object.
  core::TimeInfoManager::StopTimer(recoverTimer_);
}

// ---- Texts and pictures

void CharacterHeadInfo::SetName(const std::string& name) {
  if (labName_) labName_->SetText(name);
}

void CharacterHeadInfo::SetTitleName(const std::string& titleName) {
  if (labTitle_) labTitle_->SetText(titleName);
}

void CharacterHeadInfo::SetLevel(int32_t level) {
  if (!labLevel_) return;
  engine::Guard("Level over a head", [&] {
    const auto& format = script_slots::LuaFunctionHelper::GetFormattedLevel;
    // Plain digits are used if no script has filled the slot or if this head ignores the format.
    labLevel_->SetText(format && !ignoreLvFmt ? format(level) : engine::ToText(int64_t{level}));
  });
}

void CharacterHeadInfo::SetClassType(int32_t classType) {
  // A call during the opening animation is dropped, not repeated later.
  if (sprClassType_ && !isOpenAnimation())
    sprClassType_->SetSpriteName(engine::Format("class_{0}", classType));
}

void CharacterHeadInfo::LoadPicture(engine::Ref<Picture>& shown, std::string& wanted, std::string name,
                                    bool showWithout) {
  if (!shown || !VTPackSystem::ResourceManager::isValid()) return;
  // Hidden until the new texture arrives, so that the former icon isn't shown for the new name.
  shown->SetEnabled(false);
  wanted = name;
  // Captures `shown` and `wanted` by reference, so callers must pass members of this object, not
  // local variables. The name is copied, as it identifies this one request.
  const auto arrived = [&shown, &wanted, name, showWithout](SceneObject* loaded) {
    // If A and then B are requested and A arrives last, `wanted` is B and A is ignored. When
    // loading fails, `showWithout` decides whether the widget is enabled without a texture or
    // stays hidden.
    if (!shown || wanted != name || (!loaded && !showWithout)) return;
    const auto* const picture = loaded ? loaded->GetComponent<Picture>() : nullptr;
    shown->SetMainTexture(picture ? picture->GetMainTexture() : nullptr);
    shown->SetEnabled(true);
  };
  engine::Guard("Icon over a head", [&] {
    VTPackSystem::ResourceManager::Instance->LoadUITexture(name, {this, arrived});
  });
}

void CharacterHeadInfo::SetHeadIcon(const std::string& headIcon) {
  // Fighters without an icon keep the one of the template.
  if (headIcon.empty() && headIcon_.empty()) return;
  if (sprHeadIcon_) sprHeadIcon_->SetSpriteName(headIcon);
  if (headIcon.empty()) {
    if (texHeadIcon_) texHeadIcon_->SetEnabled(false);
  } else {
    LoadPicture(texHeadIcon_, headIcon_, headIcon, true);
  }
  // Also stored for an empty name, so that a texture still loading for the former icon no longer
  // matches.
  headIcon_ = headIcon;
}

void CharacterHeadInfo::SetSkyArenaIcon(const std::string& skyIcon) {
  // With `false`, a picture that can't be loaded leaves the widget hidden.
  LoadPicture(skyArenaIcon_, skyIcon_, engine::Format(skyIcon, ""), false);
}

void CharacterHeadInfo::SetExpSprite(const battle::PlayerData& playerData) {
  if (!UIGlobalSettings::Instance) return;
  const auto& names = UIGlobalSettings::Instance->uiOptions.commonBattleUISetting;
  const auto choose = [&](Sprite* sprite, const std::string& baseName) {
    // A base name of `xp` and a branch type of 2 give `xp_2`.
    if (sprite) sprite->SetSpriteName(engine::Format("{0}_{1}", baseName, playerData.creatureBranchType));
  };
  choose(spriteExp_.Get(), names.xpBarSpriteBaseName);
  choose(spriteExpBg_.Get(), names.xpBgSpriteBaseName);
}

// ---- Plain bars

CharacterHeadInfo::Progress::Progress(SceneObject* object) : go(object) {
  // A missing object gives an empty bar, whose `Update` changes nothing.
  if (!object) return;
  slider = object->GetComponent<engine::ui::ProgressBar>();
  anmSlider = object->GetComponent<UIAnimatedSlider>();
  const engine::Transform* const text = object->GetTransform().Find("Label");
  label = text ? text->GetComponent<Label>() : nullptr;
}

void CharacterHeadInfo::Progress::Update(double cur, double max) {
  const float fraction = heads::GetFraction(cur, max);
  // An object may have both components; the animated one takes precedence and then is the only one
  // set.
  if (anmSlider) {
    anmSlider->SetValue(fraction);
  } else if (slider) {
    slider->SetValue(fraction);
  }
  // Cuts the fraction off, so 0.999 shows 99% and 100% appears only for a full bar.
  if (label) label->SetText(engine::Format("{0}%", engine::TruncateTo<int32_t>(fraction * 100)));
}

void CharacterHeadInfo::SetHP(double curHP, double maxHP, FightableCharacter& character) {
  engine::Guard("Health over a head", [&] {
    // Only the plain bar waits for the opening animation; the table below is updated at once.
    UpdateOpened(proHP_, curHP, maxHP);
    const auto* const player = engine::As<battle::Player>(&character);
    if (hpTableRoot_) hpTableRoot_->NewUpdate(curHP, maxHP, player && player->isSelf());
  });
}

void CharacterHeadInfo::SetShield(double curHP, double curShield, double maxShield, bool fillFirstTable) {
  if (!firstShieldTableRoot_ || !secondShieldTableRoot_) return;
  if (curShield == 0) {
    firstShieldTableRoot_->NewUpdate(0, maxShield, false);
    secondShieldTableRoot_->NewUpdate(0, maxShield, false);
    return;
  }
  // With a maximum of 1000, 600 health and a shield of 200, the first table shows 800 and the
  // second nothing. If `fillFirstTable` is set, the first is full and half transparent, and the
  // second shows 200.
  firstShieldTableRoot_->NewUpdate(fillFirstTable ? maxShield : curHP + curShield, maxShield, false);
  secondShieldTableRoot_->NewUpdate(fillFirstTable ? curShield : 0, maxShield, false);
  // Set in both cases, because the table keeps the transparency of an earlier call.
  firstShieldTableRoot_->UpdateSpriteAlpha(fillFirstTable ? 0.5f : 1);
}

void CharacterHeadInfo::OnMaxHpChanged(double curMaxHP) {
  if (hpGridSplit_ && !isOpenAnimation()) hpGridSplit_->OnMaxValueChanged(heads::ToWhole(curMaxHP));
}

void CharacterHeadInfo::UpdateHpGrid(const FightableCharacter& character) {
  const auto* const player = engine::As<battle::Player>(&character);
  // Only players carry values for the grid; for other fighters it stays as it is.
  if (player && hpGridSplit_ && !isOpenAnimation())
    hpGridSplit_->SetPerGridValue(player->playerData.hpPerGridValue, player->playerData.maxHP);
}

void CharacterHeadInfo::SetResilience(double cur, double max) {
  engine::Guard("Resilience over a head", [&] { UpdateOpened(proResilience_, cur, max); });
}

void CharacterHeadInfo::SetArmorHP(float cur, float max) {
  // Unlike health, a value that comes during the opening animation is dropped, not kept for its
  // end.
  if (!isOpenAnimation()) proArmorHP_.Update(cur, max);
}

void CharacterHeadInfo::SetTP(double curTP, double maxTP) {
  engine::Guard("Power over a head", [&] { proTP_.Update(curTP, maxTP); });
}

void CharacterHeadInfo::SetCast(float curFrame, float totalFrame) {
  if (!proCast_) return;
  proCast_.Update(curFrame, totalFrame);
  const float part = heads::GetFraction(curFrame, totalFrame);
  // Hides the bar at 0 and beyond the end: 30 of 60 frames is visible, 61 of 60 isn't. A total of
  // 0 counts as a fraction of 0.
  proCast_.go->SetActive(part > 0 && part <= 1);
}

// Shows how far the ammunition has recovered. A bar that has just become full stays visible for a moment.
void CharacterHeadInfo::SetAmmoRecoverProgress(float curValue, float maxValue) {
  if (!ammoRecoverProgress_) return;
  // Cancels a pending hiding first, as it would otherwise remove a bar that has begun to fill
  // again.
  core::TimeInfoManager::StopTimer(std::exchange(recoverTimer_, 0));
  ammoRecoverProgress_.Update(curValue, maxValue);
  const float part = heads::GetFraction(curValue, maxValue);
  if (part > 0 && part < 1) return ammoRecoverProgress_.go->SetActive(true);
  // An empty bar takes this path too. Neither case activates the bar, so one that is already
  // hidden stays hidden.
  recoverTimer_ =
      core::TimeInfoManager::StartTimer(kHideDelayMs, 0, {this, &CharacterHeadInfo::HideRecoverProgress});
}

void CharacterHeadInfo::HideRecoverProgress() {
  // The timer has fired, so its id must not be stopped later.
  recoverTimer_ = 0;
  if (ammoRecoverProgress_) ammoRecoverProgress_.go->SetActive(false);
}

void CharacterHeadInfo::SetExp(int32_t curExp, int32_t maxExp) {
  if (spriteExp_) spriteExp_->SetFillAmount(heads::GetFraction(curExp, maxExp));
}

// ---- The opening animation

void CharacterHeadInfo::StartOpenAnimation(float targetValue, std::string_view openType) {
  engine::Guard("Bars over a head", [&] {
    GetSceneObject().SetActive(true);
    // Any other type only activates the object.
    Progress* const bar = openType == "HP" ? &proHP_ : openType == "Resilience" ? &proResilience_ : nullptr;
    if (!bar || !*bar) return;
    if (!bar->anmSlider) {
      // Nothing can grow without an animated slider, so the bar is simply set to full.
      if (bar->slider) bar->slider->SetValue(1);
      return;
    }
    // Read before this bar is marked as opening. Both bars share one routine, which must not be
    // started a second time.
    const bool running = isOpenAnimation();
    bar->anmSlider->SetValue(0);
    if (bar->anmSlider->shandow) bar->anmSlider->shandow->SetValue(0);
    bar->targetValue = targetValue > 0 ? std::min(targetValue, 1.0f) : 0;
    bar->opening = true;
    // Forgets a value kept during an earlier run, which would otherwise be drawn at the end of
    // this one.
    bar->missed.reset();
    // Each call adds 0.01, so a target of 0.5 takes about 50 calls.
    if (!running) CallRepeatedly([this] { UpdateOpenAnimation(); }, 0, 0.02f, kOpening);
  });
}

void CharacterHeadInfo::UpdateOpenAnimation() {
  for (Progress* const bar : {&proHP_, &proResilience_}) {
    if (!bar->opening) continue;
    // If the slider is gone, the target counts as reached, so that the animation can still end.
    const float next = bar->anmSlider ? bar->anmSlider->GetValue() + 0.01f : bar->targetValue;
    bar->opening = next < bar->targetValue;
    if (!bar->anmSlider) continue;
    // The last step would pass the target without this limit.
    bar->anmSlider->SetValue(std::min(next, bar->targetValue));
    if (bar->anmSlider->shandow) bar->anmSlider->shandow->SetValue(0);
  }
  // The routine goes on until both bars have finished, even if their targets differ.
  if (isOpenAnimation()) return;
  StopRoutine(kOpening);
  // Draws the values that came in meanwhile. `exchange` empties `missed`, so each is drawn once.
  for (Progress* const bar : {&proHP_, &proResilience_})
    if (const auto missed = std::exchange(bar->missed, {})) bar->Update(missed->first, missed->second);
}

void CharacterHeadInfo::UpdateOpened(Progress& bar, double cur, double max) {
  if (isOpenAnimation()) {
    // Holds back both bars while either is opening. Only the latest pair is kept, as older ones
    // are out of date.
    bar.missed = {cur, max};
  } else {
    bar.Update(cur, max);
  }
}

// ---- Colours and marks

void CharacterHeadInfo::SetColorInfo(MaybeColor nameColor, MaybeColor hpColor, MaybeColor resilienceColor,
                                     MaybeColor spColor) {
  if (nameColor && labName_) {
    // Includes labels below the name, even inactive ones, so that they have the right colour when
    // they appear.
    for (Label* const label : labName_->GetSceneObject().GetComponentsInChildren<Label>(true))
      label->SetColor(*nameColor);
  }
  // A null colour means that the part keeps its present one.
  if (hpColor && sprHP_) sprHP_->SetColor(*hpColor);
  if (hpColor && hpTexture_) hpTexture_->SetColor(*hpColor);
  if (resilienceColor && sprResilience_) sprResilience_->SetColor(*resilienceColor);
  if (spColor && sprCast_) sprCast_->SetColor(*spColor);
}

void CharacterHeadInfo::SetColorInfo(const FightableCharacter* character) {
  if (!character) return;
  const auto& world = *battle::Battlefield::current;
  const auto* const player = engine::As<battle::Player>(character);
  const battle::Player* const self = world.GetSelfPlayer();
  const bool isSelf = player && world.IsSelfPlayer(player);
  // Monsters get the colours of single mode even in a team stage.
  if (!character->isMonster() && battle::RoomStatic::isTeamModeStage) {
    SetColorsInTeamMode(*character, isSelf);
  } else {
    // Without an own player nobody counts as a friend, so the opponents' colours are used.
    SetColorsInSingleMode(isSelf, self && battle::FactionManager::IsFriendlyFaction(self, character));
  }
}

void CharacterHeadInfo::SetColorsInSingleMode(bool isSelf, bool isFriend) {
  if (!UIGlobalSettings::Instance) return;
  const auto& colors = UIGlobalSettings::Instance->uiOptions.singleModeBattleUISetting;
  // `isSelf` is tested first, so `isFriend` has no effect for the own player.
  const Color hp = isSelf ? colors.selfHPColor : isFriend ? colors.friendHPColor : colors.oppoHPColor;
  SetColorInfo(isSelf     ? colors.selfNameColor
               : isFriend ? colors.friendNameColor
                          : colors.oppoNameColor,
               hp, {}, {});
  // `SetColorInfo` colours only the plain bar; the table of pieces needs its own call.
  SetHpTableColor(hp);
}

void CharacterHeadInfo::SetColorsInTeamMode(const FightableCharacter& character, bool isSelf) {
  if (!UIGlobalSettings::Instance) return;
  const UIOptions& options = UIGlobalSettings::Instance->uiOptions;
  if (character.faction() == battle::RoomStatic::selfTeamFaction) {
    const auto& colors = options.selfTeamBattleUISetting;
    const Color hp = isSelf ? colors.selfHPColor : colors.friendHPColor;
    SetColorInfo(isSelf ? colors.selfNameColor : colors.friendNameColor, hp, {}, {});
    return SetHpTableColor(hp);
  }
  // Give all opponents the colours that designers have set for the faction PlayerA.
  const auto found =
      options.teamModeBattleUISettings.find(static_cast<int32_t>(battle::FactionEnum::PlayerA));
  // Without an entry for that faction, the colours stay unchanged.
  if (found == options.teamModeBattleUISettings.end()) return;
  const auto& colors = found->second.uiSetting;
  SetColorInfo(colors.nameColor, colors.hPColor, {}, {});
  SetHpTableColor(colors.hPColor);
}

void CharacterHeadInfo::SetHpTableColor(Color color) {
  if (hpTableRoot_) hpTableRoot_->UpdateHpSprite(color);
}

void CharacterHeadInfo::SetFriendTip(const FightableCharacter* character) {
  const battle::Player* const self = battle::Battlefield::current->GetSelfPlayer();
  if (friendTip_)
    friendTip_->SetActive(self && character != self &&
                          battle::FactionManager::IsFriendlyFaction(self, character));
}

// ---- Shaking of an empty ammunition bar

void CharacterHeadInfo::OnFrame() {
  SceneObject* const bar = ammoTableRoot ? ammoTableRoot->GetRoot() : nullptr;
  if (!bar) return;
  engine::Transform& place = bar->GetTransform();
  if (isShaking()) {
    restTime -= engine::Service<engine::World>().GetTime().delta;
    const auto shake = static_cast<float>(engine::Service<engine::Random>().Below(-5, 5));
    // Starts from `ammoInitPos` and not from the present place, so that the random shifts of
    // successive frames don't add up.
    place.SetLocalPosition(engine::Vector3{ammoInitPos.x, 0, 0} + place.GetRight() * shake +
                           place.GetUp() * ammoInitPos.y + place.GetForward());
  } else if (player_ && place.GetLocalPosition() != ammoInitPos && player_->isSelf()) {
    // Ends the shaking by moving the bar back. `ammoInitPos` must therefore hold its resting
    // place: the own player's bar is put there whenever it is elsewhere, even if it never shook.
    place.SetLocalPosition(ammoInitPos);
  }
}

}  // namespace interface

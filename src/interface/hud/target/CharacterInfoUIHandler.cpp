/*
 * Shows one fighter on an information panel whose parts are found by path. `SetCharacter` attaches
 * the fighter, informs the scripts' handler and forces a first update; after that `OnFrame` takes
 * a new snapshot and `CheckDiff` compares it with the previous one. Changes of health and shield
 * only store numbers and set `isHPBarDirty_`, and `UpdateHPDisplay` draws them together at the
 * end. Parts are optional, so the methods test for them before use.
 */
#include "interface/hud/target/CharacterInfoUIHandler.h"

#include <cmath>

#include "battle/actors/IMonster.h"
#include "battle/actors/Puppet.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/effects/ShieldLogic.h"
#include "battle/effects/StatusController.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/ListOperations.h"
#include "core/UtilExTools.h"
#include "engine/As.h"
#include "interface/heads/BarValues.h"
#include "interface/hud/sprites/HpBar.h"
#include "interface/hud/target/HealthLayers.h"
#include "interface/settings/UIGlobalSettings.h"

namespace interface {

using battle::StatusEffect;
using engine::Transform;
using engine::ui::Label;
using engine::ui::Sprite;

namespace {

// Falls back to default options while no global settings exist, so callers needn't check for them.
const UIOptions& Options() {
  static const UIOptions without;
  return UIGlobalSettings::Instance ? UIGlobalSettings::Instance->uiOptions : without;
}

void Show(const engine::Ref<engine::ui::ProgressBar>& bar, bool shown, float value) {
  if (!bar) return;
  bar->GetSceneObject().SetActive(shown);
  // A hidden bar keeps its old value until it is shown again.
  if (shown) bar->SetValue(value);
}

// Returns null both for a missing path and for an object without that component.
template <class T>
T* PartOf(const Transform& above, const char* path) {
  const Transform* const part = above.Find(path);
  return part ? part->GetComponent<T>() : nullptr;
}

}  // namespace

void CharacterInfoUIHandler::Describe(engine::TypeBuilder<CharacterInfoUIHandler>& type) {
  using Self = CharacterInfoUIHandler;
  type.Base<Component>();
  type.Fields<&Self::disableColorEffect>();
  type.Properties<&Self::disableColorEffect>();
  type.Methods<&Self::SetLuaHandler, &Self::SetCharacter, &Self::SetPlayerHpColorByFaction,
               &Self::SetHPBarBase>();
}

// Sets values that a real fighter's health doesn't have, so the next comparison reports a change
// even for a fighter with 0 health.
void CharacterInfoUIHandler::CharData::Reset() {
  curSP = maxSP = curHP = maxHP = curArmor = maxArmor = -1;
}

void CharacterInfoUIHandler::CharData::From(const FightableCharacter& character) {
  curHP = character.curHP();
  maxHP = character.maxHP();
  maxSP = character.maxSP();
}

const std::string& CharacterInfoUIHandler::FormattedCount::Get(int32_t count) {
  static const std::string none;
  // Callers pass 0 to empty a label.
  return count == 0 ? none : UtilEx::ConvertIntToStringNoGC_x0_To_x100(count);
}

// Finds the panel's parts. Scripts may need them before the panel was ever active.
void CharacterInfoUIHandler::FindParts() {
  // Searches only once, so parts added to the panel later are not picked up.
  if (std::exchange(found_, true)) return;
  const Transform& own = GetTransform();
  hpLabel_ = PartOf<Label>(own, "HP/Label");
  hpBarAmount_ = PartOf<Label>(own, "HP/Amount");
  hpProBar_ = PartOf<ProgressBar>(own, "HP/Progress");
  hpProSprite_ = PartOf<Sprite>(own, "HP/Progress");
  // Sits on the same object as `hpProBar_`. If both exist, `UpdateHPDisplay` uses this one.
  hpBar_ = PartOf<HpBar>(own, "HP/Progress");
  hpProBarBg_ = PartOf<Sprite>(own, "HP/Progress/Bg");
  hpShieldProBar_ = PartOf<ProgressBar>(own, "HP/Shield");
  if (hpShieldProBar_) hpShieldProBar_->SetValue(0);
  armorRoot_ = own.Find("Armor");
  armorProgress_ = PartOf<ProgressBar>(own, "Armor/Progress");
  armorCDProgress_ = PartOf<ProgressBar>(own, "Armor/CDProgress");
  spRoot_ = own.Find("SP");
  spLabel_ = PartOf<Label>(own, "SP/Label");
  spProgress_ = PartOf<ProgressBar>(own, "SP/Progress");
  if (Transform* const icon = own.Find("Buffs/Buff")) buffContainer_.emplace(icon);
}

// ---- Character

void CharacterInfoUIHandler::SetCharacter(FightableCharacter* character) {
  FindParts();
  // Must be stored before the handler is called, since the handler may itself change the panel's
  // character. With null, `OnFrame` does nothing and the panel keeps what it last showed.
  character_ = character;
  if (!character) return;
  TellHandler(*character);
  // Check again: the scripts' handler may have taken the character off the panel.
  if (character_) Reset();
}

void CharacterInfoUIHandler::TellHandler(const FightableCharacter& character) {
  // The first kind that matches wins. A fighter of none of these kinds is not announced to the
  // handler.
  if (const auto* const monster = character.GetComponent<battle::IMonster>()) {
    CallHandler("OnSetMonster", monster->GetMonsterID(), character.level());
  } else if (const auto* const player = engine::As<battle::Player>(&character)) {
    CallHandler("OnSetPlayer", player->playerData.luaData);
  } else if (const auto* const puppet = engine::As<battle::Puppet>(&character)) {
    CallHandler("OnSetPuppet", puppet->puppetID, puppet->level());
  }
}

// Calls a function of the scripts' handler, with the handler itself as first argument, as Lua
// methods expect. A missing handler or function is skipped silently, so scripts define just the
// callbacks they need.
template <class... A>
void CharacterInfoUIHandler::CallHandler(const char* function, const A&... arguments) {
  if (!luaHandler_) return;
  const engine::Value member = luaHandler_->Get(function);
  const auto* const found = member.Find<engine::ScriptFunction>();
  if (!found || !*found) return;
  const engine::Value values[] = {engine::Value::Of(luaHandler_), engine::Value::Of(arguments)...};
  (*found)(values);
}

// Needs a character. Clearing the previous snapshot makes `CheckDiff` treat the health as changed,
// so nothing of the fighter shown before remains there.
void CharacterInfoUIHandler::Reset() {
  prevData_.Reset();
  currData_.From(*character_);
  if (armorRoot_) armorRoot_->GetSceneObject().SetActive(currData_.maxArmor > 0);
  CheckDiff();
}

void CharacterInfoUIHandler::OnFrame() {
  if (!character_) return;
  // Keep the old snapshot before overwriting it, or `CheckDiff` would find no differences.
  prevData_ = currData_;
  currData_.From(*character_);
  CheckDiff();
}

void CharacterInfoUIHandler::CheckDiff() {
  if (currData_.curHP != prevData_.curHP || currData_.maxHP != prevData_.maxHP) OnHPChanged();
  // Called without a comparison, as `OnArmorChanged` makes its own.
  if (armorRoot_) OnArmorChanged();
  if (currData_.curSP != prevData_.curSP || currData_.maxSP != prevData_.maxSP) OnSPChanged();
  // Must run before `UpdateHPDisplay`: it sums up the shield and may set the dirty flag, so health
  // and shield appear in the same frame.
  UpdateBuffs();
  UpdateHPDisplay();
}

// ---- Health

void CharacterInfoUIHandler::SetHPBarBase(float hpBase) {
  // Rounds up, so 99.2 becomes 100. The new base takes effect at the next change of health, as
  // nothing is redrawn here.
  hpBarBase_ = engine::TruncateTo<int32_t>(std::ceil(hpBase));
}

// Returns whether the numbers changed. The flag is only set here, and `UpdateHPDisplay` clears it.
bool CharacterInfoUIHandler::UpdateHPValue(int32_t cur, int32_t max) {
  if (cur == curHP_ && max == curMaxHP_) return false;
  curHP_ = cur;
  curMaxHP_ = max;
  return isHPBarDirty_ = true;
}

bool CharacterInfoUIHandler::UpdateHPShieldValue(int32_t shield) {
  if (shield == curShield_) return false;
  curShield_ = shield;
  return isHPBarDirty_ = true;
}

void CharacterInfoUIHandler::OnHPChanged() {
  const size_t colors = Options().commonBattleUISetting.hpBarColors.size();
  const auto layers = HealthLayers::Of(currData_.curHP, currData_.maxHP, hpBarBase_, colors);
  // From here on `curHP_` and `curMaxHP_` hold the values of the layer, not the fighter's totals.
  UpdateHPValue(layers.current, layers.maximum);
  // Counts the current layer too: with 2 layers below, the label gets 3. The last layer passes 0,
  // which empties the label.
  if (hpBarAmount_ && hpBarAmount_->GetSceneObject().IsActiveSelf())
    hpBarAmount_->SetText(FormattedCount::Get(layers.below > 0 ? layers.below + 1 : 0));
  // Without any configured colours, the index in `ShowColors` would have nothing to point to.
  if (!disableColorEffect && colors > 0) ShowColors(layers.belowColor, layers.color);
}

// `color` and `belowColor` must be valid indices into `hpBarColors`. On the last layer
// `belowColor` is empty, and the background colour shows behind the bar.
void CharacterInfoUIHandler::ShowColors(std::optional<size_t> belowColor, size_t color) {
  const auto& settings = Options().commonBattleUISetting;
  if (hpProSprite_) hpProSprite_->SetColor(settings.hpBarColors[color]);
  if (hpProBarBg_)
    hpProBarBg_->SetColor(belowColor ? settings.hpBarColors[*belowColor] : settings.hpBarBgColor);
}

// Colours the bar as friend or opponent, seen from this device's player. If layer colours are
// configured, the next change of health paints over it.
void CharacterInfoUIHandler::SetPlayerHpColorByFaction() {
  const battle::Player* const self = battle::Battlefield::current->GetSelfPlayer();
  if (disableColorEffect || !hpProSprite_ || !character_ || !self) return;
  const auto& colors = Options().singleModeBattleUISetting;
  const bool isFriend = battle::FactionManager::IsFriendlyFaction(self, character_.Get());
  hpProSprite_->SetColor(isFriend ? colors.friendHPColor : colors.oppoHPColor);
}

void CharacterInfoUIHandler::UpdateHPDisplay() {
  if (!std::exchange(isHPBarDirty_, false)) return;
  const auto& settings = Options().commonBattleUISetting;
  if (hpLabel_) {
    hpLabel_->SetText(curShield_ <= 0
                          ? engine::Format(settings.hpBarFormatStr, curHP_, curMaxHP_)
                          : engine::Format(settings.hpBarFormatStrWithShield, curHP_, curShield_, curMaxHP_));
  }
  if (hpBar_) {
    // A shield that doesn't fit widens the scale. Health 80, shield 40 and maximum 100 give a
    // whole of 120, so the bar shows 80/120 and 40/120; with a shield of 10 the whole stays 100.
    const int32_t whole = std::max(curMaxHP_, curHP_ + curShield_);
    hpBar_->hpRate = heads::GetFraction(curHP_, whole);
    hpBar_->sheildRate = heads::GetFraction(curShield_, whole);
  } else if (hpProBar_) {
    // The plain bar shows health alone and ignores the shield.
    hpProBar_->SetValue(heads::GetFraction(curHP_, curMaxHP_));
  }
}

// ---- Armour and strength

void CharacterInfoUIHandler::OnArmorChanged() {
  const CharData& now = currData_;
  const bool hasArmor = now.maxArmor > 0;
  if (now.curArmor != prevData_.curArmor || now.maxArmor != prevData_.maxArmor) {
    armorRoot_->GetSceneObject().SetActive(hasArmor);
    Show(armorCDProgress_, false, 0);
    Show(armorProgress_, hasArmor, heads::GetFraction(now.curArmor, now.maxArmor));
  } else if (now.curArmor <= 0) {
    // Also keeps the division below from having a zero divisor.
    const bool returns = hasArmor && now.armorCDTime > 0;
    Show(armorProgress_, false, 0);
    // Fills up as the wait passes: 4 of 10 seconds remaining give 0.6.
    Show(armorCDProgress_, returns, returns ? 1 - now.armorCDRemainTime / now.armorCDTime : 0);
  }
}

void CharacterInfoUIHandler::OnSPChanged() {
  if (!spRoot_) return;
  spRoot_->GetSceneObject().SetActive(currData_.maxFear > 0);
  if (currData_.maxFear <= 0) return;
  if (spProgress_) spProgress_->SetValue(heads::GetFraction(currData_.curSP, currData_.maxSP));
  if (spLabel_)
    spLabel_->SetText(
        engine::Format(Options().commonBattleUISetting.hpBarFormatStr, currData_.curSP, currData_.maxSP));
}

// ---- Status effects

void CharacterInfoUIHandler::UpdateBuffs() {
  // Null if the controller is of another type; then shield and icons stay as they are.
  buffs_ = engine::As<battle::StatusController>(character_->statusController());
  if (!buffs_) return;
  // Several effects may carry a shield, so their remainders are added up. A panel without the part
  // "HP/Shield" skips this, and its shield value doesn't change.
  if (hpShieldProBar_) {
    int32_t shield = 0;
    for (const auto& effect : buffs_->GetStatusEffects())
      if (effect && effect->shieldLogic) shield += effect->shieldLogic->remainShield;
    UpdateHPShieldValue(shield);
  }
  if (!buffContainer_) return;
  buffContainer_->Update([this](const auto& next) { FillBuffs(next); }, false);
}

// `sortedBuffs_` is a member only to reuse its memory. It holds plain pointers, so fill it anew
// before each use.
void CharacterInfoUIHandler::FillBuffs(const UIDynamicContainer::CtrlGetter& next) {
  sortedBuffs_.clear();
  for (const auto& effect : buffs_->GetStatusEffects()) {
    if (!effect) continue;
    const auto* const show = battle::StatusEffectDataManager::GetStatusEffectShowData(effect->name);
    if (show && show->visOnBattleCharInfo) sortedBuffs_.push_back(effect.Get());
  }
  // Effects of type `Buff` come first, and two effects of the same type count as equal.
  CommonExtern::BubbleSort(sortedBuffs_, [](const StatusEffect* a, const StatusEffect* b) {
    if (a->effectType == b->effectType) return 0;
    return a->effectType == battle::StatusEffectType::Buff ? -1 : 1;
  });
  // An effect for which the container gives no icon is left out.
  for (const StatusEffect* const effect : sortedBuffs_)
    if (const Transform* const icon = next()) SetBuffCtrl(*icon, *effect);
}

void CharacterInfoUIHandler::SetBuffCtrl(const Transform& icon, const StatusEffect& effect) {
  using Lifecycle = StatusEffect::Lifecycle;
  if (auto* const picture = PartOf<Sprite>(icon, "Icon")) {
    const auto* const show = battle::StatusEffectDataManager::GetStatusEffectShowData(effect.name);
    // `show` can't be null here, because `FillBuffs` lets only effects with display data through.
    if (picture->GetSpriteName() != show->icon) picture->SetSpriteName(show->icon);
  }
  if (auto* const mask = PartOf<Sprite>(icon, "Mask")) {
    const bool ends =
        effect.lifecycle == Lifecycle::Duration || effect.lifecycle == Lifecycle::DurationOrDone;
    // Only effects that end by time get a mask, and the test for a positive duration avoids
    // dividing by zero. With 3 of 12 seconds left the mask covers 0.25; otherwise it is empty.
    const bool shrinks = ends && effect.maxDuration > battle::LFloat::zero;
    mask->SetFillAmount(shrinks ? (effect.remainDuration / effect.maxDuration).ToFloat() : 0);
  }
  if (auto* const times = PartOf<Label>(icon, "AccTimes")) {
    times->GetSceneObject().SetActive(effect.accumulatedTimes > 0);
    // The first application isn't counted in `accumulatedTimes`, so 2 is shown as 3, and at 0 the
    // label is hidden.
    if (effect.accumulatedTimes > 0) times->SetText(FormattedCount::Get(effect.accumulatedTimes + 1));
  }
}

}  // namespace interface

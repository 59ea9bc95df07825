// A fighter's side of status effects: immunities, enhancements, events.
#include "battle/data/AttackInfo.h"
#include "battle/data/StatusEffectDataManager.h"
#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/FighterEvents.h"
#include "core/UtilExRandom.h"
#include "engine/SceneObject.h"

namespace battle {

using core::Messenger;

// ---- Immunity

bool FightableCharacter::TestImmune(const CharacterEffect& buff) {
  // Three independent grounds, tried in this order until one holds: the fighter's general immunity
  // to debuffs, an invincible status that the effect itself lists as defeating it, and the
  // per-name counters read by OnTestImmune. The first ground applies only to debuffs, the other
  // two to effects of other types as well.
  const bool immune = (buff.effectType == StatusEffectType::Debuff &&
                       ContainsInvincibleStatus(InvincibleStatusMask::DebuffImmune)) ||
                      ContainsInvincibleStatus(buff.uselessOnInvincibleStatus) || OnTestImmune(buff);
  // This is not a silent query: each call that finds immunity also shows the text, so test once
  // per attempt to add an effect.
  if (immune) ShowText(HPChangeArgs::Make(HPChangeEffect::Immune, HPChangeValueType::None, 0));
  return immune;
}

bool FightableCharacter::OnTestImmune(const CharacterEffect& buff) const {
  // A name that was never registered has no entry and counts as not immune.
  const int32_t* const count = values_.extraImmnueBuffs.Find(buff.name);
  return count && *count > 0;
}

// Immunities are counted by name, so several sources can grant the same one. After two adds, one
// RemoveExtraImmnueBuff leaves a count of 1 and the fighter stays immune; the second removal ends
// it. Each add therefore needs its own removal.
void FightableCharacter::AddExtraImmnueBuff(const std::string& name) {
  const int32_t* const count = values_.extraImmnueBuffs.Find(name);
  values_.extraImmnueBuffs.Set(name, count ? *count + 1 : 1);
}

void FightableCharacter::RemoveExtraImmnueBuff(const std::string& name) {
  int32_t* const count = values_.extraImmnueBuffs.Find(name);
  // A removal without a matching add is ignored, so the count can't fall below zero.
  if (!count) return;
  if (*count > 1) {
    --*count;
  } else {
    // The last source drops the entry instead of leaving a zero behind.
    values_.extraImmnueBuffs.Erase(name);
  }
}

// Adds the immunity text to the decision of TestAdditionalStatusEffectImmnueImpl; call that one
// where no text is wanted.
bool FightableCharacter::TestAdditionalStatusEffectImmnue(const std::string& effectName) {
  if (!TestAdditionalStatusEffectImmnueImpl(effectName)) return false;
  ShowText(HPChangeArgs::Make(HPChangeEffect::Immune, HPChangeValueType::None, 0));
  return true;
}

// ---- Status effects: added by hits, reported by events, shown above the head

bool FightableCharacter::AddAttackStatusEffect(const std::string& effectName, int32_t buffLevel,
                                               LFloat effectTime, FightableCharacter* maker,
                                               const FightContext& context) {
  // The maker is optional. Without one the effect is still added, but nobody receives the
  // attacking event below.
  if (!AddBuff(effectName, buffLevel, effectTime, BuffType::None, maker ? &maker->GetSceneObject() : nullptr,
               {}, true)) {
    return false;
  }
  // The event needs the effect's type, which is known here only from the effect now on this
  // fighter, so the lookup must follow AddBuff. If it finds nothing, the event is skipped and the
  // result is still true.
  const CharacterEffect* const effect = maker ? GetStatusEffect(effectName) : nullptr;
  if (effect) maker->onAttackingBuff(context, effectName, effect->effectType);
  return true;
}

// Not implemented: only draws a random number, adds no status effect and returns false. The draw advances the
// simulation's generator, so call this only in a tick, on every client.
bool FightableCharacter::AddBuffWithDamage(const std::string& effectName, int32_t, FightableCharacter* maker,
                                           bool& armorJustBroken) {
  armorJustBroken = false;
  if (!maker) return false;
  const StatusEffectData* const data =
      StatusEffectDataManager::GetStatusEffectData(effectName, maker->GetBuffLevel());
  if (data) UtilEx::TestRatio(data->triggerRatio);
  return false;
}

void FightableCharacter::OnAddAttackingBuff(const std::string& effectName, StatusEffectType type) {
  // Raised on this fighter as the attacker, with the context stored in lastAttackingContext.
  // AddAttackStatusEffect instead raises the same event on the maker, with the context it is
  // given.
  onAttackingBuff(lastAttackingContext, effectName, type);
}

void FightableCharacter::OnBuffAdded(engine::SceneObject* maker, const std::string& buffName,
                                     StatusEffectType type, std::string_view triggerBuffName,
                                     bool showFloatingText) {
  // The flag governs only the text; onBuffAdded below is raised either way. Make may return null,
  // and then there is no text.
  if (showFloatingText) {
    if (const HPChangeArgs* const args = HPChangeArgs::Make(buffName, std::string(triggerBuffName))) {
      Messenger::Broadcast(MessengerEvents::ON_ADD_BUFF_FLOATING_TEXT, this, *args);
    }
  }
  // Listeners must accept a null giver: the effect may have no maker, or its maker may be no
  // fighter.
  onBuffAdded(maker ? maker->GetComponent<FightableCharacter>() : nullptr, buffName, type);
}

void FightableCharacter::OnBuffAdding(engine::SceneObject* maker, const std::string& buffName,
                                      StatusEffectType type, std::string_view) {
  auto* const giver = maker ? maker->GetComponent<FightableCharacter>() : nullptr;
  // Raised on the giver, with this fighter as the target, while OnBuffAdded raises its event on
  // the receiver. Without a giver nobody is told.
  if (giver) giver->onBuffAdding(this, buffName, type);
}

void FightableCharacter::PlayHeadFXOfBuff(const std::string& buffName) {
  const StatusEffectShowData* const show = StatusEffectDataManager::GetStatusEffectShowData(buffName);
  if (!show || !show->visOnHeadInfo || !CharacterView::current) return;
  if (HeadEffects* const effects = CharacterView::current->GetHeadEffects(*this, true))
    effects->Play(show->headFX);
}

void FightableCharacter::StopHeadFXOfBuff(const std::string& buffName) {
  const StatusEffectShowData* const show = StatusEffectDataManager::GetStatusEffectShowData(buffName);
  if (!show || !show->visOnHeadInfo || !CharacterView::current) return;
  if (HeadEffects* const effects = CharacterView::current->GetHeadEffects(*this, false)) {
    effects->Stop(show->headFX);
  }
}

// ---- Enhancements

void FightableCharacter::RegisterEnhancement(const std::string& key, const CharacterEnhancement& bundle) {
  // A key holds one bundle, so registering it again replaces the earlier bundle instead of
  // stacking with it.
  values_.enhancementMap.Set(key, bundle);
  OnEnhancementUpdated();
}

void FightableCharacter::UnregisterEnhancement(const std::string& key) {
  // An unknown key changes nothing, so the total is rebuilt only if something was erased.
  if (values_.enhancementMap.Erase(key)) OnEnhancementUpdated();
}

void FightableCharacter::OnEnhancementUpdated() {
  // Rebuilds the total from nothing, so removing a bundle needs no subtraction. The map is the
  // source: whatever is written straight into `enhancement` is lost at the next rebuild, and a
  // change to the map takes effect only after this call.
  enhancement.Reset();
  for (const auto& [key, bundle] : values_.enhancementMap) enhancement.Merge(bundle);
}

void FightableCharacter::RegisterBattleEnhancement(const std::string& key, PartRef<HitEnhancement> logic) {
  // Needs no rebuild of `enhancement`: these depend on the hit and are evaluated by
  // CalcBattleEnhancement. The key is also the name by which that method looks up the show data.
  values_.battleEnhancementMap.Set(key, logic);
}

void FightableCharacter::UnregisterBattleEnhancement(const std::string& key) {
  values_.battleEnhancementMap.Erase(key);
}

void FightableCharacter::CalcBattleEnhancement(bool isAttackerSide, const AttackInfo& attackInfo,
                                               FightableCharacter* other, AttackDetailFlag attackDetailFlag,
                                               CharacterEnhancement& enh, const StatusEffectShowData*& data,
                                               const StatusEffectShowData*& tagData) {
  // Clear the outputs before the early return, so that a caller who reuses its variables gets no
  // results of the previous hit.
  data = tagData = nullptr;
  enh.Reset();
  if (values_.battleEnhancementMap.Empty()) return;
  // Iterate over a copy: a triggered enhancement may register or remove others.
  const auto logics = values_.battleEnhancementMap;
  for (const auto& [name, logic] : logics) {
    if (!logic || !logic.Get()->EvaluateConditions(isAttackerSide, other, attackInfo.attackType,
                                                   attackInfo.attackSkillType, attackDetailFlag)) {
      continue;
    }
    logic.Get()->OnAssistChainTriggered();
    // The trigger may have run code that ends this enhancement, so check the reference again
    // before reading from it.
    if (!logic) continue;
    enh.Merge(logic.Get()->accumulatedEnhancement());
    const StatusEffectShowData* const show = StatusEffectDataManager::GetStatusEffectShowData(name);
    if (!show) continue;
    // The first match in map order wins, separately for each output. If A is visible only as a tag
    // and B in both places, `data` comes from B and `tagData` from A. Enhancements that lose here
    // have still been merged.
    if (!data && show->visOnHud) data = show;
    if (!tagData && show->visOnBuffTag) tagData = show;
  }
}

void FightableCharacter::RegisterExtraBuffTimeBonusRef(const std::string& key,
                                                       std::span<const TimeBonusBuffData> infos) {
  // An empty list is ignored and doesn't clear what the key already holds; use
  // UnregisterExtraBuffTimeBonusRef for that. The entries are copied, so the caller's span need
  // not outlive the call.
  if (!infos.empty()) values_.timeBonusBuffs.Set(key, {infos.begin(), infos.end()});
}

void FightableCharacter::UnregisterExtraBuffTimeBonusRef(const std::string& key) {
  values_.timeBonusBuffs.Erase(key);
}

LFloat FightableCharacter::GetExtraBuffTimeBonus(const std::string& effectName) const {
  LFloat sum;
  for (const auto& [key, infos] : values_.timeBonusBuffs) {
    for (const TimeBonusBuffData& info : infos) {
      // Bonuses add up across keys and within one list: 0.5 from one key and 0.25 from another
      // give 0.75.
      if (info.buffName == effectName) sum += info.bonus;
    }
  }
  return sum;
}

// At least 0: several slowing effects may add up to more than the whole speed.
LFloat FightableCharacter::GetAdjustedMoveSpeed(LFloat moveSpeed) const {
  // The enhancement is a share of the speed: at speed 5, -0.4 gives 3, and -1.2 gives 0 instead of
  // -1.
  return moveSpeed * std::max(LFloat::zero, LFloat::one + enhancement.moveSpeedEnh);
}

LFloat FightableCharacter::GetAdjustedFoodPickRadius(LFloat baseRadius) const {
  // Unlike the speed, this is a plain distance to add, so a base of zero returns the bonus alone,
  // which DumpBuffer relies on.
  return baseRadius + enhancement.foodAutoPickRadiusEnh;
}

}  // namespace battle

/*
 * Raises or lowers a fighter's attributes while a status effect runs, with enhancements registered
 * under the effect's name. One logic computes its bonus from a watched attribute and registers it
 * again when that value changes. Another registers a fixed bundle that follows its conditions and
 * the number of stacks. The third registers itself, and is then asked for each hit whether its
 * bundle applies. Because the name is the key, each OnFinish can withdraw the enhancement without
 * remembering what it contained.
 */
#include "battle/effects/EnhancementLogics.h"

#include "battle/data/StatusEffectData.h"
#include "core/FixedPointFields.h"
#include "core/MessengerEvents.h"

namespace battle {

void AlterAttributeLogic::TargetAttrItem::Describe(engine::TypeBuilder<TargetAttrItem>& type) {
  using Self = TargetAttrItem;
  type.Fields<&Self::targetAttr, &Self::coefficient, &Self::maxLimit>();
}

void AlterAttributeLogic::Describe(engine::TypeBuilder<AlterAttributeLogic>& type) {
  using Self = AlterAttributeLogic;
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&Self::conditions, &Self::targetAttrItems, &Self::listenAttr, &Self::valueType,
              &Self::valueSource>();
}

void BundleLogic::Describe(engine::TypeBuilder<BundleLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&BundleLogic::conditions, &BundleLogic::enhancement>();
}

void EnhancementLogic::Describe(engine::TypeBuilder<EnhancementLogic>& type) {
  type.In("StatusEffectNameSpace").Base<BundleLogic>();
}

void BattleEnhancementLogic::Describe(engine::TypeBuilder<BattleEnhancementLogic>& type) {
  using Self = BattleEnhancementLogic;
  type.In("StatusEffectNameSpace").Base<BundleLogic>();
  type.Fields<&Self::triggerType, &Self::attackType, &Self::attackSkillType, &Self::attackDetailType,
              &Self::assistChainID>();
}

// ---- Bonuses that follow a value

void AlterAttributeLogic::OnStart() {
  if (targetAttrItems.empty()) return;
  // `items_` is a working copy that also holds the last ratios, so the configured items stay
  // untouched. If it stays empty, OnUpdate returns false.
  if (items_.empty()) items_ = targetAttrItems;
  if (const StatusEffectData* const data = effectData()) {
    for (size_t i = 0; i < items_.size(); ++i) {
      // Coefficients and limits are replaced separately. Items beyond the end of either list keep
      // the value they have.
      if (i < data->alterCoefficients.size()) items_[i].coefficient = data->alterCoefficients[i];
      if (i < data->alterMaxLimits.size()) items_[i].maxLimit = data->alterMaxLimits[i];
    }
  }
  // Reset the ratios: the first update must set the bonus even if the source value hasn't changed.
  for (TargetAttrItem& item : items_) item.lastRaio = LFloat::zero;
  InitConditions(conditions, *character, *statusEffect);
  // Clears bonuses left from an earlier run, since OnUpdate writes only the fields that it
  // recalculates.
  enh_.Reset();
}

bool AlterAttributeLogic::OnUpdate() {
  if (items_.empty()) return false;
  UpdateConditions(conditions, *character);
  // While no condition holds, nothing is recalculated and a bonus registered before stays as it
  // is.
  if (!AnyHolds(conditions, character.Get())) return true;
  using E = CharacterEnhancement;
  // Indexed by the number of `targetAttr`, so the order here must match that enum. A new attribute
  // needs its entry at the same position.
  static constexpr LFloat E::*kFields[] = {
      &E::attackValueEnh,     &E::attackEnh,           &E::defenceValueEnh, &E::defenceEnh,
      &E::attackSpeedEnh,     &E::damResistEnh,        &E::moveSpeedEnh,    &E::skillCDRecEnh,
      &E::healCoefficientEnh, &E::addHPCoefficientEnh, &E::recoverAmmoEnh};
  for (TargetAttrItem& item : items_) {
    const LFloat source = GetSource() * item.coefficient;
    const auto field = static_cast<size_t>(item.targetAttr);
    // Unchanged sources are skipped to avoid registering the same bonus again. The cast turns a
    // negative attribute number into a huge index, so the range check catches it, too.
    if (source == item.lastRaio || field >= std::size(kFields)) continue;
    item.lastRaio = source;
    // The limit applies to the size, and the sign is put back below. With a limit of 100, a source
    // of 150 gives 100 and one of -150 gives -100.
    const LFloat size =
        std::min(Lockstep::Math::LMath::Abs(item.maxLimit), Lockstep::Math::LMath::Abs(source));
    const std::string key = statusEffect->name;
    // Withdraw the old bonus before changing `enh_`, then register the whole set again. All items
    // share one key, so `enh_` has to carry the fields of the other items as well.
    character->UnregisterEnhancement(key);
    enh_.*kFields[field] = source < LFloat::zero ? -size : size;
    character->RegisterEnhancement(key, enh_);
  }
  return true;
}

LFloat AlterAttributeLogic::GetSource() const {
  const CharacterEnhancement& now = character->enhancement;
  // A base of 200 with a factor of 0.25 and 10 on top gives 260. The factor can't push the product
  // below zero: at -1.5 only the added part remains.
  const auto enhanced = [](int32_t base, LFloat factor, LFloat plus) {
    return LFloat(base) * std::max(LFloat::zero, LFloat::one + factor) + plus;
  };
  switch (listenAttr) {
    case ListenAttribute::HP:
      return GetHPSource();
    case ListenAttribute::Attack:
      return valueSource == ValueSource::Max
                 ? LFloat(character->attack())
                 : enhanced(character->attack(), now.attackEnh, now.attackValueEnh);
    case ListenAttribute::Defence:
      return valueSource == ValueSource::Max
                 ? LFloat(character->defence())
                 : enhanced(character->defence(), now.defenceEnh, now.defenceValueEnh);
  }
  return LFloat::zero;
}

LFloat AlterAttributeLogic::GetHPSource() const {
  const int32_t max = character->maxHP();
  // Also protects the division below from a maximum of zero.
  if (max <= 0) return LFloat::zero;
  if (valueSource == ValueSource::Max) return LFloat(max);
  // With 300 of 1200 HP, `Current` gives 300 and the remaining source gives the 900 that are lost.
  // As ratios these are 0.25 and 0.75. `Max` has returned above, so it is never a ratio.
  const LFloat value(valueSource == ValueSource::Current ? character->curHP() : max - character->curHP());
  return valueType == ValueType::Ratio ? value / LFloat(max) : value;
}

void AlterAttributeLogic::OnFinish() {
  if (character) character->UnregisterEnhancement(statusEffect->name);
}

// ---- Enhancements that grow with each stack

void BundleLogic::OnStart() {
  if (effectData()) fromData_ = effectData()->enhancement;
  InitConditions(conditions, *character, *statusEffect);
  // Start with the bundle of a single stack. This must follow the reading of the data, which
  // BundleOf prefers to the configured enhancement.
  accumulated_ = BundleOf(nullptr);
}

const CharacterEnhancement& BundleLogic::BundleOf(const StatusEffectData* data) const {
  // Data passed in by the caller comes first, then the data kept at the start, then the configured
  // field. The result is a reference to one of these, so it must not outlive its source.
  if (data) return data->enhancement;
  return fromData_ ? *fromData_ : enhancement;
}

void EnhancementLogic::OnStart() {
  BundleLogic::OnStart();
  // Nothing is registered yet; the first OnUpdate does that if the conditions allow it. The
  // movement change below doesn't wait for them.
  isEnhanced_ = false;
  character->buffChangeMove = BundleOf(nullptr).moveSpeedEnh;
}

void EnhancementLogic::Register() {
  character->RegisterEnhancement(statusEffect->name, accumulated_);
  isEnhanced_ = true;
}

bool EnhancementLogic::OnUpdate() {
  UpdateConditions(conditions, *character);
  const bool wanted = AnyHolds(conditions, character.Get());
  // Acts only when the wish and the present state differ, so a steady condition causes no repeated
  // registration.
  if (wanted && !isEnhanced_) Register();
  if (!wanted && isEnhanced_) {
    character->UnregisterEnhancement(statusEffect->name);
    isEnhanced_ = false;
  }
  return true;
}

void EnhancementLogic::OnFinish() {
  if (!character) return;
  // The exchange clears the flag and makes sure that only a registered enhancement is withdrawn.
  if (std::exchange(isEnhanced_, false)) character->UnregisterEnhancement(statusEffect->name);
  character->buffChangeMove = LFloat::zero;
}

bool EnhancementLogic::IsAvailable() const {
  return CharacterBaseLogic::IsAvailable() && AnyHolds(conditions, character.Get());
}

void EnhancementLogic::OnAccumulate(const StatusEffectData* data) {
  BundleLogic::OnAccumulate(data);
  // The base class goes first because Register passes on `accumulated_`. If the enhancement is off
  // at the moment, OnUpdate registers the new total once a condition holds.
  if (isEnhanced_) Register();
}

void EnhancementLogic::OnAccumulationDecrease(const StatusEffectData* data) {
  BundleLogic::OnAccumulationDecrease(data);
  if (isEnhanced_) Register();
}

// ---- Hits

void BattleEnhancementLogic::OnStart() {
  BundleLogic::OnStart();
  // Hands over a reference to this logic instead of numbers, since whether the bonus counts
  // depends on the hit, which EvaluateConditions judges.
  character->RegisterBattleEnhancement(statusEffect->name, PartRef<HitEnhancement>(*this));
}

void BattleEnhancementLogic::OnFinish() {
  assistChainTriggered_ = false;
  if (character) character->UnregisterBattleEnhancement(statusEffect->name);
}

bool BattleEnhancementLogic::OnUpdate() {
  // Only keeps the conditions up to date; their result is read when a hit is evaluated.
  UpdateConditions(conditions, *character);
  return true;
}

bool BattleEnhancementLogic::EvaluateConditions(bool isAttacking, FightableCharacter* other,
                                                AttackType hitType, AttackSkillType hitSkillType,
                                                AttackDetailFlag hitDetails) {
  if (triggerType != (isAttacking ? TriggerType::OnAttacking : TriggerType::OnDefending)) return false;
  // An empty mask accepts every attack type; otherwise one shared bit is enough. The skill mask
  // below works the same way: a mask of 6 lets flag 4 through but not flag 1.
  if (attackType != AttackFlag{} && !HasAny(attackType, AttackTypeConverter::ToFlag(hitType))) return false;
  if (attackSkillType != 0 && (attackSkillType & SkillTypeConverter::ToFlag(hitSkillType)) == 0) return false;
  // The hit must have all details of `attackDetailType`, such as being critical.
  if ((attackDetailType & hitDetails) != attackDetailType) return false;
  // Lets the conditions look at the other fighter of this hit. The cheaper checks above have
  // already sorted out hits that don't fit.
  conArgs_.target = other;
  return AnyHolds(conditions, character.Get(), conArgs_);
}

void BattleEnhancementLogic::OnAssistChainTriggered() {
  // Announces the chain once per run of the effect; OnFinish makes it ready again. IDs of zero or
  // less mean no chain, and for them the flag isn't touched.
  if (assistChainID <= 0 || std::exchange(assistChainTriggered_, true)) return;
  core::Messenger::Broadcast(MessengerEvents::ON_ASSIST_CHAIN_TRIGGERED, assistChainID);
}

}  // namespace battle

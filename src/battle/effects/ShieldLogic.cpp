/*
 * Turns incoming damage into a loss of shield points. `OnStart` sizes the shield, adds it to the
 * fighter's total and listens to `damageCorrector`. A hit it absorbs lowers `remainShield` and
 * that total by the same amount, so `OnFinish` can take back just what is left.
 */
#include "battle/effects/ShieldLogic.h"

#include "battle/data/StatusEffectData.h"
#include "core/FixedPointFields.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

void ShieldLogic::Describe(engine::TypeBuilder<ShieldLogic>& type) {
  using Self = ShieldLogic;
  type.In("StatusEffectNameSpace")
      .Base<CharacterBaseLogic>()
      .Fields<&Self::value, &Self::valueAsPercentage, &Self::triggerFX, &Self::removeBuff>();
}

void ShieldLogic::OnStart() {
  if (effectData()) fromData_ = effectData()->damageCounteraction;
  const LFloat part = fromData_.value_or(value);
  // A figure from the effect's data is a fraction of the maximum HP whatever `valueAsPercentage`
  // says: 0.25 at 1000 HP gives 250 points.
  const bool ofMaxHP = fromData_ || valueAsPercentage;
  maxShield = (ofMaxHP ? LFloat(character->maxHP()) * part : part).ToInt();
  remainShield = maxShield;
  character->ChangeShield(maxShield);
  Listen(character->damageCorrector, &ShieldLogic::CounteractDamage);
}

void ShieldLogic::OnFinish() {
  if (!character) return;
  StopListening(character->damageCorrector, &ShieldLogic::CounteractDamage);
  // Clear `remainShield`: a hit that is being resolved right now must not use this shield any more.
  character->ChangeShield(-std::exchange(remainShield, 0));
}

void ShieldLogic::CounteractDamage(int32_t& damage, std::string& buffName) {
  if (damage <= 0 || !statusEffect->isRunning) return;
  buffName = statusEffect->name;
  if (triggerFX.IsValid()) StateComponent::PlayFXOnce(*owner, std::span<const BaseFX>(&triggerFX, 1));
  if (remainShield <= 0) return;
  // A hit of 300 on 200 points takes 200 and leaves 100 damage. A hit of exactly 200 also uses up
  // the shield.
  const int32_t taken = std::min(damage, remainShield);
  const bool exhausted = damage >= remainShield;
  damage -= taken;
  remainShield -= taken;
  character->ChangeShield(-taken);
  // Comes after both counts are lowered, so an `OnFinish` set off by the removal finds 0 left and
  // takes nothing back twice.
  if (exhausted && removeBuff) character->RemoveStatusEffect(statusEffect->name);
}

}  // namespace battle

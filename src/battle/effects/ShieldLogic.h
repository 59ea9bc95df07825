// A shield that absorbs damage to the fighter with the status effect until it is used up.
#pragma once

#include "battle/effects/BaseSubLogic.h"

namespace battle {

class ShieldLogic final : public CharacterBaseLogic {
 public:
  static void Describe(engine::TypeBuilder<ShieldLogic>& type);

  LFloat value;
  bool valueAsPercentage = true;  // `value` is a fraction of the maximum HP
  BaseFX triggerFX;
  bool removeBuff = false;  // the effect ends as soon as the shield is used up

  int32_t maxShield = 0;
  int32_t remainShield = 0;

  bool doneable() const override { return true; }
  void OnStart() override;
  void OnFinish() override;
  bool OnUpdate() override { return remainShield > 0; }

 private:
  void CounteractDamage(int32_t& damage, std::string& buffName);

  std::optional<LFloat> fromData_;
};

}  // namespace battle

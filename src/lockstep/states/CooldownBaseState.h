// A state that triggers can't enter again until its cooldown is over. Changes by name ignore the cooldown.
#pragma once

#include "lockstep/states/AnimationBasedState.h"
#include "lockstep/states/Expiry.h"

namespace battle {

class CooldownBaseState : public AnimationBasedState {
 public:
  enum class CooldownMode : int32_t { ResetOnStart = 0, ResetOnEnd = 1 };

  static void Describe(engine::TypeBuilder<CooldownBaseState>& type);

  bool cooldownable = false;
  CooldownMode cooldownMode = CooldownMode::ResetOnEnd;
  LFloat cooldownTime;                  // seconds
  bool resetBeforeFirstTimeUse = true;  // starts with a cooldown after its creation

  void TriggerCooldown() { target_ = Expiry(cooldownTime); }
  bool CooldownFinished() const { return !cooldownable || target_.IsReached(); }
  bool Available() const override { return CooldownFinished(); }

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  void OnCreated() override;

 private:
  Expiry target_;
};

}  // namespace battle

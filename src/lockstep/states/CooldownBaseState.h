// A state that needs a while before triggers may lead to it again. A change by name does not wait.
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
  bool resetBeforeFirstTimeUse = true;  // cools down once after its creation

  void TriggerCooldown() { target_ = Expiry(cooldownTime); }
  bool CooldownFinished() const { return !cooldownable || target_.IsReached(); }
  bool Available() const override { return CooldownFinished(); }

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;
  void Renew() override;
  void OnCreated() override;

 private:
  Expiry target_;
};

}  // namespace battle

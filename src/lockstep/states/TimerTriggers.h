// Triggers that pass some time after their state was entered; global ones after the last change of state.
// They pass one tick after that time is reached.
#pragma once

#include "lockstep/states/BaseTrigger.h"
#include "lockstep/states/Expiry.h"

namespace battle {

// Passes a fixed time after its state was entered.
class DelayTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<DelayTrigger>& type);

  Expiry::LFloat delayTime = Expiry::LFloat::one;

  void Init(AIBehaviors&) override { expiration_ = Expiry(delayTime); }
  bool Evaluate(AIBehaviors&) override { return expiration_.IsPassed(); }
  bool CanInvertResult() const override { return false; }
  std::string DefaultDisplayName() const override { return "DelayTime"; }

 private:
  Expiry expiration_;
};

// Passes some time after its state was entered, longer or shorter by chance.
class TimerTrigger : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<TimerTrigger>& type);

  Expiry::LFloat duration = Expiry::LFloat::one;
  Expiry::LFloat plusOrMinusDuration;

  void Init(AIBehaviors&) override { ResetTimer(GetDuration()); }
  bool Evaluate(AIBehaviors&) override { return DidTimeExpire(); }
  bool CanInvertResult() const override { return false; }
  std::string DefaultDisplayName() const override { return "Timer"; }

 protected:
  // Always draws two random numbers, even without a spread.
  Expiry::LFloat GetDuration() const;
  void ResetTimer(Expiry::LFloat span) { expiration_ = Expiry(span); }
  bool DidTimeExpire() const { return expiration_.IsPassed(); }

 private:
  Expiry expiration_;
};

}  // namespace battle

// Takes the hits on a fighter. This interface holds only what the fighter itself calls.
#pragma once

#include "lockstep/states/BaseState.h"

namespace battle {

class DamageReceiver : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DamageReceiver>& type);
  // Called for deaths in which no hit chooses the dead state.
  virtual void TransiteToDefaultDeadState() = 0;
  // Null when the fighter's state machine lacks the default dead state.
  virtual BaseState* GetDefualtDeadState() const = 0;

 protected:
  DamageReceiver() = default;
};

}  // namespace battle

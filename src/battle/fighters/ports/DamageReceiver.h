// Takes the hits that land on a fighter; what the fighter itself asks of it.
#pragma once

#include "lockstep/states/BaseState.h"

namespace battle {

class DamageReceiver : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<DamageReceiver>& type);
  // For a death without a hit.
  virtual void TransiteToDefaultDeadState() = 0;
  // Null when the machine has none.
  virtual BaseState* GetDefualtDeadState() const = 0;

 protected:
  DamageReceiver() = default;
};

}  // namespace battle

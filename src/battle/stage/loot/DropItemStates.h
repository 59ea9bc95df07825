// States of a drop item: it falls out, waits, flies to the player who picks it and disappears.
#pragma once

#include "battle/pickups/LootArc.h"
#include "battle/pickups/PickupFlight.h"
#include "battle/stage/loot/DropItem.h"
#include "battle/stage/loot/LootState.h"
#include "lockstep/states/BaseTrigger.h"

namespace battle {

class DropItemBaseState : public LootState {
 public:
  static void Describe(engine::TypeBuilder<DropItemBaseState>& type);
  LFloat duration = LFloat::one;  // seconds; used by states that end after a fixed time

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;

 protected:
  DropItemBaseState() = default;
  engine::Ref<DropItem> dropItem;
};

// The state in which a drop item falls out.
class DropItemBornState final : public DropItemBaseState {
 public:
  static void Describe(engine::TypeBuilder<DropItemBornState>& type) { type.Base<DropItemBaseState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void DoAction(AIBehaviors& fsm) override;

 private:
  LootArc arc_;
  LFloat y_;  // height above the world's zero
};

// The state in which a drop item flies to whoever picks it.
class DropItemPickingState final : public DropItemBaseState {
 public:
  static void Describe(engine::TypeBuilder<DropItemPickingState>& type) { type.Base<DropItemBaseState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;

 private:
  PickupFlight flight_;
};

// The state in which a drop item disappears, with visual effects on the player who got it.
class DropItemDisappearState final : public DropItemBaseState {
 public:
  static void Describe(engine::TypeBuilder<DropItemDisappearState>& type);
  std::vector<BaseFX> stateFXsOnTarget;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  bool PreAction(AIBehaviors& fsm) override;
  void StateEnded(AIBehaviors& fsm) override;
  void OnStateFinished(AIBehaviors& fsm) override;

 protected:
  bool clearOtherFXs() const override { return true; }
};

// Passes when somebody has picked the drop item.
class IsDropItemPickedTrigger final : public BaseTrigger {
 public:
  static void Describe(engine::TypeBuilder<IsDropItemPickedTrigger>& type) { type.Base<BaseTrigger>(); }
  bool Evaluate(AIBehaviors& fsm) override;
};

}  // namespace battle

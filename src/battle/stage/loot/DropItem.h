// An item that drops in the simulation and flies to the nearest player who may take it. Derived classes
// decide what that player gets.
#pragma once

#include "battle/fighters/Player.h"
#include "engine/LifeRef.h"

namespace battle {

class DropItem : public GameplayObject {
 public:
  static void Describe(engine::TypeBuilder<DropItem>& type);

  LFloat pickingRadius = LFloat::one;

  bool isPicked() const { return isPicked_; }
  VTCharacterMoveAgent* moveAgent() const { return moveAgent_.Get(); }
  // Moves the item by `way`; walls stop it only if it has a move agent.
  void Displace(const LVector3& way);

  // The nearest player in reach. Once found, always the same player.
  Player* GetPickingTarget();
  void OnPicked() { isPicked_ = true; }
  virtual void PickedDisappeared() {}
  virtual void DisableUIInfo() {}

  void OnCreated() override;
  void OnEnabled() override;

 private:
  engine::Ref<VTCharacterMoveAgent> moveAgent_;
  engine::LifeRef<Player> pickingTarget_;
  bool isPicked_ = false;
};

}  // namespace battle

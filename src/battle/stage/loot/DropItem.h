// Something that falls out in the simulation and flies to the nearest player who may have it. What that
// player gets is said by classes that derive from it.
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
  // With the agent where there is one; through everything without.
  void Displace(const LVector3& way);

  // The first one that is near enough; then always the same.
  Player* GetPickingTarget();
  void OnPicked() { isPicked_ = true; }
  virtual void PickedDisappeared() {}
  virtual void DisableUIInfo() {}

  void OnCreated() override;
  void OnEnabled() override;
  void OnDespawned(engine::ObjectPool& pool) override;

 private:
  engine::Ref<VTCharacterMoveAgent> moveAgent_;
  engine::LifeRef<Player> pickingTarget_;
  bool isPicked_ = false;
};

}  // namespace battle

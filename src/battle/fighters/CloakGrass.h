// An area of tall grass that hides players from the other side. Who stands in it is part of the simulation.
#pragma once

#include "collision/VTColliderProxy.h"
#include "core/ReadByTicks.h"
#include "engine/Component.h"

namespace battle {

class Player;

class CloakGrass final : public engine::Component, public core::ReadByTicks {
 public:
  static void Describe(engine::TypeBuilder<CloakGrass>& type);

  std::string shader;  // for the see-through look; empty: that of the global settings

  void AddPlayerToGrass(Player& player);
  void RemovePlayerFromGrass(Player& player);
  bool IsPlayerInThere(int32_t playerID) const;

  void OnCreated() override;
  void OnStarted() override;

 private:
  using VTColliderProxy = Lockstep::Collision::VTColliderProxy;
  void FuncOnTriggerEvent(VTColliderProxy& other, Lockstep::Collision::ECollisionEvent type);
  void ShowThrough();

  std::vector<engine::Ref<Player>> enterPlayers_;  // players in the grass, in the order they came
  std::shared_ptr<void> occOp_;
};

}  // namespace battle

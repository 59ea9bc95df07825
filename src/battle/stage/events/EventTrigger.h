// A volume of the scene that reports when a player or a monster enters or leaves it. Each tick tests the
// simulated positions, so all clients report it in the same tick, also a client that has to catch up on
// missed ticks.
#pragma once

#include "battle/actors/Monster.h"
#include "battle/room/ports/StageParts.h"
#include "engine/LifeRef.h"
#include "engine/scene/physics/EngineCollider.h"

namespace battle {

class EventTrigger final : public StageMachine {
 public:
  enum class TriggerCharacterType : int32_t { Player, Monster };
  static void Describe(engine::TypeBuilder<EventTrigger>& type);
  int32_t triggerID = 0;
  TriggerCharacterType triggerCharacterType = TriggerCharacterType::Player;

  void OnFixedUpdate() override;
  // Collects the object's colliders, which form the volume.
  void OnCreated() override;
  // Fighters still inside are reported again once the trigger is enabled.
  void OnDisabled() override { inside_.clear(); }

 private:
  void ReportLeavers();
  bool IsMeant(const FightableCharacter& fighter) const;
  bool Touches(const FightableCharacter& fighter) const;

  std::vector<engine::Ref<engine::EngineCollider>> shapes_;
  std::vector<engine::LifeRef<FightableCharacter>> inside_;
};

}  // namespace battle

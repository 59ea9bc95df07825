// A volume of the scene that tells who comes and goes. It looks in the ticks, where simulated bodies are, so
// that all clients hear of a passage in the same tick, also those that catch up.
#pragma once

#include "battle/actors/Monster.h"
#include "battle/room/ports/StageParts.h"
#include "engine/stage/physics/EngineCollider.h"

namespace battle {

class EventTrigger final : public StageMachine {
 public:
  enum class TriggerCharacterType : int32_t { Player, Monster };
  static void Describe(engine::TypeBuilder<EventTrigger>& type);
  int32_t triggerID = 0;
  TriggerCharacterType triggerCharacterType = TriggerCharacterType::Player;

  void OnFixedUpdate() override;
  // The object's shapes say how far it reaches.
  void OnCreated() override;
  // On again it finds anew who is there.
  void OnDisabled() override { inside_.clear(); }

 private:
  bool IsMeant(const FightableCharacter& fighter) const;
  bool Touches(const FightableCharacter& fighter) const;

  std::vector<engine::Ref<engine::EngineCollider>> shapes_;
  std::vector<BattleObjectRef> inside_;
};

}  // namespace battle

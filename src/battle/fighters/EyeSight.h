// The volume in which a player sees others, hidden ones too. The engine's physics watches it, and it decides
// only what is shown.
#pragma once

#include "battle/fighters/Player.h"
#include "engine/stage/physics/Physics.h"

namespace battle {

class EyeSight final : public engine::Component, public engine::TriggerListener {
 public:
  static void Describe(engine::TypeBuilder<EyeSight>& type) {
    type.Base<Component>().Base<TriggerListener>();
  }

  // For each life of its player, who may see further than the last.
  void InitPlayerEyeSight();

  void OnCreated() override;
  void OnTriggerEnter(engine::EngineCollider& other) override;
  void OnTriggerExit(engine::EngineCollider& other) override;

 private:
  Player* FindOther(const engine::EngineCollider& collider) const;
  // One who ends inside never leaves.
  void OnRemoveCharacter(int32_t networkID);

  engine::Ref<Player> owner_;
  std::optional<std::pair<float, float>> templateSize_;  // radius and height, for players without a distance
};

}  // namespace battle

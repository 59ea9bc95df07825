// The volume in which a player sees others, even hidden ones. Uses the engine's physics, and affects only
// what is shown.
#pragma once

#include "battle/fighters/Player.h"
#include "engine/scene/physics/Physics.h"

namespace battle {

class EyeSight final : public engine::Component, public engine::TriggerListener {
 public:
  static void Describe(engine::TypeBuilder<EyeSight>& type) {
    type.Base<Component>().Base<TriggerListener>();
  }

  // Called each time the player is spawned, since the sight distance may differ.
  void InitPlayerEyeSight();

  void OnCreated() override;
  void OnTriggerEnter(engine::EngineCollider& other) override;
  void OnTriggerExit(engine::EngineCollider& other) override;

 private:
  Player* FindOtherPlayer(const engine::EngineCollider& collider) const;
  // Forgets a removed character: the engine reports no exit for it.
  void OnRemoveCharacter(int32_t networkID);

  engine::Ref<Player> owner_;
  std::optional<std::pair<float, float>> templateSize_;  // radius, height; used if `eyeSightDis` is 0
};

}  // namespace battle

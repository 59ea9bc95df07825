// How far a player sees others in the grass. It decides only what this device shows.
#pragma once

#include "battle/fighters/Player.h"
#include "engine/stage/physics/Physics.h"

namespace battle {

class EyeSight final : public engine::Component, public engine::TriggerListener {
 public:
  static void Describe(engine::TypeBuilder<EyeSight>& type) {
    type.Name("EyeSight").Base<Component>().Base<engine::TriggerListener>();
  }

  void InitPlayerEyeSight(Player& owner);
  void OnTriggerEnter(engine::EngineCollider& other) override;
  void OnTriggerExit(engine::EngineCollider& other) override;

 private:
  Player* FindOther(const engine::EngineCollider& collider) const;
  engine::Ref<Player> owner_;
};

}  // namespace battle

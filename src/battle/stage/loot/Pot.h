// A pot that breaks when something touches it, then requests its loot. Each device does this by itself.
#pragma once

#include "engine/scene/physics/Physics.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

class Pot final : public engine::Component, public engine::TriggerListener {
 public:
  static void Describe(engine::TypeBuilder<Pot>& type);

  int32_t potID = 0;                         // id of the loot; 0 for none
  std::vector<std::string> breakStateNames;  // one is chosen at random

  void OnTriggerEnter(engine::EngineCollider& other) override;
  void OnCreated() override { fsm_ = GetComponent<AIBehaviors>(); }
  // Steps the breaking state, as no room or manager steps a pot.
  void OnFixedStep() override;
  void OnDestroyed() override;

 private:
  engine::Ref<AIBehaviors> fsm_;
  bool isBroken_ = false;
};

}  // namespace battle

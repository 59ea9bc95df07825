// Breaks when something runs into it, on each device by itself, and asks for its loot.
#pragma once

#include "engine/stage/physics/Physics.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

class Pot final : public engine::Component, public engine::TriggerListener {
 public:
  static void Describe(engine::TypeBuilder<Pot>& type);

  int32_t potID = 0;                         // of its loot; 0 for none
  std::vector<std::string> breakStateNames;  // one of them, by chance

  void OnTriggerEnter(engine::EngineCollider& other) override;
  void OnCreated() override { fsm_ = GetComponent<AIBehaviors>(); }
  // Nobody else steps the state in which it breaks.
  void OnFixedStep() override;
  void OnDestroyed() override;

 private:
  engine::Ref<AIBehaviors> fsm_;
  bool isBroken_ = false;
};

}  // namespace battle

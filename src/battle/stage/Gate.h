// A door with its own state machine, opened and closed by stage behaviours. Shows an effect when this
// device's player pushes against it.
#pragma once

#include "battle/room/ports/StageParts.h"
#include "engine/scene/physics/Physics.h"

namespace battle {

struct CustomRoomMessage;

class Gate final : public StageMachine, public engine::TriggerListener {
 public:
  static void Describe(engine::TypeBuilder<Gate>& type) {
    type.Base<StageMachine>().Base<engine::TriggerListener>();
  }

  void Open();
  void Close();
  bool IsInCloseStates() const { return IsIn("Closed", "Closing"); }
  bool IsInOpenStates() const { return IsIn("Opened", "Opening"); }

  void OnFixedUpdate() override { StepMachine(fsm_.Get()); }
  void OnCreated() override { fsm_ = GetComponent<AIBehaviors>(); }
  void OnEnabled() override;
  void OnDisabled() override;

  void OnTriggerEnter(engine::EngineCollider& other) override;
  void OnTriggerStay(engine::EngineCollider& other) override;

 private:
  // Called on every client for a message from one client's scripts.
  void OnReceiveCustomRoomMessage(const CustomRoomMessage& message);
  bool IsIn(std::string_view state, std::string_view other) const;

  void GenerateEffect(Player& player);

  engine::Ref<AIBehaviors> fsm_;
  float nextTriggerTime_ = 0;  // seconds until the effect of pushing the gate may show again
  engine::Vector3 lastHitPos_;
};

}  // namespace battle

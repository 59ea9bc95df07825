// A door with a state machine of its own. Stage behaviours open and close it in the tick.
#pragma once

#include "battle/room/ports/StageParts.h"

namespace battle {

class Gate final : public StageMachine {
 public:
  static void Describe(engine::TypeBuilder<Gate>& type) { type.Name("Gate").Base<StageMachine>(); }

  void Open();
  void Close();
  bool IsInCloseStates() const { return IsIn("Closed", "Closing"); }
  bool IsInOpenStates() const { return IsIn("Opened", "Opening"); }

  void OnFixedUpdate() override { StepMachine(fsm.Get()); }
  void OnCreated() override { fsm = GetComponent<AIBehaviors>(); }
  void OnEnabled() override;

 private:
  // From a client's scripts, to every client.
  void OnReceiveCustomRoomMessage(const struct CustomRoomMessage& message);
  bool IsIn(std::string_view state, std::string_view other) const;

  engine::Ref<AIBehaviors> fsm;
};

}  // namespace battle

#include "battle/stage/Gate.h"

#include "battle/room/Room.h"
#include "core/Messenger.h"

namespace battle {

void Gate::OnEnabled() {
  Listen("OnReceiveCustomRoomMessage", &Gate::OnReceiveCustomRoomMessage);
}

bool Gate::IsIn(std::string_view state, std::string_view other) const {
  const BaseState* const current = fsm ? fsm->GetCurrentState() : nullptr;
  return current && (current->name == state || current->name == other);
}

void Gate::Open() {
  if (IsInCloseStates()) fsm->ChangeActiveStateByName("Opening", nullptr);
}

void Gate::Close() {
  if (IsInOpenStates()) fsm->ChangeActiveStateByName("Closing", nullptr);
}

void Gate::OnReceiveCustomRoomMessage(const CustomRoomMessage& message) {
  const std::string& text = message.message;
  const size_t bar = text.find('|');
  if (message.type != "GateCommand" || !fsm || bar == std::string::npos ||
      text.substr(0, bar) != GetSceneObject().GetName()) {
    return;
  }
  const std::string state = text.substr(bar + 1);
  for (const char* const own : {"Opening", "Opened", "Closing", "Closed"}) {
    if (state == own) fsm->ChangeActiveStateByName(state, nullptr);
  }
}

}  // namespace battle

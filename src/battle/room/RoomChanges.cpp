/*
 * Applies a change at once if there is no lockstep loop, keeps it for OnStageStart if the loop
 * hasn't started, and otherwise hands it to the loop.
 */
#include "battle/room/RoomChanges.h"

#include <algorithm>

#include "lockstep/loop/LockstepManager.h"

namespace battle {

void RoomChanges::SetHandler(std::string kind, Changes::Handler handler) {
  if (LockstepManager::Instance) LockstepManager::Instance->changes.SetHandler(kind, handler);
  // Send searches this list when there is no loop; the first handler set for a kind wins.
  handlers_.emplace_back(std::move(kind), std::move(handler));
}

void RoomChanges::Send(std::string kind, std::string id, engine::Json values) {
  if (!LockstepManager::Instance) {
    const auto found = std::ranges::find(handlers_, kind, &decltype(handlers_)::value_type::first);
    if (found != handlers_.end()) found->second(ChangeID(id), values, battleValues.selfPlayerID);
  } else if (LockstepManager::Instance->HasStarted()) {
    LockstepManager::Instance->changes.Send(kind, id, values);
  } else {
    waiting_.push_back({std::move(kind), std::move(id), std::move(values)});
  }
}

void RoomChanges::OnStageStart() {
  if (!LockstepManager::Instance) return;
  // Empties the queue before sending, so a repeated call sends nothing twice.
  for (const Change& change : std::exchange(waiting_, {})) {
    LockstepManager::Instance->changes.Send(change.kind, change.id, change.values);
  }
}

}  // namespace battle

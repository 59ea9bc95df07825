#include "battle/room/RoomChanges.h"

#include <algorithm>

#include "lockstep/loop/LockstepManager.h"

namespace battle {

void RoomChanges::SetHandler(std::string kind, Handler handler) {
  if (LockstepManager::Instance) LockstepManager::Instance->changes.SetHandler(kind, handler);
  handlers_.emplace_back(std::move(kind), std::move(handler));
}

void RoomChanges::Send(std::string kind, const std::string& key, engine::Json values) {
  std::string name = kind + ":" + key;
  if (!LockstepManager::Instance) {
    const auto found = std::ranges::find(handlers_, kind, &std::pair<std::string, Handler>::first);
    if (found != handlers_.end()) found->second(values, battleValues.selfPlayerID);
  } else if (started_) {
    LockstepManager::Instance->changes.Send(std::move(name), std::move(kind), std::move(values));
  } else {
    waiting_.push_back({std::move(name), std::move(kind), std::move(values)});
  }
}

void RoomChanges::OnStageStart() {
  started_ = true;
  if (!LockstepManager::Instance) return;
  for (Change& change : std::exchange(waiting_, {})) {
    LockstepManager::Instance->changes.Send(std::move(change.key), std::move(change.kind),
                                            std::move(change.values));
  }
}

}  // namespace battle

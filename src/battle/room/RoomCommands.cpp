#include "battle/room/RoomCommands.h"

#include "battle/data/TableRow.h"
#include "core/ScriptTableAccess.h"
#include "engine/base/Log.h"
#include "lockstep/loop/LockstepManager.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

using engine::Log;

std::vector<int32_t> RoomCommands::GetCommandIDs() const {
  std::vector<int32_t> ids;
  for (const auto& point : roomCommandHandlers_) {
    if (point && std::ranges::find(ids, point->commandID) == ids.end()) ids.push_back(point->commandID);
  }
  return ids;
}

bool RoomCommands::RequestRoomCommand(const CommandPoint& point) {
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  if (loop && loop->FollowsFrames()) return false;
  if (!script_slots::LuaFunctionHelper::StrictlyMonitorNetRequest) {
    if (!std::exchange(requestFailed_, true)) {
      Log::Error("Scripts can't ask for commands: LuaFunctionHelper.StrictlyMonitorNetRequest is not set");
    }
    return false;
  }
  commandRequests_[point.handlerID].open.push_back(point.GetRequestCount());
  script_slots::LuaFunctionHelper::StrictlyMonitorNetRequest("room.roomHandler.requestRoomCommand",
                                                             point.handlerID, point.commandID);
  return true;
}

void RoomCommands::OnReceiveRoomCommand(const engine::ScriptTable& data) {
  std::string handlerID;
  TableRow(data).Read("handlerID", handlerID);
  const std::optional<std::string> answer = CommonExtern::ToJson(data);
  if (!answer) return Log::Error("Scripts can't put the answer for [{0}] into text", handlerID);
  // Answers arrive in the order of the requests, so this one belongs to the oldest open request with this
  // `handlerID`. All clients send every request and number it equally.
  CommandRequests& requests = commandRequests_[handlerID];
  int32_t number = 0;
  if (!requests.open.empty()) {
    number = requests.open.front();
    requests.open.erase(requests.open.begin());
  } else if (requests.givenUp > 0) {
    --requests.givenUp;
    return;
  } else {
    number = -++requests.unasked;
  }
  changes_.Send("command", engine::Format("{0},{1}", number, handlerID),
                engine::Json::Object({{"answer", *answer}}));
}

bool RoomCommands::AnswerCommand(ChangeID id, const engine::Json& values, int32_t sender) {
  const int32_t request = id.TakeNumber();
  // A handler that has never been enabled has no `handlerID` yet.
  const auto point = std::ranges::find_if(roomCommandHandlers_, [&](const auto& one) {
    return one && !one->handlerID.empty() && one->handlerID == id.GetName();
  });
  if (point == roomCommandHandlers_.end()) {
    Log::Error("Cannot find room command handler with handlerID: {0}", id.GetName());
    return false;
  }
  // Reject answers to requests that this client's simulation hasn't made yet, and to those before the last
  // one: the point was stopped and started again since then.
  if (request > 0 && request != (*point)->GetRequestCount()) return false;
  const bool isAsked = request > 0;
  if (!isAsked && refusedSenders_.contains(sender)) return false;
  const engine::ScriptTable answer = CommonExtern::ToLuaTable(values["answer"].ToText());
  if (!answer) return false;
  const bool isTaken =
      (*point)->OnReceiveRoomCommandData(answer, isAsked ? std::nullopt : std::optional(sender));
  if (!isTaken) refusedSenders_.insert(sender);
  return isTaken;
}

void RoomCommands::OnStageStart() {
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  if (!loop) return;
  if (!loop->HasStarted()) connectionCount_ = loop->GetConnectionCount();
  // Answers that arrive while others are still joining take effect in the first tick.
  if (!loop->HasTicked()) RepeatLostRequests();
}

void RoomCommands::OnFixedUpdate() {
  refusedSenders_.clear();
  RepeatLostRequests();
}

// Repeats open requests after a reconnect, as their answers may be lost.
void RoomCommands::RepeatLostRequests() {
  const LockstepManager* const loop = LockstepManager::Instance.Get();
  if (!loop || loop->FollowsFrames() || connectionCount_ == loop->GetConnectionCount()) return;
  connectionCount_ = loop->GetConnectionCount();
  for (auto& [name, requests] : commandRequests_) {
    requests.givenUp += static_cast<int32_t>(requests.open.size());
    requests.open.clear();
  }
  for (const auto& point : roomCommandHandlers_) {
    if (point) point->AskAgain();
  }
}

}  // namespace battle

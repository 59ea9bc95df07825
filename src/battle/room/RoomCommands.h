// Asks the server for the commands of a stage's command points, such as monsters to spawn. All clients carry
// out each answer in the same tick.
#pragma once

#include <map>

#include "battle/room/RoomChanges.h"
#include "battle/room/RoomRegistry.h"

namespace battle {

class RoomCommands {
 public:
  // `changes` must outlive this object.
  explicit RoomCommands(RoomChanges& changes) : changes_(changes) {}

  // Takes the command points of the active battle configuration, a child of `Room::battleConfigRoot`.
  void SetPoints(RefList<CommandPoint> points) { roomCommandHandlers_ = std::move(points); }
  const RefList<CommandPoint>& GetPoints() const { return roomCommandHandlers_; }
  // The commands of all points, without duplicates.
  std::vector<int32_t> GetCommandIDs() const;

  // False if requests can't be sent now; the point then tries again.
  bool RequestRoomCommand(const CommandPoint& point);
  void OnReceiveRoomCommand(const engine::ScriptTable& data);
  // Passes an answer of the server to its command point. Called in the same tick on all clients.
  bool AnswerCommand(ChangeID id, const engine::Json& values);
  // Remembers the number of the current connection. Once the client has reconnected, RepeatLostRequests sends
  // the unanswered requests again.
  void OnStageStart();
  void RepeatLostRequests();

 private:
  struct CommandRequests {
    std::vector<int32_t> open;  // numbers of the unanswered requests
    int32_t givenUp = 0;        // number of requests sent over a lost connection; answers may still come
    int32_t unasked = 0;        // number of answers without a request
  };

  RoomChanges& changes_;
  RefList<CommandPoint> roomCommandHandlers_;
  std::map<std::string, CommandRequests> commandRequests_;  // requests by the point's `handlerID`
  // Number of the connection over which the open requests were sent.
  uint32_t connectionCount_ = 0;
  bool requestFailed_ = false;
};

}  // namespace battle

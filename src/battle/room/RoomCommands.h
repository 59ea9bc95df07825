// Asks the server what to spawn at a stage's command points, places for monsters, food and the like.
// All clients carry out each answer in the same tick.
#pragma once

#include <map>
#include <set>

#include "battle/room/RoomChanges.h"
#include "battle/room/RoomRegistry.h"

namespace battle {

class RoomCommands {
 public:
  // `changes` must outlive this object.
  explicit RoomCommands(RoomChanges& changes) : changes_(changes) {}

  // Sets the command points: places of the active battle configuration that ask the server what to spawn.
  void SetPoints(RefList<CommandPoint> points) { roomCommandHandlers_ = std::move(points); }
  const RefList<CommandPoint>& GetPoints() const { return roomCommandHandlers_; }
  // The `commandID`s of all command points, without duplicates.
  std::vector<int32_t> GetCommandIDs() const;

  // False if requests can't be sent now; `point` then tries again.
  bool RequestRoomCommand(const CommandPoint& point);
  void OnReceiveRoomCommand(const engine::ScriptTable& data);
  // Passes the server's answer to the place that asked what to spawn, in the same tick on all clients.
  bool AnswerCommand(ChangeID id, const engine::Json& values, int32_t sender);
  // Remembers the number of the current connection. After a reconnect, this function and OnFixedUpdate send
  // the unanswered requests again.
  void OnStageStart();
  void OnFixedUpdate();

 private:
  void RepeatLostRequests();

  struct CommandRequests {
    std::vector<int32_t> open;  // numbers of the unanswered requests
    int32_t givenUp = 0;        // number of requests sent over a lost connection; answers may still come
    int32_t unasked = 0;        // number of answers without a request
  };

  RoomChanges& changes_;
  RefList<CommandPoint> roomCommandHandlers_;
  std::map<std::string, CommandRequests> commandRequests_;  // by `CommandPoint::handlerID`
  // Number of the connection over which the open requests were sent.
  uint32_t connectionCount_ = 0;
  bool requestFailed_ = false;
  // Players of whom an answer without a request was refused in this tick. Further ones of them are refused
  // unread, as reading takes long and peers may send many.
  std::set<int32_t> refusedSenders_;
};

}  // namespace battle

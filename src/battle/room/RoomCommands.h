// The points of a stage that ask the server for commands, and the answers, which all clients follow in the
// same tick.
#pragma once

#include <map>

#include "battle/room/RoomChanges.h"
#include "battle/room/RoomRegistry.h"

namespace battle {

class RoomCommands {
 public:
  // They belong to the room, too.
  explicit RoomCommands(RoomChanges& changes) : changes_(changes) {}

  // Those of the configuration that is played.
  void SetPoints(Refs<CommandPoint> points) { roomCommandHandlers_ = std::move(points); }
  const Refs<CommandPoint>& GetPoints() const { return roomCommandHandlers_; }
  // Each command once.
  std::vector<int32_t> GetCommandIDs() const;

  // False while nobody can be asked; the point then tries again.
  bool RequestRoomCommand(const CommandPoint& point);
  void OnReceiveRoomCommand(const engine::ScriptTable& data);
  // In a tick; see Changes.
  bool AnswerCommand(ChangeID id, const engine::Json& values);
  // From now on a connection that is another one has lost what was asked.
  void OnStageStart();
  void RepeatLostRequests();

 private:
  struct CommandRequests {
    std::vector<int32_t> open;  // the numbers of those that wait for their answers
    int32_t givenUp = 0;        // went with their connection, but may be answered all the same
    int32_t unasked = 0;        // answers that nobody had asked for
  };

  RoomChanges& changes_;
  Refs<CommandPoint> roomCommandHandlers_;
  std::map<std::string, CommandRequests> commandRequests_;  // by point
  uint32_t connectionCount_ = 0;                            // as it was asked
  bool requestFailed_ = false;
};

}  // namespace battle

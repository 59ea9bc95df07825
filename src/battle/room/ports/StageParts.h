// Base classes of what a stage adds to a room: nodes by which designers script the stage, points that ask the
// server for monsters and food, and places for characters to walk to. Classes in battle/stage derive from
// them.
#pragma once

#include <optional>

#include "battle/room/InMatch.h"
#include "core/ReadByTicks.h"
#include "engine/Component.h"
#include "engine/JsonValue.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

class RoomNode : public engine::Component, public core::ReadByTicks {
 public:
  static void Describe(engine::TypeBuilder<RoomNode>& type);
  // Begins the node. The room runs its steps.
  virtual void BeginRaw() = 0;
  virtual void OnFixedUpdate() = 0;
  // Called in the same tick on all clients, when the first one has finished showing what this node of the
  // stage displays, such as a dialogue. `run` counts how often the node has begun. Returns false if the node
  // isn't waiting for this report.
  virtual bool OnShown(int32_t /*run*/) { return false; }

 protected:
  RoomNode() = default;
};

// An object of the scene that the room steps, such as a gate, a box or a trigger. It may appear at any time.
class StageMachine : public engine::Component, public BattleObject {
 public:
  static void Describe(engine::TypeBuilder<StageMachine>& type);
  void OnEnabled() override;

 protected:
  StageMachine() = default;
  // Steps `fsm`, which may be null. The first call enters its initial state.
  static void StepMachine(AIBehaviors* fsm) {
    if (!fsm) return;
    if (!fsm->InitStated) fsm->ChangeInitState();
    fsm->OnFixedUpdate();
  }
};

// A place for characters under AI control to walk to.
class AIMoveTargetBase : public engine::Component, public core::ReadByTicks {
 public:
  static void Describe(engine::TypeBuilder<AIMoveTargetBase>& type);
  virtual bool IsAvaiable() const { return IsEnabledInMatch(*this); }
  // Called in each tick, to notice characters who have arrived.
  virtual void LookWhoIsThere() {}

 protected:
  AIMoveTargetBase() = default;
};

class CommandPoint : public AIMoveTargetBase {
 public:
  static void Describe(engine::TypeBuilder<CommandPoint>& type);
  std::string handlerID;
  int32_t commandID = 0;
  bool canBeMapIndicated = false;
  virtual bool isFinished() const = 0;
  // Number of commands requested so far; the same on every client.
  virtual int32_t GetRequestCount() const = 0;
  // Requests the last command again, as the answer to its request is lost.
  virtual void AskAgain() = 0;
  virtual void OnFixedUpdate() = 0;
  // Called in a tick with the server's answer: what to spawn. `unaskedBy` is the player who sent an answer
  // without a request. Returns false, and changes nothing, if too much came in such answers already.
  virtual bool OnReceiveRoomCommandData(const engine::ScriptTable& data,
                                        std::optional<int32_t> unaskedBy) = 0;

 protected:
  CommandPoint() = default;
};

// Runs the commands that the server's answers have started. Sits on the room's own object.
class CommandImplementers : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CommandImplementers>& type);
  virtual void DoUpdate() = 0;

 protected:
  CommandImplementers() = default;
};

}  // namespace battle

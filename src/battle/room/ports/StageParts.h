// What the stage adds to a room: nodes that script it, points that ask the server for monsters and food,
// places to walk to. The stage's layer derives from these.
#pragma once

#include "engine/Component.h"
#include "engine/JsonValue.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

class RoomNode : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<RoomNode>& type);
  // Begins and steps once.
  virtual void BeginRaw() = 0;
  virtual void OnFixedUpdate() = 0;
  // A client has seen the end of what one of its runs shows; in the same tick on all. False when none is
  // awaited.
  virtual bool OnShown(int32_t /*run*/) { return false; }

 protected:
  RoomNode() = default;
};

// A gate, a box, a trigger: something of the scene that the room steps, however late it appears.
class StageMachine : public engine::Component, public BattleObject {
 public:
  static void Describe(engine::TypeBuilder<StageMachine>& type);
  void OnEnabled() override;

 protected:
  StageMachine() = default;
  // Enters its first state in the first step; `fsm` may be null.
  static void StepMachine(AIBehaviors* fsm) {
    if (!fsm) return;
    if (!fsm->InitStated) fsm->ChangeInitState();
    fsm->OnFixedUpdate();
  }
};

// Where characters that act by themselves go.
class AIMoveTargetBase : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AIMoveTargetBase>& type);
  virtual bool IsAvaiable() const { return IsActiveAndEnabled(); }
  // In each tick.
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
  // So far, the same on every client.
  virtual int32_t GetRequestCount() const = 0;
  // The answer that it waits for will not come.
  virtual void AskAgain() = 0;
  virtual void OnFixedUpdate() = 0;
  // The server's answer.
  virtual void OnReceiveRoomCommandData(const engine::ScriptTable& data) = 0;

 protected:
  CommandPoint() = default;
};

// On the room's own object: what the answers have set going.
class CommandImplementers : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CommandImplementers>& type);
  virtual void DoUpdate() = 0;

 protected:
  CommandImplementers() = default;
};

}  // namespace battle

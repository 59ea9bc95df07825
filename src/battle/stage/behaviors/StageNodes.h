// Stage nodes that spawn monsters or food, end the match, open gates, move players, create bots, or switch
// objects on and off.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/stage/Gate.h"
#include "battle/stage/RoomCommandHandler.h"
#include "battle/stage/TransferPlatform.h"
#include "battle/stage/behaviors/RoomBehavior.h"
#include "engine/LifeRef.h"

namespace battle {

// Has the RoomCommandHandler on its object or a child spawn monsters or food. Ends when that has finished.
class RoomCommandBehavoir final : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<RoomCommandBehavoir>& type) {
    type.Base<RoomBehaviorRepeatable>();
  }

 protected:
  void OnActivatedInternal() override;
  void OnFinishedInternal() override;

 private:
  void OnHandlerFinished() { End(); }
  engine::Ref<RoomCommandHandler> handler_;
};

// Ends the match, with success or without. After `Fail` the match goes on until scripts end it: they hear
// "OnStageFail", tell the player, and call `RoomStatic.Finish`.
class RoomFinishBehavoir final : public RoomBehavior {
 public:
  enum class Type : int32_t { Success, Fail };
  static void Describe(engine::TypeBuilder<RoomFinishBehavoir>& type);
  Type finishType = Type::Success;

 protected:
  void OnActivatedInternal() override;
};

// Opens or closes the first gate on its object or its children.
class RoomGateBehavoir final : public RoomBehaviorRepeatable {
 public:
  enum class GateAction : int32_t { Open, Close };
  static void Describe(engine::TypeBuilder<RoomGateBehavoir>& type);
  GateAction gateAction = GateAction::Open;
  bool revertOnFinish = false;

 protected:
  void OnActivatedInternal() override { Act(gateAction == GateAction::Open); }
  void OnFinishedInternal() override;

 private:
  void Act(bool open) const;
};

// Moves players with the transfer platform on its object or a child.
class RoomTransferBehaviour final : public RoomBehaviorRepeatable {
 public:
  static void Describe(engine::TypeBuilder<RoomTransferBehaviour>& type);
  bool triggerAll = true;  // if false, each client has its own player moved

 protected:
  void OnActivatedInternal() override;
};

// Switches objects on or off.
class RoomEnableObjectBehavior final : public RoomBehaviorRepeatable {
 public:
  enum class Mode : int32_t { Enable, Disable };
  static void Describe(engine::TypeBuilder<RoomEnableObjectBehavior>& type);
  Mode mode = Mode::Enable;
  bool resetOnEnd = false;
  std::vector<engine::Ref<engine::SceneObject>> objects;

 protected:
  void OnActivatedInternal() override;
  void OnFinishedInternal() override;
};

// Has the scripts create a bot, and ends when the bot is dead.
class RoomRobotBehavior final : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomRobotBehavior>& type);
  int32_t localRobotID = 0;
  void OnFixedUpdate() override;

 protected:
  void OnActivatedInternal() override;
  void OnFinishedInternal() override;

 private:
  void OnRobotCreated(engine::SceneObject* object, int32_t forRun);
  void OnRobotDead();
  engine::LifeRef<Player> robot_;
  bool isInMatch_ = false;  // the robot, in the last tick
};

// Tells the room that its monsters and food have loaded.
class RoomMonsterAndFoodLoaded final : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomMonsterAndFoodLoaded>& type) { type.Base<RoomBehavior>(); }
  std::function<void()> onCompleted;

 protected:
  void OnActivatedInternal() override;
};

// Sets whether players look at their target while they run.
class RoomLookAtTargetBehavoir final : public RoomBehavior {
 public:
  static void Describe(engine::TypeBuilder<RoomLookAtTargetBehavoir>& type);
  int32_t lookAtTargetOnRunning = 0;
  bool resetOnEnd = false;

 protected:
  void OnActivatedInternal() override;
  void OnFinishedInternal() override;

 private:
  std::optional<int32_t> remembered_;
};

}  // namespace battle

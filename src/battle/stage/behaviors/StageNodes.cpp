/*
 * Lets stage nodes act on the match: spawn, finish, work gates, transfer players, switch objects,
 * run a bot or change a room setting. An activation looks up its target or calls the room or the
 * scripts; some nodes then end at once, others wait for an event or a callback. The finish stops
 * what is still running, or reverts the change if the node is set to do so. As nodes can end early
 * and run again, late callbacks carry the number of their run, and listeners are removed at the
 * finish.
 */
#include "battle/stage/behaviors/StageNodes.h"

#include "battle/room/Room.h"
#include "collision/SimulatedPose.h"
#include "engine/Guard.h"
#include "engine/World.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

using Lockstep::Collision::SimulatedPose;

// ---- Commands

void RoomCommandBehavoir::OnActivatedInternal() {
  handler_ = FindInMatch<RoomCommandHandler>(GetSceneObject(), &IsActiveInMatch);
  if (!handler_) {
    End();
    return;
  }
  // Listen before `Reactivate`, or a handler that finishes within that call would go unheard and
  // the node would wait on.
  Listen(handler_->onFinished, &RoomCommandBehavoir::OnHandlerFinished);
  handler_->Reactivate();
}

void RoomCommandBehavoir::OnFinishedInternal() {
  // Empty if no handler was found. Taking it out of the field first makes a repeated finish
  // harmless.
  const auto stopped = std::exchange(handler_, {});
  if (!stopped) return;
  // Stop listening before `Stop`, so that an event sent while stopping can't call `End` again.
  StopListening(stopped->onFinished, &RoomCommandBehavoir::OnHandlerFinished);
  stopped->Stop();
}

// ---- The end of the match

void RoomFinishBehavoir::OnActivatedInternal() {
  // Any type but `Fail` counts as success. Without a room, the node just ends.
  if (Room::current && finishType == Type::Fail) {
    Room::current->Fail();
  } else if (Room::current) {
    Room::current->Finish();
  }
  End();
}

void RoomFinishBehavoir::Describe(engine::TypeBuilder<RoomFinishBehavoir>& type) {
  type.Base<RoomBehavior>().Fields<&RoomFinishBehavoir::finishType>();
}

// ---- Gates

void RoomGateBehavoir::Act(bool open) const {
  // The gate is looked up at each call and not stored, so a revert acts on the gate found at that
  // moment, or does nothing if there is none.
  Gate* const gate = FindInMatch<Gate>(GetSceneObject(), &TakesPart);
  if (!gate) return;
  if (open) {
    gate->Open();
  } else {
    gate->Close();
  }
}

void RoomGateBehavoir::OnFinishedInternal() {
  // Comparing with `Close` gives the opposite action: an `Open` node passes false and closes the
  // gate, a `Close` node passes true and opens it.
  if (revertOnFinish && HasActed()) Act(gateAction == GateAction::Close);
}

void RoomGateBehavoir::Describe(engine::TypeBuilder<RoomGateBehavoir>& type) {
  type.Base<RoomBehaviorRepeatable>();
  type.Fields<&RoomGateBehavoir::gateAction, &RoomGateBehavoir::revertOnFinish>();
}

// ---- Transfers

void RoomTransferBehaviour::OnActivatedInternal() {
  auto* const platform = FindInMatch<TransferPlatform>(GetSceneObject(), &IsActiveInMatch);
  if (!platform) return;
  // The platform may answer after the node has been destroyed or has begun another run. An answer
  // for run 3 that comes during run 4 is ignored, so it can't end the wrong run.
  platform->OnActive(triggerAll, [self = engine::Ref<RoomTransferBehaviour>(this), forRun = run()] {
    if (self && self->run() == forRun) self->End();
  });
}

void RoomTransferBehaviour::Describe(engine::TypeBuilder<RoomTransferBehaviour>& type) {
  type.Base<RoomBehaviorRepeatable>();
  type.Fields<&RoomTransferBehaviour::triggerAll>();
}

// ---- Objects

void RoomEnableObjectBehavior::OnActivatedInternal() {
  Room::EnableObjects(objects, mode == Mode::Enable);
}

void RoomEnableObjectBehavior::OnFinishedInternal() {
  // Sets the opposite mode and doesn't restore earlier states: an object that was on before an
  // `Enable` node ran is off after its reset.
  if (resetOnEnd && HasActed()) Room::EnableObjects(objects, mode == Mode::Disable);
}

void RoomEnableObjectBehavior::Describe(engine::TypeBuilder<RoomEnableObjectBehavior>& type) {
  using Self = RoomEnableObjectBehavior;
  type.Base<RoomBehaviorRepeatable>().Fields<&Self::mode, &Self::resetOnEnd, &Self::objects>();
}

// ---- Bots

void RoomRobotBehavior::OnActivatedInternal() {
  if (!script_slots::LuaFunctionHelper::CreateLocalRobot) {
    End();
    return;
  }
  const auto create = [&] {
    // The bot may be created later, when the node is gone or in another run, so the callback takes
    // a reference and the run's number.
    script_slots::LuaFunctionHelper::CreateLocalRobot(
        localRobotID,
        [self = engine::Ref<RoomRobotBehavior>(this), forRun = run()](engine::SceneObject* object) {
          if (self) self->OnRobotCreated(object, forRun);
        });
  };
  if (!engine::Guard("A local robot", create)) End();
}

void RoomRobotBehavior::OnRobotCreated(engine::SceneObject* object, int32_t forRun) {
  Player* const player = object ? object->GetComponentInChildren<Player>() : nullptr;
  if (forRun != run() || !IsActivated()) {
    // The node ended before its bot was created: remove the bot.
    if (player) Battlefield::current->RemoveCharacter(*player);
    // The object is destroyed even if it has no player. The player has to leave the battlefield
    // first, while it still exists.
    if (object) engine::Service<engine::World>().Destroy(*object);
    return;
  }
  if (!player) {
    End();
    return;
  }
  robot_ = player;
  Listen(player->onDeadStateEnd, &RoomRobotBehavior::OnRobotDead);
  // The bot may not be listed in the match yet. False tells `OnFixedUpdate` to wait for it and not
  // to take it for removed.
  isInMatch_ = false;
  object->GetTransform().SetLocalScale(GetTransform().GetLocalScale());
  // A bot without a move agent stays where the scripts have put it. Otherwise it is moved to the
  // node's place and turned the node's way.
  if (!player->moveAgent()) return;
  const SimulatedPose place(GetTransform());
  player->moveAgent()->TeleportAnyway(place.GetPosition());
  player->moveAgent()->LookTo(place.GetForward());
}

// An earlier robot of this node may have been revived and die again.
void RoomRobotBehavior::OnRobotDead() {
  if (!robot_ || robot_->isDead) End();
}

// Ends the node when scripts have taken its robot out of the match.
void RoomRobotBehavior::OnFixedUpdate() {
  RoomBehavior::OnFixedUpdate();
  // `WasSet` tells a robot that has been destroyed from one that was never there; both test as
  // empty.
  if (!robot_.WasSet()) return;
  // The room doesn't list riders.
  const bool isThere = robot_ && (robot_->IsCarried() || Battlefield::current->HasCharacter(*robot_));
  const bool wasInMatch = std::exchange(isInMatch_, isThere);
  // A new bot that isn't listed yet gives false after false, so the node waits. Once listed it
  // gives true. If it is then removed, false follows true and the node ends. A destroyed robot
  // ends it even if it was never listed.
  if (isInMatch_ || (robot_ && !wasInMatch)) return;
  // Forget the robot, as `OnFinishedInternal` would destroy it: the scripts may still use it.
  if (robot_) StopListening(robot_->onDeadStateEnd, &RoomRobotBehavior::OnRobotDead);
  robot_ = nullptr;
  End();
}

void RoomRobotBehavior::OnFinishedInternal() {
  const auto gone = std::exchange(robot_, {});
  if (!gone) return;
  StopListening(gone->onDeadStateEnd, &RoomRobotBehavior::OnRobotDead);
  // A dead bot is left as it is; only a living one is taken out of the match and released.
  if (gone->isDead) return;
  Battlefield::current->RemoveCharacter(*gone);
  gone->Release();
}

void RoomRobotBehavior::Describe(engine::TypeBuilder<RoomRobotBehavior>& type) {
  type.Base<RoomBehavior>().Fields<&RoomRobotBehavior::localRobotID>();
}

// ---- Others

void RoomMonsterAndFoodLoaded::OnActivatedInternal() {
  // The callback is optional and runs before the node ends.
  if (onCompleted) onCompleted();
  End();
}

void RoomLookAtTargetBehavoir::OnActivatedInternal() {
  if (!Room::current) return;
  // Read the old value before overwriting it, as the finish may have to put it back.
  remembered_ = Room::current->status.lookAtTargetOnRunning;
  Room::current->status.SetLookAtTargetOnRunning(lookAtTargetOnRunning);
}

void RoomLookAtTargetBehavoir::OnFinishedInternal() {
  // An empty optional means that no activation has stored a value, which differs from a remembered
  // 0.
  const auto before = std::exchange(remembered_, std::nullopt);
  if (resetOnEnd && before && Room::current) Room::current->status.SetLookAtTargetOnRunning(*before);
}

void RoomLookAtTargetBehavoir::Describe(engine::TypeBuilder<RoomLookAtTargetBehavoir>& type) {
  type.Base<RoomBehavior>();
  type.Fields<&RoomLookAtTargetBehavoir::lookAtTargetOnRunning, &RoomLookAtTargetBehavoir::resetOnEnd>();
}

}  // namespace battle

#include "battle/stage/RoomCommandHandler.h"

#include "battle/room/Room.h"
#include "battle/stage/RoomCommandImplementerManager.h"
#include "core/FixedPointFields.h"
#include "lockstep/loop/Tick.h"

namespace battle {

// ---- From stage behaviours

void RoomCommandHandler::Reactivate() {
  if (isActivated && !finished_) return;
  isActivated = true;
  isHandled = finished_ = false;
}

void RoomCommandHandler::Stop() {
  if (!isActivated || finished_) return;
  if (implementer) implementer.Get()->Stop();
  Finish();
}

void RoomCommandHandler::Forget(const Implementer& ended) {
  if (implementer == ended) implementer = {};
}

// ---- Each tick

void RoomCommandHandler::OnFixedUpdate() {
  if (!isActivated || finished_) return;
  if (!isHandled) return RequestRoomCommand();
  if (isRequesting) return Ask();
  if (cmdData.commandType == RoomCommandType::None) return Finish();
  if (IsImplementerDone()) {
    if (!repeatable || repeatMode == RepeatMode::NoRepeat) return Finish();
    if (!isInCooldown && cooldownMode == CooldownMode::CooldownOnFinish) StartCooldown();
  } else if (!repeatable) {
    return;
  }
  if (isInCooldown && remainCooldownTime > LFloat::zero) remainCooldownTime -= kTick;
  if (CanRepeat()) RequestRoomCommand();
}

void RoomCommandHandler::StartCooldown() {
  isInCooldown = true;
  remainCooldownTime = repeatCooldownTime;
}

bool RoomCommandHandler::IsCooldownOver() const {
  // One that begins with the end is not over before it has begun.
  if (!isInCooldown) return cooldownMode == CooldownMode::CooldownOnStart;
  return remainCooldownTime <= LFloat::zero;
}

bool RoomCommandHandler::CanRepeat() const {
  switch (repeatMode) {
    case RepeatMode::NoRepeat:
      return false;
    case RepeatMode::RepeatOnFinish:
      return IsImplementerDone();
    case RepeatMode::RepeatOnCooldown:
      return IsCooldownOver();
    case RepeatMode::RepeatOnFinishAndCooldown:
      return IsImplementerDone() && IsCooldownOver();
    case RepeatMode::RepeatOnFinishOrCooldown:
      return IsImplementerDone() || IsCooldownOver();
  }
  return false;
}

void RoomCommandHandler::RequestRoomCommand() {
  // What the last answer set going goes on by itself.
  implementer = {};
  isInCooldown = repeatable = false;
  isHandled = isRequesting = true;
  isAsked_ = false;
  ++requestCount_;
  Ask();
}

void RoomCommandHandler::Ask() {
  if (isAsked_ || !Room::current) return;
  // The answer may come within the call.
  isAsked_ = true;
  const int32_t request = requestCount_;
  const bool asked = Room::current->RequestRoomCommand(*this);
  if (!asked && request == requestCount_) isAsked_ = false;
}

void RoomCommandHandler::Finish() {
  finished_ = true;
  implementer = {};
  onFinished();
}

// ---- The answer, also for a point that was stopped meanwhile

void RoomCommandHandler::OnReceiveRoomCommandData(const engine::ScriptTable& data) {
  cmdData.From(TableRow(data));
  isRequesting = false;
  isActivated = isHandled = true;
  repeatable = cmdData.repeatable;
  if (!isInCooldown && cooldownMode == CooldownMode::CooldownOnStart) StartCooldown();
  auto* const manager = RoomCommandImplementerManager::Instance.Get();
  implementer = manager ? manager->AssignImplementer(cmdData, *this) : Implementer();
  onImplementerCreated(implementer);
}

// ---- Description

void DescribeType(engine::TypeBuilder<RoomCommandHandler::RepeatMode>& type) {
  using M = RoomCommandHandler::RepeatMode;
  type.Name("RoomCommandHandler.RepeatMode").Enumerator("NoRepeat", M::NoRepeat);
  type.Enumerator("RepeatOnFinish", M::RepeatOnFinish).Enumerator("RepeatOnCooldown", M::RepeatOnCooldown);
  type.Enumerator("RepeatOnFinishAndCooldown", M::RepeatOnFinishAndCooldown);
  type.Enumerator("RepeatOnFinishOrCooldown", M::RepeatOnFinishOrCooldown);
}

void DescribeType(engine::TypeBuilder<RoomCommandHandler::CooldownMode>& type) {
  using M = RoomCommandHandler::CooldownMode;
  type.Name("RoomCommandHandler.CooldownMode").Enumerator("CooldownOnStart", M::CooldownOnStart);
  type.Enumerator("CooldownOnFinish", M::CooldownOnFinish);
}

void RoomCommandHandler::Describe(engine::TypeBuilder<RoomCommandHandler>& type) {
  using Self = RoomCommandHandler;
  type.Name("RoomCommandHandler").Base<CommandPoint>().Field("commandID", &Self::commandID);
  type.Field("repeatMode", &Self::repeatMode).Field("cooldownMode", &Self::cooldownMode);
  type.Field("repeatCooldownTime", &Self::repeatCooldownTime);
  type.Field("canBeMapIndicated", &Self::canBeMapIndicated);
}

}  // namespace battle

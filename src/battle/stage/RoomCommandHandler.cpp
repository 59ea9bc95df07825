#include "battle/stage/RoomCommandHandler.h"

#include "battle/room/Room.h"
#include "battle/stage/MonsterSpawner.h"
#include "battle/stage/RoomCommandImplementerManager.h"
#include "core/FixedPointFields.h"
#include "engine/base/Format.h"
#include "engine/base/Utf8.h"
#include "lockstep/loop/Tick.h"

namespace battle {

void RoomCommandHandler::Describe(engine::TypeBuilder<RoomCommandHandler>& type) {
  using Self = RoomCommandHandler;
  type.Base<CommandPoint>()
      .Fields<&Self::commandID, &Self::repeatMode, &Self::cooldownMode, &Self::repeatCooldownTime,
              &Self::canBeMapIndicated>();
}

// The id travels to the server and back as UTF-8. Names in another encoding get the numbers of their foreign
// bytes: mended alone, several names would become the same.
void RoomCommandHandler::OnCreated() {
  const std::string& name = GetSceneObject().GetName();
  handlerID = engine::MendUtf8(name);
  if (handlerID == name) return;
  for (const char letter : name) {
    const auto byte = static_cast<unsigned char>(letter);
    if (byte > 127) handlerID += engine::Format(" {0}", static_cast<int32_t>(byte));
  }
}

// ---- From stage behaviours

void RoomCommandHandler::Reactivate() {
  if (phase_ == Phase::Idle || phase_ == Phase::Finished) phase_ = Phase::Due;
}

void RoomCommandHandler::Stop() {
  if (phase_ == Phase::Idle || phase_ == Phase::Finished) return;
  if (implementer_) implementer_.Get()->Stop();
  Finish();
}

void RoomCommandHandler::Forget(const Implementer& ended) {
  if (implementer_ == ended) implementer_ = {};
}

// ---- Each tick

void RoomCommandHandler::OnFixedUpdate() {
  if (phase_ == Phase::Due) return BeginRequest();
  if (phase_ == Phase::Asking) return Ask();
  if (phase_ != Phase::Running) return;
  if (cmdData_.commandType == RoomCommandType::None) return Finish();
  if (IsImplementerDone()) {
    if (!cmdData_.repeatable || repeatMode == RepeatMode::NoRepeat) return Finish();
    if (!isInCooldown_ && cooldownMode == CooldownMode::CooldownOnFinish) StartCooldown();
  } else if (!cmdData_.repeatable) {
    return;
  }
  if (isInCooldown_ && remainCooldownTime_ > LFloat::zero) remainCooldownTime_ -= kTick;
  if (CanRepeat()) BeginRequest();
}

void RoomCommandHandler::StartCooldown() {
  isInCooldown_ = true;
  remainCooldownTime_ = repeatCooldownTime;
}

bool RoomCommandHandler::IsCooldownOver() const {
  // With CooldownOnFinish, no running cooldown means that it hasn't started yet.
  if (!isInCooldown_) return cooldownMode == CooldownMode::CooldownOnStart;
  return remainCooldownTime_ <= LFloat::zero;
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

void RoomCommandHandler::BeginRequest() {
  // Only drop the reference to the last answer's spawner: its monsters or food stay, and
  // RoomCommandImplementerManager removes the spawner when they are gone.
  implementer_ = {};
  phase_ = Phase::Asking;
  isAsked_ = isInCooldown_ = false;
  ++requestCount_;
  Ask();
}

void RoomCommandHandler::Ask() {
  if (isAsked_ || !Room::current) return;
  // Set `isAsked_` before the request: the answer may arrive within the call.
  isAsked_ = true;
  const int32_t request = requestCount_;
  const bool asked = Room::current->RequestRoomCommand(*this);
  if (!asked && request == requestCount_) isAsked_ = false;
}

void RoomCommandHandler::AskAgain() {
  isAsked_ = false;
  if (phase_ == Phase::Asking) Ask();
}

void RoomCommandHandler::Finish() {
  phase_ = Phase::Finished;
  implementer_ = {};
  onFinished();
}

// ---- The server's answer, carried out even after `Stop`

bool RoomCommandHandler::OnReceiveRoomCommandData(const engine::ScriptTable& data,
                                                  std::optional<int32_t> unaskedBy) {
  // A copy of the last answer, as lists that this one leaves out stay.
  RoomCommandData answer = cmdData_;
  answer.From(TableRow(data), !unaskedBy);
  auto* const manager = RoomCommandImplementerManager::Instance.Get();
  if (unaskedBy && manager && !manager->AcceptUnasked(answer, *unaskedBy)) return false;
  cmdData_ = std::move(answer);
  if (!isFinished()) phase_ = Phase::Running;
  if (!isInCooldown_ && cooldownMode == CooldownMode::CooldownOnStart) StartCooldown();
  implementer_ = manager ? manager->AssignImplementer(cmdData_, *this) : Implementer();
  waves_.emplace_back(dynamic_cast<MonsterSpawner*>(implementer_.Get()));
  onImplementerCreated(implementer_);
  return true;
}

}  // namespace battle

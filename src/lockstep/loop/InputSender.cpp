#include "lockstep/loop/InputSender.h"

#include <algorithm>

#include "lockstep/loop/Battle.h"

namespace battle {
namespace {

using engine::Json;

constexpr const char* kUploadRoute = "replicator.replicationHandler.uploadCharState";

}  // namespace

void InputSender::Begin(int32_t playerID) {
  curFrame_.AddPlayerInput(playerID);
  oldFrame_.AddPlayerInput(playerID);
}

void InputSender::Clear() {
  curFrame_.OnEnterPool();
  oldFrame_.OnEnterPool();
  lost_.Clear();
  nextFrame_ = 0;
}

// ---- Collecting

void InputSender::Add(const LockstepInput& input, int32_t frameID) {
  if (input.eventID == 0) {
    lost_.Forget(input.key);
    // Skip a key that was sent in this state already, unless a newer state of the key is still pending.
    const auto* const sent = oldFrame_.GetSelfPlayer();
    if (sent && !LockstepFrame::HasKey(*curFrame_.GetInputs(0), input.key) &&
        LockstepFrame::IsEquals(sent->inputs, input))
      return;
  }
  curFrame_.frameID = frameID;
  LockstepFrame::UpdateInputs(*curFrame_.GetInputs(0), input);
  curFrame_.bSend = true;
}

bool InputSender::IsOnItsWay(BattleKeyType key) const {
  const bool isPending = std::ranges::any_of(curFrame_.playerInputs, [key](const auto& player) {
    return LockstepFrame::HasKey(player.inputs, key);
  });
  return isPending || lost_.Has(key);
}

// ---- Lost connections

void InputSender::ReleaseOldKeys() {
  // Attack and skill are cancelled: their `KeyUp` would strike or cast.
  constexpr std::pair<BattleKeyType, BattleKeyState> kReleases[] = {
      {BattleKeyType::Attack, BattleKeyState::KeyNone},
      {BattleKeyType::Skill, BattleKeyState::KeyNone},
      {BattleKeyType::Move, BattleKeyState::KeyUp},
      {BattleKeyType::ChangeDir, BattleKeyState::KeyNone}};
  for (const auto& [key, state] : kReleases) {
    const bool isNewer = LockstepFrame::HasKey(*oldFrame_.GetInputs(0), key) ||
                         LockstepFrame::HasKey(*curFrame_.GetInputs(0), key);
    if (!isNewer && !lost_.Has(key)) lost_.Keep({key, state, LVector3::zero, LFloat::zero, 0, {}});
  }
}

void InputSender::OnConnectionReplaced(int32_t nextFrame) {
  flowing_ = false;
  nextFrame_ = nextFrame;
  if (auto* const sent = oldFrame_.GetInputs(0)) lost_.OnConnectionLost(*sent);
}

// ---- Sending

void InputSender::SendAtServerFrame(int32_t serverFrame, bool clockRestarted, int32_t tick,
                                    ReplicatorConnection* connection) {
  // std::min: after a clock correction `serverFrame` may be lower, which must not delay the next sending.
  sendInputTime_ = clockRestarted ? serverFrame : std::min(sendInputTime_, int64_t{serverFrame} + 1);
  if (serverFrame < sendInputTime_) return;
  if (serverFrame - sendInputTime_ >= 2 && battleValues.LogsWaiting()) {
    engine::Log::Error("send intput this.sendInputTime {0} serverFrameID{1} frameID {2}", sendInputTime_,
                       serverFrame, tick);
  }
  sendInputTime_ = int64_t{serverFrame} + 1;
  if (flowing_) {
    for (const LockstepInput& input : lost_.Take(*oldFrame_.GetInputs(0), *curFrame_.GetInputs(0)))
      Add(input, serverFrame);
  }
  if (!curFrame_.bSend) return;
  curFrame_.frameID = serverFrame;
  Send(connection);
}

void InputSender::Flush(ReplicatorConnection* connection) {
  if (!curFrame_.bSend) return;
  if (!connection) return Send(nullptr);
  // Move directions are sent only by `SendAtServerFrame`, and stay pending until then.
  auto& inputs = *curFrame_.GetInputs(0);
  const auto found = std::ranges::find(inputs, BattleKeyType::ChangeDir, &LockstepInput::key);
  if (found == inputs.end()) return Send(connection);
  const LockstepInput direction = *found;
  inputs.erase(found);
  if (!inputs.empty()) Send(connection);
  inputs.push_back(direction);
  curFrame_.bSend = true;
}

void InputSender::FlushLocal(FrameInbox& inbox, int32_t frameID) {
  if (curFrame_.bSend) {
    inbox.Add(curFrame_);
  } else {
    LockstepFrame::DefaultValue.frameID = curFrame_.frameID = frameID;
    inbox.Add(LockstepFrame::DefaultValue);
  }
  NoteSent();
}

void InputSender::Send(ReplicatorConnection* connection) {
  const std::vector<LockstepInput>& pending = *curFrame_.GetInputs(0);
  if (!connection) {
    for (const LockstepInput& input : pending) lost_.Keep(input);
    return ClearPending();
  }
  Json inputs = Json::Array();
  for (const LockstepInput& input : pending) inputs.Elements().Add(input.ToJson());
  const Json body = connection->SimulatesLag() ? Json::Object() : sendMsg_;
  body.Members().Set("clientGuid", connection->GetClientGuid());
  body.Members().Set("playerID", battleValues.selfPlayerID);
  body.Members().Set("frameID", curFrame_.frameID);
  body.Members().Set("inputs", std::move(inputs));
  connection->Notify(kUploadRoute, body);
  lost_.OnSent(pending);
  NoteSent();
}

void InputSender::NoteSent() {
  oldFrame_.UpdateInputs(curFrame_);
  ClearPending();
}

void InputSender::ClearPending() {
  curFrame_.ClearInputs(0);
  curFrame_.bSend = false;
}

}  // namespace battle

#include "lockstep/loop/InputSender.h"

#include <algorithm>
#include <iterator>

#include "lockstep/loop/Battle.h"
#include "lockstep/loop/Changes.h"

namespace battle {
namespace {

using engine::Json;

// How often each event may be sent before the first tick, as a player may press buttons for as long as others
// need to join. Later ones wait for that tick, as keys do.
constexpr int32_t kMostEarlyEvents = 30;
constexpr const char* kUploadRoute = "replicator.replicationHandler.uploadCharState";

void EraseKey(std::vector<LockstepInput>& inputs, BattleKeyType key) {
  std::erase_if(inputs, [key](const LockstepInput& input) { return input.eventID == 0 && input.key == key; });
}

// Call before `input` is queued. The release of a press that still waits is a whole tap: it is sent even if
// it equals the last one in `sent`.
void AllowTap(std::vector<LockstepInput>& sent, const LockstepInput& input, bool isWaiting) {
  if (isWaiting && input.state == BattleKeyState::KeyUp) EraseKey(sent, input.key);
}

}  // namespace

void InputSender::Begin(int32_t playerID) {
  curFrame_.AddPlayerInput(playerID);
  oldFrame_.AddPlayerInput(playerID);
}

void InputSender::Clear() {
  curFrame_.OnEnterPool();
  oldFrame_.OnEnterPool();
  lost_.Clear();
  earlyEvents_.clear();
  nextFrame_ = 0;
}

// ---- Collecting

void InputSender::Add(const LockstepInput& input, int32_t frameID) {
  if (input.eventID == 0) {
    AllowTap(*oldFrame_.GetInputs(0), input, IsWaiting(input.key));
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

// Drops the pending state of the key, which is older and would otherwise be sent after this one.
void InputSender::AddForLater(const LockstepInput& input) {
  if (input.eventID != 0) return;
  auto& sent = *oldFrame_.GetInputs(0);
  const bool isWaiting = IsWaiting(input.key);
  // Skip a release without a press: the next one would take it for a press that waits.
  if (!isWaiting && input.state == BattleKeyState::KeyUp && LockstepFrame::IsEquals(sent, input)) return;
  AllowTap(sent, input, isWaiting);
  auto& pending = *curFrame_.GetInputs(0);
  EraseKey(pending, input.key);
  curFrame_.bSend = !pending.empty();
  lost_.Keep(input);
}

bool InputSender::IsWaiting(BattleKeyType key) const {
  const bool isPending = std::ranges::any_of(curFrame_.playerInputs, [key](const auto& player) {
    return LockstepFrame::HasKey(player.inputs, key);
  });
  return isPending || lost_.IsKept(key);
}

// ---- Lost connections

void InputSender::ReleaseOldKeys() {
  for (const KeyRelease& release : kKeyReleases) {
    const BattleKeyType key = release.key;
    const bool isNewer = LockstepFrame::HasKey(*oldFrame_.GetInputs(0), key) ||
                         LockstepFrame::HasKey(*curFrame_.GetInputs(0), key);
    if (!release.onRestart || isNewer || lost_.Has(key)) continue;
    lost_.Keep({key, *release.onRestart, LVector3::zero, LFloat::zero, 0, {}});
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

void InputSender::Flush(ReplicatorConnection* connection, bool hasTicked) {
  if (!curFrame_.bSend || (!connection && !hasTicked)) return;
  if (!connection) return Send(nullptr);
  auto& inputs = *curFrame_.GetInputs(0);
  const bool sendsAll = hasTicked || TakeEarlyEvent();
  const auto waits = [&](const LockstepInput& input) {
    return input.key == BattleKeyType::ChangeDir || (!sendsAll && input.eventID != Changes::kEventID);
  };
  std::vector<LockstepInput> waiting;
  std::ranges::copy_if(inputs, std::back_inserter(waiting), waits);
  std::erase_if(inputs, waits);
  if (!inputs.empty()) Send(connection);
  inputs.insert(inputs.end(), waiting.begin(), waiting.end());
  curFrame_.bSend = !inputs.empty();
}

void InputSender::FlushAll(ReplicatorConnection& connection) {
  for (const LockstepInput& input : lost_.TakeKept()) Add(input, curFrame_.frameID);
  if (curFrame_.bSend) Send(&connection);
}

// Whether an event goes out before the first tick. It takes the keys along, as a charge needs its press.
bool InputSender::TakeEarlyEvent() {
  bool isDue = false;
  for (const LockstepInput& input : *curFrame_.GetInputs(0)) {
    const bool isEvent = input.eventID != 0 && input.eventID != Changes::kEventID;
    if (isEvent && ++earlyEvents_[input.eventID] <= kMostEarlyEvents) isDue = true;
  }
  return isDue;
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

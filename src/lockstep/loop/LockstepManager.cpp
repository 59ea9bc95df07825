/*
 * Runs the battle in fixed ticks. `OnFrame` adds up rendered time and calls `Tick`, which sends
 * the local inputs, takes frames from `inbox_` and has `ExecuteOneFrame` apply each one and step
 * all objects once. `frameID` is the number of the next frame and also the battle's clock.
 * `state_` switches between normal play and catching up on frames that were missed. `stage_`
 * changes at each start and end, so that code which has called handlers can tell whether the
 * battle ended meanwhile. Network callbacks hold the shared inbox instead of this object.
 */
#include "lockstep/loop/LockstepManager.h"

#include <algorithm>
#include <cstdlib>

#include "collision/TickPoses.h"
#include "collision/VTPhysicsManager.h"
#include "core/MessengerEvents.h"
#include "core/SimulationClock.h"
#include "core/TimeInfoManager.h"
#include "engine/Application.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Scoped.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {
namespace {

using core::Messenger;
using engine::Json;
using engine::Log;

// Frames to allocate in advance: three minutes.
constexpr int32_t kWarmFrames = 3600;
constexpr int64_t kHeartbeatMs = 1000;
// Simulated seconds that run in one rendered frame, at most: in normal play, and while catching up.
constexpr LFloat kLiveLimit = LFloat::one;
// At 3600 frames in three minutes a tick lasts 0.05 s, so this allows 60 ticks in a rendered frame
// instead of 20, and a gap closes although new frames keep coming.
constexpr LFloat kCatchUpLimit = LFloat::three;

constexpr const char* kFramePush = "onCharStateChange";
constexpr const char* kHeartbeatRoute = "replicator.replicationHandler.heartBeat";
constexpr const char* kFetchRoute = "replicator.replicationHandler.fetchReplay";

}  // namespace

void LockstepManager::Describe(engine::TypeBuilder<LockstepManager>& type) {
  using Self = LockstepManager;
  type.Base<Component>();
  type.Fields<&Self::isReplay, &Self::saveInputsToLog, &Self::dumpObjs, &Self::dumpRndDetails>();

  type.StaticProperties<&Instance>();
  // Scripts get `GetScriptTime` under this name, which differs from the C++ `Time` between
  // battles.
  type.StaticProperty("Time", &GetScriptTime);
  type.StaticProperty("DeltaTime", [] { return DeltaTime; });
  type.StaticProperty("FrameRate", [] { return FrameRate; });
  type.Properties<&Self::isReplay, &Self::saveInputsToLog, &Self::dumpObjs, &Self::dumpRndDetails,
                  &Self::debug, &Self::debugRecive, &Self::frameID, &Self::running, &Self::isLocalPlaying>();
  type.Property("lastestServerFrameID", &Self::GetLatestServerFrameID,
                [](Self& self, int32_t number) { self.inbox_->SetLastestServerFrameID(number); });
  type.Property("pingTime", &Self::GetPingTime, [](Self& self, int32_t ms) {
    self.inbox_->WithClock([ms](ServerClock& clock) { clock.pingTime = ms; });
  });
  type.Property("IsPaused", &Self::IsPaused, &Self::SetPaused);

  type.Method("RegisterInputNetEvent", [](Self& self, int32_t eventID, InputEvents::Handler handler) {
    return self.events_.Register(eventID, std::move(handler));
  });
  type.Methods<&Self::InitLockstep, &Self::UnregisterInputNetEvent, &Self::InvokeInputNetEvent>();
  // `AddInput` is overloaded, so the casts choose which form each registration means.
  type.Method(
      "AddInput",
      static_cast<void (Self::*)(BattleKeyType, BattleKeyState, const LVector3&, LFloat, int32_t, Json)>(
          &Self::AddInput));
  type.Method("AddInput", static_cast<void (Self::*)(int32_t, Json)>(&Self::AddInput));
  type.Methods<&Self::ExecuteOneDefaultFrame, &Self::SaveLogFile, &Self::CloseLogFile,
               &Self::RegisterFrameReceiver>();
  type.Method("UnregisterFrameReceiver", static_cast<void (Self::*)()>(&Self::UnregisterFrameReceiver));
  type.Method("LogFormat", [](Self& self, bool show, const std::string& format,
                              const std::vector<engine::Value>& arguments) {
    // Returns before the arguments are turned into text, so a hidden message costs little.
    if (!show) return;
    std::vector<std::string> texts;
    for (const engine::Value& value : arguments) texts.push_back(value.ToText());
    std::vector<engine::FormatArgument> list(texts.size());
    for (size_t i = 0; i < texts.size(); ++i) list[i].text = texts[i];
    self.WriteLog(engine::FormatSpan(format, list));
  });
}

// ---- Start and end

void LockstepManager::OnCreated() {
  Instance = this;
  UtilEx::randomTracer = this;
  core::SimulationClock::SetSource(&Time);
  // A replay already runs from a recording, so it isn't recorded again.
  if (isReplay) saveInputsToLog = false;
  Listen(MessengerEvents::ON_STAGE_START, &LockstepManager::OnStageStart);
  for (const auto& end : MessengerEvents::STAGE_ENDS) Listen(end, &LockstepManager::OnStageCompleted);
  // Becomes false when the dump can't be opened, and the ticks then skip it.
  if (dumpObjs) dumpObjs = dump_.Open();
  // Changes travel as an ordinary input event. This client too applies its own when the frame that
  // contains them runs, at the same tick as the others.
  RegisterInputNetEvent(Changes::kEventID, [this](const Json& params, uint32_t playerID) {
    changes.Apply(params.Members(), static_cast<int32_t>(playerID));
  });
}

void LockstepManager::OnDestroyed() {
  UnregisterFrameReceiver();
  inbox_->EndStage();
  CloseLogFile();
  // Another manager may have taken over the tracer by now; its tracer and clock must then stay.
  if (UtilEx::randomTracer == this) {
    UtilEx::randomTracer = nullptr;
    core::SimulationClock::SetSource(nullptr);
  }
}

void LockstepManager::InitLockstep() {
  inbox_->Warmup(kWarmFrames);
  collision::VTPhysicsManager::New();
}

void LockstepManager::OnStageStart() {
  // Taking the flag also clears it, so the next start counts as a new battle unless it is set
  // again.
  const bool reconnects = std::exchange(battleValues.reConnectRoom, false);
  // A client that reconnects must not restart the running battle, not even before its first tick: scripts may
  // have drawn random numbers already. A battle without a server has no missed frames to run.
  if (reconnects && HasStarted()) {
    inbox_->EndCatchUp();
    if (IsServed()) state_ = State::ReplayCatchingUp;
    return;
  }
  // Tells a `CatchUp` or `ExecuteOneFrame` that is still running further up the stack that its
  // battle is over.
  ++stage_;
  battleValues.globalObjID = 0;
  running = true;
  pauseCnt_ = std::max(0, pauseCnt_ - 1);
  hold_ = std::make_shared<char>();
  battleValues.miss = battleValues.dropAll = 0;
  inbox_->EndCatchUp();

  const int32_t players = Battle::current ? Battle::current->GetRealPlayerCount() : 0;
  // One real player, or none, plays without the server, unless the debug flag asks for the
  // connection.
  isLocalPlaying = players < 2 && !battleValues.connectReplicationRoomForDebug;
  // A local battle makes its own frames, so there is no reason to hold any back against network
  // delays.
  if (isLocalPlaying) battleValues.mframeCount = 0;
  isRecorded_ = isReplay;
  inbox_->StartStage(isLocalPlaying);

  state_ = reconnects && IsServed() ? State::ReplayCatchingUp : State::NormalPlay;
  // Has to come before `Begin`, which needs the sender cleared.
  Rewind();
  inputs_.Begin(battleValues.selfPlayerID);

  if (isReplay) {
    // Done before the recording is loaded, so that no pushed frames get mixed into it.
    UnregisterFrameReceiver();
    inbox_->Replay(ReplayFile::Read());
  } else if (saveInputsToLog) {
    inbox_->StartRecording();
  }
  CloseLogFile();
  // Sent last, so that listeners find the new stage set up and may add inputs.
  Messenger::Broadcast(MessengerEvents::ON_STARTROBOTAI);
}

void LockstepManager::OnStageCompleted() {
  ++stage_;
  battleValues.onBattleReady = 0;
  running = false;
  state_ = State::None;
  // `Time` counts real seconds from here until the next battle starts.
  idleSince_ = engine::Service<engine::World>().GetTime().now;
  UnregisterFrameReceiver();
  inbox_->EndStage();
  Rewind();
  // Server frames start over in the next match; a number left from this one would hold back its
  // inputs.
  inputs_.SetSendFrame(0);
  ResetSimulation();
  CloseLogFile();
}

// Also clears the collision world, which `Rewind` leaves alone.
void LockstepManager::ResetSimulation() {
  if (collision::VTPhysicsManager::instance) collision::VTPhysicsManager::instance->Clear();
  UtilEx::ResetSeed();
  battleValues.globalObjID = 0;
}

// Resets together what must be equal on all clients at frame 0. If the seed or the timers kept old
// values, the same inputs would lead to different battles.
void LockstepManager::Rewind() {
  frameID = 0;
  inputs_.Clear();
  changes.Clear();
  UtilEx::ResetSeed();
  core::SimulationClock::Restart();
  core::TimeInfoManager::GetScheduler().RestartLTimers();
}

// ---- Clocks

LFloat LockstepManager::Time() {
  if (!Instance) return LFloat::zero;
  // Multiplied from the frame number instead of added up, so clients at the same frame get the
  // same time: frame 40 with ticks of 0.05 s is at 2 s.
  if (Instance->HasStarted()) return DeltaTime * Instance->frameID;
  return LFloat(static_cast<float>(engine::Service<engine::World>().GetTime().now - Instance->idleSince_));
}

LFloat LockstepManager::GetScriptTime() {
  if (Instance && Instance->HasStarted()) return Time();
  return LFloat(static_cast<float>(engine::Service<engine::World>().GetTime().now));
}

int32_t LockstepManager::GetPingTime() const {
  return inbox_->WithClock([](const ServerClock& clock) { return clock.pingTime; });
}

void LockstepManager::SetPaused(bool paused) {
  // Pauses are counted, so two of them need two resumes; a surplus resume has no effect.
  if (HasStarted()) pauseCnt_ = std::max(0, pauseCnt_ + (paused ? 1 : -1));
}

// ---- Connection

void LockstepManager::SetReplicator(std::shared_ptr<ReplicatorConnection> replicator) {
  // Comes first because the subscription belongs to the old connection, which `replicator_` still
  // holds here.
  Unsubscribe();
  ++connectionCount_;
  // True once an existing connection is replaced by none, and stays so through further nulls until
  // a new one is set. It must be worked out before `replicator_` is overwritten.
  isCutOff_ = !replicator && (replicator_ || isCutOff_);
  replicator_ = std::move(replicator);
  if (HasStarted()) {
    // Answers from the old connection will never arrive.
    inbox_->BeginEpoch();
  } else {
    // Drop frames of a match that this device has left.
    inbox_->EndStage();
  }
  inputs_.OnConnectionReplaced(inbox_->GetNextFrameID());
  // Changes sent over the old connection may have been lost with it.
  changes.SendAgain();
  // `receiving_` outlives the connection, so frames go on arriving over the new one without
  // another registration.
  if (receiving_) Subscribe();
}

uint32_t LockstepManager::RegisterFrameReceiver() {
  if (!isReplay && !receiving_) {
    receiving_ = true;
    Subscribe();
  }
  // Each call makes earlier numbers stale, so a late unregistration by a former receiver can't cut
  // off the present one. A replay gets a number too, but no subscription.
  return ++generation_;
}

void LockstepManager::UnregisterFrameReceiver(uint32_t registration) {
  if (registration == generation_) UnregisterFrameReceiver();
}

void LockstepManager::UnregisterFrameReceiver() {
  receiving_ = false;
  Unsubscribe();
}

void LockstepManager::Subscribe() {
  if (!replicator_) return;
  // The callback holds the inbox and the epoch but not `this`, so a frame that arrives late can't
  // reach a destroyed manager.
  charCallID_ = replicator_->RegisterNetEventRaw(
      kFramePush,
      [inbox = inbox_, epoch = inbox_->BeginEpoch()](const Json& body) { inbox->OnFrame(epoch, body); });
}

void LockstepManager::Unsubscribe() {
  // A number other than 0 also implies that `replicator_` is set, as `Subscribe` got it from
  // there.
  if (charCallID_ == 0) return;
  replicator_->UnregisterNetEvent(kFramePush, std::exchange(charCallID_, 0u));
  // Frames of the ended subscription that are still under way carry an older epoch.
  inbox_->BeginEpoch();
}

void LockstepManager::SendHeartbeat() {
  const int64_t now = ServerClock::UtcNowMs();
  // std::abs: the device's clock may be set back.
  if (sendHeartTime_ != 0 && std::abs(now - sendHeartTime_) <= kHeartbeatMs) return;
  // Zero means that none was sent. Without a connection it stays zero, so the first heartbeat goes
  // out as soon as there is one again, not up to a second later.
  sendHeartTime_ = 0;
  if (!replicator_) return;
  heatmsg_.Members().Set("uid", replicator_->GetClientGuid());
  heatmsg_.Members().Set("latencyMs", GetPingTime());
  sendHeartTime_ = now;
  replicator_->RequestRaw(kHeartbeatRoute, heatmsg_,
                          [inbox = inbox_, heartbeat = inbox_->BeginHeartbeat()](
                              const Json& body, int32_t ms) { inbox->OnHeartbeat(heartbeat, body, ms); });
}

// ---- Local inputs

void LockstepManager::AddInput(int32_t eventID, Json msg) {
  AddInput(BattleKeyType::None, BattleKeyState::KeyNone, LVector3::zero, LFloat::zero, eventID,
           std::move(msg));
}

void LockstepManager::AddInput(BattleKeyType key, BattleKeyState keyState, const LVector3& dir,
                               LFloat storageValue, int32_t eventID, Json eventParams) {
  // In a replay all inputs come from the recording.
  if (isReplay || !HasStarted()) return;
  LockstepInput input{key, keyState, dir, storageValue, eventID, {}};
  input.Clamp();
  // Cloned: the caller may change its copy afterwards.
  if (eventID != 0) input.eventParams = eventParams.Clone();
  // While catching up, `frameID` lags behind the match, so no sensible target frame can be given
  // yet.
  if (state_ == State::ReplayCatchingUp) return inputs_.AddForLater(input);
  // Aims at the first frame that can still take the input. With `frameID` 100 and `mframeCount` 2
  // that is 103 in a served battle, and 104 during a tick because frame 100 is already running. A
  // local battle uses 100 or 101.
  inputs_.Add(input, frameID + (isLocalPlaying ? 0 : battleValues.mframeCount + 1) + (curRunning_ ? 1 : 0));
  // Send a release now: on a slow phone the next frame comes 0.3 s later, and the key would act until then.
  const bool isRelease = eventID == 0 && keyState == BattleKeyState::KeyUp;
  if (isRelease && !isLocalPlaying && HasTicked()) inputs_.Flush(replicator_.get(), true);
}

void LockstepManager::SendNow() {
  if (IsServed() && replicator_) inputs_.FlushAll(*replicator_);
}

void LockstepManager::SendAtServerFrame() {
  if (state_ == State::ReplayCatchingUp || !HasTicked()) return;
  struct Reading {
    bool running, restarted;
    int32_t frame;
  };
  // Read in one call, so that the three values belong to the same moment.
  const Reading server = inbox_->WithClock([](ServerClock& clock) {
    return Reading{clock.IsRunning(), clock.TakeRestart(), clock.GetFrameID()};
  });
  if (server.running) inputs_.SendAtServerFrame(server.frame, server.restarted, frameID, replicator_.get());
}

// ---- Frames

void LockstepManager::OnFrame() {
  if (Battle::current) SendHeartbeat();
  // Time spent waiting must not count towards the first tick, hence the reset.
  if (!HasStarted() || !Battle::current) {
    vtDelTime_ = 0;
    return;
  }
  inbox_->Record(saveInputsToLog);
  const engine::FrameTime& time = engine::Service<engine::World>().GetTime();
  const float frameTime = time.delta;
  if (isLocalPlaying) {
    if (time.scale <= 0) return;
    // With ticks of 0.05 s this is 0.049 s, so a rendered frame that is a little too short still
    // gets its tick.
    constexpr float kDue = DeltaTime.ToFloat() - 0.001f;
    vtDelTime_ += frameTime;
    if (vtDelTime_ < kDue) return;
    Tick();
    // The rest is kept and worked off one tick per rendered frame: after a frame of 0.2 s, 0.151 s
    // remain.
    vtDelTime_ = std::max(0.0f, vtDelTime_ - kDue);
    return;
  }

  SendAtServerFrame();
  constexpr float kDue = DeltaTime.ToFloat() + 0.01f;
  vtDelTime_ += frameTime;
  const auto waiting = static_cast<int64_t>(inbox_->Count(FrameInbox::kLive));
  // Ticks early when more frames wait than the margin. Otherwise the elapsed time brings a tick
  // even if nothing arrives, which keeps the local inputs going out.
  if (vtDelTime_ < kDue && waiting <= battleValues.mframeCount) return;
  if (battleValues.showReciveLog > 1) {
    Log::Error(
        "start serverFrameID {0} frameID{1} vtDelTime {2} disTime {3} frames.Count {4} delayNetwork {5}",
        GetServerFrameID(), frameID, vtDelTime_, kDue, waiting, battleValues.delayNetwork);
  }
  Tick();
  // No rest is kept here, unlike in a local battle, since the arriving frames set the pace.
  vtDelTime_ = 0;
}

// Changes are added just before all inputs are sent: a second event with them would replace a pending one.
void LockstepManager::SendInputs() {
  Json due = changes.TakeDue(ServerClock::UtcNowMs(), !HasTicked());
  if (!due.IsNull()) AddInput(Changes::kEventID, std::move(due));
  if (isLocalPlaying) {
    // Supplies the frame that `Run` takes next, an empty one if there are no inputs.
    inputs_.FlushLocal(*inbox_, frameID);
  } else {
    inputs_.Flush(replicator_.get(), HasTicked());
  }
}

int32_t LockstepManager::GetServerFrameID() {
  return inbox_->WithClock([](const ServerClock& clock) { return clock.GetFrameID(); });
}

void LockstepManager::Tick() {
  if (state_ == State::NormalPlay) {
    if (isRecorded_) {
      // Checked before `Run`, which would treat the empty queue as a network delay.
      if (inbox_->Count(FrameInbox::kLive) == 0) return EndReplay();
    } else {
      SendInputs();
    }
    const int32_t before = frameID;
    Run(FrameInbox::kLive, kLiveLimit, battleValues.mframeCount);
    // A stage that ends within `Run` sets `frameID` back, so the comparison also keeps the sender
    // from hearing of frames of a finished battle.
    if (frameID > before) inputs_.OnFramesRun(frameID);
    // The fetching starts with the next tick, in `CatchUp`.
    if (HasStarted() && IsFrameLost()) state_ = State::ReplayCatchingUp;
  } else if (state_ == State::ReplayCatchingUp) {
    CatchUp();
  }
  if (HasStarted()) battleValues.state = static_cast<int32_t>(state_);
}

// A recording that is too short ends the match, which would otherwise wait for ever.
void LockstepManager::EndReplay() {
  Log::Error(
      "The recorded battle has no frame {0}, where the match still goes on: it broke off, or belongs to "
      "other "
      "content or settings. The match ends here",
      frameID);
  Messenger::Broadcast(MessengerEvents::ON_STAGE_COMPLETE);
}

void LockstepManager::CatchUp() {
  const uint32_t stage = stage_;
  const int32_t before = frameID;
  FetchMissing();
  // Must happen while `frameID` is still 0, before the missed frames press the old keys again.
  if (frameID == 0 && inbox_->Count(FrameInbox::kMissing) > 0) inputs_.ReleaseOldKeys();
  // A margin of 0 holds no missed frame back.
  Run(FrameInbox::kMissing, kCatchUpLimit, 0);
  if (frameID > before) engine::Service<engine::Application>().Hurry();
  // The handlers of the stage's end or start have already set the state, which the lines below
  // would overwrite.
  if (stage != stage_) return;
  const std::optional<int32_t> next = inbox_->FindLive(frameID);
  // Without any frame the others are still joining: what this client sends now belongs to frame 0.
  const bool waitsForPlayers = frameID == 0 && !next && inbox_->HasNothingNew();
  // Normal play resumes only where the live queue continues at exactly `frameID`. An empty `next`
  // equals no number, so it keeps the state too.
  if (next != frameID && !waitsForPlayers) return;
  inbox_->EndCatchUp();
  state_ = State::NormalPlay;
  changes.SendAgain();
  // Pending inputs may go out from the server's present frame on.
  inputs_.SetSendFrame(GetServerFrameID());
}

void LockstepManager::FetchMissing() {
  if (!replicator_) return;
  const std::optional<FrameInbox::Fetch> fetch = inbox_->BeginFetch(frameID);
  if (!fetch) return;
  battleValues.stopFrameID = fetch->stop;
  const Json body = Json::Object(
      {{"clientGuid", replicator_->GetClientGuid()}, {"frameID", fetch->from}, {"length", fetch->length}});
  // The number lets the inbox match the reply to its request. The reply only goes into the inbox;
  // its frames run in `CatchUp`.
  replicator_->RequestRaw(kFetchRoute, body,
                          [inbox = inbox_, number = fetch->number](const Json& reply, int32_t) {
                            inbox->OnFetched(number, reply);
                          });
}

void LockstepManager::Run(FrameInbox::Queue queue, LFloat limit, int32_t margin) {
  const auto left = [&] { return static_cast<int64_t>(inbox_->Count(queue)); };
  const int64_t count = left();
  // Above the margin, runs frames until just the margin is left: with 5 waiting and a margin of 2,
  // three run. With 1 or 2 waiting one runs, and with none the tick is skipped. `delayNetwork`
  // becomes 0, 1 or 2 accordingly.
  if (count > margin) {
    battleValues.delayNetwork = 0;
    for (LFloat time; time < limit; time += DeltaTime) {
      if (!RunNext(queue) || left() <= margin) break;
    }
  } else {
    ++battleValues.dropAll;
    if (count == 0) {
      // `delayNetwork` still has the value of the previous run here, so the first empty run in a
      // row isn't counted as a miss.
      if (battleValues.delayNetwork == 2) ++battleValues.miss;
      if (battleValues.LogsWaiting()) {
        Log::Info("framesLeft1 {0} count {1} vtDelTime {2} RoomStatic.delayNetwork {3}", margin, count,
                  vtDelTime_, battleValues.delayNetwork);
      }
      battleValues.delayNetwork = 2;
    } else {
      battleValues.delayNetwork = 1;
      if (battleValues.LogsWaiting()) {
        Log::Info("framesLeft1 {0} count {1} delayNetwork {2}", margin, count, battleValues.delayNetwork);
      }
      RunNext(queue);
    }
  }
  // Inputs added from here on aim at `frameID` itself again, not at the frame after it.
  curRunning_ = false;
}

bool LockstepManager::RunNext(FrameInbox::Queue queue) {
  // Frames from the missing queue are exempt, as they are what fills the gap.
  if (queue == FrameInbox::kLive && IsFrameLost()) return false;
  if (!inbox_->Take(queue, executing_)) return false;
  ExecuteOneFrame(executing_);
  return true;
}

// Whether the next frame was lost. Live frames then stop: running a later one would desync this client.
bool LockstepManager::IsFrameLost() const {
  return IsServed() && inbox_->IsFrameLost(frameID);
}

void LockstepManager::ExecuteOneDefaultFrame() {
  // This may be called from within a tick, so the old value is restored instead of false.
  const bool wasRunning = curRunning_;
  LockstepFrame::DefaultValue.frameID = 0;
  ExecuteOneFrame(LockstepFrame::DefaultValue);
  curRunning_ = wasRunning;
}

// ---- One tick

void LockstepManager::ExecuteOneFrame(const LockstepFrame& frame) {
  const uint32_t stage = stage_;
  curRunning_ = true;
  onTickBegin();
  // A scope object, so that the flag and the error handler are put back on the early return and on
  // an exception too.
  struct TickScope {
    explicit TickScope(bool& flag) : inTick(flag) {
      inTick = true;
      Messenger::onError = &LogStepError;
    }
    ~TickScope() {
      inTick = false;
      // Between battles, errors of message listeners are thrown to the sender again. During a battle they are
      // only logged, also between ticks, as fighters send messages while they are set up and removed.
      if (!Battle::current) Messenger::onError = nullptr;
    }
    bool& inTick;
  } scope(inTick_);
  const engine::Scoped<const engine::SimulatedPoses*> poses(engine::simulatedPoses,
                                                            &Lockstep::Collision::TickPoses::instance);
  // Starts and removes objects created or destroyed since the last tick, before any object steps.
  engine::Service<engine::World>().Settle();
  changes.BeginTick();
  // Inputs come before timers and steps, so they act in this very tick. The order of the calls
  // below must be the same on all clients, because the steps draw from the same random numbers.
  ApplyInputs(frame);
  core::TimeInfoManager::DoUpdate();
  if (Battle* battle = Battle::current) GuardStep("the room", [&] { battle->OnFixedUpdate(); });
  StepAll(BattleList::Fighters);
  // Updated between the fighters and the other objects: the later steps see the collision world
  // after the fighters have moved.
  if (collision::VTPhysicsManager::instance) {
    GuardStep("the collision world", [] { collision::VTPhysicsManager::instance->DoUpdate(); });
  }
  StepAll(BattleList::Foods);
  StepAll(BattleList::Weapons);
  StepAll(BattleList::WeaponBoxes);
  StepAll(BattleList::CaptureCenter);
  // Settles again so that `onTick` and the dump see the objects as this tick leaves them.
  engine::Service<engine::World>().Settle();
  // The stage has ended or restarted during this tick, which has reset the frame number and closed the dump.
  if (stage != stage_) {
    // Steps after the end may have drawn random numbers that other clients never drew.
    if (!HasStarted()) ResetSimulation();
    // Going on would raise the reset `frameID` to 1, and a restarted stage would miss its frame 0.
    return;
  }
  battleText_.clear();
  onTick(frameID);
  if (dumpObjs) DumpObjectsToLog();
  // Raised last: handlers and the dump above get the number of the frame that has just run.
  battleValues.frameID = ++frameID;
}

void LockstepManager::ApplyInputs(const LockstepFrame& frame) {
  for (const auto& [playerID, inputs] : frame.playerInputs) {
    // Starts as true so that an error in the guarded step doesn't also bring the warning about an
    // unknown player.
    bool known = true;
    GuardStep("inputs of a player",
              [&] { known = Battle::current && Battle::current->ApplyInputs(playerID, inputs); });
    if (!known && !inputs.empty()) {
      Log::Warning("Frame {0}: inputs of the unknown player {1}", frameID, playerID);
    }
    if (playerID == battleValues.selfPlayerID) {
      const bool hasSentAll = inputs_.OnReturned(inputs);
      // Frame 0 may press keys that this player held before leaving the waiting match and joining it again.
      if (!hasSentAll && frameID == 0 && IsServed()) inputs_.ReleaseOldKeys();
    }
    // Events count even after their player has left.
    for (const LockstepInput& input : inputs) {
      InvokeInputNetEvent(input.eventID, input.eventParams, static_cast<uint32_t>(playerID));
    }
  }
}

void LockstepManager::StepAll(BattleList list) {
  if (!Battle::current) return;
  // Taken out of `objects_`: steps may add and remove objects, and even run another tick.
  std::vector<BattleObjectRef> objects = std::move(objects_);
  // Keeps the capacity, so the usual tick allocates nothing for this list. A nested tick finds
  // `objects_` empty and fills its own.
  objects.clear();
  Battle::current->GetObjects(list, objects);
  for (const BattleObjectRef& entry : objects) {
    // Tested right before each step, as the step of an earlier object in the list may have ended
    // this one.
    if (entry.GoesOn()) GuardStep(*entry.component, [&] { entry.object->OnFixedUpdate(); });
  }
  objects_ = std::move(objects);
}

// ---- Dumps

void LockstepManager::DumpObjectsToLog() {
  // Scripts can switch `dumpObjs` on in the middle of a battle, so the dump is opened when first
  // needed. A failure switches it off again.
  if (!dump_.IsOpen()) dumpObjs = dump_.Open();
  if (dumpObjs) dump_.DumpTick(frameID, GetBattleText(), dumpRndDetails);
}

const std::string& LockstepManager::GetBattleText() {
  // An empty text means not yet written in this tick. `ExecuteOneFrame` empties it, so several
  // callers in one tick share one text.
  if (battleText_.empty()) DesyncDump::WriteBattle(battleText_);
  return battleText_;
}

void LockstepManager::SaveLogFile() {
  if (dumpObjs) dump_.Save();
}

void LockstepManager::CloseLogFile() {
  // Saved first, while the dump is still open.
  SaveLogFile();
  dump_.Close();
}

void LockstepManager::WriteLog(std::string_view text) const {
  // Shows only the milliseconds within the present second: 1234567 gives 567.
  Log::Info("[{0}][lockstep][{1}]:{2}", ServerClock::UtcNowMs() % 1000, frameID, text);
}

}  // namespace battle

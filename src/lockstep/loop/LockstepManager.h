// Runs the battle's simulation; nothing else advances it. Runs the server's frames as ticks of 50 ms in a
// fixed order, and catches up after missed frames.
#pragma once

#include "core/UtilExRandom.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/loop/Changes.h"
#include "lockstep/loop/DesyncDump.h"
#include "lockstep/loop/InputEvents.h"
#include "lockstep/loop/InputSender.h"

namespace battle {

class LockstepManager final : public engine::Component, public UtilEx::RandomTracer {
 public:
  // State of the match. `None` before the room starts it and after it ends: only then do simulated objects
  // load in the background, so they appear at a different time on each device.
  enum class State : int32_t { None, NormalPlay, ReplayCatchingUp };

  static void Describe(engine::TypeBuilder<LockstepManager>& type);
  static inline engine::Ref<LockstepManager> Instance;
  // For observers: raised before a tick, and after it with its number.
  static inline engine::Event<> onTickBegin;
  static inline engine::Event<int32_t> onTick;

  bool isReplay = false;         // plays the recorded battle and ignores local inputs
  bool saveInputsToLog = false;  // records the battle
  bool debug = false;            // read by scripts only
  bool debugRecive = false;
  int32_t frameID = 0;          // number of the next tick
  bool running = false;         // for scripts: true once the room has loaded
  bool isLocalPlaying = false;  // the battle runs without a server

  void InitLockstep();
  // Null without a connection. The frame subscription moves to the new connection.
  void SetReplicator(std::shared_ptr<ReplicatorConnection> replicator);

  static constexpr LFloat DeltaTime = kTick;
  static constexpr LFloat FrameRate = kFrameRate;
  // Simulation time since the stage began. Outside a stage it follows engine time, for simulated objects in
  // the lobby; timers based on it restart when a stage begins.
  static LFloat Time();
  State GetState() const { return state_; }
  bool HasStarted() const { return state_ != State::None; }
  // True after the first tick: a client that loads or joins now reconnects to a running battle.
  bool HasTicked() const { return HasStarted() && frameID > 0; }
  // Whether other players take part.
  bool IsOnline() const { return HasStarted() && !isLocalPlaying; }
  // True while a recording or missed frames run; this client then sends none of its `changes`.
  bool FollowsFrames() const { return isReplay || state_ == State::ReplayCatchingUp; }
  // True while missed frames run: their outcome is shown, but no sound, damage number or effect of single
  // hits.
  static bool IsCatchingUp() { return Instance && Instance->state_ == State::ReplayCatchingUp; }
  // Whether `SetReplicator` has taken the connection away, as when this device leaves the match.
  bool IsCutOff() const { return isCutOff_; }
  // Changes with each new connection: requests to the old one stay unanswered.
  uint32_t GetConnectionCount() const { return connectionCount_; }
  int32_t GetLatestServerFrameID() const { return inbox_->GetLatestServerFrameID(); }
  int32_t GetPingTime() const;
  // The battle may be changed only while a tick runs.
  bool IsInTick() const { return inTick_; }
  // Whether `SetPaused` or `HoldPaused` is in effect, for example while resources load. Ticks go on.
  bool IsPaused() const { return pauseCnt_ > 0 || hold_.use_count() > 1; }
  void SetPaused(bool paused);
  // Makes `IsPaused` true until the result is released; null outside a stage.
  std::shared_ptr<void> HoldPaused() const { return HasStarted() ? hold_ : nullptr; }

  // Queues an input of the local player; skips a key that was already sent in that state.
  void AddInput(BattleKeyType key, BattleKeyState keyState, const LVector3& dir, LFloat storageValue,
                int32_t eventID = 0, engine::Json eventParams = {});
  void AddInput(int32_t eventID, engine::Json msg);

  // Sends the local player's pending inputs at once, for example because no frame follows soon.
  void SendNow();

  // Whether the newest state of the local player's key is still on this device.
  bool IsWaiting(BattleKeyType key) const { return inputs_.IsWaiting(key); }
  // Whether the newest state of the key that the local player sent hasn't returned in a frame yet.
  bool IsOnItsWay(BattleKeyType key) const { return inputs_.IsOnItsWay(key); }

  // Call when the simulation has released the keys, so that their old state may be sent again.
  void ForgetSentKeys() { inputs_.ForgetSentKeys(); }

  // Adds a handler of input events; see InputEvents. This function passes the parameters as ReadParameters
  // returns them; handlers of scripts get them unchanged.
  uint32_t RegisterInputNetEvent(int32_t eventID, InputEvents::Handler handler) {
    return events_.Register(eventID, [handler](const engine::Json& params, uint32_t playerID) {
      if (handler) handler(LockstepInput::ReadParameters(params), playerID);
    });
  }
  void UnregisterInputNetEvent(int32_t eventID, uint32_t callbackID) {
    events_.Unregister(eventID, callbackID);
  }
  void InvokeInputNetEvent(int32_t eventID, engine::Json params, uint32_t playerID) const {
    events_.Invoke(eventID, params, playerID);
  }

  // Changes to the running battle from outside the ticks.
  Changes changes;

  // Receives frames, over the current and later connections, until unregistered with the returned id. A new
  // registration replaces the old one: the next room may exist before the last one is destroyed.
  uint32_t RegisterFrameReceiver();
  void UnregisterFrameReceiver(uint32_t registration);
  void UnregisterFrameReceiver();  // removes any registered receiver
  void ExecuteOneDefaultFrame();

  // Text with all state of the battle that must be equal on all clients, as it was after the last tick.
  const std::string& GetBattleText();
  void SaveLogFile();
  void CloseLogFile() override;
  template <class... A>
  void LogFormat(bool show, std::string_view format, const A&... args) const {
    if (show) WriteLog(engine::Format(format, args...));
  }

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // `Time` as scripts read it: outside a stage the engine's total time.
  static LFloat GetScriptTime();

  void OnStageStart();
  void OnStageCompleted();
  // Resets to frame 0 and restarts the timers that depend on it.
  void Rewind();
  // Clears collision world, random seed and object ids after a battle.
  static void ResetSimulation();

  void Subscribe();
  void Unsubscribe();
  void SendHeartbeat();
  void SendAtServerFrame();
  void SendInputs();

  int32_t GetServerFrameID();
  // Whether a server sends the frames; it can then send lost ones again.
  bool IsServed() const { return !isLocalPlaying && !isRecorded_; }
  void Tick();
  void EndReplay();
  void CatchUp();
  void FetchMissing();
  void Run(FrameInbox::Queue queue, LFloat limit, int32_t margin);
  bool RunNext(FrameInbox::Queue queue);
  bool IsFrameLost() const;

  void ExecuteOneFrame(const LockstepFrame& frame);
  void ApplyInputs(const LockstepFrame& frame);
  void StepAll(BattleList list);
  void DumpObjectsToLog();

  void WriteLog(std::string_view text) const;

  // shared: handlers on the receiving thread may outlive this object.
  std::shared_ptr<FrameInbox> inbox_ = std::make_shared<FrameInbox>();
  std::shared_ptr<ReplicatorConnection> replicator_;
  uint32_t connectionCount_ = 0;
  bool isCutOff_ = false;
  bool receiving_ = false;
  uint32_t generation_ = 0;
  uint32_t charCallID_ = 0;  // id of the handler that receives the server's frames; 0 for none
  InputEvents events_;
  DesyncDump dump_;
  std::string battleText_;  // cache of `GetBattleText`; empty until the first call after a tick

  State state_ = State::None;
  bool isRecorded_ = false;  // this stage plays a recording
  int32_t pauseCnt_ = 0;
  std::shared_ptr<char> hold_;  // the use count tells how many callers of `HoldPaused` remain
  // Changes when a stage begins or ends, so that a running tick notices.
  uint32_t stage_ = 0;
  double idleSince_ = 0;  // engine time in seconds at which the simulation of the last stage ended
  float vtDelTime_ = 0;
  bool inTick_ = false;
  bool curRunning_ = false;

  InputSender inputs_;
  LockstepFrame executing_;
  std::vector<BattleObjectRef> objects_;

  int64_t sendHeartTime_ = 0;
  engine::Json heatmsg_ = engine::Json::Object();
};

}  // namespace battle

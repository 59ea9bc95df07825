// The battle's clock and the only place where its simulation advances. It sends the local player's inputs,
// runs the frames that come back as ticks of 50 ms in a fixed order, and catches up when frames were missed.
#pragma once

#include "core/UtilExRandom.h"
#include "lockstep/loop/Battle.h"
#include "lockstep/loop/Changes.h"
#include "lockstep/loop/DesyncDump.h"
#include "lockstep/loop/FrameInbox.h"
#include "lockstep/loop/InputEvents.h"
#include "lockstep/loop/LostKeys.h"
#include "lockstep/loop/ReplicatorConnection.h"

namespace battle {

class LockstepManager final : public engine::Component, public UtilEx::RandomTracer {
 public:
  // Where the match stands, for everybody who asks. None until its room begins it and once it is over: what
  // loading does then acts at once, on each device in its own time.
  enum class State : int32_t { None, NormalPlay, ReplayCatchingUp };

  static void Describe(engine::TypeBuilder<LockstepManager>& type);
  static inline engine::Ref<LockstepManager> Instance;
  // For those who watch: before a tick, and after it with its number.
  static inline engine::Event<> onTickBegin;
  static inline engine::Event<int32_t> onTick;

  bool isReplay = false;         // frames come from the recorded battle, inputs from nobody
  bool saveInputsToLog = false;  // records the battle
  bool debug = false;            // for scripts alone
  bool debugRecive = false;
  int32_t frameID = 0;          // the next tick
  bool running = false;         // for scripts: as soon as the room has loaded
  bool isLocalPlaying = false;  // nobody else to wait for

  void InitLockstep();
  // Null while there is none. A subscription goes over to the new one.
  void SetReplicator(std::shared_ptr<ReplicatorConnection> replicator);

  static constexpr LFloat DeltaTime = kTick;
  static constexpr LFloat FrameRate = kFrameRate;
  // Since the stage began. Outside a stage it runs with the engine, for what is simulated in the lobby;
  // everything that counts on it counts anew from 0 when a stage begins.
  static LFloat Time();
  State GetState() const { return state_; }
  bool HasStarted() const { return state_ != State::None; }
  // From then on whoever loads or begins comes back to a battle that goes on.
  bool HasTicked() const { return HasStarted() && frameID > 0; }
  // It goes on for people elsewhere.
  bool IsOnline() const { return HasStarted() && !isLocalPlaying; }
  // The frames tell all that happened; nobody is to be asked for it.
  bool FollowsFrames() const { return isReplay || state_ == State::ReplayCatchingUp; }
  // The ticks that run now were missed. Players see their outcome, but no sound, number or effect of each
  // blow.
  static bool IsCatchingUp() { return Instance && Instance->state_ == State::ReplayCatchingUp; }
  // Changes with the connection, which takes unanswered requests along.
  uint32_t GetConnectionCount() const { return connectionCount_; }
  int32_t GetLastestServerFrameID() const { return inbox_->GetLastestServerFrameID(); }
  int32_t GetPingTime() const;
  // Whether a tick runs just now: only then may the battle change.
  bool IsInTick() const { return inTick_; }
  // Counts those who wait for something to load. Ticks go on meanwhile.
  bool IsPaused() const { return pauseCnt_ > 0 || hold_.use_count() > 1; }
  void SetPaused(bool paused);
  // Counts in this stage as long as the result lasts; null outside a stage.
  std::shared_ptr<void> HoldPaused() const { return HasStarted() ? hold_ : nullptr; }

  // Queues an input of the local player; a key that is already in that state is left out.
  void AddInput(BattleKeyType key, BattleKeyState keyState, const LVector3& dir, LFloat storageValue,
                int32_t eventID = 0, engine::Json eventParams = {});
  void AddInput(int32_t eventID, engine::Json msg);

  // The simulation has let go of keys, so that their old state may be sent anew.
  void ForgetSentKeys();

  // Handlers of input events; see InputEvents.
  uint32_t RegisterInputNetEvent(int32_t eventID, InputEvents::Handler handler) {
    return events_.Register(eventID, std::move(handler));
  }
  void UnregisterInputNetEvent(int32_t eventID, uint32_t callbackID) {
    events_.Unregister(eventID, callbackID);
  }
  void InvokeInputNetEvent(int32_t eventID, engine::Json params, uint32_t playerID) const {
    events_.Invoke(eventID, params, playerID);
  }

  // What from outside the ticks changes the running battle.
  Changes changes;

  // Frames come in, from whatever connection there is, until the registration ends. A new one takes the place
  // of the one before: the next room may exist before the last one goes.
  uint32_t RegisterFrameReceiver();
  void UnregisterFrameReceiver(uint32_t registration);
  void UnregisterFrameReceiver();  // whichever there is
  void ExecuteOneDefaultFrame();

  // Everything of the battle that must be the same on all clients, as it stands after the last tick.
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
  // What scripts read as Time: outside a stage the engine's whole time.
  static LFloat GetScriptTime();

  void OnStageStart();
  void OnStageCompleted();
  // To frame 0. What still counts on the time before counts anew.
  void Rewind();
  // Nothing is left of the battle.
  static void ResetSimulation();

  void SendChanges();
  void Subscribe();
  void Unsubscribe();
  void SendHeartbeat();
  void SendAtServerFrame();
  void SendInputs();
  void NoteSent();

  int32_t GetServerFrameID();
  // Its frames come from a server, which can be asked for them again.
  bool IsServed() const { return !isLocalPlaying && !isRecorded_; }
  void Tick();
  void EndReplay();
  void CatchUp();
  void FetchMissing();
  void Run(FrameInbox::Queue queue, LFloat limit, int32_t margin);
  bool RunNext(FrameInbox::Queue queue);
  bool IsFrameLost() const;
  void FlushLocal();
  void FlushOnline();

  void ExecuteOneFrame(const LockstepFrame& frame);
  void ApplyInputs(const LockstepFrame& frame);
  void StepAll(BattleList list);
  void DumpObjectsToLog();

  void WriteLog(std::string_view text) const;

  // Handlers on the receiving thread may outlive this object.
  std::shared_ptr<FrameInbox> inbox_ = std::make_shared<FrameInbox>();
  std::shared_ptr<ReplicatorConnection> replicator_;
  uint32_t connectionCount_ = 0;
  bool receiving_ = false;
  uint32_t registration_ = 0;
  uint32_t charCallID_ = 0;  // the subscription of frames
  InputEvents events_;
  DesyncDump dump_;
  std::string battleText_;  // empty until somebody asks for it

  State state_ = State::None;
  bool isRecorded_ = false;  // this stage, whose frames are all there
  int32_t pauseCnt_ = 0;
  std::shared_ptr<char> hold_;  // shared by those who hold this stage
  // Tells a step that the stage it began in is over.
  uint32_t stage_ = 0;
  double idleSince_ = 0;  // engine time
  float vtDelTime_ = 0;
  bool inTick_ = false;
  bool curRunning_ = false;

  LockstepFrame curFrame_;  // the pending inputs, with one entry
  LockstepFrame oldFrame_;  // what was sent last
  LostKeys lost_;
  bool flowing_ = false;  // frames of this connection run
  LockstepFrame executing_;
  std::vector<BattleObjectRef> objects_;

  int64_t sendInputTime_ = 0;  // the server's frame from which pending inputs may go out
  int64_t sendHeartTime_ = 0;
  engine::Json sendMsg_ = engine::Json::Object();
  engine::Json heatmsg_ = engine::Json::Object();
};

}  // namespace battle

// State shared by the receiving thread and the main thread: queued frames, their pool, the server's clock and
// the recording. One mutex guards all of it; frames run outside the lock. Answers that belong to an earlier
// battle or connection are dropped.
#pragma once

#include <mutex>
#include <optional>

#include "lockstep/loop/FrameQueue.h"
#include "lockstep/loop/ReplayFile.h"
#include "lockstep/loop/ServerClock.h"

namespace battle {

class FrameInbox {
 public:
  // kLive: frames as the server sends them; kMissing: frames fetched again while catching up.
  enum Queue { kLive, kMissing };

  // Starts a new epoch: answers requested in an earlier epoch are ignored.
  uint32_t BeginEpoch();
  struct Heartbeat {
    uint32_t epoch;
    uint32_t number;
    int64_t sentAtMs;
  };
  Heartbeat BeginHeartbeat();

  // Call these from any thread. An unreadable frame is dropped and then counts as lost.
  void OnFrame(uint32_t epoch, const engine::Json& body);
  void OnHeartbeat(const Heartbeat& heartbeat, const engine::Json& reply, int32_t elapsedMs);
  void OnFetched(uint32_t fetch, const engine::Json& reply);

  void Warmup(int32_t count);
  size_t Count(Queue queue) const;
  int32_t GetLatestServerFrameID() const;
  // Number of the frame that follows the newest one of this battle.
  int32_t GetNextFrameID() const;
  void SetLastestServerFrameID(int32_t number);
  // Queues a frame made on this client, for a battle without a server.
  void Add(const LockstepFrame& frame);
  // False when the queue is empty.
  bool Take(Queue queue, LockstepFrame& frame);
  // Whether the next live frame is later than `frameID`, so that `frameID` never arrived.
  bool IsFrameLost(int32_t frameID) const;

  // Drops live frames before `frameID`. Returns the number of the next live frame, if there is one.
  std::optional<int32_t> FindLive(int32_t frameID);
  struct Fetch {
    uint32_t number;
    int32_t from;
    int32_t length;
    int32_t stop;  // number of the live frame at which catching up ends; kFetchLength while it is unknown
  };
  // Returns the next frames to request, if any. An answer that comes late is still used if it holds missing
  // frames.
  std::optional<Fetch> BeginFetch(int32_t frameID);
  // Whether the server has answered that there are no further frames, and has sent nothing since.
  bool HasNothingNew() const;
  void EndCatchUp();

  // With `isLocal` the client makes its own frames, and the server's are dropped.
  void StartStage(bool isLocal);
  void EndStage();

  // The recording includes the frames already queued.
  void StartRecording();
  void Record(bool on);
  void Replay(std::vector<LockstepFrame> recorded);

  // Calls `use` with the clock under the lock.
  template <class F>
  auto WithClock(F&& use) {
    const std::lock_guard lock(mutex_);
    return use(clock_);
  }

 private:
  using Pool = Vantorel::ObjectPool<LockstepFrame>;
  // Frames requested at once, at most.
  static constexpr int32_t kFetchLength = 100;

  // Call these with the mutex locked.
  bool IsFetchLost() const;
  void GiveUpFetch();
  void ForgetFetches();

  mutable std::mutex mutex_;
  FrameQueue frames_;
  FrameQueue missinFrames_;
  ServerClock clock_;
  ReplayFile recording_;
  bool record_ = false;

  uint32_t generation_ = 0;
  bool isLocal_ = false;
  int32_t newestFrame_ = -1;  // number of this battle's newest frame that the server sent without a request
  int32_t lastestServerFrameID_ = 0;

  uint32_t lastFetch_ = 0;          // number of the newest request for missed frames
  uint32_t firstUsefulFetch_ = 1;   // number of the oldest request whose answer is still accepted
  bool isFetching_ = false;         // the newest request is unanswered
  bool hasNothingNew_ = false;      // the newest answer was empty, and the server has sent nothing since
  uint32_t lastHeartbeat_ = 0;      // number of heartbeats sent
  uint32_t answeredHeartbeat_ = 0;  // number of the newest answered heartbeat
  uint32_t heartbeatAtFetch_ = 0;   // `lastHeartbeat_` when the newest request was made
  int32_t nextMissing_ = 0;         // the frame that follows those in `missinFrames_`
  int32_t fetchLength_ = kFetchLength;
};

}  // namespace battle

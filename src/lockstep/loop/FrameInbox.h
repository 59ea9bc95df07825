// Everything that the thread that receives from the server shares with the main thread: the frames that wait,
// their pool, the server's clock and the recording. One lock guards it all; frames run outside it.
// Answers of an earlier battle or connection are dropped.
#pragma once

#include <mutex>
#include <optional>

#include "lockstep/loop/FrameQueue.h"
#include "lockstep/loop/ReplayFile.h"
#include "lockstep/loop/ServerClock.h"

namespace battle {

class FrameInbox {
 public:
  // Frames of the running battle as the server sends them, and those that were asked for again.
  enum Queue { kLive, kMissing };

  // What arrives belongs to the epoch in which it was asked for.
  uint32_t BeginEpoch();
  struct Heartbeat {
    uint32_t epoch;
    uint32_t number;
    int64_t sent;
  };
  Heartbeat BeginHeartbeat();

  // From any thread. A frame that can't be read is dropped, and shows as lost.
  void OnFrame(uint32_t epoch, const engine::Json& body);
  void OnHeartbeat(const Heartbeat& heartbeat, const engine::Json& reply, int32_t elapsedMs);
  void OnFetched(uint32_t fetch, const engine::Json& reply);

  void Warmup(int32_t count);
  size_t Count(Queue queue) const;
  int32_t GetLastestServerFrameID() const;
  // A frame made here, of a battle that waits for nobody.
  void Add(const LockstepFrame& frame);
  // False when none waits.
  bool Take(Queue queue, LockstepFrame& frame);
  // Whether the next live frame is of a later tick than this.
  bool IsFrameLost(int32_t frameID) const;

  // Catching up from `frameID`. The number of the next live frame, when there is one.
  std::optional<int32_t> FindLive(int32_t frameID);
  struct Fetch {
    uint32_t number;
    int32_t from;
    int32_t length;
    int32_t stop;  // catching up ends there, as far as is known
  };
  // What to ask for next, if anything. Every answer counts that brings something new, however late.
  std::optional<Fetch> BeginFetch(int32_t frameID);
  void EndCatchUp();

  // A battle that waits for nobody makes its own frames; the server's are dropped then.
  void StartStage(bool isLocal);
  void EndStage();

  // Starts with the frames that wait already.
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
  // So many frames at the most are asked for at once.
  static constexpr int32_t kFetchLength = 100;

  // Under the lock.
  bool IsFetchLost() const;
  void GiveUpFetch();
  void ForgetFetches();

  mutable std::mutex mutex_;
  FrameQueue frames_;
  FrameQueue missinFrames_;
  ServerClock clock_;
  ReplayFile recording_;
  bool record_ = false;

  uint32_t epoch_ = 0;
  bool isLocal_ = false;
  int32_t newest_ = -1;  // live frame of this battle
  int32_t lastestServerFrameID_ = 0;

  uint32_t fetch_ = 0;              // the newest
  uint32_t firstFetch_ = 1;         // whose answer is of use
  bool isFetching_ = false;         // the newest one's answer may still come
  uint32_t heartbeats_ = 0;         // sent
  uint32_t answeredHeartbeat_ = 0;  // the newest
  uint32_t fetchHeartbeat_ = 0;     // the last one before the request
  int32_t nextMissing_ = 0;         // after those that wait
  int32_t fetchLength_ = kFetchLength;
};

}  // namespace battle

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
  // So many frames at the most are asked for at once.
  static constexpr int32_t kFetchLength = 100;
  // Frames of the running battle as the server sends them, and those that were asked for again.
  enum Queue { kLive, kMissing };

  // What arrives belongs to the epoch in which it was asked for.
  uint32_t GetEpoch() const;
  uint32_t BeginEpoch();

  // From any thread. A frame that can't be read is dropped, and shows as lost.
  void OnFrame(uint32_t epoch, const engine::Json& body);
  void OnHeartbeat(uint32_t epoch, int64_t sent, const engine::Json& reply, int32_t elapsedMs);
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
  // True while an answer may still come.
  bool IsFetching() const;
  // How many frames to ask for: fewer after each request that went unanswered, as together they may be too
  // long for a message.
  int32_t GetFetchLength() const;
  // Names the request whose answer will count. So does a late one to an earlier request for the same frame.
  uint32_t BeginFetch(int32_t frameID);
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

  // Under the lock.
  void GiveUpFetch();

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

  uint32_t fetch_ = 0;
  uint32_t oldestFetch_ = 0;  // for the same frame
  bool isFetching_ = false;
  int64_t fetchTime_ = 0;
  int32_t fetchFrom_ = 0;
  int32_t fetchLength_ = kFetchLength;
};

}  // namespace battle

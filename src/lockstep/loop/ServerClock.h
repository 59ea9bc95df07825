// Estimates which frame the server is at, from the frames and heartbeats it answers.
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "lockstep/loop/Tick.h"

namespace battle {

class ServerClock {
 public:
  int32_t pingTime = 0;  // mean latency of the last heartbeats, in ms

  // Milliseconds since 1970, UTC.
  static int64_t Now();

  // Frame 0 began at `start`.
  void Start(int64_t start);
  void Stop();
  bool IsRunning() const { return serverStartTime_ > 0; }
  // The server's time since frame 0, answered to a request sent at `sent`.
  void Refine(int64_t sent, int32_t serverTime);
  void AddPing(int32_t elapsedMs);

  int64_t GetRealServerTime() const { return Now() - guassStartTime_; }
  int32_t GetFrameID() const;
  // Whether the clock started anew since the last call.
  bool TakeRestart() { return std::exchange(restarted_, false); }

 private:
  int64_t guassStartTime_ = 0;
  int64_t serverStartTime_ = 0;  // the length of a frame in ms while the clock runs
  std::vector<int32_t> pingList_;
  bool restarted_ = false;
};

}  // namespace battle

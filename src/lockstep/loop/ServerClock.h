// Estimates the server's current frame from received frames and answered heartbeats.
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
  static int64_t UtcNowMs();

  // `start` is the local time in ms at which frame 0 began.
  void Start(int64_t start);
  void Stop();
  bool IsRunning() const { return serverStartTime_ > 0; }
  // `serverTime` is the server's time in ms since frame 0, as answered to a request sent at `sent`.
  void Refine(int64_t sent, int32_t serverTime);
  void AddPing(int32_t elapsedMs);

  int64_t GetRealServerTime() const { return UtcNowMs() - guassStartTime_; }
  int32_t GetFrameID() const;
  // Whether the clock was restarted since the last call.
  bool TakeRestart() { return std::exchange(restarted_, false); }

 private:
  int64_t guassStartTime_ = 0;
  int64_t serverStartTime_ = 0;  // above 0 while the clock runs; despite its name the length of a frame in ms
  std::vector<int32_t> pingList_;
  bool restarted_ = false;
};

}  // namespace battle

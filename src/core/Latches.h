// Counters for work that spreads over frames: jobs in batches, and one call after a number of completions.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>

// Awaited by a routine that starts jobs in batches: it waits while the running batch is full.
class WaitForJobExecute {
 public:
  explicit WaitForJobExecute(int32_t maxExecutingJobCount = 1)
      : WaitForJobExecute(maxExecutingJobCount, maxExecutingJobCount) {}
  WaitForJobExecute(int32_t maxExecutingJobCount, int32_t totalJobCount)
      : MaxExecutingJobCount(maxExecutingJobCount), TotalJobCount(totalJobCount) {}

  int32_t ExecutingJobCount = 0;
  int32_t MaxExecutingJobCount;
  int32_t TotalJobCount;

  void Start() { ++ExecutingJobCount; }
  // The last, smaller batch counts as full too.
  void Done() {
    if (++doneJobCount % MaxExecutingJobCount != 0) return;
    ExecutingJobCount = 0;
    TotalJobCount -= doneJobCount;
    if (TotalJobCount > 0 && TotalJobCount < MaxExecutingJobCount) MaxExecutingJobCount = TotalJobCount;
    doneJobCount = 0;
  }
  // True while the routine has to wait.
  bool Step() const { return ExecutingJobCount == MaxExecutingJobCount; }

 private:
  int32_t doneJobCount = 0;
};

class CountDownLatch {
 public:
  static CountDownLatch CreateCountDownLatch(int32_t count, std::function<void()> cb) {
    return {count, std::move(cb)};
  }
  CountDownLatch(int32_t count, std::function<void()> cb) : count(count), callback(std::move(cb)) {}
  void Done() {
    // The callback may end the latch.
    if (count-- == 1 && callback) std::exchange(callback, nullptr)();
  }

 private:
  int32_t count;
  std::function<void()> callback;
};

// Counters for work that spreads over frames: jobs in batches, and one call after a number of completions.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>

namespace core {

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
    if (++doneJobCount_ % MaxExecutingJobCount != 0) return;
    ExecutingJobCount = 0;
    TotalJobCount -= doneJobCount_;
    if (TotalJobCount > 0 && TotalJobCount < MaxExecutingJobCount) MaxExecutingJobCount = TotalJobCount;
    doneJobCount_ = 0;
  }
  // True while the routine has to wait.
  bool Step() const { return ExecutingJobCount == MaxExecutingJobCount; }

 private:
  int32_t doneJobCount_ = 0;
};

class CountDownLatch {
 public:
  static CountDownLatch CreateCountDownLatch(int32_t count, std::function<void()> cb) {
    return {count, std::move(cb)};
  }
  CountDownLatch(int32_t count, std::function<void()> cb) : count_(count), callback_(std::move(cb)) {}
  void Done() {
    // The callback may end the latch.
    if (count_-- == 1 && callback_) std::exchange(callback_, nullptr)();
  }

 private:
  int32_t count_;
  std::function<void()> callback_;
};

}  // namespace core

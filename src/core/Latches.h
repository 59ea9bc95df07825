// Counters for work that takes several frames: batches of jobs, and a callback after a number of completions.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>

namespace core {

// A routine that starts jobs in batches awaits this: it waits while the current batch is full.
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
  // Call when a job is done. The last batch may be smaller and then also counts as full.
  void Done() {
    if (++doneJobCount_ % MaxExecutingJobCount != 0) return;
    ExecutingJobCount = 0;
    TotalJobCount -= doneJobCount_;
    if (TotalJobCount > 0 && TotalJobCount < MaxExecutingJobCount) MaxExecutingJobCount = TotalJobCount;
    doneJobCount_ = 0;
  }
  // True while the routine must wait.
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
    // Moved out first: the callback may destroy the latch.
    if (count_-- == 1 && callback_) std::exchange(callback_, nullptr)();
  }

 private:
  int32_t count_;
  std::function<void()> callback_;
};

}  // namespace core

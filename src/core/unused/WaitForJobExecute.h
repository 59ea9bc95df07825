// Unused: the program waits for several loads with CountDownLatch.
#pragma once

#include <cstdint>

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
  // Call when a job is done. Shrinks the last batch to the remaining jobs, so that `Step` waits for it too.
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

}  // namespace core

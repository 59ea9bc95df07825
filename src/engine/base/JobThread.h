// A thread that runs the jobs of its owner one by one and sleeps while none is due.
#pragma once

#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <optional>
#include <thread>

namespace engine {

class JobThread {
 public:
  using Clock = std::chrono::steady_clock;
  struct Next {
    std::function<void()> job;             // null if none is due
    std::optional<Clock::time_point> due;  // of the earliest job that must still wait
  };

  // `take` removes the next job from the owner's jobs. It runs on the thread, but never during a `Change`.
  explicit JobThread(std::function<Next()> take);
  ~JobThread() { End(); }

  // Lets `change` access the owner's jobs, on any thread.
  template <class F>
  void Change(F&& change) {
    const std::scoped_lock lock(mutex_);
    change();
    changed_.notify_one();
  }
  // Waits for the running job and starts no other. Jobs must not call this.
  void End();

 private:
  void Run();

  const std::function<Next()> take_;
  std::mutex mutex_;
  std::condition_variable changed_;
  bool isEnding_ = false;
  std::thread thread_;  // last member: uses the others from the start
};

}  // namespace engine

// Work on a thread of its own that a routine awaits. It is told to stop, and waited for, when the routine
// ends before it does.
#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <thread>

namespace launcher {

class BackgroundJob {
 public:
  explicit BackgroundJob(std::function<void(const std::stop_token&)> work)
      : thread_([this, work = std::move(work)](const std::stop_token& stop) {
          try {
            work(stop);
          } catch (...) {
            error_ = std::current_exception();
          }
          done_ = true;
        }) {}

  // True while it runs. An error of the work arrives here.
  bool Step() {
    if (!done_) return true;
    if (error_) std::rethrow_exception(std::exchange(error_, nullptr));
    return false;
  }

 private:
  std::exception_ptr error_;
  std::atomic<bool> done_{false};
  std::jthread thread_;  // last: the work uses the others
};

}  // namespace launcher

// Runs a function on its own thread; a routine awaits it. When the routine is destroyed earlier, the function
// is asked to stop and waited for.
#pragma once

#include <atomic>
#include <exception>
#include <functional>
#include <utility>

#include "engine/base/Thread.h"

namespace launcher {

class BackgroundJob {
 public:
  explicit BackgroundJob(std::function<void(const engine::StopToken&)> work)
      : thread_([this, work = std::move(work)](const engine::StopToken& stop) {
          try {
            work(stop);
          } catch (...) {
            error_ = std::current_exception();
          }
          done_ = true;
        }) {}

  // True while the function runs. Rethrows its exception.
  bool Step() {
    if (!done_) return true;
    if (error_) std::rethrow_exception(std::exchange(error_, nullptr));
    return false;
  }

 private:
  std::exception_ptr error_;
  std::atomic<bool> done_{false};
  engine::Thread thread_;  // last member: destroyed first, as the thread uses the others
};

}  // namespace launcher

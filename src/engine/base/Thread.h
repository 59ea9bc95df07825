// A thread that is asked to stop and waited for when it is destroyed, like std::jthread, which the phones'
// standard library lacks.
#pragma once

#include <atomic>
#include <memory>
#include <thread>
#include <type_traits>
#include <utility>

namespace engine {

// Tells a function on another thread that its result is no longer needed.
class StopToken {
 public:
  StopToken() = default;  // never asks to stop
  bool IsStopRequested() const { return requested_ && *requested_; }

 private:
  friend class Thread;
  std::shared_ptr<std::atomic<bool>> requested_;
};

class Thread {
 public:
  // `work` may take a `const StopToken&`.
  template <class Work>
  requires(!std::is_same_v<std::decay_t<Work>, Thread>) explicit Thread(Work&& work) {
    stop_.requested_ = std::make_shared<std::atomic<bool>>(false);
    thread_ = std::thread([work = std::forward<Work>(work), stop = stop_]() mutable {
      if constexpr (std::is_invocable_v<Work&, const StopToken&>)
        work(stop);
      else
        work();
    });
  }
  Thread(Thread&&) = default;
  Thread& operator=(Thread&&) = delete;
  ~Thread() {
    if (!thread_.joinable()) return;
    *stop_.requested_ = true;
    thread_.join();
  }

 private:
  StopToken stop_;
  std::thread thread_;
};

}  // namespace engine

#include "core/MasterTimer.h"

#include <utility>

namespace core {

MasterTimer::MasterTimer() : thread_([this] { Run(); }) {}

MasterTimer::~MasterTimer() {
  {
    const std::scoped_lock lock(mutex_);
    ending_ = true;
  }
  changed_.notify_one();
  thread_.join();
}

int64_t MasterTimer::NowMs() const {
  return std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now().time_since_epoch()).count();
}

void MasterTimer::Set(int64_t delayMs, std::function<void()> wake) {
  {
    const std::scoped_lock lock(mutex_);
    wake_ = std::move(wake);
    due_ = Clock::now() + std::chrono::milliseconds(delayMs);
  }
  changed_.notify_one();
}

void MasterTimer::Cancel() {
  const std::scoped_lock lock(mutex_);
  wake_ = nullptr;
}

void MasterTimer::Run() {
  std::unique_lock lock(mutex_);
  while (!ending_) {
    if (!wake_) {
      changed_.wait(lock);
    } else if (Clock::now() < due_) {
      changed_.wait_until(lock, due_);
    } else {
      const auto wake = std::exchange(wake_, nullptr);
      lock.unlock();
      wake();
      lock.lock();
    }
  }
}

}  // namespace core

/*
 * Runs its owner's jobs on one thread: `Run` takes a job under the mutex, runs it unlocked, and
 * without a job sleeps until the due time or a `Change`, by which `End` also stops it.
 */
#include "engine/base/JobThread.h"

#include <utility>

namespace engine {

JobThread::JobThread(std::function<Next()> take) : take_(std::move(take)), thread_([this] { Run(); }) {}

void JobThread::End() {
  if (!thread_.joinable()) return;
  Change([this] { isEnding_ = true; });
  thread_.join();
}

void JobThread::Run() {
  std::unique_lock lock(mutex_);
  while (!isEnding_) {
    Next next = take_();
    if (next.job) {
      lock.unlock();
      next.job();
      next.job = nullptr;  // before locking: destroying what the job holds may call `Change`
      lock.lock();
    } else if (next.due) {
      changed_.wait_until(lock, *next.due);
    } else {
      changed_.wait(lock);
    }
  }
}

}  // namespace engine

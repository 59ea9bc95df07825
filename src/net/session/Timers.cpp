#include "net/session/Timers.h"

#include <algorithm>
#include <map>
#include <memory>
#include <mutex>

#include "core/MasterTimer.h"
#include "engine/base/Log.h"

namespace PomeloNet {

namespace {

class ThreadTimers final : public Timers {
 public:
  int64_t NowMs() const override { return alarm_.NowMs(); }

  uint64_t Start(int64_t delayMs, int64_t periodMs, std::function<void()> action) override {
    const std::lock_guard guard(mutex_);
    const uint64_t id = ++lastId_;
    timers_[id] = {NowMs() + delayMs, periodMs,
                   std::make_shared<const std::function<void()>>(std::move(action))};
    SetAlarm();
    return id;
  }

  void Stop(uint64_t id) override {
    // Destroyed after the mutex is unlocked: objects held by the action may stop timers in their destructors.
    decltype(timers_)::node_type stopped;
    const std::lock_guard guard(mutex_);
    stopped = timers_.extract(id);
  }

 private:
  struct Timer {
    int64_t dueMs = 0;
    int64_t periodMs = 0;
    std::shared_ptr<const std::function<void()>> action;
  };

  void SetAlarm() {
    const auto next = Earliest();
    if (next != timers_.end())
      alarm_.Set(std::max<int64_t>(next->second.dueMs - NowMs(), 0), [this] { Ring(); });
  }

  // Runs one timer that is due. If there are more, the next call follows immediately.
  void Ring() {
    std::shared_ptr<const std::function<void()>> action;
    {
      const std::lock_guard guard(mutex_);
      const auto next = Earliest();
      if (next != timers_.end() && next->second.dueMs <= NowMs()) {
        action = next->second.action;
        if (next->second.periodMs > 0) {
          next->second.dueMs = NowMs() + next->second.periodMs;
        } else {
          timers_.erase(next);
        }
      }
    }
    if (action) Call(*action);
    const std::lock_guard guard(mutex_);
    SetAlarm();
  }

  // Searches all timers, as there are only a few.
  std::map<uint64_t, Timer>::iterator Earliest() {
    return std::min_element(timers_.begin(), timers_.end(),
                            [](const auto& a, const auto& b) { return a.second.dueMs < b.second.dueMs; });
  }

  static void Call(const std::function<void()>& action) {
    try {
      action();
    } catch (const std::exception& error) {
      engine::Log::Error("A timed call failed: {0}", error.what());
    } catch (...) {
      engine::Log::Error("A timed call failed");
    }
  }

  std::mutex mutex_;
  std::map<uint64_t, Timer> timers_;
  uint64_t lastId_ = 0;
  core::MasterTimer alarm_;
};

}  // namespace

Timers& SystemTimers() {
  // Never destroyed: its thread may be running an action while the process ends.
  static ThreadTimers* const timers = new ThreadTimers;
  return *timers;
}

}  // namespace PomeloNet

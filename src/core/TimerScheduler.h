// Timers of two kinds: in real time, run on the main thread, and in simulation time, run in the same tick on
// every client.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "core/MasterTimer.h"
#include "engine/base/Delegate.h"
#include "math/LFloat.h"

namespace core {

class TimerScheduler {
 public:
  using LFloat = Lockstep::Math::LFloat;
  // With an owner, as {this, &Door::Close} or {this, [=] { ... }}, the timer ends when the owner is
  // destroyed.
  using Action = engine::Delegate<void()>;

  explicit TimerScheduler(std::unique_ptr<Alarm> alarm = std::make_unique<MasterTimer>());
  ~TimerScheduler();

  // If delay and period are both 0 or less, the action runs immediately and the id is 0. A period of 0 runs
  // the action once. Periods count from the last due time, so a late run doesn't delay the next one. A timer
  // that is several periods late runs once in each pass until it has caught up.
  int64_t StartTimer(int32_t delayMs, int32_t periodMs, Action action);
  void StopTimer(int64_t id);
  void PauseTimer(int64_t id, bool pause);

  // Starts a timer in simulation time; delay and period are raw fixed-point numbers (1/10000 s).
  int64_t StartLTimer(int64_t delay, int64_t period, Action action);
  // The timer is removed at the end of the next pass, in which it still runs if it is due.
  void StopLTimer(int64_t id);
  // Runs the simulation-time timers that are due, by ascending id. Timers started meanwhile wait for the next
  // pass. An action may run further ticks; their passes skip the timers that are already running.
  void DoUpdate();
  // Call when the clock restarts with a stage: remaining timers wait for their full delay again.
  void RestartLTimers();

 private:
  struct Job {
    int64_t id;
    Action action;
    int32_t periodMs;
    int64_t nextTimeMs;
    int64_t restMs = 0;  // remaining time while paused
    bool paused = false;
  };
  struct LJob {
    Action action;
    LFloat period;
    LFloat delay;
    LFloat nextTime;
    bool running = false;
    bool over = false;
  };
  using JobPointer = std::shared_ptr<Job>;

  static constexpr int64_t accuracyMs = 10;
  static inline int32_t nextID = 1;

  void Enqueue(JobPointer job);
  void Arm();
  // Runs each timer that is due at the beginning, once, so that a slow callback can't block the main thread
  // for ever.
  void ExecuteJobs();
  void Execute(const JobPointer& job);
  void RemoveLJobs();

  std::unique_ptr<Alarm> alarm_;
  std::map<int64_t, JobPointer> jobRepos_;
  std::vector<JobPointer> queue_;
  bool isExecutingJobs_ = false;
  std::map<int64_t, LJob> jobLRepos_;
  std::vector<int64_t> delayRemove_;
  int32_t passDepth_ = 0;  // number of nested passes
  // Tells a pending alarm that the scheduler was destroyed.
  std::shared_ptr<TimerScheduler*> self_;
};

}  // namespace core

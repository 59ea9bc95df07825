// Timed callbacks of two kinds: wall-clock jobs, run on the main thread, and simulation-time jobs, checked
// once per tick so that they fire on the same tick on every client.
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
  // With an owner, as {this, &Door::Close} or {this, [=] { ... }}, the timer ends with that.
  using Action = engine::Delegate<void()>;

  explicit TimerScheduler(std::unique_ptr<Alarm> alarm = std::make_unique<MasterTimer>());
  ~TimerScheduler();

  // With delay and period both 0 or less the action runs inside the call and the id is 0. A period of 0 means
  // once. Periods count from the due time before, so a late run does not shift the next. What fell behind by
  // several periods runs once in each pass until it has caught up.
  int64_t StartTimer(int32_t delayMs, int32_t periodMs, Action action);
  void StopTimer(int64_t id);
  void PauseTimer(int64_t id, bool pause);

  // The same on the simulation's clock, in raw fixed point (1/10000 s).
  int64_t StartLTimer(int64_t delay, int64_t period, Action action);
  // The job leaves at the end of the next pass, and still runs in it when it is due.
  void StopLTimer(int64_t id);
  // The pass over the simulation-time jobs, in ascending id order. A job started in it waits for the next.
  // An action may run ticks of its own, whose passes leave out the jobs that are running.
  void DoUpdate();
  // The clock starts anew with each stage: jobs left over wait their whole delay again.
  void RestartLTimers();

 private:
  struct Job {
    int64_t id;
    Action action;
    int32_t periodMs;
    int64_t nextTimeMs;
    int64_t restMs = 0;  // until then, while paused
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
  // A pass: runs each job that is due as it begins, once. So a slow callback never keeps the main thread.
  void ExecuteJobs();
  void Execute(const JobPointer& job);
  void RemoveLJobs();

  std::unique_ptr<Alarm> alarm_;
  std::map<int64_t, JobPointer> jobRepos_;
  std::vector<JobPointer> queue_;
  bool isExecutingJobs_ = false;
  std::map<int64_t, LJob> jobLRepos_;
  std::vector<int64_t> delayRemove_;
  int32_t passes_ = 0;  // one inside another
  // Lets a wake-up that is already on its way find out that the scheduler is gone.
  std::shared_ptr<TimerScheduler*> self_;
};

}  // namespace core

#include "core/TimerScheduler.h"

#include <algorithm>

#include "core/DispatcherEx.h"
#include "core/SimulationClock.h"
#include "engine/base/Log.h"

namespace core {
namespace {

// Logs exceptions, so that the remaining timers still run.
void Run(const TimerScheduler::Action& action) {
  try {
    action();
  } catch (const std::exception& error) {
    engine::Log::Error("A timer's callback failed: {0}", error.what());
  }
}

}  // namespace

TimerScheduler::TimerScheduler(std::unique_ptr<Alarm> alarm)
    : alarm_(std::move(alarm)), self_(std::make_shared<TimerScheduler*>(this)) {
  delayRemove_.reserve(32);
}

TimerScheduler::~TimerScheduler() {
  *self_ = nullptr;
}

int64_t TimerScheduler::StartTimer(int32_t delayMs, int32_t periodMs, Action action) {
  if (delayMs <= 0 && periodMs <= 0) {
    if (action) action();
    return 0;
  }
  const int64_t now = alarm_->NowMs();
  auto job = std::make_shared<Job>(Job{nextID++, std::move(action), periodMs, now + delayMs});
  const int64_t id = job->id;
  jobRepos_.emplace(id, job);
  Enqueue(std::move(job));
  if (queue_.front()->id == id) Arm();
  return id;
}

void TimerScheduler::Enqueue(JobPointer job) {
  const auto later = [](const JobPointer& a, const JobPointer& b) {
    return a->paused != b->paused ? b->paused : a->nextTimeMs < b->nextTimeMs;
  };
  queue_.insert(std::upper_bound(queue_.begin(), queue_.end(), job, later), job);
}

void TimerScheduler::StopTimer(int64_t id) {
  const auto found = jobRepos_.find(id);
  if (found == jobRepos_.end()) return;
  const bool head = queue_.front() == found->second;
  std::erase(queue_, found->second);
  jobRepos_.erase(found);
  // Run no timers here: the caller may be in a tick, which must not depend on real time.
  if (head) Arm();
}

void TimerScheduler::PauseTimer(int64_t id, bool pause) {
  const auto found = jobRepos_.find(id);
  if (found == jobRepos_.end() || found->second->paused == pause) return;
  const JobPointer job = found->second;
  const int64_t now = alarm_->NowMs();
  if (pause) {
    job->restMs = job->nextTimeMs - now;
  } else {
    job->nextTimeMs = now + job->restMs;
  }
  job->paused = pause;
  std::erase(queue_, job);
  Enqueue(job);
  Arm();
}

void TimerScheduler::Arm() {
  alarm_->Cancel();
  if (queue_.empty() || queue_.front()->paused) return;
  const int64_t delay = queue_.front()->nextTimeMs - alarm_->NowMs();
  alarm_->Set(std::max<int64_t>(delay, 0), [self = self_] {
    DispatcherEx::RunOnMainThread([self] {
      if (*self) (*self)->ExecuteJobs();
    });
  });
}

void TimerScheduler::ExecuteJobs() {
  if (isExecutingJobs_) return;
  isExecutingJobs_ = true;
  const int64_t now = alarm_->NowMs();
  const auto waits = [now](const JobPointer& job) {
    return job->paused || job->nextTimeMs - now >= accuracyMs;
  };
  const std::vector<JobPointer> due(queue_.begin(), std::ranges::find_if(queue_, waits));
  for (const JobPointer& job : due) {
    // An earlier callback may have stopped or paused this timer.
    if (jobRepos_.contains(job->id) && !waits(job)) Execute(job);
  }
  isExecutingJobs_ = false;
  Arm();
}

void TimerScheduler::Execute(const JobPointer& job) {
  const bool owned = static_cast<bool>(job->action);
  if (owned) Run(job->action);
  // The callback may have stopped this timer, or inserted one before it.
  const auto place = std::ranges::find(queue_, job);
  if (place == queue_.end()) return;
  queue_.erase(place);
  if (owned && job->periodMs > 0) {
    (job->paused ? job->restMs : job->nextTimeMs) += job->periodMs;
    Enqueue(job);
  } else {
    jobRepos_.erase(job->id);
  }
}

int64_t TimerScheduler::StartLTimer(int64_t delay, int64_t period, Action action) {
  if (delay <= 0 && period <= 0) {
    if (action) action();
    return 0;
  }
  const int64_t id = nextID++;
  const LFloat wait = LFloat::FromRaw(delay);
  jobLRepos_.emplace(id,
                     LJob{std::move(action), LFloat::FromRaw(period), wait, SimulationClock::Now() + wait});
  return id;
}

void TimerScheduler::StopLTimer(int64_t id) {
  delayRemove_.push_back(id);
}

void TimerScheduler::DoUpdate() {
  ++passDepth_;
  const int64_t newcomers = nextID;
  for (auto entry = jobLRepos_.begin(); entry != jobLRepos_.end() && entry->first < newcomers; ++entry) {
    LJob& job = entry->second;
    if (job.running || job.over || job.nextTime > SimulationClock::Now()) continue;
    const bool owned = static_cast<bool>(job.action);
    job.running = true;
    if (owned) Run(job.action);
    job.running = false;
    if (owned && job.period != LFloat::zero) {
      job.nextTime += job.period;
    } else {
      job.over = true;
      StopLTimer(entry->first);
    }
  }
  --passDepth_;
  RemoveLJobs();
}

// Inside an outer pass, which still iterates over the timers, this only marks them.
void TimerScheduler::RemoveLJobs() {
  if (passDepth_ > 0) {
    for (const int64_t id : delayRemove_) {
      if (const auto found = jobLRepos_.find(id); found != jobLRepos_.end()) found->second.over = true;
    }
    return;
  }
  // Loops by index, as destroying an action may stop more timers.
  for (size_t i = 0; i < delayRemove_.size(); ++i) jobLRepos_.erase(delayRemove_[i]);
  delayRemove_.clear();
}

void TimerScheduler::RestartLTimers() {
  // Remove timers stopped in the last battle first. They would run once more, only on devices that took part
  // in it.
  RemoveLJobs();
  for (auto& [id, job] : jobLRepos_) job.nextTime = SimulationClock::Now() + job.delay;
}

}  // namespace core

#include "engine/Routines.h"

#include "engine/Guard.h"
#include "engine/World.h"

namespace engine {

struct RoutineRun {
  Routines& list;
  Component& owner;
  std::string name;
  RoutineLife life;
  Routine routine;
  Routine::Frame current;  // the coroutine to resume: the innermost one when routines await each other
  RoutineWait* wait = nullptr;
  int64_t since = 0;  // when the wait began: frame number for Moment::Frame, else number of the `Run` call
  bool stepping = false;
  bool stopped = false;
  bool ended = false;  // the coroutine frame was destroyed
};

// ---- Waits

bool RoutineWait::Suspend(RoutineRun& run) {
  const FrameTime& time = Service<World>().GetTime();
  error_ = nullptr;
  // A stopped routine, or one whose component was destroyed, suspends here and is never resumed.
  if (!run.stopped && run.owner.IsAlive() && Begin(time)) return false;
  run.wait = this;
  run.since = run.list.Now(moment_, time);
  return true;
}

bool Seconds::Begin(const FrameTime& time) {
  end_ = time.now + seconds_;
  return false;
}

bool Seconds::IsOver(const FrameTime& time) {
  return !(time.now < end_);
}

void Routine::Part::await_suspend(Frame caller) {
  promise_type& promise = frame_.promise();
  promise.caller = caller;
  promise.run = caller.promise().run;
  promise.run->current = frame_;
}

void Routine::Part::await_resume() const {
  if (frame_ && frame_.promise().error) std::rethrow_exception(frame_.promise().error);
}

void Routine::Return::await_suspend(Frame ended) const noexcept {
  ended.promise().run->current = ended.promise().caller;
}

// ---- Handles

bool RoutineHandle::IsRunning() const {
  return run_ && !run_->stopped;
}

void RoutineHandle::Stop() {
  if (run_) Routines::End(*run_);
}

// ---- Running routines

RoutineHandle Routines::Start(Component& owner, Routine routine, std::string name, RoutineLife life) {
  const bool active = owner.GetSceneObject().IsActiveInHierarchy();
  if (!owner.IsAlive() || (!active && life == RoutineLife::WhileActive)) {
    Log::Error("Routine [{0}] of {1} could not start: [{2}] is {3}", name, owner.GetType().GetName(),
               owner.GetSceneObject().GetName(), owner.IsAlive() ? "inactive" : "destroyed");
    return {};
  }
  const Routine::Frame frame = routine.frame_;
  const std::shared_ptr<RoutineRun> run(
      new RoutineRun{*this, owner, std::move(name), life, std::move(routine), frame});
  frame.promise().run = run.get();
  ++owner.routineCount_;
  runs_.push_back(run);
  Step(*run);
  return RoutineHandle(run);
}

// Resumes the routine until it waits or ends, including other routines that it awaits.
void Routines::Step(RoutineRun& run) {
  run.wait = nullptr;
  run.stepping = true;
  while (run.current && !run.wait && !run.stopped) run.current.resume();
  run.stepping = false;
  if (!run.current) {
    if (const std::exception_ptr error = run.routine.frame_.promise().error)
      Guard(run.owner, [&] { std::rethrow_exception(error); });
    End(run);
  } else if (run.stopped) {
    End(run);
  }
}

void Routines::End(RoutineRun& run) {
  run.stopped = true;
  // A coroutine frame must not be destroyed while its code runs. The running `Step` or `IsOver` destroys it
  // afterwards.
  if (run.stepping || run.ended) return;
  run.ended = true;
  --run.owner.routineCount_;
  const Routine frame = std::move(run.routine);
}

int64_t Routines::Now(RoutineWait::Moment moment, const FrameTime& time) const {
  return moment == RoutineWait::Moment::Frame ? time.frame : pass_;
}

bool Routines::IsOver(RoutineRun& run, const FrameTime& time) {
  // The wait's condition lies in the coroutine frame and may stop the routine. While `stepping` is true,
  // `End` doesn't destroy the frame.
  run.stepping = true;
  bool over = true;
  try {
    over = run.wait->IsOver(time);
  } catch (...) {
    run.wait->error_ = std::current_exception();
  }
  run.stepping = false;
  if (run.stopped) End(run);
  return over && !run.ended;
}

void Routines::Run(RoutineWait::Moment moment, const FrameTime& time) {
  ++pass_;
  const int64_t now = Now(moment, time);
  // Loop by index, as steps may start routines; new ones are not due yet.
  for (size_t i = 0; i < runs_.size(); ++i) {
    RoutineRun& run = *runs_[i];
    if (run.ended || run.stepping || !run.owner.IsAlive()) continue;
    if (run.wait->moment_ == moment && run.since < now && IsOver(run, time)) Step(run);
  }
  std::erase_if(runs_, [](const auto& run) { return run->ended; });
}

template <class Condition>
void Routines::StopIf(const Component& owner, Condition condition) {
  // Loop by index, as ending a routine runs the destructors of its variables.
  for (size_t i = 0; i < runs_.size() && owner.routineCount_ > 0; ++i) {
    RoutineRun& run = *runs_[i];
    if (&run.owner == &owner && condition(run)) End(run);
  }
}

void Routines::Stop(const Component& owner, std::string_view name) {
  StopIf(owner, [=](const RoutineRun& run) { return run.name == name; });
}

void Routines::StopAll(const Component& owner) {
  StopIf(owner, [](const RoutineRun&) { return true; });
}

void Routines::StopActive(const Component& owner) {
  StopIf(owner, [](const RoutineRun& run) { return run.life == RoutineLife::WhileActive; });
}

}  // namespace engine

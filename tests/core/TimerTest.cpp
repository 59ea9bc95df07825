/*
 * Tests the scheduler behind TimeInfoManager on two clocks that the tests move themselves.
 * Wall-clock jobs depend on a FakeAlarm: Pass raises its time by a millisecond, fires the wake-up
 * once it is due and drains DispatcherEx. Simulation jobs read simulationTime and run only in
 * DoUpdate, so a test sets the time first and then ticks. Callbacks note their name and time, and
 * the order of those notes is what gets compared. The scheduler, the time source and the
 * dispatcher are static, so the fixture replaces them before each test and resets them after it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/DispatcherEx.h"
#include "core/SimulationClock.h"
#include "core/TimeInfoManager.h"
#include "engine/World.h"
#include "engine/base/Log.h"

namespace core {
namespace {

using Lockstep::Math::LFloat;
using testing::ElementsAre;

// Holds one wake-up at a time; a later Set replaces the earlier one.
struct FakeAlarm final : Alarm {
  int64_t NowMs() const override { return now; }
  void Set(int64_t delay, std::function<void()> w) override {
    due = now + delay;
    wake = std::move(w);
  }
  void Cancel() override { wake = nullptr; }
  int64_t now = 1000;
  int64_t due = 0;
  std::function<void()> wake;
};

LFloat simulationTime;

class TimerTest : public testing::Test {
 protected:
  TimerTest() {
    auto owned = std::make_unique<FakeAlarm>();
    // The scheduler takes ownership, so this pointer is good only until the next Reset.
    alarm = owned.get();
    TimeInfoManager::Reset(std::make_unique<TimerScheduler>(std::move(owned)));
    simulationTime = LFloat::zero;
    SimulationClock::SetSource([] { return simulationTime; });
  }
  ~TimerTest() override {
    TimeInfoManager::Reset(std::make_unique<TimerScheduler>());
    SimulationClock::SetSource(nullptr);
    DispatcherEx::Clear();
  }
  // Lets the time pass in steps of one millisecond.
  void Pass(int64_t ms) {
    for (int64_t i = 0; i < ms; ++i) {
      ++alarm->now;
      // The wake-up is taken out before it runs, because it may set the next one; clearing it
      // afterwards would lose that.
      if (alarm->wake && alarm->now >= alarm->due) std::exchange(alarm->wake, nullptr)();
      DispatcherEx::Drain();
    }
  }
  auto Note(std::string what) {
    // Times are given from the start of the test, as the fake clock begins at 1000.
    return
        [this, what = std::move(what)] { calls.push_back(what + "@" + std::to_string(alarm->now - 1000)); };
  }
  FakeAlarm* alarm;
  std::vector<std::string> calls;
};

TEST_F(TimerTest, RunsInOrderOfDueTimeAndOnPeriod) {
  TimeInfoManager::StartTimer(300, 0, Note("c"));
  TimeInfoManager::StartTimer(100, 0, Note("a"));
  // With a single number the delay is also the period: 120, 240, 360. A period of 0 means one run.
  const int64_t id = TimeInfoManager::StartTimer(120, Note("p"));
  // A delay of 0 runs inside StartTimer, before Pass has moved the clock, hence "now@0".
  TimeInfoManager::StartTimer(0, 0, Note("now"));
  Pass(370);
  EXPECT_THAT(calls, ElementsAre("now@0", "a@100", "p@120", "p@240", "c@300", "p@360"));
  TimeInfoManager::StopTimer(id);
  Pass(500);
  EXPECT_EQ(calls.size(), 6u);
}

// A tick may stop timers, and must not run others at a moment that only this device reaches.
TEST_F(TimerTest, StoppingATimerRunsNoOthers) {
  const int64_t first = TimeInfoManager::StartTimer(10, 0, Note("first"));
  TimeInfoManager::StartTimer(20, 0, Note("second"));
  // Both jobs are overdue now, but no wake-up has come yet. Stopping one must not run the other,
  // which follows at 31 with the next step.
  alarm->now += 30;
  TimeInfoManager::StopTimer(first);
  EXPECT_TRUE(calls.empty());
  Pass(1);
  EXPECT_THAT(calls, ElementsAre("second@31"));
}

TEST_F(TimerTest, AFailingOrBusyCallbackLeavesTheOthersRunning) {
  const engine::LogCapture log;
  TimeInfoManager::StartTimer(50, [] { throw std::runtime_error("broken"); });
  // Starts an earlier job from inside a periodic one; it waits for the next pass.
  TimeInfoManager::StartTimer(100, [this] {
    Note("p")();
    TimeInfoManager::StartTimer(1, 0, Note("inner"));
  });
  Pass(211);
  EXPECT_THAT(calls, ElementsAre("p@100", "inner@101", "p@200", "inner@201"));
}

TEST_F(TimerTest, ASlowCallbackLetsTheMainThreadGo) {
  TimeInfoManager::StartTimer(20, [this] {
    Note("slow")();
    // The callback takes longer than its period, so its next run is overdue as soon as it returns.
    // That run has to wait for the next pass, at 71; otherwise "other" would never get its turn at
    // 70.
    alarm->now += 50;
    ASSERT_LT(calls.size(), 9u);
  });
  TimeInfoManager::StartTimer(20, 0, Note("other"));
  Pass(21);
  EXPECT_THAT(calls, ElementsAre("slow@20", "other@70", "slow@71"));
}

TEST_F(TimerTest, MissedPeriodsRunOneInAPass) {
  TimeInfoManager::StartTimer(100, Note("p"));
  // Skips the runs due at 100, 200 and 300. They are made up one per pass, at 351, 352 and 353,
  // and the job is back on its old grid at 400.
  alarm->now += 350;
  Pass(60);
  EXPECT_THAT(calls, ElementsAre("p@351", "p@352", "p@353", "p@400"));
}

TEST_F(TimerTest, TimersEndWithTheirOwner) {
  engine::World world;
  engine::SceneObject& owner = world.CreateObject("owner");
  TimeInfoManager::StartTimer(10, {&owner, Note("wall")});
  TimeInfoManager::StartLTimer(1, {&owner, Note("simulation")});
  simulationTime = LFloat::one;
  world.Destroy(owner);
  TimeInfoManager::DoUpdate();
  Pass(30);
  EXPECT_TRUE(calls.empty());
  // With the owner gone, no wake-up may be left waiting for its job.
  EXPECT_FALSE(alarm->wake);
}

TEST_F(TimerTest, AnEndingActionMayStopOtherTimers) {
  const int64_t other = TimeInfoManager::StartLTimer(1, Note("other"));
  for (int i = 0; i < 32; ++i) {
    // A shared_ptr runs its deleter even for a null pointer. The job's action holds a copy, so
    // dropping that action can call StopLTimer while the scheduler is removing another job.
    const std::shared_ptr<void> owner(nullptr, [=](void*) { TimeInfoManager::StopLTimer(other); });
    TimeInfoManager::StartLTimer(int64_t{0}, int64_t{1}, [owner] {});
    // Counts on ids being handed out one after the other.
    TimeInfoManager::StopLTimer(other + 1 + i);
  }
  TimeInfoManager::DoUpdate();
  simulationTime = LFloat::one;
  TimeInfoManager::DoUpdate();
  EXPECT_TRUE(calls.empty());
}

TEST_F(TimerTest, APausedJobKeepsItsRest) {
  const int64_t id = TimeInfoManager::StartTimer(100, 0, Note("x"));
  Pass(40);
  TimeInfoManager::PauseTimer(id, true);
  Pass(500);
  // Pausing twice must not measure the rest again: 60 ms were left at 40, so the job runs after 59
  // + 1 more.
  TimeInfoManager::PauseTimer(id, true);
  TimeInfoManager::PauseTimer(id, false);
  Pass(59);
  EXPECT_TRUE(calls.empty());
  Pass(1);
  EXPECT_EQ(calls.size(), 1u);
}

TEST_F(TimerTest, APausedPeriodGoesOnWhereItStopped) {
  const int64_t id = TimeInfoManager::StartTimer(100, Note("p"));
  Pass(340);
  TimeInfoManager::PauseTimer(id, true);
  calls.clear();
  Pass(500);
  TimeInfoManager::PauseTimer(id, false);
  Pass(170);
  // Paused at 340 with 60 ms to go and resumed at 840, so the next run is at 900.
  EXPECT_THAT(calls, ElementsAre("p@900", "p@1000"));
}

TEST_F(TimerTest, ACallbackMayPauseItsOwnJob) {
  int64_t once = 0, often = 0;
  // The negative period makes this a single run. Its id is captured by reference because it is
  // known only after StartTimer returns.
  once = TimeInfoManager::StartTimer(100, -1, [&] {
    Note("once")();
    TimeInfoManager::PauseTimer(once, true);
  });
  often = TimeInfoManager::StartTimer(200, [&] {
    Note("often")();
    TimeInfoManager::PauseTimer(often, true);
  });
  Pass(300);
  TimeInfoManager::PauseTimer(once, false);
  // Paused during its run at 200, the job has its whole period left; resumed at 300, it runs at
  // 500.
  TimeInfoManager::PauseTimer(often, false);
  Pass(250);
  EXPECT_THAT(calls, ElementsAre("once@100", "often@200", "often@500"));
}

TEST_F(TimerTest, TimeoutsCallOnce) {
  const auto done = TimeInfoManager::WithTimeout(Note("done"), 0.1f);
  done();
  done();
  const auto late = TimeInfoManager::WithTimeout(Note("late"), 0.1f);
  Pass(300);
  late();
  // 0.0004 s is less than one millisecond, so there is no time left to wait; the action still runs
  // just once.
  TimeInfoManager::WithTimeout(Note("at once"), 0.0004f)();
  EXPECT_THAT(calls, ElementsAre("done@0", "late@100", "at once@300"));

  const auto held = std::make_shared<int>();
  const auto finished = TimeInfoManager::WithTimeout([held] {}, 0.1f);
  finished();
  // The finished callback still exists, but it must have let go of the action and what that
  // captured.
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(TimerTest, SimulationJobsFollowTheTicks) {
  std::vector<std::string> runs;
  const auto note = [&](const char* what) {
    return [&runs, what] { runs.push_back(what + std::to_string(simulationTime.RawValue())); };
  };
  simulationTime = LFloat::FromRaw(20000);
  TimeInfoManager::WithLTimeout(1, note("once"));
  // An int64_t counts raw units, 10000 to the second, while the plain 1 above is a whole second:
  // 20000 + 10000 = 30000.
  const int64_t id = TimeInfoManager::StartLTimer(int64_t{500}, int64_t{5000}, [&] {
    note("p")();
    // Due at 20501, it runs in the first tick at or after that, 21000.
    if (runs.size() == 1) TimeInfoManager::StartLTimer(int64_t{1}, int64_t{0}, note("new"));
  });
  for (int tick = 0; tick < 24; ++tick) {
    TimeInfoManager::DoUpdate();
    simulationTime += LFloat::FromRaw(500);
    // Time already stands at 30500, but its tick is still to come. The stopped job runs once more
    // in that tick.
    if (tick == 20) TimeInfoManager::StopLTimer(id);
  }
  EXPECT_THAT(runs, ElementsAre("p20500", "new21000", "p25500", "once30000", "p30500"));
}

TEST_F(TimerTest, WhatABattleStoppedDoesNotRunInTheNext) {
  const int64_t stopped = TimeInfoManager::StartLTimer(int64_t{0}, int64_t{500}, Note("stopped"));
  TimeInfoManager::StartLTimer(int64_t{0}, int64_t{500}, Note("kept"));
  TimeInfoManager::StopLTimer(stopped);
  // A stop alone can leave a job one more run in the next tick; the restart must drop such jobs
  // for good and keep the others.
  TimeInfoManager::GetScheduler().RestartLTimers();
  TimeInfoManager::DoUpdate();
  EXPECT_THAT(calls, ElementsAre("kept@0"));
}

// A script may run a tick by itself.
TEST_F(TimerTest, ATickInsideATimerLeavesThatTimerOut) {
  std::string runs;
  const auto add = [&](char name, int64_t period) {
    return TimeInfoManager::StartLTimer(int64_t{500}, period, [&runs, name] { runs += name; });
  };
  add('a', 0);
  int64_t ticking = 0;
  ticking = TimeInfoManager::StartLTimer(int64_t{500}, int64_t{500}, [&] {
    runs += 't';
    TimeInfoManager::StopLTimer(ticking);
    for (int i = 0; i < 2; ++i) {
      simulationTime += LFloat::FromRaw(500);
      TimeInfoManager::DoUpdate();
    }
  });
  add('b', 500);
  simulationTime = LFloat::FromRaw(500);
  TimeInfoManager::DoUpdate();
  // By 1500 "b" is owed the runs of 500, 1000 and 1500, shared between the outer and the inner
  // ticks. "t" isn't entered again, though it was due as well.
  EXPECT_EQ(runs, "atbbb");
  simulationTime += LFloat::FromRaw(500);
  TimeInfoManager::DoUpdate();
  EXPECT_EQ(runs, "atbbbb");
}

TEST(MasterTimer, WakesInRealTime) {
  MasterTimer timer;
  std::atomic<bool> woken = false;
  const int64_t start = timer.NowMs();
  timer.Set(10'000, [] { FAIL(); });
  // Replaces the wake-up above, which would fail the test. This thread only spins, so the call
  // comes from another one.
  timer.Set(20, [&] { woken = true; });
  while (!woken) std::this_thread::yield();
  // One less than the delay, as NowMs gives whole milliseconds.
  EXPECT_GE(timer.NowMs() - start, 19);
}

}  // namespace
}  // namespace core

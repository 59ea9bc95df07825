/*
 * Checks the timing tools and the counter by what they write to the log. A stepped clock replaces
 * the real one, so the measured times are exact and whole texts can be compared.
 */
#include "device/unused/Profilers.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Log.h"

namespace {

using namespace std::chrono_literals;

TEST(Profilers, TellWhatTookHowLong) {
  engine::SteppedClock clock;
  const engine::ServiceStandIn<engine::Clock> clockIn{clock};
  const engine::LogCapture log;
  device::SimpleProfiler profiler("L");
  for (int i = 0; i < 2; ++i) {
    profiler.Begin();
    clock.Advance(250ms);
    profiler.Record("a");
    clock.Advance(250ms);
    profiler.End();
    // The second round must read like the first, so Begin has to drop earlier times.
    EXPECT_EQ(log.Lines().back().text, "[Profiling] L : a - 0.250; Total - 0.500; ");
  }

  // Spans all of the parts: 3 * 5 ms + 1 ms = 16 ms, while "part" adds its three runs up to 15 ms.
  const device::PerformanceProfiler all("all");
  for (int i = 0; i < 3; ++i) {
    const device::PerformanceProfiler part("part");
    clock.Advance(5ms);
    part.Stop();
  }
  clock.Advance(1ms);
  all.Stop();
  device::PerformanceProfiler::DumpTops();
  device::PerformanceProfiler::ResetAll();
  EXPECT_EQ(log.Lines().back().text,
            "===========[Porfilers]============\n"
            "all                                      took 16.00, called 1\n"
            "part                                     took 15.00, called 3\n"
            "================================");
}

TEST(Profilers, CounterStaysAtZero) {
  const engine::LogCapture log;
  device::Counter counter;
  // Must not go below zero: from -1, the next Increase would only reach 0 and not 1.
  counter.Decrease();
  EXPECT_TRUE(log.Contains("Mismatched decrease call to counter."));
  counter.Increase();
  EXPECT_TRUE(counter.IsValid());
  counter.Decrease();
  EXPECT_FALSE(counter.IsValid());
}

}  // namespace

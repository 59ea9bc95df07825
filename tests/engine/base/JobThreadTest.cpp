#include "engine/base/JobThread.h"

#include <gtest/gtest.h>

#include <future>
#include <vector>

namespace engine {
namespace {

// Runs a job that adds another from the job thread itself. With no jobs the callback asks for an
// hour's sleep, so a missed wake-up would hang the test.
TEST(JobThread, WakesForNewJobsAndForItsEnd) {
  std::vector<std::function<void()>> jobs;
  JobThread thread([&]() -> JobThread::Next {
    if (jobs.empty()) return {nullptr, JobThread::Clock::now() + std::chrono::hours(1)};
    // A copy, since pop_back destroys the element.
    const auto job = jobs.back();
    jobs.pop_back();
    return {job, {}};
  });
  const auto add = [&](std::function<void()> job) { thread.Change([&] { jobs.push_back(std::move(job)); }); };
  std::promise<void> done;
  add([&] { add([&] { done.set_value(); }); });
  done.get_future().wait();
  thread.End();  // the destructor ends it again
}

}  // namespace
}  // namespace engine

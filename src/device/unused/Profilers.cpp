/*
 * Measures run time with the monotonic clock and logs the results. One tool keeps a list of
 * moments within an object; the other adds up times per tag in a map shared by all its objects.
 */
#include "device/unused/Profilers.h"

#include <algorithm>
#include <utility>

#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Log.h"

namespace device {

using engine::Format;

namespace {

std::chrono::nanoseconds GetProfilerTime() {
  return engine::Service<engine::Clock>().Monotonic();
}

}  // namespace

SimpleProfiler& SimpleProfiler::Begin() {
  startTime_ = GetProfilerTime();
  return *this;
}

SimpleProfiler& SimpleProfiler::Record(std::string label) {
  records_.push_back({std::move(label), GetProfilerTime()});
  return *this;
}

// Each time counts from `Begin`, not from the step before: steps of 0.2 and 0.3 seconds are logged
// as 0.200 and 0.500. The list is emptied, so the object can be used again.
SimpleProfiler& SimpleProfiler::End() {
  Record("Total");
  std::string text = Format("[Profiling] {0} : ", label_);
  for (const Step& step : std::exchange(records_, {}))
    text +=
        Format("{0} - {1:F3}; ", step.label, std::chrono::duration<double>(step.time - startTime_).count());
  engine::Log::Info("{0}", text);
  return *this;
}

PerformanceProfiler::PerformanceProfiler(std::string tag) : tag_(std::move(tag)), start_(GetProfilerTime()) {
  // Uses `tag_`, because `tag` has been moved from. An existing sum is kept.
  times.try_emplace(tag_);
}

void PerformanceProfiler::Stop() const {
  Info& info = times[tag_];
  info.milliseconds += std::chrono::duration<double, std::milli>(GetProfilerTime() - start_).count();
  ++info.calls;
}

void PerformanceProfiler::DumpTops() {
  constexpr size_t kMostTags = 20;
  // The map is sorted by tag, so the stable sort leaves tags with equal times in alphabetical
  // order.
  std::vector<std::pair<std::string, Info>> tops(times.begin(), times.end());
  std::ranges::stable_sort(tops, std::greater(), [](const auto& entry) { return entry.second.milliseconds; });
  tops.resize(std::min(tops.size(), kMostTags));
  std::string text = "===========[Porfilers]============";
  for (const auto& [tag, info] : tops)
    text += Format("\n{0,-40} took {1:F2}, called {2}", tag, info.milliseconds, info.calls);
  engine::Log::Info("{0}\n================================", text);
}

void Counter::Decrease() {
  if (count_ <= 0) return engine::Log::Error("Mismatched decrease call to counter.");
  --count_;
}

}  // namespace device

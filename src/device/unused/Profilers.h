// Unused: interface/debug/ProfilerManager.h measures the running game.
// Tools for measuring run time during development. They write to the log; the game itself doesn't use them.
#pragma once

#include <chrono>
#include <map>
#include <string>
#include <vector>

namespace device {

// Measures consecutive steps and logs their times in one line.
class SimpleProfiler {
 public:
  explicit SimpleProfiler(std::string label) : label_(std::move(label)) {}
  SimpleProfiler& Begin();
  SimpleProfiler& Record(std::string label);
  SimpleProfiler& End();

 private:
  struct Step {
    std::string label;
    std::chrono::nanoseconds time;
  };
  const std::string label_;
  std::chrono::nanoseconds startTime_{};
  std::vector<Step> records_;
};

// Measures from construction to `Stop`, and sums up the times of each tag.
class PerformanceProfiler {
 public:
  explicit PerformanceProfiler(std::string tag);
  void Stop() const;

  static void ResetAll() { times.clear(); }
  // Logs the twenty tags with the longest total time.
  static void DumpTops();

 private:
  struct Info {
    double milliseconds = 0;
    int32_t calls = 0;
  };
  static inline std::map<std::string, Info> times;

  const std::string tag_;
  const std::chrono::nanoseconds start_;
};

// Counts started and ended operations.
class Counter {
 public:
  void Increase() { ++count_; }
  // At 0 this only logs an error.
  void Decrease();
  void Reset() { count_ = 0; }
  bool IsValid() const { return count_ > 0; }

 private:
  int32_t count_ = 0;
};

}  // namespace device

// For developers who measure: how long the parts of something take, and what takes longest altogether. They
// write to the log; the game itself uses none of them.
#pragma once

#include <chrono>
#include <map>
#include <string>
#include <vector>

namespace device {

// The times of a few steps, told in one line at the end.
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

// Measures from its making to Stop, and adds up all measurements of a tag.
class PerformanceProfiler {
 public:
  explicit PerformanceProfiler(std::string tag);
  void Stop() const;

  static void ResetAll() { times.clear(); }
  // The twenty tags that took longest.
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

// Counts what is begun and ended.
class Counter {
 public:
  void Increase() { ++count_; }
  // One too many is logged and changes nothing.
  void Decrease();
  void Reset() { count_ = 0; }
  bool IsValid() const { return count_ > 0; }

 private:
  int32_t count_ = 0;
};

}  // namespace device

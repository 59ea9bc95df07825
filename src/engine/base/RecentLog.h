// The latest lines of the log, kept in memory for whoever reports a failure. Safe from any thread.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

class RecentLog {
 public:
  static void Add(std::string_view prefix, std::string_view message);
  static std::string Get();
  // The latest errors one by one, the oldest first.
  static void AddError(std::string_view message);
  static std::vector<std::string> GetErrors();
  // Into an open file; also from the handler of a signal.
  static void WriteTo(int file) noexcept;
};

}  // namespace engine

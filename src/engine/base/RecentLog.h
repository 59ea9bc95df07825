// The latest lines of the log, kept in memory for failure reports. Safe from any thread.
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
  // Writes the lines to an open file; safe in a signal handler.
  static void WriteTo(int file) noexcept;
};

}  // namespace engine

// Writes a report file about a failure: what happened, and the log before it. The next failure of the same
// kind replaces the file.
#pragma once

#include <filesystem>
#include <string_view>

namespace engine {

class FailureReport {
 public:
  // Path of the report in the preferences folder, which updates leave alone.
  static std::filesystem::path GetPath(std::string_view kind);
  // Never throws: a report that can't be written is logged.
  static void Write(std::string_view kind, std::string_view what);
  // From now on a crash writes the report "crash" before the program ends as it would have.
  static void CatchCrashes();
};

}  // namespace engine

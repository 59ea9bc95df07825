// Leaves a file for whoever looks into a failure later: what happened, and the log before it. The next
// failure of the same kind replaces it.
#pragma once

#include <filesystem>
#include <string_view>

namespace engine {

class FailureReport {
 public:
  // Beside the preferences, where no update clears it away.
  static std::filesystem::path GetPath(std::string_view kind);
  // What can't be written is only logged.
  static void Write(std::string_view kind, std::string_view what);
  // From here on a crash leaves the report "crash"; then it goes on as it would have.
  static void CatchCrashes();
};

}  // namespace engine

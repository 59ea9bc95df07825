// A program started beside this one, whose output is read line by line.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace app {

class Process {
 public:
  // `settings` are added to this program's environment. What it writes to its standard error goes to a file.
  // Throws when it cannot be started.
  Process(const std::filesystem::path& program, const std::vector<std::string>& arguments,
          const std::map<std::string, std::string>& settings, const std::filesystem::path& errors);
  ~Process();
  Process(const Process&) = delete;

  // The lines that have come since the last call; waits for some up to so many milliseconds.
  std::vector<std::string> Read(int waitMs);
  // Everything was read: it has ended, or closed its output.
  bool IsSilent() const { return output_ < 0; }
  void Stop();
  // Ends it at once, in the middle of whatever it does.
  void Kill();
  // Waits for its end; 0 is success, a signal counts as 128 and its number.
  int GetExitCode();

 private:
  int id_ = 0;
  int output_ = -1;
  int exitCode_ = -1;
  std::string rest_;
};

}  // namespace app

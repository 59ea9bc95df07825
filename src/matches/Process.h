// A child process whose output is read line by line.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace matches {

class Process {
 public:
  // `settings` are added to the environment; `errors` is the file for standard error. Throws if the program
  // can't be started.
  Process(const std::filesystem::path& program, const std::vector<std::string>& arguments,
          const std::map<std::string, std::string>& settings, const std::filesystem::path& errors);
  ~Process();
  Process(const Process&) = delete;

  // Lines written since the last call; waits up to `waitMs` for the first.
  std::vector<std::string> Read(int waitMs);
  // True when the process has ended or closed its output, and all of it was read.
  bool IsSilent() const { return output_ < 0; }
  void Stop();
  // Kills the process immediately.
  void Kill();
  // Waits for the end of the process. 0 means success; a signal gives 128 plus its number.
  int GetExitCode();

 private:
  int id_ = 0;
  int output_ = -1;
  int exitCode_ = -1;
  std::string rest_;
};

}  // namespace matches

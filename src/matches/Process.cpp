/*
 * Starts a program with fork and execve, its standard output going into a pipe and its errors into
 * a file, and hands the output on as whole lines. The state lies in two fields besides the id:
 * `output_` is -1 once the pipe is closed, and `exitCode_` is -1 until the child has been waited
 * for. The destructor relies on both to end and collect a child that is still there.
 */
#include "matches/Process.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <stdexcept>

extern char** environ;

namespace matches {
namespace {

// The result points into `texts`, which must stay alive and unchanged until execve. The null at
// the end is how execve finds the end of a list.
std::vector<char*> Pointers(std::vector<std::string>& texts) {
  std::vector<char*> pointers;
  for (std::string& text : texts) pointers.push_back(text.data());
  pointers.push_back(nullptr);
  return pointers;
}

}  // namespace

Process::Process(const std::filesystem::path& program, const std::vector<std::string>& arguments,
                 const std::map<std::string, std::string>& settings, const std::filesystem::path& errors) {
  std::vector<std::string> texts = {program.string()};
  texts.insert(texts.end(), arguments.begin(), arguments.end());
  std::vector<std::string> variables;
  for (char** variable = environ; *variable; ++variable) {
    const std::string text = *variable;
    // An inherited variable gives way to a setting of the same name, so no name appears twice.
    if (!settings.contains(text.substr(0, text.find('=')))) variables.push_back(text);
  }
  for (const auto& [name, value] : settings) variables.push_back(name + "=" + value);

  std::array<int, 2> pipeEnds{};
  // Without O_CLOEXEC, children started later would inherit the write end, and Read would not see
  // the end of this one's output. The copies made by dup2 do stay open.
  if (pipe2(pipeEnds.data(), O_CLOEXEC) != 0) throw std::runtime_error("no pipe for " + program.string());
  std::vector<char*> argv = Pointers(texts), environment = Pointers(variables);
  const pid_t parent = getpid();
  // Checked before the fork, since a failing execve can only show itself as exit code 127, not as
  // an exception here.
  const bool canStart = access(program.c_str(), X_OK) == 0;
  id_ = canStart ? fork() : -1;
  if (id_ == 0) {
    // The child is terminated when this program ends for any reason.
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    const int log = open(errors.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    // If the parent died before prctl took effect, no signal would come; a changed parent id
    // reveals that.
    if (getppid() == parent && log >= 0 && dup2(pipeEnds[1], STDOUT_FILENO) >= 0 &&
        dup2(log, STDERR_FILENO) >= 0)
      execve(program.c_str(), argv.data(), environment.data());
    _exit(127);
  }
  // While this copy of the write end is open, the pipe never reports its end.
  close(pipeEnds[1]);
  output_ = pipeEnds[0];
  if (id_ > 0) return;
  close(output_);
  throw std::runtime_error("cannot start " + program.string());
}

Process::~Process() {
  if (output_ >= 0) close(output_);
  // A child that was waited for is gone, and its id may already belong to another process, so it
  // must not be signalled.
  if (exitCode_ >= 0) return;
  Stop();
  GetExitCode();
}

// Reads all available output, as a full pipe would block the child.
std::vector<std::string> Process::Read(int waitMs) {
  std::vector<std::string> lines;
  std::array<char, 1 << 16> buffer;
  pollfd ready{output_, POLLIN, 0};
  // Only the first poll waits. Sixteen parts of 64 KiB limit a call to 1 MiB, so a child that
  // writes without pause can't hold the caller here.
  for (int parts = 0; output_ >= 0 && parts < 16 && poll(&ready, 1, parts == 0 ? waitMs : 0) > 0; ++parts) {
    const ssize_t size = read(output_, buffer.data(), buffer.size());
    if (size <= 0) {
      close(output_);
      output_ = -1;
      break;
    }
    rest_.append(buffer.data(), static_cast<size_t>(size));
  }
  size_t begin = 0;
  for (size_t end; (end = rest_.find('\n', begin)) != std::string::npos; begin = end + 1)
    lines.push_back(rest_.substr(begin, end - begin));
  // An unfinished line stays for the next call: "ab\ncd" returns "ab" and keeps "cd".
  rest_.erase(0, begin);
  return lines;
}

void Process::Stop() {
  kill(id_, SIGTERM);
}

void Process::Kill() {
  kill(id_, SIGKILL);
}

int Process::GetExitCode() {
  // A child can be waited for only once, so the code is stored. SIGTERM, for example, gives 128 +
  // 15 = 143.
  if (exitCode_ >= 0) return exitCode_;
  int status = 0;
  waitpid(id_, &status, 0);
  exitCode_ = WIFSIGNALED(status) ? 128 + WTERMSIG(status) : WEXITSTATUS(status);
  return exitCode_;
}

}  // namespace matches

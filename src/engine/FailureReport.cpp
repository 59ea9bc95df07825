#include "engine/FailureReport.h"

#include <fcntl.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <exception>

#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/CallStack.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/RecentLog.h"
#include "engine/base/SecretMask.h"

namespace engine {
namespace {

constexpr int kCrashes[] = {SIGSEGV, SIGBUS, SIGILL, SIGFPE, SIGABRT};
struct sigaction before[std::size(kCrashes)];
// Filled by CatchCrashes, as a signal handler must not allocate.
char crashFile[4096];
alignas(16) char crashStack[64 * 1024];

void OnCrash(int signal, siginfo_t* info, void*) {
  for (size_t i = 0; i < std::size(kCrashes); ++i) sigaction(kCrashes[i], &before[i], nullptr);
  const int file = open(crashFile, O_CREAT | O_TRUNC | O_WRONLY | O_CLOEXEC, 0600);
  if (file >= 0) {
    char line[100];
    const int length = std::snprintf(line, sizeof line, "The game crashed: signal %d, address %p\n\n", signal,
                                     info->si_addr);
    if (write(file, line, static_cast<size_t>(length)) > 0) {
      WriteCallStack(file);
      if (write(file, "\n", 1) > 0) RecentLog::WriteTo(file);
    }
    close(file);
  }
  // After the return a faulty instruction runs again, which now ends the program. A signal sent by a process
  // doesn't repeat itself, so raise it again.
  if (info->si_code <= 0) raise(signal);
}

// Logs the uncaught error, so that the crash report names it.
[[noreturn]] void OnUncaught() {
  try {
    if (const auto error = std::current_exception()) std::rethrow_exception(error);
  } catch (const std::exception& error) {
    Log::Error("Nobody caught: {0}", error.what());
  } catch (...) {
    Log::Error("Nobody caught an error of unknown kind");
  }
  std::abort();
}

}  // namespace

std::filesystem::path FailureReport::GetPath(std::string_view kind) {
  return Service<Folders>().preferences / "reports" / (std::string(kind) + ".txt");
}

void FailureReport::Write(std::string_view kind, std::string_view what) {
  const auto path = GetPath(kind);
  try {
    WriteFile(path, Format("{0}\n\n{1}", MaskSecrets(what), RecentLog::Get()));
  } catch (const std::exception& error) {
    Log::Warning("No report on this was left: {0}", error.what());
  }
}

void FailureReport::CatchCrashes() {
  const std::filesystem::path path = GetPath("crash");
  std::error_code ignored;
  std::filesystem::create_directories(path.parent_path(), ignored);
  std::snprintf(crashFile, sizeof crashFile, "%s", path.c_str());
  if (std::get_terminate() == &OnUncaught) return;
  std::set_terminate(&OnUncaught);
  // After a stack overflow the handler needs a stack of its own.
  stack_t stack{};
  sigaltstack(nullptr, &stack);
  if ((stack.ss_flags & SS_DISABLE) != 0) {
    stack = {.ss_sp = crashStack, .ss_flags = 0, .ss_size = sizeof crashStack};
    sigaltstack(&stack, nullptr);
  }
  struct sigaction action {};
  action.sa_sigaction = &OnCrash;
  action.sa_flags = SA_SIGINFO | SA_ONSTACK;
  for (size_t i = 0; i < std::size(kCrashes); ++i) sigaction(kCrashes[i], &action, &before[i]);
}

}  // namespace engine

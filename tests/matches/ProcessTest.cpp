/*
 * Checks with real processes that a started program doesn't outlive its starter, and that a
 * missing program raises an error.
 */
#include "matches/Process.h"

#include <gtest/gtest.h>
#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>

namespace {

TEST(Process, EndsWithWhoeverStartedItHoweverThatEnds) {
  // Everybody who lives holds the writing end.
  std::array<int, 2> alive{};
  ASSERT_EQ(pipe(alive.data()), 0);
  const pid_t starter = fork();
  if (starter == 0) {
    matches::Process started("/bin/sh", {"-c", "echo up; exec sleep 60"}, {}, "/dev/null");
    // The shell must be running before its starter dies. SIGKILL then ends the starter without
    // running any destructor.
    while (started.Read(1000).empty()) {
    }
    raise(SIGKILL);
  }
  // With this end open, the pipe would never report that its last writer is gone.
  close(alive[1]);
  waitpid(starter, nullptr, 0);
  pollfd end{alive[0], POLLIN, 0};
  // Hanging up counts as an event, so poll returns 1. The limit of 10 seconds is well below the
  // sleep of 60, so a survivor gives 0.
  EXPECT_EQ(poll(&end, 1, 10'000), 1);
  close(alive[0]);
}

TEST(Process, SaysThatThereIsNoSuchProgram) {
  EXPECT_THROW(matches::Process("/no/such/program", {}, {}, "/dev/null"), std::runtime_error);
}

}  // namespace

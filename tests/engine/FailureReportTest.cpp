/*
 * Checks the report that is left behind after a failure: the reason, followed by the last lines of
 * the log. The fixture replaces the folders with a temporary one, and the tests read the files
 * back through FailureReport::GetPath(). Reports are written both by a direct call and by a
 * process that really dies.
 */
#include "engine/FailureReport.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <csignal>

#include "engine/Folders.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "tests/support/TestFolder.h"

namespace engine {
namespace {

using testing::HasSubstr;

class FailureReportTest : public testing::Test {
 protected:
  FailureReportTest() { folders_.preferences = folder_.path; }
  static std::string Read(std::string_view kind) { return ReadFile(FailureReport::GetPath(kind)); }
  TestFolder folder_;
  Folders folders_;
  ServiceStandIn<Folders> foldersIn_{folders_};
};

TEST_F(FailureReportTest, TellsWhatHappenedAndWhatWasLogged) {
  const LogCapture quiet;
  Log::Info("a step before");
  FailureReport::Write("update", "the disk is full");
  EXPECT_THAT(Read("update"), testing::StartsWith("the disk is full"));
  EXPECT_THAT(Read("update"), HasSubstr("a step before\n"));
  for (int i = 0; i < 10'000; ++i) Log::Write(LogLevel::Info, "one of many lines " + std::to_string(i));
  FailureReport::Write("update", "again");
  // The log is far longer than a report needs, but at least its last thousand lines must be there,
  // up to the very last one.
  EXPECT_THAT(Read("update"), HasSubstr("one of many lines 9000\n"));
  EXPECT_THAT(Read("update"), testing::EndsWith("one of many lines 9999\n"));
}

TEST_F(FailureReportTest, CrashLeavesOne) {
  const auto crash = [](auto how) {
    // Called inside the death test, and so in the child process: the handlers do not stay behind
    // in the test program. The file does, and the parent reads it.
    FailureReport::CatchCrashes();
    Log::Info("the last step");
    how();
  };
  EXPECT_DEATH(crash([] { std::raise(SIGSEGV); }), "");
  EXPECT_THAT(Read("crash"), HasSubstr("The game crashed: signal 11"));
  EXPECT_THAT(Read("crash"), HasSubstr("test_engine+0x"));
  EXPECT_THAT(Read("crash"), HasSubstr("the last step\n"));
  const auto fail = [] { throw std::runtime_error("a broken promise"); };
  // An exception that leaves a noexcept function ends the program through std::terminate. Without
  // noexcept it would reach the death test, which counts a thrown exception as a failure to die.
  EXPECT_DEATH(crash([&]() noexcept { fail(); }), "");
  EXPECT_THAT(Read("crash"), HasSubstr("error: Nobody caught: a broken promise\n"));
}

}  // namespace
}  // namespace engine

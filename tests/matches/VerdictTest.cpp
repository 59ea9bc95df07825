/*
 * Checks the judgement of a match without playing one. Small shell scripts take the place of the
 * clients and print prepared reports, which MatchClient reads and Judge then weighs. The cases are
 * about taps and how often each of them worked.
 */
#include "matches/Verdict.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "tests/support/TestFolder.h"

namespace matches {
namespace {

// Judges a match of two clients, of which the first one reports these lines after its only tick.
bool JudgeReports(const std::string& lines) {
  // Declared before the clients, so the folder with their programs is removed only after they are
  // gone.
  const TestFolder folder;
  MatchOptions options;
  options.work = folder.path;
  MatchClients sides;
  // The second client reports its tick and nothing else, so a verdict can differ only through the
  // lines of the first.
  for (const std::string& further : {lines, std::string()}) {
    const std::filesystem::path program = folder.path / ("program" + std::to_string(sides.size()));
    // The lines must be empty or end with a line break, because the shell ends the text only at an
    // END that has a line to itself.
    engine::WriteFile(program, "#!/bin/sh\ncat <<END\ntick 0 abc 0 0 0 0\n" + further + "END\n");
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    const std::string name = "client" + std::to_string(sides.size() + 1);
    sides.push_back(
        std::make_unique<MatchClient>(options, name, program, folder.path, std::vector<std::string>()));
  }
  for (const auto& side : sides) {
    while (!side->IsOver()) side->Follow(1000);
  }
  return Judge(options, sides);
}

TEST(Verdict, EachTapMustWorkOnceUnlessTheWindowWasClosed) {
  EXPECT_TRUE(JudgeReports("tap strike 1\ntap shot 1\n"));
  testing::internal::CaptureStdout();
  // The same tap twice is fine as long as each worked once; it is the shot with 0 that fails.
  EXPECT_FALSE(JudgeReports("tap strike 1\ntap strike 1\ntap shot 0\n"));
  EXPECT_THAT(testing::internal::GetCapturedStdout(),
              testing::HasSubstr("client1 has tapped: 1 shot, 2 strike\nclient1: a tap for a shot"));
  EXPECT_FALSE(JudgeReports("tap strike 2\n"));
  // The same 0 passes once the client has reported that its window was closed.
  EXPECT_TRUE(JudgeReports("tap strike 0\nclosed\n"));
}

}  // namespace
}  // namespace matches

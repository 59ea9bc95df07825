// Errors in the sample's scripts and content, from the login to the end of a match. Clients without a screen
// then quit instead of waiting for ever.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "tests/app/SampleProgram.h"

namespace app {
namespace {

// Replaces `line` in a file of the sample by `wrong`.
struct Failure {
  const char *name, *file, *line, *wrong, *logged;
  friend void PrintTo(const Failure& failure, std::ostream* out) { *out << failure.name; }
};
constexpr Failure kFailures[] = {
    {"Login", "lua/Account.lua", "jsonDecode(text)", "{code = 1}", "The login has failed"},
    {"Begin", "lua/GameMain.lua", "Dialogues.Init()", "error('broken')", "broken"},
    {"Tables", "lua/BattleTables.lua", "init(rows)", "error('broken')", "broken"},
    {"Scene", "config/battles.csv", "duel,fight", "duel,nowhere", "This stage can't be loaded"},
    {"Stage", "lua/Stage.lua", "function Stage.Init()", "function Stage.Init() error('broken')", "broken"},
    {"Start", "lua/Match.lua", "BattleScreen.Start()", "error('broken')", "broken"},
    {"End", "lua/Match.lua", "Sounds.End()", "error('broken')", "broken"},
};

class SampleFailureTest : public testing::TestWithParam<Failure> {};

TEST_P(SampleFailureTest, EndsAClientWithoutAScreen) {
  const SampleProgram sample;
  sample.Change(GetParam().file, GetParam().line, GetParam().wrong);
  const engine::LogCapture log;
  EXPECT_TRUE(sample.Run({}, 600));
  std::vector<std::string> logged;
  for (const auto& line : log.Lines()) logged.push_back(line.text);
  EXPECT_THAT(logged, testing::Contains(testing::HasSubstr(GetParam().logged)));
}
INSTANTIATE_TEST_SUITE_P(Of, SampleFailureTest, testing::ValuesIn(kFailures),
                         [](const auto& test) { return test.param.name; });

}  // namespace
}  // namespace app

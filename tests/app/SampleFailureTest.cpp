// Errors in the sample's scripts and content, from the login to the end of a match. Clients without a screen
// then quit instead of waiting for ever.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/BotMatches.h"
#include "app/GameStart.h"
#include "app/LaunchSettings.h"
#include "engine/Application.h"
#include "engine/Clock.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "packer/Packer.h"
#include "tests/support/TestFolder.h"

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
  const TestFolder folder;
  std::filesystem::copy("sample", folder.path / "source", std::filesystem::copy_options::recursive);
  const std::filesystem::path file = folder.path / "source" / GetParam().file;
  std::string text = engine::ReadFile(file);
  const std::string line = GetParam().line;
  ASSERT_NE(text.find(line), text.npos);
  engine::WriteFile(file, text.replace(text.find(line), line.size(), GetParam().wrong));
  ASSERT_THAT(packer::PackFolder(folder.path / "source", folder.path / "packed").errors, testing::IsEmpty());
  ShipWhole(folder.path / "packed", folder.path / "shipped");

  const std::vector<std::string> settings = {"fps=20", "length=40",
                                             "data=" + (folder.path / "data").string()};
  LaunchSettings::Read(settings);
  engine::SteppedClock clock;
  const engine::ServiceStandIn<engine::Clock> fast(clock);
  engine::Application program;
  const engine::ServiceStandIn<engine::Application> own(program);
  int32_t frames = 0;
  constexpr int32_t kMostFrames = 600;
  program.AfterFrame([&] {
    if (++frames == kMostFrames) program.Quit();
  });
  const engine::LogCapture log;
  program.Run([&](engine::World&) { StartGame(folder.path / "shipped"); });
  EXPECT_LT(frames, kMostFrames);
  EXPECT_TRUE(log.Contains(GetParam().logged));
}
INSTANTIATE_TEST_SUITE_P(Of, SampleFailureTest, testing::ValuesIn(kFailures),
                         [](const auto& test) { return test.param.name; });

}  // namespace
}  // namespace app

/*
 * Starts the game from a folder that holds one small bundle, lets a hundred frames pass and then
 * reads the log to see how far the start came.
 */
#include "app/GameStart.h"

#include <gtest/gtest.h>

#include "VTPackSystem/AssetBundle.h"
#include "engine/Application.h"
#include "engine/ProjectSettings.h"
#include "engine/Service.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "tests/app/TestSettings.h"
#include "tests/support/TestFolder.h"

namespace app {
namespace {

using engine::ContentKind;

TEST(GameStart, TheFirstSceneMayHaveItsOwnGameManager) {
  const TestFolder folder;
  RegisterTypes();
  const std::string settings =
      R"({"type": ")" + engine::TypeOf<engine::ProjectSettings>().GetName() + R"("})";
  // The manager carries the script framework's main component with the launcher switched off,
  // beside the game's own manager component.
  const std::string manager = R"({"name": "GameManager", "components": [
    {"type": "ScriptFramework.Main", "fields": {"mainSettings": {"showLauncher": false}}},
    {"type": "Vantorel.GameManager"}]})";
  engine::WriteFile(folder.path / "builtin.ab",
                    VTPackSystem::MakeBundle(std::vector<VTPackSystem::BundleAsset>{
                        {ContentKind::Record, "ProjectSettings", settings},
                        {ContentKind::Template, "GameManager", manager}}));
  const TestSettings launch({"data=" + (folder.path / "data").string()});
  // Capturing begins before Run, so that lines from the whole start are kept.
  const engine::LogCapture log;
  engine::Application program;
  const engine::ServiceStandIn<engine::Application> own(program);
  // The counter lives in the mutable lambda. Its hundredth call quits, so Run comes back although
  // the start cannot finish.
  program.AfterFrame([&, frames = 0]() mutable {
    if (++frames == 100) program.Quit();
  });
  program.Run([&](engine::World&) { StartGame(folder.path); });
  // The start goes on until it needs the content's other bundles.
  EXPECT_TRUE(std::ranges::any_of(log.Lines(), [](const auto& line) {
    return line.text == "The start cannot go on: there is no \"Managers\" object";
  }));
}

}  // namespace
}  // namespace app

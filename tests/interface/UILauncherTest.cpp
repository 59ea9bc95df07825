/*
 * Drives the launcher screen, built from its sample layout, and checks what a player would see on
 * it. The fixture registers the types, adds the managers to the `Facade`, loads a tiny language
 * table and runs `Init` on the screen. The tests then push states, errors and progress in through
 * the launcher's and the updater's callbacks, and read the result back from the children's active
 * flags, labels and bar. The `Facade`, the language function and the `Const` flag are shared by
 * the whole process, so the fixture's destructor resets them.
 */
#include "interface/launcher/UILauncher.h"

#include <gtest/gtest.h>

#include "engine/ProjectSettings.h"
#include "engine/scene/SceneTypes.h"
#include "engine/ui/Localization.h"
#include "engine/ui/Types.h"
#include "interface/Types.h"
#include "launcher/Types.h"
#include "launcher/framework/Facade.h"
#include "launcher/identity/Const.h"
#include "launcher/update/ResourceUpdaterHelper.h"
#include "tests/interface/PlainAssets.h"

namespace interface {
namespace {

using engine::ui::Label;
using engine::ui::Localization;
using VTPackSystem::ResourceUpdaterHelper;

// The sample's launcher screen. The launcher itself does nothing until the test changes its state.
class UILauncherTest : public testing::Test {
 protected:
  // The order counts: types are registered before managers are added by type and records are read,
  // and the managers and the language are in place before `Init`, after which the screen already
  // shows translated text.
  UILauncherTest() {
    engine::RegisterSceneTypes();
    engine::ui::RegisterTypes();
    launcher::RegisterTypes();
    RegisterTypes();
    ScriptFramework::Facade::Reset();
    world.CreateObject("GameManager");
    ScriptFramework::Facade::AddManager("ResourceUpdater", engine::TypeOf<VTPackSystem::ResourceUpdater>());
    launcher = static_cast<launcher::LauncherManager*>(
        &ScriptFramework::Facade::AddManager("LauncherManager", engine::TypeOf<launcher::LauncherManager>()));
    // Answers every request with the same two entries, so "Go" and "Fetching" in the tests can
    // only come from this table.
    Localization::loadFunction = [](const std::string&) {
      return std::string("ButtonConfirm,Go\nDownloading,Fetching");
    };
    Localization::SetLanguage("en");
    const std::string settings = "sample/Resources/ProjectSettings.json";
    static_cast<engine::ProjectSettings&>(*engine::ReadRecord(engine::ReadFile(settings), settings, assets))
        .Apply();
    screen = &assets.Read("sample/Resources/UILauncher.json");
    world.Place(*screen);
    screen->AddComponent<UILauncher>().Init();
  }
  ~UILauncherTest() override {
    Localization::loadFunction = nullptr;
    launcher::Const::AutoDownloadUpdatezip = false;
    ScriptFramework::Facade::Reset();
  }
  // Throws on a missing child, so that a renamed part fails with its path and not with a null
  // access.
  engine::SceneObject& At(const std::string& path) {
    engine::Transform* const found = screen->GetTransform().Find("Launcher/Update/" + path);
    if (!found) throw std::runtime_error("the screen has no " + path);
    return found->GetSceneObject();
  }
  std::string TextOf(const std::string& path) { return At(path).GetComponent<Label>()->GetText(); }
  // The parts that show, one letter each.
  std::string Shown() {
    std::string shown;
    for (const char* part : {"Action", "ReCheck", "Quit", "GotoStore"}) {
      // The store button's object is `BtnAppStore`, but its letter is the G of "GotoStore". The
      // order is fixed: A, R, Q, G, P, S.
      const std::string name = part == std::string("GotoStore") ? "BtnAppStore" : std::string("Btn") + part;
      if (At(name).IsActiveSelf()) shown += part[0];
    }
    if (At("Progress").IsActiveSelf()) shown += "P";
    if (At("State").IsActiveSelf()) shown += "S";
    return shown;
  }

  PlainAssets assets;
  engine::World world;
  launcher::LauncherManager* launcher = nullptr;
  engine::SceneObject* screen = nullptr;
};

TEST_F(UILauncherTest, ShowsWhatEachStateNeeds) {
  EXPECT_EQ(TextOf("BtnAction/Label"), "Go");
  EXPECT_EQ(TextOf("State"), "...");
  // The rows run in order on one screen, and labels carry over: "why" stays through the two rows
  // after it, whose text is empty. Moving a row changes the labels expected below it.
  struct {
    launcher::UpdateState state;
    const char* text;
    const char* shown;
    const char* label;
  } const cases[] = {
      {launcher::UpdateState::Check, "", "S", "..."},
      {launcher::UpdateState::Prepare, "3 MB", "AS", "3 MB"},
      {launcher::UpdateState::Downloading, "", "PS", "Fetching"},
      {launcher::UpdateState::UnzipUpdateZip, "", "PS", "Fetching"},
      {launcher::UpdateState::CheckVersionFailed, "", "RS", "Fetching"},
      {launcher::UpdateState::CheckVersionFailed, "why", "S", "why"},
      {launcher::UpdateState::CheckSumFailed, "", "QS", "why"},
      {launcher::UpdateState::ForceUpdate, "", "GS", "why"},
      {launcher::UpdateState::HasNewMainVersion, "2", "GS", "2"},
      {launcher::UpdateState::CheckVersionOK, "", "", "2"},
  };
  for (const auto& c : cases) {
    launcher->onUpdateState(c.state, c.text);
    EXPECT_EQ(Shown(), c.shown) << NameOf(c.state);
    EXPECT_EQ(TextOf("State"), c.label) << NameOf(c.state);
  }
  // With automatic download there is nothing to confirm, so the same state as in the second row
  // loses its button.
  launcher::Const::AutoDownloadUpdatezip = true;
  launcher->onUpdateState(launcher::UpdateState::Prepare, "3 MB");
  EXPECT_EQ(Shown(), "S");
}

TEST_F(UILauncherTest, TellsWhyTheGameCannotStart) {
  // This state shows nothing, so the parts seen next come from `ShowStartError` alone.
  launcher->onUpdateState(launcher::UpdateState::CheckVersionOK, "");
  EXPECT_TRUE(UILauncher::ShowStartError("no room"));
  EXPECT_EQ(Shown(), "QS");
  EXPECT_EQ(TextOf("State"), "no room");
}

TEST_F(UILauncherTest, ShowsHowFarTheUpdateIs) {
  auto& bar = *At("Progress/Total/Progress").GetComponent<engine::ui::ProgressBar>();
  EXPECT_EQ(bar.GetValue(), 0);
  auto& progress = VTPackSystem::ResourceUpdater::Instance->onDownloadProgress;
  // 512 / 2048 = 0.25, and both sizes are written with two decimals and their unit.
  progress(512, 2048);
  EXPECT_EQ(bar.GetValue(), 0.25f);
  EXPECT_EQ(TextOf("Progress/Total/Progress/Num"), "512.00B/2.00KB");
  // A total of zero counts as 1 of 1: a full bar and no division by zero.
  progress(0, 0);
  EXPECT_EQ(bar.GetValue(), 1);
  EXPECT_EQ(TextOf("Progress/Total/Progress/Num"), "1.00B/1.00B");

  launcher->SetUpdateState(launcher::UpdateState::UnzipUpdateZip);
  auto& screenPart = *screen->GetComponent<UILauncher>();
  // With no length to divide by, the bar stays at the 1 it had; with 100 it becomes 50 / 100 =
  // 0.5.
  ResourceUpdaterHelper::updateZipFileLen = 0;
  screenPart.OnFrame();
  EXPECT_EQ(bar.GetValue(), 1);
  ResourceUpdaterHelper::updateZipFileLen = 100;
  ResourceUpdaterHelper::extractProc = 50;
  screenPart.OnFrame();
  EXPECT_EQ(bar.GetValue(), 0.5f);
  // This counter is static and the fixture does not reset it, so the test does.
  ResourceUpdaterHelper::updateZipFileLen = 0;
}

}  // namespace
}  // namespace interface

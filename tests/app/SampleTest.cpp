// Parts of the sample that authors copy into their own content.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "VTPackSystem/AssetBundle.h"
#include "app/GameStart.h"
#include "device/diagnostics/LogManager.h"
#include "engine/ProjectSettings.h"
#include "engine/Screen.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/lua/LuaState.h"
#include "engine/scene/rendering/Camera.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "interface/launcher/UILauncher.h"
#include "launcher/GameManager.h"
#include "launcher/framework/BuiltIn.h"
#include "tests/interface/PlainAssets.h"
#include "tests/support/TestFolder.h"

namespace engine {
namespace {

class SampleTest : public testing::Test {
 protected:
  // The types come first because `ReadRecord` needs them, and the project's settings must apply
  // before a test reads its pages.
  SampleTest() {
    app::RegisterTypes();
    const std::string path = "sample/Resources/ProjectSettings.json";
    static_cast<ProjectSettings&>(*ReadRecord(ReadFile(path), path, assets_)).Apply();
  }
  // Without a notch the safe area is the whole screen.
  void Show(Vector2Int size) { Show(size, {0, 0, static_cast<float>(size.x), static_cast<float>(size.y)}); }
  void Show(Vector2Int size, Rect safeArea) {
    screen_.width = size.x;
    screen_.height = size.y;
    screen_.safeArea = safeArea;
    // Widgets find their places for the new size during the frame and the refresh, so corners may
    // be measured after this and not before.
    world_.Frame(0.02);
    ui::Panel::RefreshAll();
  }
  interface::PlainAssets assets_;
  Screen screen_;
  // Stands between the screen it refers to and the world, so the world is gone before the real
  // service returns.
  ServiceStandIn<Screen> replaceScreen_{screen_};
  World world_;
};

TEST_F(SampleTest, SticksStayInTheCornersOfEveryScreen) {
  SceneObject& gui = assets_.Read("sample/Resources/GUI.json");
  world_.Place(gui);
  // Corner 0 is the lower left one and corner 3 the lower right. Rounding to whole pixels removes
  // small errors of the projection.
  const auto cornerOf = [&](const char* stick, size_t corner) {
    const Transform* const found = gui.GetTransform().Find(std::string("Controls/") + stick);
    const Vector3 place = found->GetSceneObject().GetComponent<ui::Widget>()->GetWorldCorners()[corner];
    const Vector3 pixel = Camera::FindForLayer(gui.GetLayer())->WorldToScreenPoint(place);
    return Vector2{std::round(pixel.x), std::round(pixel.y)};
  };
  for (const Vector2Int size : {Vector2Int{1280, 720}, {1600, 720}, {960, 720}}) {
    Show(size);
    // At a width of 960 the scale is 0.75, so the margin of 20 becomes 15 and the 5 becomes 3.75,
    // rounded to 4. The right stick then ends at 945. At 1600 the scale stays 1 and the margins
    // keep their size.
    const float scale = std::min(static_cast<float>(size.x) / 1280, 1.0f);  // narrow screens show it smaller
    EXPECT_EQ(cornerOf("Move", 0), Vector2(20 * scale, std::round(5 * scale))) << size.x;
    EXPECT_EQ(cornerOf("Attack", 3), Vector2(static_cast<float>(size.x) - 20 * scale, std::round(5 * scale)))
        << size.x;
  }
}

TEST_F(SampleTest, ABattlesDisplayStaysClearOfNotches) {
  SceneObject& gui = assets_.Read("sample/Resources/GUI.json");
  world_.Place(gui);
  // The bars over heads and the like are empty templates.
  struct final : Assets {
    // Answers requests for scene objects with blank ones and passes other types on to the plain
    // assets.
    Object* Find(std::string_view name, const Type& wanted) override {
      if (wanted.Is(TypeOf<SceneObject>())) return &Service<World>().CreateBlank(std::string(name));
      return plain->Find(name, wanted);
    }
    Assets* plain;
  } assets;
  assets.plain = &assets_;
  const std::string path = "sample/interface/BattleHUD.json";
  world_.Place(ReadTemplate(ReadFile(path), path, assets), &gui.GetTransform());
  const auto* const camera = gui.GetComponentInChildren<Camera>();
  // The second pair is the safe area as x, y, width and height. On the first screen it reaches
  // from 90 to 1540 across and from 21 to 720 upwards; on the second the rightmost 100 pixels are
  // lost.
  const std::pair<Vector2Int, Rect> screens[] = {{{1600, 720}, {90, 21, 1450, 699}},
                                                 {{2340, 1080}, {0, 0, 2240, 1080}}};
  for (const auto& [size, safe] : screens) {
    Show(size, safe);
    for (const char* const path : {"Controls/Move", "Controls/Attack", "Controls/Skill", "BattleHUD/Map",
                                   "BattleHUD/Buttons", "BattleHUD/Target", "BattleHUD/Score"}) {
      for (const Vector3 corner :
           gui.GetTransform().Find(path)->GetComponent<ui::Widget>()->GetWorldCorners()) {
        const Vector3 place = camera->WorldToScreenPoint(corner);
        // Strict comparisons: a corner that lies exactly on the edge of the safe area fails as
        // well.
        EXPECT_TRUE(place.x > safe.x && place.x < safe.x + safe.width && place.y > safe.y &&
                    place.y < safe.y + safe.height)
            << path << " on " << size.x << " x " << size.y;
      }
    }
    const auto heightOf = [&](const char* path, size_t corner) {
      return gui.GetTransform().Find(path)->GetComponent<ui::Widget>()->GetWorldCorners()[corner].y;
    };
    // Corner 0 is at the bottom and corner 1 at the top, so the map's lower edge has to lie above
    // the upper edge of the button below it.
    EXPECT_GT(heightOf("BattleHUD/Map", 0), heightOf("BattleHUD/Buttons/Shadow", 1)) << size.x;
    constexpr const char* kArrow = "BattleHUD/Prompt/Frame/Right";
    // The arrow is switched on and the panels are refreshed before measuring, so that its place is
    // up to date.
    gui.GetTransform().Find(kArrow)->GetSceneObject().SetActive(true);
    ui::Panel::RefreshAll();
    EXPECT_GT(heightOf("BattleHUD/Buttons/ChangeWeapon", 0), heightOf(kArrow, 1)) << size.x;
  }
}

// The help speaks of them by their colours.
TEST_F(SampleTest, ThumbsOfSticksAreOpaque) {
  SceneObject& gui = assets_.Read("sample/Resources/GUI.json");
  world_.Place(gui);
  for (const char* const stick : {"Move", "Attack", "Skill"}) {
    const Transform& thumb = *gui.GetTransform().Find(Format("Controls/{0}/Pad/Thumb", stick));
    EXPECT_EQ(thumb.GetComponent<ui::Widget>()->GetFinalAlpha(), 1) << stick;
  }
}

// Takes whatever has a box collider as something to touch and checks the corners of its widget.
// Viewport coordinates run from 0 to 1 on a screen of any size, and here the edges themselves are
// allowed. The last size is upright, which leaves the least width.
TEST_F(SampleTest, AllThatCanBeTouchedIsOnEveryScreen) {
  SceneObject& gui = assets_.Read("sample/Resources/GUI.json");
  world_.Place(gui);
  const auto* const camera = gui.GetComponentInChildren<Camera>();
  for (const char* name : {"Login", "Lobby", "ResultPage"}) {
    SceneObject& page = assets_.Read(Format("sample/interface/{0}.json", name));
    world_.Place(page, &gui.GetTransform());
    for (const Vector2Int size :
         {Vector2Int{1280, 720}, {1024, 768}, {900, 700}, {2340, 1080}, {720, 1280}}) {
      Show(size);
      for (const auto* const touched : page.GetComponentsInChildren<BoxCollider>(true)) {
        for (const Vector3 corner : touched->GetComponent<ui::Widget>()->GetWorldCorners()) {
          const Vector3 place = camera->WorldToViewportPoint(corner);
          EXPECT_TRUE(place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1)
              << name << "/" << touched->GetSceneObject().GetName() << " on " << size.x << " x " << size.y;
        }
      }
    }
    // Removes the page at once, so the next one is measured alone under the GUI.
    world_.DestroyNow(page);
  }
}

TEST_F(SampleTest, ReporterShowsTheLog) {
  SceneObject& gui = assets_.Read("sample/Resources/GUI.json");
  world_.Place(gui);
  auto& game = world_.CreateObject("GameManager").AddComponent<Vantorel::GameManager>();
  game.GUIObj = &gui;
  const TestFolder folder;
  const VTPackSystem::BundleAsset asset{ContentKind::Template, "Reporter",
                                        ReadFile("sample/Resources/Reporter.json")};
  // Packs the reporter's template into a bundle of one asset. `BuiltIn` has to be opened on it
  // before the reporter is switched on, because the template comes from there.
  WriteFile(folder.path / "program", VTPackSystem::MakeBundle({&asset, 1}));
  launcher::BuiltIn::Open(folder.path / "program");
  const LogCapture quiet;
  device::LogManager::EnableReporter(true);
  // Stops the test here, since the lines below use the reporter.
  ASSERT_TRUE(game.reporter);
  Log::Warning("look here");
  // The reporter's text is read after a frame of one second, which gives it time to take up the
  // warning.
  world_.Frame(1);
  EXPECT_THAT(game.reporter->GetComponentInChildren<ui::Label>()->GetText(),
              testing::EndsWith("\nwarning: look here"));
  device::LogManager::EnableReporter(false);
  EXPECT_FALSE(game.reporter->IsActiveInHierarchy());
  // Whoever holds a phone has a button.
  device::LogManager::EnableDebugLog(LogLevel::Warning);
  auto& screen = world_.CreateObject("Screen").AddComponent<interface::UILauncher>();
  // The reporter is hidden at this point, so the first press shows it and the second hides it
  // again.
  for (const bool shown : {true, false}) {
    screen.OnLog();
    EXPECT_EQ(game.reporter->IsActiveInHierarchy(), shown);
  }
}

TEST_F(SampleTest, TablesKeepAllEntriesInJson) {
  LuaState lua;
  lua.DoString(ReadFile("sample/lua/Json.lua"), "=Json");
  // In the first case Lua's length is 1, so an array would lose the entry 1001; in the second,
  // index 0 lies outside the sequence. Both must become objects with text keys. The last is a true
  // sequence and stays an array, with the empty table inside it written as [].
  const std::pair<const char*, const char*> cases[] = {
      {"{[1] = 5, [1001] = 2}", R"("1001":2)"},
      {"{[0] = 7, [1] = 8}", R"("0":7)"},
      {"{4, {}, {5}, 'x'}", R"([4,[],[5],"x"])"},
  };
  for (const auto& [table, json] : cases) {
    const std::string text =
        lua.DoString("return jsonEncode(" + std::string(table) + ")", "=test")[0].ToText();
    // Looks for a part of the text because Lua promises no order for the keys of a table.
    EXPECT_THAT(text, testing::HasSubstr(json)) << table;
  }
}

// Pages would stand in the landscape too.
TEST_F(SampleTest, CamerasOfScenesSayWhatTheyShow) {
  for (const auto& file : std::filesystem::directory_iterator("sample/scenes")) {
    const std::string text = ReadFile(file.path());
    // Moving `at` one past the start of a match makes the next search find the following one
    // instead of the same again.
    const auto count = [&](const std::string& word) {
      int32_t found = 0;
      for (size_t at = 0; (at = text.find(word, at)) != text.npos; ++at) ++found;
      return found;
    };
    // Compares totals per file: two cameras with one mask give 2 and 1 and fail. The search is for
    // plain text, so the scenes must keep the single space after "type".
    EXPECT_EQ(count("\"type\": \"Engine.Camera\""), count("\"cullingMask\"")) << file.path();
  }
}

}  // namespace
}  // namespace engine

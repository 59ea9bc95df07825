/*
 * Pages are fitted to screens with notches and odd shapes, and the sides of their frames are read
 * as fractions of the panel. The insets come from what the device answers, else from the safe area
 * of the screen, else from a table with a row for the model. The fixture supplies all three: a
 * false device, a screen of 2400 by 1080 and a loader for the table. UIAutoFit keeps state that is
 * shared by all pages, so it is reset before and after each test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "VTPackSystem/ConfigLoader.h"
#include "VTPackSystem/LuaManager.h"
#include "VTPackSystem/Types.h"
#include "engine/Device.h"
#include "engine/base/Log.h"
#include "interface/Types.h"
#include "interface/toolkit/UIAutoFit.h"
#include "launcher/identity/AppData.h"
#include "tests/engine/ui/Page.h"

namespace interface {
namespace {

using engine::ui::Area;

class Phone final : public engine::Device {
 public:
  std::string GetPlatform() const override { return "Android"; }
  std::string GetUniqueID() const override { return "1"; }
  std::string GetLanguage() const override { return "English"; }
  // Two rows of the table below match this name, which lets the test see that the first one wins.
  std::string GetModel() const override { return "Acme P40 Pro"; }
  std::string GetOperatingSystem() const override { return ""; }
  int32_t GetProcessorCount() const override { return 8; }
  engine::Reachability GetReachability() const override { return engine::Reachability::None; }
  bool IsDebugBuild() const override { return false; }
  void OpenUrl(const std::string&) override {}
};

class FittingTest : public testing::Test, protected engine::ui::Page {
 protected:
  Phone phone;
  // Declared after phone, which it refers to, and therefore gone before it.
  engine::ServiceStandIn<engine::Device> withPhone{phone};
  FittingTest() {
    VTPackSystem::RegisterTypes();
    RegisterTypes();
    // Clears what an earlier test may have left in the shared state, before any page is made.
    UIAutoFit::Reset();
    screen = {.width = 2400, .height = 1080, .safeArea = {0, 0, 2400, 1080}};
    engine::SceneObject& managers = world.CreateObject("GameManager");
    managers.AddComponent<VTPackSystem::LuaManager>();
    managers.AddComponent<VTPackSystem::ConfigLoader>();
  }
  ~FittingTest() override {
    VTPackSystem::ConfigLoader::Clear();
    // The source of the insets is a global function. Tests put lambdas there that may refer to
    // their own locals, so it must not outlive them.
    UIAutoFit::GetScreenSafeArea = &UIAutoFit::ReadScreen;
    UIAutoFit::Reset();
  }
  void Configure(std::string_view table) {
    // The loader expects scrambled text, so the plain table is scrambled first.
    const engine::TextAsset text("table", VTPackSystem::ConfigHolder::Scramble(table));
    VTPackSystem::ConfigHolder holder;
    holder.fileInfos.push_back(
        {"uiFrameFit", VTPackSystem::ConfigFileType::Csv, const_cast<engine::TextAsset*>(&text)});
    // Text and holder end with this call, so the loader has to be done with them when it returns.
    VTPackSystem::ConfigLoader::Load(holder);
  }
  // A page whose frame is held at its panel.
  UIAutoFit& MakePage() {
    engine::SceneObject& page = world.CreateObject("page", &top.GetTransform());
    page.AddComponent<engine::ui::Panel>();
    Area& frame = world.CreateObject("Frame", &page.GetTransform()).AddComponent<Area>();
    frame.SetAnchor(&page.GetTransform(), 0, 0, 0, 0);
    return page.AddComponent<UIAutoFit>();
  }
  // In the order left, right, top, bottom. An untouched frame gives 0, 1, 1, 0.
  static std::vector<float> Sides(const UIAutoFit& page) {
    const auto& frame = *page.GetTransform().Find("Frame")->GetComponent<Area>();
    return {frame.GetLeftAnchor().relative, frame.GetRightAnchor().relative, frame.GetTopAnchor().relative,
            frame.GetBottomAnchor().relative};
  }
  // The expected fractions are rounded to four places, such as 80 / 2400 = 0.0333.
  static auto AreNear(std::vector<float> sides) {
    return testing::Pointwise(testing::FloatNear(1e-4f), sides);
  }
};

TEST_F(FittingTest, WidensTheDesignOnWideScreensOnly) {
  screen.safeArea = {0, 0, 2340, 1080};
  root.GetSceneObject().AddComponent<UIAutoFit>();
  // A height of 720 at the shape of the safe area: 720 * 2340 / 1080 = 1560.
  EXPECT_EQ(root.manualWidth, 1560);
  screen.safeArea = {0, 0, 1024, 768};
  root.manualWidth = 1280;
  root.GetSceneObject().AddComponent<UIAutoFit>();
  // The same sum gives 720 * 1024 / 768 = 960, and the design never gets narrower than 1280 here.
  EXPECT_EQ(root.manualWidth, 1280);
}

TEST_F(FittingTest, TakesTheInsetsOfTheDevice) {
  UIAutoFit::GetScreenSafeArea = [] { return R"({"left": 80, "right": 0, "top": 0, "bottom": 27})"; };
  UIAutoFit& page = MakePage();
  page.FitFrame();
  // The second call must not add the insets again.
  page.FitFrame();
  // The larger inset of left and right, 80 of 2400, is taken on both sides, so the page stays in
  // the middle. Below, 27 / 1080 = 0.025, and the top isn't matched to it.
  EXPECT_THAT(Sides(page), AreNear({0.0333f, 1 - 0.0333f, 1, 0.025f}));
}

TEST_F(FittingTest, TheSafeAreaIsWhatTheDeviceAnswers) {
  const engine::LogCapture log;
  // The answer gives distances from the edges, the result a corner and a size: 2400 - 80 - 10 =
  // 2310 and 1080 - 5 - 27 = 1048. Broken text, insets wider than the screen and negative ones all
  // give the full screen.
  const struct {
    const char* answer;
    engine::Rect safe;
  } cases[] = {
      {R"({"left": 80, "right": 10, "top": 5, "bottom": 27})", {80, 27, 2310, 1048}},
      {"", {0, 0, 2400, 1080}},
      {"{", {0, 0, 2400, 1080}},
      {R"({"left": 2000, "right": 2000})", {0, 0, 2400, 1080}},
      {R"({"left": -9})", {0, 0, 2400, 1080}},
  };
  for (const auto& one : cases) {
    UIAutoFit::GetScreenSafeArea = [&] { return std::string(one.answer); };
    EXPECT_EQ(UIAutoFit::FindSafeArea({2400, 1080}), one.safe) << one.answer;
  }
}

TEST_F(FittingTest, APageFittedWhileHiddenIsFittedOnce) {
  screen.safeArea = {80, 27, 2320, 1053};
  UIAutoFit& page = MakePage();
  page.GetSceneObject().SetActive(false);
  page.GetSceneObject().AddComponent<engine::ui::SafeArea>();
  page.FitFrame();
  page.GetSceneObject().SetActive(true);
  // The right side stays at 1, where UIAutoFit would have repeated the left inset. So SafeArea
  // alone has done the fitting, and the earlier call to FitFrame added nothing.
  EXPECT_THAT(Sides(page), AreNear({0.0333f, 1, 1, 0.025f}));
}

TEST_F(FittingTest, ElseThoseOfTheScreenAndOnlyOnce) {
  screen.safeArea = {80, 27, 2320, 1053};
  UIAutoFit& page = MakePage();
  page.FitFrame();
  EXPECT_THAT(Sides(page), AreNear({0.0333f, 1 - 0.0333f, 1, 0.025f}));
  UIAutoFit& other = MakePage();
  other.GetSceneObject().AddComponent<engine::ui::SafeArea>();
  // Taken after SafeArea has done its work, so that any change comes from FitFrame.
  const auto sides = Sides(other);
  other.FitFrame();
  EXPECT_EQ(Sides(other), sides) << "another has done it";
}

TEST_F(FittingTest, ElseTheFirstRowThatMatchesTheModel) {
  const engine::LogCapture log;
  UIAutoFit::GetScreenSafeArea = []() -> std::string { throw std::runtime_error("no such class"); };
  // The first pattern isn't a valid expression and has to be passed over. The next two both match
  // the model.
  Configure(
      "matchRegex,fitMode,minAspectRatio,leftOffset,rightOffset,topOffset,bottomOffset\n"
      "P40(,0,0,0.9,0,0,0\n"
      "P40,2,2,24,0,30,0\n"
      "Acme,0,0,0.5,0,0,0\n");
  UIAutoFit& page = MakePage();
  page.FitFrame();
  EXPECT_TRUE(log.Contains("no such class"));
  // Left is 24 / 2400 = 0.01. The offset at the top is divided by the width as well and reaches
  // outwards: 1 + 30 / 2400 = 1.0125.
  EXPECT_THAT(Sides(page), AreNear({0.01f, 1, 1.0125f, 0}));
  // The row is for longer screens.
  screen.width = 1920;
  UIAutoFit& other = MakePage();
  other.FitFrame();
  // 1920 / 1080 is about 1.78 and below the 2 in the row. The search ends at the first match all
  // the same and doesn't go on to the last row, which asks for no least shape.
  EXPECT_THAT(Sides(other), AreNear({0, 1, 1, 0}));
}

TEST_F(FittingTest, TurnsTheScreenAsTheBuildWants) {
  auto& fit = root.GetSceneObject().AddComponent<UIAutoFit>();
  launcher::AppData::appDataInfo.orientation = "Portrait";
  fit.SetOrientation();
  EXPECT_EQ(screen.orientation, engine::ScreenOrientation::Portrait);
  EXPECT_FALSE(screen.autorotateToLandscapeLeft);
  launcher::AppData::appDataInfo.orientation = "Landscape";
  fit.SetOrientation();
  EXPECT_EQ(screen.orientation, engine::ScreenOrientation::LandscapeLeft);
  EXPECT_FALSE(screen.autorotateToPortrait);
  EXPECT_EQ(root.manualWidth, 1280);
  // The settings of the build are global, so later tests get the defaults back.
  launcher::AppData::appDataInfo = {};
}

}  // namespace
}  // namespace interface

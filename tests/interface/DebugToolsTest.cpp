/*
 * Small tools for developers are run in a bare world, and their labels, copies or movements are
 * compared with fixed results. The fixture registers the component types, and Run then advances
 * the world by a number of frames at a chosen rate, so that frames divided by rate gives the
 * seconds that pass. Tools that write text share their object with a label or make one of their
 * own, and the tests read it back from there. The log tools are fed through the global log, so
 * what is logged before they start matters too.
 */
#include <gmock/gmock.h>

#include "interface/debug/CalcFPS.h"
#include "interface/debug/LogViewer.h"
#include "interface/debug/ProfilerManager.h"
#include "interface/debug/ScreenDebug.h"
#include "interface/debug/TestScenes.h"
#include "launcher/identity/Const.h"
#include "tests/engine/ui/Page.h"

namespace interface {
namespace {

using namespace std::string_literals;

class DebugToolsTest : public testing::Test, protected engine::ui::Page {
 protected:
  DebugToolsTest() {
    engine::Registry::Add<CalcFPS>();
    engine::Registry::Add<ProfilerManager>();
    engine::Registry::Add<ScreenDebug>();
    engine::Registry::Add<LogViewer>();
    engine::Registry::Add<FXPlay::Button>();
    engine::Registry::Add<DebugScript::FreeController>();
  }
  // Advances the world alone. Input that was reported needs its own BeginFrame, as in the test of
  // the flier.
  void Run(int frames, double rate) {
    for (int i = 0; i < frames; ++i) world.Frame(1 / rate);
  }
};

TEST_F(DebugToolsTest, FrameRateIsShownNowAndThen) {
  auto& object = world.CreateObject("fps", &top.GetTransform());
  auto& label = object.AddComponent<engine::ui::Label>();
  object.AddComponent<CalcFPS>();
  Run(20, 32);
  EXPECT_EQ(label.GetText(), "32");
  Run(140, 140);
  // 140 frames in one second are shown as 100.
  EXPECT_EQ(label.GetText(), "100");
  launcher::Const::DebugPerformance = true;
  Run(64, 32);
  // With the switch on, the label is renewed less often: two seconds at the lower rate leave the
  // old number, and four more replace it.
  EXPECT_EQ(label.GetText(), "100");
  Run(128, 32);
  EXPECT_NE(label.GetText(), "100");
  // The switch is global and would slow the label in later tests.
  launcher::Const::DebugPerformance = false;
}

TEST_F(DebugToolsTest, MemoryStandsBesideItsTitles) {
  auto& object = world.CreateObject("memory", &top.GetTransform());
  auto& titles = object.AddComponent<engine::ui::Label>();
  object.AddComponent<ProfilerManager>();
  Run(1, 32);
  const auto* const values = object.GetTransform().Find("Values");
  ASSERT_TRUE(values);
  const std::string text = values->GetSceneObject().GetComponent<engine::ui::Label>()->GetText();
  // Titles and values are two labels side by side, so they need the same number of line breaks for
  // their rows to meet.
  EXPECT_EQ(std::ranges::count(text, '\n'), std::ranges::count(titles.GetText(), '\n'));
  EXPECT_THAT(text, testing::EndsWith(" MB"));
  for (const char* row : {"Supported:", "Enabled:", "Enable Binary Log:", "Area Count:", "Max Used Memory:"})
    EXPECT_THAT(titles.GetText(), testing::HasSubstr(row));
  // The break at the start leaves the first row without a value.
  EXPECT_THAT(text, testing::StartsWith("\nFalse\nFalse\nFalse\n0\n"));
}

TEST_F(DebugToolsTest, MemoryIsShownWithoutALabelOfItsOwn) {
  top.AddComponent<engine::ui::Root>();
  world.CreateObject("memory").AddComponent<ProfilerManager>();
  Run(1, 32);
  // No other label exists yet, so there is no font to show text with, and nothing is built.
  EXPECT_FALSE(top.GetTransform().Find("Profiler"));
  auto& other = world.CreateObject("other", &top.GetTransform()).AddComponent<engine::ui::Label>();
  engine::Font font;
  other.SetFont(&font);
  // One second, in which the tool finds the new label and builds its own below the root.
  Run(32, 32);
  const auto* const values = top.GetTransform().Find("Profiler/Values");
  ASSERT_TRUE(values);
  EXPECT_THAT(values->GetSceneObject().GetComponent<engine::ui::Label>()->GetText(),
              testing::EndsWith(" MB"));
}

TEST_F(DebugToolsTest, LatestLinesOfTheLogAreShown) {
  const engine::LogCapture quiet;
  auto& object = world.CreateObject("log", &top.GetTransform());
  auto& label = object.AddComponent<engine::ui::Label>();
  object.AddComponent<LogViewer>().lines = 2;
  for (const std::string& line : {"first"s, "[b]second"s, std::string(159, 'x') + "€"})
    engine::Log::Info("{0}", line);
  // A single frame of half a second is enough for the label to be renewed.
  Run(1, 2);
  EXPECT_EQ(label.GetText(), "[b]second\n" + std::string(159, 'x'));
  // The text in brackets comes out as it was logged and isn't taken for markup.
  EXPECT_EQ(label.GetShownText(), label.GetText());
  engine::Log::Warning("third");
  Run(1, 2);
  EXPECT_THAT(label.GetText(), testing::EndsWith("\nwarning: third"));
}

// They come with scenes, though nothing reads them.
TEST_F(DebugToolsTest, KnowTheFieldsOfScenes) {
  const auto knows = [](const engine::Type& type, const char* name) {
    return std::ranges::any_of(type.GetFields(), [&](const auto& field) { return field.name == name; });
  };
  // The fixture doesn't register this type, so it is added before its fields are asked for.
  engine::Registry::Add<EffectTest>();
  EXPECT_TRUE(knows(engine::TypeOf<ScreenDebug>(), "showWarning"));
  EXPECT_TRUE(knows(engine::TypeOf<EffectTest>(), "test"));
}

TEST_F(DebugToolsTest, ErrorsAreShownFromItsStartOn) {
  const engine::LogCapture quiet;
  engine::Log::Error("earlier");
  auto& object = world.CreateObject("errors", &top.GetTransform());
  auto& label = object.AddComponent<engine::ui::Label>();
  object.AddComponent<ScreenDebug>();
  Run(1, 32);
  engine::Log::Warning("warning");
  engine::Log::Error("[b]first");
  engine::Log::Error("second");
  Run(1, 32);
  // Neither the error from before the start nor the warning is there.
  EXPECT_EQ(label.GetText(), "[b]first\nsecond\n");
  EXPECT_EQ(label.GetShownText(), label.GetText());
  for (int i = 0; i < 1000; ++i) engine::Log::Error("storm");
  Run(1, 32);
  // A flood of errors must not let the label grow without end: of a thousand, 20 lines stay.
  EXPECT_EQ(std::ranges::count(label.GetText(), '\n'), 20);
}

TEST_F(DebugToolsTest, ClickReplacesTheEffectsOfAllButtons) {
  auto& effect = world.CreateBlank("Fire");
  std::vector<FXPlay::Button*> buttons;
  for (int i = 0; i < 2; ++i) {
    buttons.push_back(&world.CreateObject("button").AddComponent<FXPlay::Button>());
    // The empty entry is skipped, and the same effect listed twice gives two copies.
    buttons.back()->effectsToPlay = {nullptr, &effect, &effect};
  }
  for (FXPlay::Button* const button : buttons) {
    button->OnMouseClick();
    world.Frame(0.1);
    int shown = 0;
    for (auto* const transform : world.FindComponents<engine::Transform>())
      shown += transform->GetSceneObject().GetName().starts_with("Fire");
    // If the second click left the copies of the first button alive, there would be 4 in the
    // second round.
    EXPECT_EQ(shown, 2);
  }
}

TEST_F(DebugToolsTest, FlierSinksAndFollowsTheKeys) {
  auto& object = world.CreateObject("flier");
  object.AddComponent<engine::CharacterController>();
  auto& flier = object.AddComponent<DebugScript::FreeController>();
  const auto getPlace = [&] { return object.GetTransform().GetPosition(); };
  Run(8, 8);
  // Eight frames at 8 a second are one second, in which it sinks 10 units.
  EXPECT_FLOAT_EQ(getPlace().y, -10);
  flier.disableGravity = true;
  input.ReportKey(engine::Key::D, true);
  input.ReportKey(engine::Key::S, true);
  // Makes the reported keys count, since Run doesn't begin a frame of the input.
  input.BeginFrame();
  Run(8, 8);
  // Both axes get the full 10 units. A direction brought to length 1 would give about 7.07 on
  // each.
  EXPECT_FLOAT_EQ(getPlace().x, 10);
  EXPECT_FLOAT_EQ(getPlace().y, -10);
  EXPECT_FLOAT_EQ(getPlace().z, -10);
}

}  // namespace
}  // namespace interface

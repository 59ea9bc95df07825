#include <gmock/gmock.h>

#include "interface/debug/CalcFPS.h"
#include "interface/debug/TestScenes.h"
#include "launcher/identity/Const.h"
#include "tests/engine/ui/Page.h"

namespace {

class DebugToolsTest : public testing::Test, protected engine::ui::Page {
 protected:
  DebugToolsTest() {
    engine::Registry::Add<CalcFPS>();
    engine::Registry::Add<FXPlay::Button>();
    engine::Registry::Add<DebugScript::FreeController>();
  }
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
  EXPECT_EQ(label.GetText(), "100");
  Const::DebugPerformance = true;
  Run(64, 32);
  EXPECT_EQ(label.GetText(), "100");
  Run(128, 32);
  EXPECT_NE(label.GetText(), "100");
  Const::DebugPerformance = false;
}

TEST_F(DebugToolsTest, ClickReplacesTheEffectsOfAllButtons) {
  auto& effect = world.CreateBlank("Fire");
  std::vector<FXPlay::Button*> buttons;
  for (int i = 0; i < 2; ++i) {
    buttons.push_back(&world.CreateObject("button").AddComponent<FXPlay::Button>());
    buttons.back()->effectsToPlay = {nullptr, &effect, &effect};
  }
  for (FXPlay::Button* const button : buttons) {
    button->OnMouseClick();
    world.Frame(0.1);
    int shown = 0;
    for (auto* const transform : world.FindComponents<engine::Transform>())
      shown += transform->GetSceneObject().GetName().starts_with("Fire");
    EXPECT_EQ(shown, 2);
  }
}

TEST_F(DebugToolsTest, FlierSinksAndFollowsTheKeys) {
  auto& object = world.CreateObject("flier");
  object.AddComponent<engine::CharacterController>();
  auto& flier = object.AddComponent<DebugScript::FreeController>();
  const auto getPlace = [&] { return object.GetTransform().GetPosition(); };
  Run(8, 8);
  EXPECT_FLOAT_EQ(getPlace().y, -10);
  flier.disableGravity = true;
  input.ReportKey(engine::Key::D, true);
  input.ReportKey(engine::Key::S, true);
  input.BeginFrame();
  Run(8, 8);
  EXPECT_FLOAT_EQ(getPlace().x, 10);
  EXPECT_FLOAT_EQ(getPlace().y, -10);
  EXPECT_FLOAT_EQ(getPlace().z, -10);
}

}  // namespace

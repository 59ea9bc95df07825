#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui/InterfaceSound.h"
#include "engine/ui/input/Button.h"
#include "engine/ui/input/Slider.h"
#include "engine/ui/input/Toggle.h"
#include "interface/Types.h"
#include "interface/widgets/ClickBehaviours.h"
#include "interface/widgets/ResetPanelAlpha.h"
#include "interface/widgets/ToggleButton.h"
#include "interface/widgets/UIAccordion.h"
#include "interface/widgets/UIAnimatedSlider.h"
#include "interface/widgets/UIAnimatedSlides.h"
#include "interface/widgets/UIForwardAllEvents.h"
#include "interface/widgets/UIToggledCollider.h"
#include "script_bridge/slots/LuaFunctionHelper.h"
#include "tests/engine/ui/Page.h"

namespace {

using engine::SceneObject;
using engine::Vector3;
using engine::ui::Hearer;
using testing::ElementsAre;

class WidgetsTest : public testing::Test, protected engine::ui::Page {
 protected:
  WidgetsTest() { interface::RegisterTypes(); }
  SceneObject& Target(std::string name, float x = 0) {
    return MakeTarget(std::move(name), {x, 0}, {100, 100}).GetSceneObject();
  }
};

TEST_F(WidgetsTest, AShadowSinksAfterItsBar) {
  SceneObject& object = Target("bar");
  auto& slider = object.AddComponent<engine::ui::Slider>();
  auto& shadow = Target("shadow").AddComponent<engine::ui::Slider>();
  auto& bar = object.AddComponent<UIAnimatedSlider>();
  bar.shandow = &shadow;
  bar.SetValue(0.5f);
  EXPECT_EQ(shadow.GetValue(), 1);
  for (int i = 0; i < 40; ++i) Step();
  EXPECT_NEAR(shadow.GetValue(), 0.6f, 1e-4);
  for (int i = 0; i < 11; ++i) Step();
  EXPECT_EQ(shadow.GetValue(), 0.5f);
  bar.SetValue(0.8f);
  EXPECT_EQ(slider.GetValue(), 0.8f);
  EXPECT_EQ(shadow.GetValue(), 0.8f);
}

TEST_F(WidgetsTest, SlidesGoOnByOneAndStartAgain) {
  SceneObject& object = world.CreateObject("slides", &panel.GetTransform());
  auto& table = object.AddComponent<engine::ui::Table>();
  for (const char* name : {"a", "b", "c"}) MakeArea(name, {}, {100, 50}, 0, &table);
  auto& tween = object.AddComponent<engine::ui::TweenPosition>();
  tween.SetEnabled(false);
  tween.duration = 0.1f;
  auto& slides = object.AddComponent<UIAnimatedSlides>();
  int32_t ends = 0;
  slides.onFinished = [&](SceneObject*) { ++ends; };
  Step();
  std::vector<float> places;
  for (int i = 0; i < 4; ++i) {
    tween.PlayForward();
    Step(1);
    Step(1);
    places.push_back(object.GetTransform().GetLocalPosition().x);
  }
  EXPECT_THAT(places, ElementsAre(-100, -200, 0, -100));
  EXPECT_EQ(ends, 1);
}

TEST_F(WidgetsTest, AnAccordionShowsWhetherItsPanelIsOpen) {
  SceneObject &header = Target("header"), &open = Target("open", 200), &closed = Target("closed", 400);
  SceneObject& body = world.CreateObject("body", &panel.GetTransform());
  auto& tween = body.AddComponent<engine::ui::TweenPosition>();
  tween.SetEnabled(false);
  auto& accordion = header.AddComponent<UIAccordion>();
  accordion.expand = &open;
  accordion.collapse = &closed;
  accordion.panel = &body;
  Step();
  EXPECT_TRUE(closed.IsActiveSelf() && !open.IsActiveSelf());
  Tap({0, 0});
  EXPECT_TRUE(!closed.IsActiveSelf() && open.IsActiveSelf());
  tween.PlayForward();
  Step(2);
  Step(2);
  Tap({0, 0});
  EXPECT_TRUE(open.IsActiveSelf());
  tween.PlayReverse();
  Step(2);
  Step(2);
  EXPECT_TRUE(closed.IsActiveSelf() && !open.IsActiveSelf());
}

TEST_F(WidgetsTest, OneToggleButtonOfAGroupIsChecked) {
  auto& group = world.CreateObject("group").AddComponent<ToggleButtonGroup>();
  std::vector<std::string> changes;
  std::vector<ToggleButton*> buttons;
  for (int i = 0; i < 2; ++i) {
    auto& button = Target("t" + std::to_string(i), static_cast<float>(i) * 200).AddComponent<ToggleButton>();
    button._group = &group;
    button._checkedColor = {1, 0, 0, 1};
    button.CheckedChanged.Add([&](ToggleButton* changed) {
      changes.push_back(changed->GetSceneObject().GetName() + (changed->GetChecked() ? "+" : "-"));
    });
    buttons.push_back(&button);
  }
  Step();
  Tap({0, 0});
  Tap({200, 0});
  buttons[1]->SetChecked(true);
  EXPECT_THAT(changes, ElementsAre("t0+", "t1+", "t0-"));
  EXPECT_EQ(buttons[1]->GetComponent<engine::ui::Widget>()->GetColor(), engine::Color(1, 0, 0, 1));
  EXPECT_EQ(buttons[0]->GetComponent<engine::ui::Widget>()->GetColor(), engine::Color());
}

TEST_F(WidgetsTest, AToggleSwitchesColliders) {
  SceneObject& object = Target("toggle");
  auto& toggle = object.AddComponent<engine::ui::Toggle>();
  auto& colliders = object.AddComponent<UIToggledCollider>();
  const auto *on = Target("on", 200).GetComponent<engine::BoxCollider>(),
             *off = Target("off", 400).GetComponent<engine::BoxCollider>();
  colliders.activate = {const_cast<engine::BoxCollider*>(on), nullptr};
  colliders.deactivate = {const_cast<engine::BoxCollider*>(off)};
  Step();
  EXPECT_TRUE(!on->IsEnabled() && off->IsEnabled());
  toggle.SetOn(true);
  EXPECT_TRUE(on->IsEnabled() && !off->IsEnabled());
}

TEST_F(WidgetsTest, EventsAreRepeatedOnTheTargetOnly) {
  SceneObject& from = Target("from");
  SceneObject& to = world.CreateObject("to", &panel.GetTransform());
  to.AddComponent<Hearer>();
  auto& forward = from.AddComponent<UIForwardAllEvents>();
  forward.targetRoot = "top";
  forward.targetName = "panel/to";
  forward.SetEnabled(false);
  forward.SetEnabled(true);
  Hearer::Taken();
  Tap({0, 0});
  EXPECT_THAT(Hearer::Taken(),
              ElementsAre("from.press", "to.press", "from.release", "to.release", "from.click", "to.click"));
  // Two that point at each other come to an end.
  to.AddComponent<UIForwardAllEvents>().target = &from;
  Tap({0, 0});
  EXPECT_EQ(Hearer::Taken().size(), 12);
  forward.target = &from;
  Tap({0, 0});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("from.press", "from.release", "from.click"));
}

TEST_F(WidgetsTest, ClicksOpenRulesAndSound) {
  std::vector<std::string> heard;
  LuaFunctionHelper::OpenRuleUI = [&](const std::string& rule) { heard.push_back(rule); };
  engine::ui::InterfaceSound::play = [&](const std::string& clip, float volume, float) {
    heard.push_back(clip + engine::ToText(volume));
  };
  engine::ui::InterfaceSound::volume = 0.5f;
  SceneObject& object = Target("a");
  auto& rules = object.AddComponent<LoadRuleUIOnClick>();
  object.AddComponent<UIPlaySoundEx>().audioClip.eventName = "event:/click";
  Tap({0, 0});
  EXPECT_TRUE(heard.empty());
  rules.ruleID = "7";
  object.AddComponent<engine::ui::Button>();
  Tap({0, 0});
  EXPECT_THAT(heard, ElementsAre("7", "event:/click0.5"));
  LuaFunctionHelper::OpenRuleUI = {};
  engine::ui::InterfaceSound::play = {};
  engine::ui::InterfaceSound::volume = 1;
}

TEST_F(WidgetsTest, APanelIsOpaqueAgainWhenItIsShown) {
  panel.GetSceneObject().AddComponent<ResetPanelAlpha>();
  panel.SetAlpha(0.2f);
  Step();
  EXPECT_EQ(panel.GetAlpha(), 0.2f);
  panel.GetSceneObject().SetActive(false);
  panel.GetSceneObject().SetActive(true);
  EXPECT_EQ(panel.GetAlpha(), 1);
}

}  // namespace

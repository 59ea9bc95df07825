/*
 * Puts small widgets on a page and checks how they answer to taps, to passing frames and to
 * changes made in code. `Target` makes objects that can be tapped, `Step` lets time pass and `Tap`
 * touches a point of the page. Results are read from slider values, colours, active flags and
 * colliders, or collected by callbacks and by `Hearer`, whose list is emptied each time it is
 * taken. The hook for rules and the flag for loaded sound banks are static, so the tests that set
 * them put them back at their end.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/Instantiate.h"
#include "engine/sound/SoundListener.h"
#include "engine/ui/input/Button.h"
#include "engine/ui/input/ClickSound.h"
#include "engine/ui/input/Slider.h"
#include "engine/ui/input/Toggle.h"
#include "interface/Types.h"
#include "interface/settings/UIGlobalSettings.h"
#include "interface/tweens/UIPlayTweenEx.h"
#include "interface/widgets/ClickBehaviours.h"
#include "interface/widgets/Markers.h"
#include "interface/widgets/ResetPanelAlpha.h"
#include "interface/widgets/ToggleButton.h"
#include "interface/widgets/UIAccordion.h"
#include "interface/widgets/UIAnimatedSlider.h"
#include "interface/widgets/UIAnimatedSlides.h"
#include "interface/widgets/UIForwardAllEvents.h"
#include "interface/widgets/UIToggledCollider.h"
#include "script_slots/LuaFunctionHelper.h"
#include "tests/engine/sound/Tones.h"
#include "tests/engine/ui/Page.h"
#include "view/sound/AudioBankLoader.h"
#include "view/sound/AudioEventListener.h"
#include "view/sound/RoomSounds.h"
#include "view/sound/SoundManager.h"
#include "view/sound/Types.h"

namespace interface {
namespace {

using engine::SceneObject;
using engine::Vector3;
using engine::ui::Hearer;
using testing::ElementsAre;

class WidgetsTest : public testing::Test, protected engine::ui::Page {
 protected:
  WidgetsTest() { RegisterTypes(); }
  // Each target is 100 wide, so targets that stand 200 apart do not overlap and a tap hits just
  // one.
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
  // The bar itself jumps to its value at once, while the shadow has not moved yet.
  EXPECT_EQ(shadow.GetValue(), 1);
  // From 1 to 0.6 in 40 steps is 0.01 a step on average. Ten more cover the remaining 0.1, and the
  // eleventh shows that the shadow stops at the bar and does not pass it.
  for (int i = 0; i < 40; ++i) Step();
  EXPECT_NEAR(shadow.GetValue(), 0.6f, 1e-4);
  for (int i = 0; i < 11; ++i) Step();
  EXPECT_EQ(shadow.GetValue(), 0.5f);
  // Upwards there is nothing to trail: the shadow goes along at once.
  bar.SetValue(0.8f);
  EXPECT_EQ(slider.GetValue(), 0.8f);
  EXPECT_EQ(shadow.GetValue(), 0.8f);
}

TEST_F(WidgetsTest, AnAnimatedBarKeepsAValueFromBeforeItIsShown) {
  SceneObject& object = Target("bar");
  // Hidden before the widget is added, so the value is set before the widget has started. Starting
  // must not overwrite it.
  object.SetActive(false);
  const auto& slider = object.AddComponent<engine::ui::Slider>();
  object.AddComponent<UIAnimatedSlider>().SetValue(0.25f);
  object.SetActive(true);
  EXPECT_EQ(slider.GetValue(), 0.25f);
}

TEST_F(WidgetsTest, SlidesGoOnByOneAndStartAgain) {
  SceneObject& object = world.CreateObject("slides", &panel.GetTransform());
  auto& table = object.AddComponent<engine::ui::Table>();
  for (const char* name : {"a", "b", "c"}) MakeArea(name, {}, {100, 50}, 0, &table);
  auto& tween = object.AddComponent<engine::ui::TweenPosition>();
  // Keeps the tween from running by itself before the slides are laid out.
  tween.SetEnabled(false);
  tween.duration = 0.1f;
  auto& slides = object.AddComponent<UIAnimatedSlides>();
  int32_t ends = 0;
  slides.onFinished = [&](SceneObject*) { ++ends; };
  Step();
  std::vector<float> places;
  // Each slide is 100 wide, so each round moves the row by -100. The third round finds no fourth
  // slide and goes back to 0, and only that counts as an end.
  for (int i = 0; i < 4; ++i) {
    tween.PlayForward();
    // A step of 1 second is far longer than the tween's 0.1, so each round is over before its
    // place is noted.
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
  // Opening shows at the tap, before the panel has moved.
  Tap({0, 0});
  EXPECT_TRUE(!closed.IsActiveSelf() && open.IsActiveSelf());
  tween.PlayForward();
  Step(2);
  Step(2);
  // Closing is different: the tap alone leaves the open mark, and it changes only when the panel's
  // tween has run back to its start.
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
    // Notes each change as the button's name with + for checked and - for unchecked.
    button.CheckedChanged.Add([&](ToggleButton* changed) {
      changes.push_back(changed->GetSceneObject().GetName() + (changed->GetChecked() ? "+" : "-"));
    });
    buttons.push_back(&button);
  }
  Step();
  Tap({0, 0});
  Tap({200, 0});
  buttons[1]->SetChecked(true);
  // The newly checked button reports before the old one is unchecked. Checking t1 once more
  // changes nothing and adds no entry.
  EXPECT_THAT(changes, ElementsAre("t0+", "t1+", "t0-"));
  EXPECT_EQ(buttons[1]->GetComponent<engine::ui::Widget>()->GetColor(), engine::Color(1, 0, 0, 1));
  EXPECT_EQ(buttons[0]->GetComponent<engine::ui::Widget>()->GetColor(), engine::Color());
}

TEST_F(WidgetsTest, AToggleButtonGoesBackToTheColourThatAScriptGaveIt) {
  auto& button = Target("toggle").AddComponent<ToggleButton>();
  auto& widget = *button.GetComponent<engine::ui::Widget>();
  button._checkedColor = {1, 0, 0, 1};
  Step();
  // Set after the button has started, so a colour remembered at the start would be the wrong one
  // to go back to.
  widget.SetColor({0, 0, 1, 1});
  button.SetChecked(true);
  EXPECT_EQ(widget.GetColor(), button._checkedColor);
  // Copied while the original is red. The copy comes up unchecked and must be blue, so the
  // remembered colour has to travel with it.
  const SceneObject& copy = engine::Instantiate(button.GetSceneObject(), &panel.GetTransform());
  Step();
  EXPECT_EQ(copy.GetComponent<engine::ui::Widget>()->GetColor(), engine::Color(0, 0, 1, 1)) << "unchecked";
  button.SetChecked(false);
  EXPECT_EQ(widget.GetColor(), engine::Color(0, 0, 1, 1));
}

TEST_F(WidgetsTest, AToggleSwitchesColliders) {
  SceneObject& object = Target("toggle");
  auto& toggle = object.AddComponent<engine::ui::Toggle>();
  auto& colliders = object.AddComponent<UIToggledCollider>();
  const auto *on = Target("on", 200).GetComponent<engine::BoxCollider>(),
             *off = Target("off", 400).GetComponent<engine::BoxCollider>();
  // A list may hold a null entry, which is passed over.
  colliders.activate = {const_cast<engine::BoxCollider*>(on), nullptr};
  colliders.deactivate = {const_cast<engine::BoxCollider*>(off)};
  Step();
  // The toggle starts off, and the colliders follow that without any change being made.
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
  // The root and the name were given after the component was added; switching it off and on makes
  // it look for its target again.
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
  // A target that is the object itself gets nothing repeated, or each event would be heard twice.
  forward.target = &from;
  Tap({0, 0});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("from.press", "from.release", "from.click"));
}

TEST_F(WidgetsTest, WhatIsShownPlaysTheTargetsTweensToo) {
  SceneObject& target = Target("to");
  auto& tween = target.AddComponent<engine::ui::TweenPosition>();
  tween.duration = 0.1f;
  target.AddComponent<UIPlayTweenEx>();
  // Lets the target's own first run of the tween finish, so that what plays later was started by
  // `from`.
  for (int i = 0; i < 10; ++i) Step();
  EXPECT_FALSE(tween.IsEnabled());
  SceneObject& from = Target("from", 200);
  auto& forward = from.AddComponent<UIForwardAllEvents>();
  forward.target = &target;
  // Hiding the object must not start the tween; showing it again does.
  from.SetActive(false);
  EXPECT_FALSE(tween.IsEnabled());
  from.SetActive(true);
  EXPECT_TRUE(tween.IsEnabled());
}

TEST_F(WidgetsTest, ClicksOpenRules) {
  std::vector<std::string> opened;
  script_slots::LuaFunctionHelper::OpenRuleUI = [&](const std::string& rule) { opened.push_back(rule); };
  auto& rules = Target("a").AddComponent<LoadRuleUIOnClick>();
  // No rule is set yet, so this tap opens nothing, and "7" is the only entry in the end.
  Tap({0, 0});
  rules.ruleID = "7";
  Tap({0, 0});
  EXPECT_THAT(opened, ElementsAre("7"));
  // The hook refers to the local `opened`, so it is emptied before that goes away.
  script_slots::LuaFunctionHelper::OpenRuleUI = {};
}

// Each kind of object has its sound, and whoever brings its own keeps that.
TEST_F(WidgetsTest, ClicksAreHeard) {
  engine::RegisterSoundTypes();
  battle::RegisterSoundTypes();
  engine::SoundInMemory sound;
  sound.system.LoadBank("Main.strings", engine::MakeBankBytes("[]", {}, R"([{"bank": "Main",
      "events": ["event:/tab", "event:/button", "event:/toggle", "event:/own"]}])"),
                        false);
  sound.system.LoadBank("Main",
                        engine::MakeBankBytes(R"([
      {"path": "event:/tab", "sounds": ["tone"]}, {"path": "event:/button", "sounds": ["tone"]},
      {"path": "event:/toggle", "sounds": ["tone"]}, {"path": "event:/own", "sounds": ["tone"]}])",
                                              {{"tone", engine::MakeTone(0.5)}}),
                        false);
  // The banks were loaded by hand above, so the flag is set by hand too.
  battle::AudioBankLoader::banksLoaded = true;
  world.CreateObject("sounds").AddComponent<battle::SoundManager>();
  const auto& ear = world.CreateObject("ear").AddComponent<battle::AudioEventListener>();
  auto& sounds = world.CreateObject("settings").AddComponent<UIGlobalSettings>().soundOptions;
  sounds.clickTab.eventName = "tab";
  sounds.clickButton.eventName = "button";
  sounds.clickToggle.eventName = "toggle";
  SceneObject& object = Target("a");
  // Taps the object and returns the names of all events then playing, joined. It stops them
  // afterwards, so that the next tap is heard alone.
  const auto heard = [&] {
    Tap({0, 0});
    std::string names;
    for (const auto& instance : ear.audio()->GetInstances()) names += instance->clip.eventName;
    ear.audio()->StopAllInstance(true);
    return names;
  };
  EXPECT_EQ(heard(), "");
  // The components pile up on one object from here on, so each expectation tells which of them
  // wins over those added before.
  object.AddComponent<engine::ui::Button>();
  EXPECT_EQ(heard(), "button");
  object.AddComponent<engine::ui::Toggle>();
  EXPECT_EQ(heard(), "toggle");
  // An explicit button sound wins over the toggle, although the object still is one.
  object.AddComponent<battle::ButtonSound>();
  EXPECT_EQ(heard(), "button");
  object.AddComponent<Tab>();
  EXPECT_EQ(heard(), "tab");
  object.AddComponent<UIPlaySoundEx>().audioClip.eventName = "own";
  EXPECT_EQ(heard(), "own");
  // With its own sound gone, the object falls back to the strongest kind that is left.
  world.Destroy(*object.GetComponent<UIPlaySoundEx>());
  EXPECT_EQ(heard(), "tab");
  object.AddComponent<engine::ui::ClickSound>();
  EXPECT_EQ(heard(), "") << "the toolkit's own plays clips, and has none";
  battle::AudioBankLoader::banksLoaded = false;
}

TEST_F(WidgetsTest, APanelIsOpaqueAgainWhenItIsShown) {
  panel.GetSceneObject().AddComponent<ResetPanelAlpha>();
  panel.SetAlpha(0.2f);
  Step();
  // Frames that pass while the panel is shown leave its alpha alone; only hiding and showing it
  // brings back 1.
  EXPECT_EQ(panel.GetAlpha(), 0.2f);
  panel.GetSceneObject().SetActive(false);
  panel.GetSceneObject().SetActive(true);
  EXPECT_EQ(panel.GetAlpha(), 1);
}

}  // namespace
}  // namespace interface

/*
 * Tweens described by plain fields are played on one object, and its place, size or alpha is read
 * between steps of 0.1 seconds. Add fills the fields while the component is being made, Show hides
 * and shows the object to play them again, and Steps lets time pass. Many sets also switch off the
 * input of the page while they play. HasInput reads this from the event mask of the page's camera,
 * which the GameManager clears and restores. Much of the code checks that the input returns
 * however a set ends: finished, hidden, closed, replaced or with nothing to play.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/Messenger.h"
#include "engine/ui/tween/Tweens.h"
#include "interface/Types.h"
#include "interface/tweens/UIPlayTweenEx.h"
#include "interface/tweens/UITweenerEx.h"
#include "interface/tweens/UITweenerSequence.h"
#include "launcher/GameManager.h"
#include "tests/engine/ui/Page.h"

namespace interface {
namespace {

using engine::SceneObject;
using engine::Vector3;

class DeclaredTweensTest : public testing::Test, protected engine::ui::Page {
 protected:
  DeclaredTweensTest() {
    RegisterTypes();
    engine::Registry::Add<Vantorel::GameManager>();
    object.GetTransform().SetLocalPosition({100, 0, 0});
    // Only its switch for the input is needed, not the game.
    auto& manager = world.CreateBlank("manager").AddComponent<Vantorel::GameManager>();
    // Comes before InitGui, which is to meet an object of this name.
    top.SetName("GUI");
    manager.InitGui();
    Vantorel::GameManager::Instance = &manager;
  }
  template <class T>
  T& Add(const std::function<void(T&)>& prepare) {
    // The fields must be filled within AddComponent, because a set on an active object acts at
    // once. In the first test X() is already 80 right after Add.
    return static_cast<T&>(object.AddComponent(
        engine::TypeOf<T>(), [&](engine::Component& component) { prepare(static_cast<T&>(component)); }));
  }
  bool HasInput() const { return camera.eventMask.bits != 0; }
  float X() const { return object.GetTransform().GetLocalPosition().x; }
  // Switching the object off ends what plays, and switching it on begins again from the start.
  void Show() {
    object.SetActive(false);
    object.SetActive(true);
  }
  void Steps(int count) {
    for (int i = 0; i < count; ++i) Step(0.1);
  }
  SceneObject& object = MakeArea("object", {}, {100, 100}).GetSceneObject();
};

TEST_F(DeclaredTweensTest, ARelativeMoveEndsWhereTheObjectWasLaidOut) {
  Add<UITweenerEx>([](auto& tween) {
    tween.position = {.enable = true, .relative = true, .x = "20", .y = "", .duration = 0.2f};
    tween.rotation = {.enable = true, .y = "90", .duration = 0.2f};
    tween.method = engine::ui::Easing::Linear;
  });
  for (int play = 0; play < 2; ++play) {
    // The move is 20 long and ends at the laid-out 100, so it has to start at 80, and it does so
    // before the first step.
    EXPECT_EQ(X(), 80);
    Steps(3);
    // Half of 20 is done after three steps, though 0.1 of the 0.2 seconds is one step: the first
    // two go by before the move advances.
    EXPECT_NEAR(X(), 90, 0.01);
    Steps(2);
    EXPECT_EQ(X(), 100);
    EXPECT_NEAR(object.GetTransform().GetLocalEulerAngles().y, 90, 0.01);
    Show();
  }
}

TEST_F(DeclaredTweensTest, ADelayedFadeBeginsAtItsStart) {
  Add<UITweenerEx>([](auto& tween) {
    tween.alpha = {.enable = true, .from = 0.25f, .to = 1, .duration = 0.2f, .delay = 0.5f};
  });
  const auto& widget = *object.GetComponent<engine::ui::Widget>();
  // A step without time: the start value has to show from the beginning and not just when the
  // delay is over.
  Step(0);
  EXPECT_EQ(widget.GetAlpha(), 0.25f);
  Steps(4);
  // 0.4 seconds have passed, less than the delay of 0.5.
  EXPECT_EQ(widget.GetAlpha(), 0.25f);
  Steps(5);
  EXPECT_EQ(widget.GetAlpha(), 1);
}

TEST_F(DeclaredTweensTest, InputComesBackHoweverTheSetEnds) {
  auto& tween = Add<UITweenerEx>([](auto& one) {
    one.disableCollidersInTweening = true;
    one.alpha = {.enable = true, .from = 0, .to = 1, .duration = 0.2f};
    one.eventAction = {.enable = true, .eventName = "TestShown"};
    one.size = {.enable = true};  // no size at all
  });
  Steps(2);
  EXPECT_FALSE(HasInput());
  Steps(3);
  EXPECT_TRUE(HasInput());
  // Hidden while it plays.
  Show();
  Steps(2);
  EXPECT_FALSE(HasInput());
  object.SetActive(false);
  // Comes back with the hiding itself, without another step.
  EXPECT_TRUE(HasInput());
  // Nothing to play, or a number that is none.
  tween.alpha.enable = tween.eventAction.enable = tween.size.enable = false;
  object.SetActive(true);
  Steps(2);
  EXPECT_TRUE(HasInput());
  // The text can't be read as a number, so this move has no end to wait for.
  tween.position = {.enable = true, .x = "wide"};
  Show();
  Steps(2);
  EXPECT_TRUE(HasInput());
}

TEST_F(DeclaredTweensTest, InputComesBackWhenAnotherTakesTheTweenOver) {
  const auto fade = [](UITweenerEx& tween) {
    tween.alpha = {.enable = true, .from = 0, .to = 1, .duration = 0.5f};
  };
  // Each of these keeps the fade from reporting its end to the first set, which must notice the
  // loss by itself. The second set comes last, since it stays on the object and would play along
  // in later rounds.
  const std::pair<const char*, std::function<void()>> takers[] = {
      {"a script", [&] { engine::ui::TweenAlpha::Begin(object, 2, 0); }},
      {"a script's callback", [&] { object.GetComponent<engine::ui::TweenAlpha>()->SetOnFinished({}); }},
      {"a second set", [&] { Add<UITweenerEx>(fade); }},
  };
  Add<UITweenerEx>([&](auto& tween) {
    fade(tween);
    tween.disableCollidersInTweening = true;
    // Ends well before the fade, so that just the fade is left when it is taken over.
    tween.size = {.enable = true, .w = "50", .h = "20", .duration = 0.1f};
  });
  for (const auto& [name, take] : takers) {
    Show();
    // After 0.3 seconds the fade of 0.5 is still under way.
    Steps(3);
    EXPECT_FALSE(HasInput()) << name;
    take();
    Steps(2);
    EXPECT_TRUE(HasInput()) << name;
  }
}

// A battle that loads, a script and several sets may all want it off.
TEST_F(DeclaredTweensTest, InputWaitsForAllWhoHoldIt) {
  const auto play = [](float duration) {
    // Takes the duration by value, because the function that is returned outlives this call.
    return [duration](UITweenerEx& tween) {
      tween.disableCollidersInTweening = true;
      tween.alpha = {.enable = true, .from = 0, .to = 1, .duration = duration};
    };
  };
  SceneObject& other = MakeArea("other", {}, {10, 10}).GetSceneObject();
  Add<UITweenerEx>(play(0.2f));
  other.AddComponent(engine::TypeOf<UITweenerEx>(),
                     [&](engine::Component& made) { play(0.6f)(static_cast<UITweenerEx&>(made)); });
  Steps(5);
  // The set of 0.2 seconds is over, but the one of 0.6 still holds the input.
  EXPECT_FALSE(HasInput());
  // Standing still with the game it would hold it for good.
  world.GetTime().scale = 0;
  Steps(1);
  EXPECT_TRUE(HasInput());
  Vantorel::GameManager::Instance->EnableUIEvent(false);
  Show();
  world.GetTime().scale = 1;
  // Long enough for both sets to finish, so what still holds the input is the script.
  Steps(6);
  EXPECT_FALSE(HasInput()) << "what a script switched off it switches on";
  Vantorel::GameManager::Instance->EnableUIEvent(true);
  EXPECT_TRUE(HasInput());
}

TEST_F(DeclaredTweensTest, StepsFollowEachOther) {
  std::vector<std::string> sent;
  SceneObject& other = world.CreateObject("other");
  // Notes the state of other at the moment of the message. The same callback is needed again at
  // the end to remove it, as it refers to locals of this test.
  const core::Callback<> note = [&] { sent.push_back(other.IsActiveSelf() ? "shown" : "hidden"); };
  core::Messenger::AddListener(core::Message<>{"TestStep"}, note);
  Add<UITweenerSequence>([&](auto& sequence) {
    sequence.disableCollidersInTweening = true;
    sequence.tweens.resize(3);
    sequence.tweens[0].position = {.enable = true, .x = "50", .duration = 0.1f};
    sequence.tweens[1].eventAction = {.enable = true, .eventName = "TestStep"};
    sequence.tweens[1].close = {.enable = true, .target = &other};
    sequence.tweens[2].position = {.enable = true, .relative = true, .x = "5", .duration = 0.1f};
  });
  Steps(3);
  EXPECT_EQ(X(), 50);
  EXPECT_TRUE(sent.empty());
  Steps(1);
  // Closing comes before the message within the same step, although the fields were set the other
  // way round.
  EXPECT_THAT(sent, testing::ElementsAre("hidden"));
  // The input stays off across the whole sequence and doesn't flicker between its steps.
  EXPECT_FALSE(HasInput());
  Steps(4);
  // Here a relative move goes on from where the first step left the object, 50 + 5, and not
  // towards its laid-out place.
  EXPECT_EQ(X(), 55);
  EXPECT_TRUE(HasInput());
  core::Messenger::RemoveListener(core::Message<>{"TestStep"}, note);
}

TEST_F(DeclaredTweensTest, ASetThatClosesItsObjectStillTellsIt) {
  int told = 0;
  const core::Callback<> note = [&] { ++told; };
  core::Messenger::AddListener(core::Message<>{"TestClosed"}, note);
  Add<UITweenerEx>([](auto& tween) {
    tween.disableCollidersInTweening = true;
    tween.close.enable = true;
    tween.eventAction = {.enable = true, .eventName = "TestClosed"};
  });
  Steps(2);
  EXPECT_FALSE(object.IsActiveSelf());
  // The message goes out exactly once, even though the set has switched off the object it sits on.
  EXPECT_EQ(told, 1);
  EXPECT_TRUE(HasInput());
  core::Messenger::RemoveListener(core::Message<>{"TestClosed"}, note);
}

TEST_F(DeclaredTweensTest, ASequenceHiddenInItsSecondStepBeginsWithTheFirst) {
  Add<UITweenerSequence>([&](auto& sequence) {
    sequence.tweens.resize(2);
    sequence.tweens[0].scaling = {.enable = true, .x = "2", .duration = 0.3f};
    sequence.tweens[1].position = {.enable = true, .x = "50", .duration = 0.3f};
  });
  Steps(9);
  // Nine steps reach into the second move, which shows in the changed place.
  EXPECT_NE(X(), 100);
  Show();
  Steps(3);
  // The scaling plays first again, and the object is back at its laid-out place instead of halfway
  // to 50.
  EXPECT_EQ(X(), 100);
}

TEST_F(DeclaredTweensTest, TweensReplayAtTheChosenMoment) {
  auto& tween = object.AddComponent<engine::ui::TweenWidth>();
  tween.SetEnabled(false);
  tween.from = 10;
  tween.to = 20;
  tween.duration = 0.2f;
  const auto& widget = *object.GetComponent<engine::ui::Widget>();
  auto& play = Add<UIPlayTweenEx>([](auto& one) { one.direction = UIPlayTweenEx::Direction::Reverse; });
  // The object is laid out 100 wide. 20 shows that the reverse play has put it at the far end of
  // the tween at once.
  EXPECT_EQ(widget.GetWidth(), 20);
  Steps(4);
  EXPECT_EQ(widget.GetWidth(), 10);
  play.startCondition = UIPlayTweenEx::Conditon::OnStart;
  Show();
  Steps(1);
  // The start happens once, so showing the object again plays nothing. Another reverse play would
  // have brought the width back towards 20.
  EXPECT_EQ(widget.GetWidth(), 10);
}

}  // namespace
}  // namespace interface

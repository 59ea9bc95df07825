// Tutorial masks, which darken everything but one widget, and masks that close a page when touched. However
// a mask ends, the game must continue and accept touches.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/fighters/Types.h"
#include "core/DispatcherEx.h"
#include "core/MessengerEvents.h"
#include "engine/base/Log.h"
#include "engine/ui/Picture.h"
#include "engine/ui/input/EventListener.h"
#include "engine/ui/layout/ScrollView.h"
#include "engine/ui/layout/Table.h"
#include "interface/Types.h"
#include "interface/masks/UICloseMask.h"
#include "interface/tutorial/UITutorial.h"
#include "interface/widgets/UIForwardAllEvents.h"
#include "tests/battle/RoomArena.h"
#include "tests/engine/ui/Page.h"
#include "view/Types.h"
#include "view/scene/ShaderController.h"

namespace interface {
namespace {

using engine::SceneObject;
using engine::Transform;
using engine::Vector2;
using engine::ui::Hearer;
using testing::ElementsAre;
using testing::IsEmpty;

// Opens masks over small test pages, touches the screen at chosen points and checks who noticed.
// The checks read three records: the names that widgets leave in Hearer::Taken(), the ids that the
// messenger delivers to heard, and the time scale, which is 0 while a mask pauses the game. Both
// lists are emptied by being read, so an expectation covers what happened since the last read. The
// tests call Step after ShowMask and before the first touch.
class TutorialTest : public testing::Test, protected engine::ui::Page {
 protected:
  TutorialTest() {
    battle::RegisterFighterTypes();
    battle::RegisterViewTypes();
    RegisterTypes();
    core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, heard);
  }
  // The messenger is reached through static calls and heard captures this, so a listener left in
  // it could be called after the fixture is gone.
  ~TutorialTest() override { core::Messenger::Cleanup(); }

  // "Frame" with the mask and a finger, over the page.
  UITutorial& MakeTutorial() {
    // The names and the nesting matter: tests find the parts by paths such as "Frame/Mask/Tip",
    // and ShowMask picks the finger by its name.
    SceneObject& object = MakePanel("Tutorial", top).GetSceneObject();
    object.GetComponent<engine::ui::Panel>()->SetDepth(9);
    SceneObject& frame = world.CreateObject("Frame", &object.GetTransform());
    world.CreateObject("Finger", &frame.GetTransform());
    SceneObject& mask = world.CreateObject("Mask", &frame.GetTransform());
    auto& block = world.CreateObject("Block", &mask.GetTransform()).AddComponent<engine::ui::Picture>();
    block.SetSize(1280, 720);
    block.GetSceneObject().AddComponent<engine::BoxCollider>().size = {1280, 720, 0};
    // Made under the block and then moved up to the mask, so that the two end as siblings. The
    // size of 10 by 10 is a starting value, far smaller than the targets used here.
    auto& trigger = MakeArea("Trigger", {}, {10, 10}, 1, &block);
    trigger.GetTransform().SetParent(&mask.GetTransform());
    trigger.autoResizeBoxCollider = true;
    trigger.GetSceneObject().AddComponent<engine::BoxCollider>();
    trigger.GetSceneObject().AddComponent<TutorialMaskTrigger>();
    world.CreateObject("Tip", &mask.GetTransform()).AddComponent<engine::ui::Label>();
    mask.AddComponent<TutorialMask>();
    // The mask and the tutorial are added last, when the children they work with are in place.
    return object.AddComponent<UITutorial>();
  }
  // Two ids tell the two sources apart: "clicked" is sent for the target's own OnClick, "hole" for
  // a touch on the mask's opening. Tests that need other ids, another condition or a tap anywhere
  // call UITutorial::ShowMask directly.
  void ShowMask(UITutorial& tutorial, SceneObject& target, bool pause = true) {
    tutorial.ShowMask(&target.GetTransform(), nullptr, "Finger", "OnClick", "clicked", "hole", false, pause,
                      false, false, 0, nullptr);
  }
  float GetTimeScale() { return world.GetTime().scale; }
  // The exchange hands out the collected ids and leaves an empty list behind, so a later IsEmpty
  // means that nothing new arrived.
  std::vector<std::string> Events() { return std::exchange(events, {}); }

  std::vector<std::string> events;
  const core::Callback<std::string> heard = [this](std::string id) { events.push_back(std::move(id)); };
  engine::LogCapture log;
};

TEST_F(TutorialTest, OneTouchGoesThroughTheHoleAndNoneBesideIt) {
  SceneObject& target = MakeTarget("target", {200, 100}, {80, 40}).GetSceneObject();
  MakeTarget("other", {-200, 0}, {80, 40});
  UITutorial& tutorial = MakeTutorial();
  ShowMask(tutorial, target);
  Step();
  EXPECT_EQ(GetTimeScale(), 0);
  // This point is on "other", which the mask covers, so neither a widget nor a script may hear of
  // it. The same tap gets through at the end of the test, which proves that the mask stopped it
  // here.
  Tap({-200, 0});
  EXPECT_THAT(Hearer::Taken(), IsEmpty());
  EXPECT_THAT(Events(), IsEmpty());
  Tap({200, 100});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("target.press", "target.release", "target.click"));
  // Both ids come from one tap, and their order is left open.
  EXPECT_THAT(Events(), testing::UnorderedElementsAre("clicked", "hole"));
  tutorial.CloseMask();
  Tap({200, 100});
  Tap({-200, 0});
  EXPECT_THAT(Hearer::Taken(), testing::Contains("other.click"));
  EXPECT_THAT(Events(), IsEmpty()) << "the target's trigger is disarmed too";
}

TEST_F(TutorialTest, AMaskNeitherShowsNorHidesItsControl) {
  // Counts how often its object is switched on and off. A mask that hid its target and showed it
  // again would raise both counters, even if the target looked unchanged afterwards.
  struct Watcher final : engine::Component {
    static void Describe(engine::TypeBuilder<Watcher>& type) {
      type.Base<engine::Component>().Methods<&Watcher::OnEnabled, &Watcher::OnDisabled>();
    }
    void OnEnabled() override { ++shown; }
    void OnDisabled() override { ++hidden; }
    int shown = 0, hidden = 0;
  };
  engine::Registry::Add<Watcher>();
  SceneObject& target = MakeTarget("target", {200, 100}, {80, 40}).GetSceneObject();
  const auto& watcher = target.AddComponent<Watcher>();
  UITutorial& tutorial = MakeTutorial();
  // The second round catches a change that shows up when a mask is opened again. The one OnEnabled
  // expected below comes from adding the watcher to an active object.
  for (int i = 0; i < 2; ++i) {
    ShowMask(tutorial, target);
    Step();
    tutorial.CloseMask();
    Step();
  }
  EXPECT_EQ(watcher.shown, 1);
  EXPECT_EQ(watcher.hidden, 0);
}

TEST_F(TutorialTest, AForwarderThatGoesReleasesItsTarget) {
  SceneObject& target = MakeTarget("target", {200, 100}, {80, 40}).GetSceneObject();
  SceneObject& above = MakeTarget("above", {-200, 0}, {80, 40}).GetSceneObject();
  // The press is sent to "above" and passed on to the target. Since "above" is switched off before
  // a release arrives, the forwarder has to send the missing one itself, or the target would stay
  // pressed. A superset is enough because "above" may report its own events.
  above.AddComponent<UIForwardAllEvents>().target = &target;
  above.SendMessage("OnPress", std::array{engine::Value::Of(true)});
  above.SetActive(false);
  EXPECT_THAT(Hearer::Taken(), testing::IsSupersetOf({"target.press", "target.release"}));
}

TEST_F(TutorialTest, AHiddenPageReleasesTheControlUnderItsMask) {
  SceneObject& target = MakeTarget("target", {200, 100}, {80, 40}).GetSceneObject();
  UITutorial& tutorial = MakeTutorial();
  ShowMask(tutorial, target);
  Step();
  // The finger goes down through the hole and is never lifted. Closing the mask leaves the target
  // pressed, waiting for the real release; hiding the page ends that wait, so the release comes
  // then, and without a click.
  Down({200, 100});
  tutorial.CloseMask();
  EXPECT_THAT(Hearer::Taken(), ElementsAre("target.press"));
  tutorial.GetSceneObject().SetActive(false);
  EXPECT_THAT(Hearer::Taken(), ElementsAre("target.release"));
}

TEST_F(TutorialTest, NoMaskStopsTheGameWhileTheInterfaceIsHidden) {
  SceneObject& target = MakeTarget("target", {200, 100}, {80, 40}).GetSceneObject();
  UITutorial& tutorial = MakeTutorial();
  // With the camera off nobody could see the mask or tap it, so a pause would leave the game
  // stuck. The pause is held back, not dropped: the time stops at the first step after the camera
  // returns.
  camera.GetSceneObject().SetActive(false);
  ShowMask(tutorial, target);
  Step();
  EXPECT_EQ(GetTimeScale(), 1);
  camera.GetSceneObject().SetActive(true);
  Step();
  EXPECT_EQ(GetTimeScale(), 0);
}

TEST_F(TutorialTest, HoweverAMaskEndsTheGameGoesOn) {
  using End = std::function<void(UITutorial&, SceneObject & target)>;
  const std::pair<const char*, End> ends[] = {
      {"closed", [](auto& tutorial, auto&) { tutorial.CloseMask(); }},
      {"its parts hidden", [](auto& tutorial, auto&) { tutorial.Reset(); }},
      {"the page hidden", [](auto& tutorial, auto&) { tutorial.GetSceneObject().SetActive(false); }},
      {"the page destroyed", [&](auto& tutorial, auto&) { world.Destroy(tutorial.GetSceneObject()); }},
      {"the target destroyed", [&](auto&, auto& target) { world.Destroy(target); }},
      {"opened again without a pause",
       [&](auto& tutorial, auto& target) {
         // Opens over a mask that is still pausing the game. The new mask's wish replaces the old
         // one at once, before any step.
         ShowMask(tutorial, target, false);
         EXPECT_EQ(GetTimeScale(), 1);
         tutorial.CloseMask();
       }},
      {"closed under a finger that never lets go",
       [&](auto& tutorial, auto&) {
         // The game has to resume at the close, although the finger is still down. The touch is
         // cancelled at the end so that the tap checked after this case starts with no finger on
         // the screen.
         Down({200, 100});
         tutorial.CloseMask();
         EXPECT_EQ(GetTimeScale(), 1);
         tutorial.Reset();
         input.ReportTouch(0, engine::TouchPhase::Cancelled, {});
       }},
  };
  // Stays through all the cases. A tap that reaches it shows that no leftover of the mask still
  // blocks touches.
  MakeTarget("other", {-200, 0}, {80, 40});
  for (const auto& [name, end] : ends) {
    SCOPED_TRACE(name);
    SceneObject& target = MakeTarget("target", {200, 100}, {80, 40}).GetSceneObject();
    UITutorial& tutorial = MakeTutorial();
    ShowMask(tutorial, target);
    Step();
    EXPECT_EQ(GetTimeScale(), 0);
    // Some endings destroy the page or the target. These references turn empty then, so the
    // cleanup below can tell what is left to destroy.
    const engine::Ref<SceneObject> page = &tutorial.GetSceneObject(), aim = &target;
    end(tutorial, target);
    Step();
    Step();
    EXPECT_EQ(GetTimeScale(), 1);
    // Throws away what the ending itself caused, such as a release, so that the next check is
    // about the tap alone.
    Hearer::Taken();
    Tap({-200, 0});
    EXPECT_THAT(Hearer::Taken(), testing::Contains("other.click"));
    if (page) world.Destroy(*page);
    if (aim) world.Destroy(*aim);
    Step();
  }
}

TEST_F(TutorialTest, AMaskThatCannotBeArmedDoesNotOpen) {
  SceneObject& target = MakeTarget("target", {}, {80, 40}).GetSceneObject();
  UITutorial& tutorial = MakeTutorial();
  // No condition is called "OnSneeze", so the conversion throws. The call asks for a pause, hence
  // a time scale of 1 shows that it failed before stopping the game, and the tap shows that no
  // mask was left over the target.
  EXPECT_THROW(tutorial.ShowMask(&target.GetTransform(), nullptr, "", "OnSneeze", "id", "", false, true,
                                 false, false, 0, nullptr),
               engine::ConversionError);
  EXPECT_EQ(GetTimeScale(), 1);
  Tap({});
  EXPECT_THAT(Hearer::Taken(), testing::Contains("target.click"));
}

TEST_F(TutorialTest, WhoeverIsPressedHearsTheEndAfterTheMaskHasClosed) {
  SceneObject& target = MakeTarget("target", {}, {80, 40}).GetSceneObject();
  UITutorial& tutorial = MakeTutorial();
  ShowMask(tutorial, target);
  Step();
  Down({});
  // Closing disarms the target's trigger but doesn't take the touch away from the target, which
  // still gets its release and click. That is why "clicked" is missing from the events at the end
  // while "hole" is there once, and why the second tap adds neither.
  tutorial.CloseMask();
  Up({});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("target.press", "target.release", "target.click"));
  Step();
  Tap({});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("target.press", "target.release", "target.click"));
  EXPECT_THAT(Events(), ElementsAre("hole")) << "of the first touch";
}

// Scripts open the next mask as soon as they hear of a step's end, while its touch or click is still
// underway.
TEST_F(TutorialTest, OneTouchCountsForOneStep) {
  // The two overlap: they are 80 wide with centres 20 apart, so a tap at x = 0 lies on both. If
  // the touch that ended the first step were passed on to the new mask, "next" would hear it.
  SceneObject& target = MakeTarget("target", {}, {80, 40}).GetSceneObject();
  SceneObject& next = MakeTarget("next", {20, 0}, {80, 40}).GetSceneObject();
  for (const char* const end : {"OnPress", "OnRelease", "OnClick"}) {
    for (const bool tapsAnywhere : {false, true}) {
      SCOPED_TRACE(std::string(end) + (tapsAnywhere ? ", then anywhere" : ""));
      UITutorial& tutorial = MakeTutorial();
      // Runs inside the delivery of "first", so the next mask opens in the middle of the touch.
      // Other ids are ignored, since the new mask's own "clicked" and "hole" arrive here too and
      // would open it again.
      const core::Callback<std::string> step = [&](std::string id) {
        if (id != "first") return;
        tutorial.CloseMask();
        tutorial.ShowMask(&next.GetTransform(), nullptr, "", "OnClick", "clicked", "hole", false, false,
                          tapsAnywhere, false, 0, nullptr);
      };
      core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, step);
      tutorial.ShowMask(&target.GetTransform(), nullptr, "", end, "first", "", false, false, false, false, 0,
                        nullptr);
      Step();
      // With "OnPress" the mask changes at the press, and the release and click of the same tap
      // follow under the new mask. They must count for nothing there, so "first" stays the sole
      // event.
      Tap({});
      EXPECT_THAT(Hearer::Taken(), testing::AllOf(testing::Contains("target.release"),
                                                  testing::Each(testing::StartsWith("target."))));
      EXPECT_THAT(Events(), ElementsAre("first"));
      Step();
      Tap({20, 0});
      EXPECT_THAT(Events(), testing::Contains("hole"));
      // A mask that takes a tap anywhere keeps it from the widgets, so nobody hears it. Otherwise
      // the tap goes through the hole to a widget.
      EXPECT_EQ(Hearer::Taken().empty(), tapsAnywhere);
      // The callback refers to this round's tutorial, so it has to be removed before the tutorial
      // is destroyed.
      core::Messenger::RemoveListener(MessengerEvents::TUTORIAL_EVENT, step);
      world.DestroyNow(tutorial.GetSceneObject());
    }
  }
}

TEST_F(TutorialTest, AButtonThatClosesItsOwnPageWasClicked) {
  using engine::ui::EventListener;
  // One way for a button to close its page, with the ids expected in order. A release comes before
  // its click, so a page closed on release gives "closed" first whichever listener was added
  // first; for a click, the order of adding decides. A finger lifted at x = 300 is off the button,
  // so there is no click and no "clicked".
  struct Case {
    const char* name;
    bool masked, closesOnRelease, triggerComesFirst;
    Vector2 liftedAt;
    std::vector<std::string> events;
  };
  const Case cases[] = {
      {"by its click", false, false, false, {}, {"closed", "clicked"}},
      {"by its click, which the trigger hears first", false, false, true, {}, {"clicked", "closed"}},
      {"by its release", false, true, false, {}, {"closed", "clicked"}},
      {"by its release, which the trigger hears first", false, true, true, {}, {"closed", "clicked"}},
      {"by its release elsewhere", false, true, false, {300, 0}, {"closed"}},
      {"by its click under the mask", true, false, false, {}, {"closed", "clicked"}},
      {"by its release under the mask", true, true, false, {}, {"closed", "clicked"}},
      {"by its release under the mask, elsewhere", true, true, false, {300, 0}, {"closed"}},
  };
  for (const Case& one : cases) {
    engine::ui::Panel& page = MakePanel("page", top);
    SceneObject& button = MakeTarget("button", {}, {80, 40}, 0, &page).GetSceneObject();
    // Does nothing in the masked cases, where ShowMask arms the button instead. Of the two calls
    // below, one runs per case, before or after the listener is set.
    const auto arm = [&] {
      if (!one.masked)
        button.AddComponent<TutorialEventTrigger>().AddTrigger(TutorialEventTrigger::Condition::OnClick,
                                                               "clicked");
    };
    if (one.triggerComesFirst) arm();
    // Destroys the page while its button is still handling the touch. "closed" goes into the same
    // list as the messenger's ids, which makes their order comparable.
    const auto close = [&] {
      world.Destroy(page.GetSceneObject());
      events.push_back("closed");
    };
    EventListener& listener = EventListener::Of(button);
    if (one.closesOnRelease) {
      listener.onPress = [&](SceneObject*, bool pressed) {
        if (!pressed) close();
      };
    } else {
      listener.onClick = [&](SceneObject*) { close(); };
    }
    if (!one.triggerComesFirst) arm();
    UITutorial& tutorial = MakeTutorial();
    if (one.masked)
      tutorial.ShowMask(&button.GetTransform(), nullptr, "", "OnClick", "clicked", "", false, false, false,
                        false, 0, nullptr);
    Step();
    Down({});
    if (one.liftedAt != Vector2()) Move(one.liftedAt);
    Up(one.liftedAt);
    Step();
    EXPECT_EQ(Events(), one.events) << one.name;
    world.DestroyNow(tutorial.GetSceneObject());
  }
}

TEST_F(TutorialTest, ATipIsThereAgainAfterAStepThatEndedUnderTheFinger) {
  SceneObject& target = MakeTarget("target", {}, {80, 40}).GetSceneObject();
  UITutorial& tutorial = MakeTutorial();
  const auto& tip = *tutorial.GetTransform().Find("Frame/Mask/Tip")->GetComponent<engine::ui::Label>();
  // A tip can be hidden by being switched off or by being faded out, so both are checked.
  const auto isShown = [&] { return tip.IsActiveAndEnabled() && tip.GetFinalAlpha() == 1; };
  for (const bool isLifted : {true, false}) {
    ShowMask(tutorial, target);
    Step();
    Down({});
    tutorial.CloseMask();
    // The second call finds the tip already hidden and must not take that for the state to bring
    // back.
    tutorial.CloseMask();
    EXPECT_FALSE(isShown());
    // In the second round the finger stays down until after the next mask has opened, so the tip
    // has to return without waiting for the lift.
    if (isLifted) Up({});
    Step();
    ShowMask(tutorial, target);
    EXPECT_TRUE(isShown()) << isLifted;
    Up({});
    tutorial.CloseMask();
  }
  // Scripts switch the tip off for a step without a text.
  ShowMask(tutorial, target);
  Step();
  Down({});
  tutorial.CloseMask();
  // Switched off by a script after the close, not by the mask, so the next mask must leave it off.
  tip.GetSceneObject().SetActive(false);
  ShowMask(tutorial, target);
  EXPECT_FALSE(isShown());
  Up({});
}

TEST_F(TutorialTest, TheFingerGoesWithItsTarget) {
  UITutorial& tutorial = MakeTutorial();
  const SceneObject& finger = tutorial.GetTransform().Find("Frame/Finger")->GetSceneObject();
  for (const bool isDestroyed : {true, false}) {
    SceneObject& target = MakeTarget("target", {}, {80, 40}).GetSceneObject();
    ShowMask(tutorial, target);
    Step();
    EXPECT_TRUE(finger.IsActiveSelf());
    isDestroyed ? world.Destroy(target) : target.SetActive(false);
    Step();
    Step();
    EXPECT_FALSE(finger.IsActiveSelf()) << isDestroyed;
    // A destroyed target can't come back, so this round ends with its mask never closed. The next
    // round opens the same tutorial again from that state.
    if (isDestroyed) continue;
    target.SetActive(true);
    Step();
    EXPECT_TRUE(finger.IsActiveSelf());
    tutorial.CloseMask();
    // Hiding and showing the target brought the finger back while the mask was open. After the
    // close the same steps must not.
    target.SetActive(false);
    Step();
    target.SetActive(true);
    Step();
    EXPECT_FALSE(finger.IsActiveSelf()) << "of a closed mask";
  }
}

TEST_F(TutorialTest, EventsThatScriptsSetBeforeAnObjectIsFirstShownStay) {
  // A blank object isn't in the world until Place, so the edits below come before the trigger is
  // first shown. Placing it must not bring the designed list back.
  SceneObject& page = world.CreateBlank("page");
  auto& trigger = page.AddComponent<TutorialEventTrigger>();
  using Condition = TutorialEventTrigger::Condition;
  trigger.triggers = {
      {"designed", Condition::OnClick}, {"unwanted", Condition::OnPress}, {"kept", Condition::OnRelease}};
  // Replaces the id set for the same condition instead of adding a second: "designed" is gone,
  // "unwanted" is removed, and "kept" isn't touched.
  trigger.AddTrigger(Condition::OnClick, "scripted");
  trigger.RemoveTrigger(Condition::OnPress);
  world.Place(page);
  for (const auto when : {Condition::OnClick, Condition::OnPress, Condition::OnRelease})
    trigger.TriggerIf(when);
  EXPECT_THAT(Events(), ElementsAre("scripted", "kept"));
}

TEST_F(TutorialTest, ListsAreScrolledToAnItem) {
  struct Case {
    int32_t columns, items, index;
    Vector2 amount;
  };
  // One row without a table has no columns.
  const Case cases[] = {{1, 5, 2, {0, 0.5f}}, {0, 5, 2, {0.5f, 0}}, {3, 7, 5, {1, 0.5f}}, {1, 1, 0, {0, 0}}};
  UITutorial& tutorial = MakeTutorial();
  for (const Case& one : cases) {
    engine::ui::Panel& shown = MakePanel("view", panel.GetSceneObject());
    shown.SetClipping(true);
    shown.SetBaseClipRegion({0, 0, 100, 100});
    auto& view = shown.GetSceneObject().AddComponent<engine::ui::ScrollView>();
    view.movement = engine::ui::ScrollView::Movement::Unrestricted;
    auto& content = MakeArea("content", {}, {500, 500}, 0, &shown);
    if (one.columns > 0) content.GetSceneObject().AddComponent<engine::ui::Table>().columns = one.columns;
    for (int32_t i = 0; i < one.items; ++i) MakeArea("item" + std::to_string(i), {}, {10, 10}, 0, &content);
    tutorial.FocusItemOfScrollView("top", "panel/view/content/item" + std::to_string(one.index));
    const Vector2 focused = shown.GetClipOffset();
    // The expected amount is applied to the same view and the two offsets are compared, so no
    // offset has to be worked out here. The focused one must be read before this call moves the
    // view.
    view.SetDragAmount(one.amount.x, one.amount.y, false);
    EXPECT_EQ(focused, shown.GetClipOffset()) << one.columns << " columns, item " << one.index;
    // Gone at once, because the next case looks for its items under the same path.
    world.DestroyNow(shown.GetSceneObject());
  }
}

TEST_F(TutorialTest, AClickBesideAPanelClosesIt) {
  SceneObject& page = MakePanel("Page(Clone)", top).GetSceneObject();
  auto& mask = static_cast<UICloseMask&>(page.AddComponent(engine::TypeOf<UICloseMask>(), [](auto& made) {
    static_cast<UICloseMask&>(made).validationDelay = 0.1f;
  }));
  EXPECT_EQ(mask.uiName(), "Page");
  // Also while the game stands still.
  world.GetTime().scale = 0;
  Tap({300, 300});
  EXPECT_TRUE(page.IsActiveSelf()) << "it has only just appeared";
  // The tap is ignored until 0.1 seconds have passed since the page appeared. As the time scale is
  // 0, the wait has to run on unscaled time or the page could never be closed.
  for (int i = 0; i < 10; ++i) Step();
  Tap({300, 300});
  EXPECT_FALSE(page.IsActiveSelf());
  // The button closes also where a click beside the page doesn't.
  SceneObject& button = MakeTarget("close", {0, 0}, {80, 40}).GetSceneObject();
  SceneObject& form = MakePanel("Form", top).GetSceneObject();
  form.AddComponent(engine::TypeOf<UICloseMask>(), [&](auto& made) {
    auto& own = static_cast<UICloseMask&>(made);
    own.closeOnClick = false;
    own.closeOnButton = &button;
    own.validationDelay = 0;
  });
  // Called directly, without a touch, so it is the handler on the button that closes the form and
  // not a click that the mask noticed.
  engine::ui::EventListener::Of(button).onClick(&button);
  EXPECT_FALSE(form.IsActiveSelf());
  // A script that changes its mind between showing and hiding doesn't upset the count.
  page.SetActive(true);
  // The page was shown with the colour on and is hidden with it off, then the other way round.
  // Going by the current flag when hiding would leave the count one too high, then one too low.
  mask.colorEnabled = false;
  page.SetActive(false);
  page.SetActive(true);
  mask.colorEnabled = true;
  page.SetActive(false);
  EXPECT_FALSE(log.Contains("Mismatched enable/disable call of UICloseMask"));
  // Two of them darken the characters until both are gone.
  page.SetActive(true);
  SceneObject& other = MakePanel("Other", top).GetSceneObject();
  other.AddComponent<UICloseMask>();
  page.SetActive(false);
  EXPECT_TRUE(battle::ShaderController::IsLowerBright());
  other.SetActive(false);
  EXPECT_FALSE(battle::ShaderController::IsLowerBright());
}

// Runs the tutorial in a battle arena, where a fighter's change of state is the source of the
// events. Counting them is enough, as one id is used.
class FightTutorialTest : public battle::RoomArena {
 protected:
  FightTutorialTest() {
    RegisterTypes();
    core::Messenger::AddListener(MessengerEvents::TUTORIAL_EVENT, heard);
  }
  int32_t events = 0;
  const core::Callback<std::string> heard = [this](std::string) { ++events; };
};

TEST_F(FightTutorialTest, ScriptsHearOnceAndAfterTheTickWhatAFighterDoes) {
  auto& wolf = AddFighter("Wolf", battle::V(3, 0, 0), 2);
  Open();
  auto& tutorial = world.CreateObject("Tutorial").AddComponent<UITutorial>();
  for (const bool isOver : {false, true}) {
    tutorial.ListenCharacterStateEventOnce("Wolf", "Hunt;Dead", "seen");
    // "Idle" isn't in the list. "Dead" and "Hunt" both are, yet the first match uses up the
    // request, so one event is queued and none is delivered before Drain.
    for (const char* state : {"Idle", "Dead", "Hunt"}) wolf.OnCurrentStateChangedEvent(state);
    EXPECT_EQ(events, isOver ? 1 : 0) << "the battle steps";
    // The second request has matched and its event is waiting, but its tutorial is destroyed
    // before Drain. The count therefore stays at the 1 from the first round.
    if (isOver) world.Destroy(tutorial);
    core::DispatcherEx::Drain();
    EXPECT_EQ(events, 1);
  }
}

}  // namespace
}  // namespace interface

/*
 * Tests how touches and the mouse are turned into events for the objects under them. The helpers
 * of Page report input and let a frame pass; PointerCamera::PickAny finds the topmost object at a
 * place, and the pointers tell it what happened. Hearer writes down what its object is told, as
 * "name.event", and Hearer::Taken hands over the list and empties it, so each check sees just what
 * came since the one before. Places given to Tap, Down, Move and Up count from the middle of a
 * 1280 by 720 screen, while PickAny and the input itself take screen positions.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/ui/input/EventListener.h"
#include "engine/ui/input/FlatBoxCollider.h"
#include "tests/engine/ui/Page.h"

namespace engine::ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PointersTest : public testing::Test, protected Page {};

// The target covers 50 to 150 in x and 0 to 100 in y, so (140, 90) and (60, 10) hit near opposite
// corners and (40, 50) misses. A second click soon after the first adds a double click, and the
// common onClick still hears it once.
TEST_F(PointersTest, ATapIsAPressItsEndAndAClick) {
  MakeTarget("a", {100, 50}, {100, 100});
  std::vector<std::string> clicked;
  pointers.onClick.Add([&](SceneObject* object) { clicked.push_back(object->GetName()); });
  Tap({140, 90});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press", "a.release", "a.click"));
  Tap({60, 10});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press", "a.release", "a.click", "a.double"));
  EXPECT_THAT(clicked, ElementsAre("a", "a"));
  Tap({40, 50});
  EXPECT_THAT(Hearer::Taken(), IsEmpty());
  // The place keeps its last value after a miss: 640 + 40 and 360 + 50.
  EXPECT_EQ(pointers.GetPosition(), Vector2(680, 410));
}

// A move of 30 is still a press, one of 45 begins the drag. Drag events tell the distance since
// the last place: 45 - 30 = 15, then 200 - 45 = 155. The frame without movement sends nothing. The
// dragged object a gets the drag to its end, b hears over, out and drop, and a click doesn't
// follow.
TEST_F(PointersTest, DragsBelongToWhoWasPressedAndMayBeDroppedOnAnother) {
  MakeTarget("a", {0, 0}, {100, 100});
  MakeTarget("b", {200, 0}, {100, 100});
  Down({0, 0});
  Move({30, 0});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press"));
  EXPECT_FALSE(pointers.IsDragging());
  Move({45, 0});
  Step();
  Move({200, 0});
  EXPECT_TRUE(pointers.IsDragging());
  Up({200, 0});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.start", "a.over", "a.drag15", "a.out", "b.over", "a.drag155",
                                           "b.out", "b.drop a", "a.end", "a.release"));
  // The platform takes the touch away.
  Down({0, 0});
  // A cancelled touch still ends its press with a release, but it is no click.
  Finger(TouchPhase::Cancelled, {0, 0});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press", "a.release"));
}

// The depth of the panel counts before the depth of the widget: c at 2 beats a at 5 while its
// panel stands at 1, and loses once that panel goes to -1.
TEST_F(PointersTest, WhatIsDrawnLastGetsTheTouch) {
  struct Case {
    std::string top;
    int32_t panelDepth;
    int32_t depth;
  };
  Panel& other = MakePanel("other", top);
  MakeTarget("a", {0, 0}, {100, 100}, 5);
  Area& b = MakeTarget("b", {0, 0}, {100, 100}, 0, &other);
  MakeTarget("c", {0, 0}, {100, 100}, 2, &other);
  other.SetDepth(1);
  EXPECT_EQ(PointerCamera::PickAny({640, 360})->object->GetName(), "c");
  b.SetDepth(3);
  EXPECT_EQ(PointerCamera::PickAny({640, 360})->object->GetName(), "b");
  other.SetDepth(-1);
  EXPECT_EQ(PointerCamera::PickAny({640, 360})->object->GetName(), "a");
  // Of equal ones the newest is drawn last, whatever the depths in them.
  other.SetDepth(0);
  EXPECT_EQ(PointerCamera::PickAny({640, 360})->object->GetName(), "b");
  panel.SetAlpha(0);
  // Fading the first panel must leave b alone, as b belongs to the other one.
  EXPECT_EQ(PointerCamera::PickAny({640, 360})->object->GetName(), "b");
  // A container lets its content be touched first.
  MakeTarget("inside", {0, 0}, {50, 50}, 7, &MakeTarget("outside", {0, 0}, {100, 100}, 6, &other));
  // Inside reaches 25 from the middle and outside 50, so the middle hits the inner one and a place
  // 40 to the right the outer one.
  EXPECT_EQ(PointerCamera::PickAny({640, 360})->object->GetName(), "inside");
  EXPECT_EQ(PointerCamera::PickAny({680, 360})->object->GetName(), "outside");
}

// A touch must pass the clipping of the inner panel and of the one around it. The inner one lets
// through -50 to 50 and the outer one -100 to 0, so -40 hits and 40 doesn't.
TEST_F(PointersTest, OnlyWhatIsSeenAndMeantIsTouched) {
  Panel& inner = MakePanel("inner", panel.GetSceneObject());
  Area& a = MakeTarget("a", {0, 0}, {200, 200}, 0, &inner);
  inner.SetClipping(true);
  inner.SetBaseClipRegion({0, 0, 100, 100});
  const auto touched = [&](Vector2 place) {
    return PointerCamera::PickAny(place + Vector2{640, 360}).has_value();
  };
  EXPECT_TRUE(touched({40, 0}));
  EXPECT_FALSE(touched({60, 0}));
  panel.SetClipping(true);
  panel.SetBaseClipRegion({-50, 0, 100, 100});
  EXPECT_TRUE(touched({-40, 0}));
  EXPECT_FALSE(touched({40, 0}));

  const auto layer = [](int32_t number) { return LayerMask{LayerMask::Bit(number)}; };
  a.GetSceneObject().SetLayer(3);
  // The layer must be in the camera's event mask and in its culling mask; either one without it
  // stops the touch.
  camera.eventMask = layer(2);
  EXPECT_FALSE(touched({-40, 0}));
  camera.eventMask = layer(3);
  EXPECT_TRUE(touched({-40, 0}));
  camera.GetCamera()->settings.cullingMask = layer(2);
  EXPECT_FALSE(touched({-40, 0}));
  camera.GetCamera()->settings.cullingMask = layer(3);

  // In this mode a box collider isn't enough: the object is found once it has a FlatBoxCollider.
  camera.eventMode = PointerCamera::EventMode::FlatInterface;
  EXPECT_FALSE(touched({-40, 0}));
  a.GetSceneObject().AddComponent<FlatBoxCollider>().size = {200, 200};
  EXPECT_TRUE(touched({-40, 0}));
  // Scaled to nothing, the object has no area that could be hit.
  a.GetTransform().SetLocalScale({0, 0, 0});
  EXPECT_FALSE(touched({-40, 0}));
}

// touchableWhenInvisible forgives the widget's own alpha of zero, but not that of a parent. An
// object without a widget goes by what stands above it.
TEST_F(PointersTest, OnlyVisibleWidgetsTakeTouches) {
  struct Case {
    const char* name;
    float parentAlpha, alpha;
    bool hasWidget, touchableWhenInvisible;
    bool isTouched;
  };
  for (const Case& one : {Case{"visible", 1, 1, true, false, true},
                          {"faded out", 1, 0, true, false, false},
                          {"below a faded one", 0, 1, true, false, false},
                          {"without a widget", 1, 1, false, false, true},
                          {"without a widget below a faded one", 0, 1, false, false, false},
                          {"mask", 1, 0, true, true, true},
                          {"mask below a faded one", 0, 0, true, true, false}}) {
    SCOPED_TRACE(one.name);
    Area& parent = MakeArea("parent", {}, {100, 100});
    parent.SetAlpha(one.parentAlpha);
    Area& area = MakeTarget("a", {0, 0}, {100, 100}, 0, &parent);
    area.SetAlpha(one.alpha);
    area.touchableWhenInvisible = one.touchableWhenInvisible;
    // This destroys the Area component alone; the object and its collider stay.
    if (!one.hasWidget) world.DestroyNow(area);
    EXPECT_EQ(PointerCamera::PickAny({640, 360}).has_value(), one.isTouched);
    // The child goes with its parent. Left in place, it would take the touch of the next case.
    world.DestroyNow(parent.GetSceneObject());
  }
  // A panel isn't faded by what its own rectangle shows.
  Area& frame = MakeArea("frame", {}, {100, 100});
  frame.SetAlpha(0);
  Panel& beside = MakePanel("list", panel.GetSceneObject());
  MakeTarget("row", {0, 0}, {100, 100}, 0, &beside);
  EXPECT_TRUE(PointerCamera::PickAny({640, 360}));
}

TEST_F(PointersTest, EveryShapeTakesTouchesInTheWorld) {
  // Stands in for the physics: whatever the ray, it reports one hit on the collider at distance 2.
  struct OneSphere final : PhysicsWorld {
    std::vector<RaycastHit> Cast(const Ray& ray, float, LayerMask) override {
      return {{collider, ray.At(2), {}, 2}};
    }
    int32_t Move(CharacterController&, Vector3) override { return 0; }
    EngineCollider* collider = nullptr;
  } physics;
  PhysicsWorld::current = &physics;
  physics.collider = &world.CreateObject("ball").AddComponent<SphereCollider>();
  EXPECT_FALSE(PointerCamera::PickAny({640, 360})) << "an interface has only boxes";
  camera.eventMode = PointerCamera::EventMode::World;
  const auto hit = PointerCamera::PickAny({640, 360});
  // The pointer is taken back before the assertion, which may leave the test early, while physics
  // is a local object that ends with it.
  PhysicsWorld::current = nullptr;
  ASSERT_TRUE(hit);
  EXPECT_EQ(hit->object->GetName(), "ball");
}

// Both objects stand at the same place. In the world a trigger counts only if something on its
// object listens, so sight is passed over until it gets a Hearer.
TEST_F(PointersTest, InTheWorldTriggersWithoutListenersLetTouchesThrough) {
  SceneObject& fighter = world.CreateObject("fighter");
  fighter.AddComponent<BoxCollider>();
  SceneObject& sight = world.CreateObject("sight");
  auto& volume = sight.AddComponent<BoxCollider>();
  volume.size = {4, 4, 4};
  volume.isTrigger = true;
  const auto touched = [&] { return PointerCamera::PickAny({640, 360})->object->GetName(); };
  EXPECT_EQ(touched(), "sight") << "in an interface such boxes hold touches back";
  camera.eventMode = PointerCamera::EventMode::World;
  EXPECT_EQ(touched(), "fighter");
  sight.AddComponent<Hearer>();
  EXPECT_EQ(touched(), "sight");
}

// The finger numbers 4 and 7 are neither consecutive nor start at zero, so a press must be found
// by its number. Lifting one finger ends its own press and leaves the other.
TEST_F(PointersTest, EachFingerHasItsOwnPress) {
  Area& a = MakeTarget("a", {0, 0}, {100, 100});
  MakeTarget("b", {200, 0}, {100, 100});
  Down({0, 0}, 4);
  Down({200, 0}, 7);
  EXPECT_TRUE(pointers.IsPressed(a.GetSceneObject()));
  Up({0, 0}, 4);
  EXPECT_FALSE(pointers.IsPressed(a.GetSceneObject()));
  Up({200, 0}, 7);
  EXPECT_THAT(Hearer::Taken(),
              ElementsAre("a.press", "b.press", "a.release", "a.click", "b.release", "b.click"));
}

TEST_F(PointersTest, GoneOrHiddenInMidPressHearsNothingMore) {
  Area& a = MakeTarget("a", {0, 0}, {100, 100});
  Area& b = MakeTarget("b", {200, 0}, {100, 100});
  Down({0, 0});
  // Lifting the finger above b must not give b anything, as b wasn't the one pressed.
  world.Destroy(a.GetSceneObject());
  Move({90, 0});
  Up({200, 0});
  Down({200, 0});
  b.GetSceneObject().SetActive(false);
  Move({0, 0});
  Up({0, 0});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press", "b.press"));

  // In the middle of its own events.
  MakeTarget("c", {0, 0}, {100, 100});
  Hearer::when = "release";
  // The object destroys itself during its release, so the click that would come next has no one to
  // go to and must be dropped.
  Hearer::action = [&](SceneObject& object) { world.DestroyNow(object); };
  Tap({0, 0});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("c.press", "c.release"));
}

// The log gives screen positions, so a tap at (200, 0) is told as 840, 360. An object with a
// collider but no listener still takes the touch and is named as such.
TEST_F(PointersTest, TheLogTellsWhoGotATouch) {
  MakeTarget("a", {0, 0}, {100, 100});
  Area& deaf = MakeArea("deaf", {200, 0}, {100, 100});
  deaf.GetSceneObject().AddComponent<BoxCollider>().size = {100, 100, 0};
  const LogCapture log;
  Tap({0, 0});
  Tap({200, 0});
  Tap({0, 200});
  std::vector<std::string> told;
  for (const auto& line : log.Lines()) told.push_back(line.text);
  EXPECT_THAT(told, ElementsAre("Touch at 640, 360: object a, panel panel, camera camera",
                                "Touch at 840, 360: object deaf, panel panel, camera camera; nobody listens",
                                "Touch at 640, 560: nothing is there"));
}

TEST_F(PointersTest, AnErrorOfOneComponentIsNotTheOthers) {
  SceneObject& object = MakeArea("a", {0, 0}, {100, 100}).GetSceneObject();
  EventListener::Of(object).onPress = [](SceneObject*, bool) { throw std::runtime_error("no"); };
  object.AddComponent<BoxCollider>().size = {100, 100, 0};
  object.AddComponent<Hearer>();
  const LogCapture log;
  Tap({0, 0});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press", "a.release", "a.click"));
  // onPress is called for the press and for the release and throws both times, which makes two
  // errors.
  EXPECT_EQ(std::ranges::count(log.Lines(), LogLevel::Error, &LogCapture::Line::level), 2);
}

// The second press switches the pointers off from inside its own event. Both open presses then end
// with a release, in the order in which they began.
TEST_F(PointersTest, SwitchedOffEveryTouchEndsWithoutAClick) {
  MakeTarget("a", {0, 0}, {100, 100});
  MakeTarget("b", {200, 0}, {100, 100});
  Down({0, 0}, 1);
  Hearer::when = "press";
  Hearer::action = [&](SceneObject&) { pointers.SetEnabled(false); };
  Down({200, 0}, 2);
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press", "b.press", "a.release", "b.release"));
  Up({0, 0}, 1);
  pointers.SetEnabled(true);
  // This finger came down while nobody listened.
  Up({200, 0}, 2);
  EXPECT_THAT(Hearer::Taken(), IsEmpty());
  // Otherwise the next press would switch the pointers off again.
  Hearer::when.clear();
  Tap({0, 0});
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press", "a.release", "a.click"));
}

TEST_F(PointersTest, EveryPressEnds) {
  MakeTarget("a", {0, 0}, {100, 100});
  MakeTarget("b", {200, 0}, {100, 100});
  input.ReportMouse({640, 360});
  input.ReportButton(0, true);
  Step();
  // Up and down again within one frame.
  input.ReportButton(0, false);
  input.ReportButton(0, true);
  // One frame holds the end of the old press and the start of a new one, and both must be told, in
  // that order. The following frame adds nothing.
  Step();
  Step();
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press", "a.release", "a.click", "a.press"));
  input.ReleaseKeysAndButtons();
  Step();
  // Throws away the events of the mouse, so that the next check starts from an empty list.
  Hearer::Taken();
  // A page without a camera doesn't see the end.
  Down({0, 0});
  // The finger is lifted while no camera can look for an object. The press must still end with a
  // release, but without a click.
  camera.GetSceneObject().SetActive(false);
  Up({0, 0});
  Step();
  camera.GetSceneObject().SetActive(true);
  Step();
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press", "a.release"));
  Down({0, 0});
  Down({200, 0}, 1);
  for (const int32_t finger : {0, 1}) input.CancelTouch(finger);
  Step();
  EXPECT_THAT(Hearer::Taken(), ElementsAre("a.press", "b.press", "a.release", "b.release"));
  // The cancelled touches are still listed in the frame that tells their end and are gone after
  // one more.
  Step();
  EXPECT_TRUE(input.GetTouches().empty());
}

// The object under the mouse hears hover, wheel and tooltip without any press. The long step lets
// the tip appear, and pressing the button takes it away before the click.
TEST_F(PointersTest, TheMouseClicksHoversAndScrolls) {
  Area& a = MakeTarget("a", {0, 0}, {100, 100});
  EventListener& listener = EventListener::Of(a.GetSceneObject());
  std::vector<std::string> heard;
  listener.onHover = [&](SceneObject*, bool on) { heard.push_back(on ? "hover" : "leave"); };
  listener.onTooltip = [&](SceneObject*, bool on) { heard.push_back(on ? "tip" : "no tip"); };
  listener.onScroll = [&](SceneObject*, float steps) { heard.push_back("scroll" + ToText(steps)); };
  listener.onKey = [&](SceneObject*, Key) { heard.push_back("key"); };
  listener.onClick = [&](SceneObject*) { heard.push_back("replaced"); };
  // These are single slots, not lists: the second assignment replaces the first, so "replaced" is
  // never heard.
  listener.onClick = [&](SceneObject*) { heard.push_back("click"); };
  input.ReportMouse({640, 360});
  Step();
  input.ReportWheel({0, -1});
  Step(1.1);
  // Down and up within one frame.
  input.ReportButton(0, true);
  input.ReportButton(0, false);
  Step();
  input.ReportKey(Key::A, true);
  Step();
  // This is far from the middle at (640, 360), where the target reaches 50 to each side, so the
  // mouse leaves it.
  input.ReportMouse({100, 100});
  Step();
  EXPECT_THAT(heard, ElementsAre("hover", "tip", "scroll-1", "no tip", "click", "key", "leave"));
}

}  // namespace
}  // namespace engine::ui

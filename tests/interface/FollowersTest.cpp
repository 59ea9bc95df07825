/*
 * Widgets and objects that follow, face or outlast something in the scene are stepped frame by
 * frame and their places compared. Two cameras matter: the page's, which draws the widgets, and
 * the scene's, which sees the targets. They are kept apart by layers, so each object has to be on
 * the right one to be found. With 20 units on 720 pixels, one unit at z = 0 is 36 pixels, and most
 * expected places follow from this. They are local to the panel, with zero in the middle of the
 * screen.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "interface/Types.h"
#include "interface/followers/AutoDeactive.h"
#include "interface/followers/Billboard.h"
#include "interface/followers/Follower.h"
#include "interface/followers/UIFollowTargetEx.h"
#include "interface/hud/combat/CombatTextStack.h"
#include "tests/engine/ui/Page.h"
#include "view/camera/GameMainCamera.h"

namespace interface {
namespace {

using engine::SceneObject;
using engine::Vector3;
using testing::ElementsAre;

// Thing and widget need different layers, as each camera is limited to one of them.
constexpr int32_t kThings = 9, kPage = 5;

// The scene's camera is at (0, 0, -10). At z = 0, it sees an area that is 20 units high.
class FollowersTest : public testing::Test, protected engine::ui::Page {
 protected:
  FollowersTest() {
    RegisterTypes();
    camera.GetCamera()->settings.cullingMask = {engine::LayerMask::Bit(kPage)};
    // Filled here, while thing is already made by its initializer below.
    eye = &MakeEye();
    thing.SetLayer(kThings);
  }
  engine::Camera& MakeEye() {
    auto& made = world.CreateObject("eye").AddComponent<engine::Camera>();
    made.settings.fieldOfView = 90;
    made.settings.cullingMask = {engine::LayerMask::Bit(kThings)};
    made.GetTransform().SetPosition({0, 0, -10});
    return made;
  }
  UIFollowTarget& MakeWidget() {
    SceneObject& widget = world.CreateObject("widget", &panel.GetTransform());
    widget.SetLayer(kPage);
    // The child whose active state tells whether the follower hides what is below it.
    world.CreateObject("inside", &widget.GetTransform());
    auto& follower = widget.AddComponent<UIFollowTarget>();
    follower.target = &thing.GetTransform();
    follower.onChange = [this](bool visible) { changes.push_back(visible); };
    return follower;
  }
  static Vector3 PlaceOf(const engine::Component& widget) { return widget.GetTransform().GetLocalPosition(); }
  static bool ShowsInside(const engine::Component& widget) {
    return widget.GetTransform().GetChild(0).GetSceneObject().IsActiveSelf();
  }

  engine::Ref<engine::Camera> eye;
  SceneObject& thing = world.CreateObject("thing");
  std::vector<bool> changes;
};

TEST_F(FollowersTest, AWidgetStandsOnWholePixelsOverItsTarget) {
  const UIFollowTarget& follower = MakeWidget();
  thing.GetTransform().SetPosition({5.01f, -2.5f, 0});
  Step();
  // 5.01 * 36 = 180.36 is rounded to 180, and -2.5 * 36 is -90.
  EXPECT_EQ(PlaceOf(follower), Vector3(180, -90, 0));
  const uint64_t pose = follower.GetTransform().GetPoseVersion();
  Step();
  // The version must not change, so an unchanged place isn't even written again.
  EXPECT_EQ(follower.GetTransform().GetPoseVersion(), pose) << "a widget that stays isn't drawn anew";
  thing.GetTransform().SetPosition({0, 0, 10});
  Step();
  EXPECT_EQ(PlaceOf(follower), Vector3());
  // Told once, when it was first seen, and not again for each step or move.
  EXPECT_THAT(changes, ElementsAre(true));
}

TEST_F(FollowersTest, WhatIsBelowAWidgetHidesWhileTheTargetIsOutOfView) {
  UIFollowTarget& follower = MakeWidget();
  // At this distance the camera sees about 17.8 units to either side, so 40 is outside and 1
  // inside.
  thing.GetTransform().SetPosition({40, 0, 0});
  Step();
  EXPECT_FALSE(ShowsInside(follower));
  thing.GetTransform().SetPosition({1, 0, 0});
  Step();
  EXPECT_TRUE(ShowsInside(follower));
  EXPECT_THAT(changes, ElementsAre(false, true));
  // Others keep their own ways of hiding.
  std::vector<bool> told;
  follower.visibleStatusHandler = [&](bool visible) { told.push_back(visible); };
  thing.GetTransform().SetPosition({40, 0, 0});
  Step();
  // With a handler set, the child is left alone and the handler alone is told.
  EXPECT_TRUE(ShowsInside(follower));
  EXPECT_THAT(told, ElementsAre(false));
}

// Projected it would lie in the middle of the screen.
TEST_F(FollowersTest, WhatIsBehindTheCameraIsPlacedOffTheScreen) {
  UIFollowTarget& follower = MakeWidget();
  // Keeps the follower from hiding what is below it, so that its place alone has to take it out of
  // sight.
  follower.disableIfInvisible = false;
  // The last place is that of the camera itself, where the depth is zero and can't be divided by.
  for (const Vector3 behind : {Vector3{1, 1, -20}, Vector3{0, 0, -20}, Vector3{0, 0, -10}}) {
    thing.GetTransform().SetPosition({1, 0, 0});
    Step();
    EXPECT_EQ(PlaceOf(follower), Vector3(36, 0, 0));
    // The camera has jumped past it.
    thing.GetTransform().SetPosition(behind);
    Step();
    const Vector3 place = PlaceOf(follower);
    // Half the screen is 640 by 360, so going past one of the two is enough.
    EXPECT_TRUE(std::abs(place.x) > 640 || std::abs(place.y) > 360) << ToText(place);
    EXPECT_FALSE(follower.isVisible());
  }
}

TEST_F(FollowersTest, AnotherCameraTakesOver) {
  const UIFollowTarget& follower = MakeWidget();
  Step();
  eye->GetSceneObject().SetActive(false);
  MakeEye().GetTransform().SetPosition({5, 0, -10});
  Step();
  // The new camera stands 5 units to the right, which puts the target 5 * 36 = 180 pixels to the
  // left.
  EXPECT_EQ(PlaceOf(follower), Vector3(-180, 0, 0));
}

// A map is drawn while the scene's camera is off for a moment.
TEST_F(FollowersTest, OnlyScriptsPutAWidgetWhereAMapsCameraSeesItsTarget) {
  engine::RenderTexture map;
  map.width = map.height = 64;
  engine::Camera& above = MakeEye();
  above.settings.targetTexture = &map;
  above.GetTransform().SetPosition({5, 0, -10});
  UIFollowTarget& follower = MakeWidget();
  eye->SetEnabled(false);
  Step();
  // The map's camera stands at x = 5, so a target seen by it lies left of the middle, while eye
  // has it at 0.
  EXPECT_LT(PlaceOf(follower).x, 0);
  eye->SetEnabled(true);
  Step();
  EXPECT_EQ(PlaceOf(follower).x, 0);
  // Set by hand, the map's camera is kept even though eye is on again.
  follower.gameCamera = &above;
  Step();
  EXPECT_LT(PlaceOf(follower).x, 0);
}

TEST_F(FollowersTest, NumbersStayWhereTheyAppeared) {
  UIFollowTarget& follower = MakeWidget();
  // The follower itself stands still here, so what moves is up to the numbers.
  follower.enableUpdate = false;
  auto& numbers = follower.GetSceneObject().AddComponent<CombatTextStack>();
  const auto place = [&] { return PlaceOf(*numbers.GetEntries().back().label).x; };
  const auto stand = [&](float x) { thing.GetTransform().SetPosition({x, 0, 0}); };
  // Who is revived stands elsewhere a moment later, and then runs on.
  stand(-9);
  numbers.Add("+100", {}, 0);
  for (const float x : {0.0f, 5.0f, 5.1f}) {
    stand(x);
    Step(0.03);
  }
  // 5.1 * 36 = 183.6, rounded. In its first 0.09 seconds the number has gone along with the
  // target, else it would be at -324.
  EXPECT_EQ(place(), 184);
  stand(-9);
  Step(0.05);
  // That time is over now, and the target's way back to -9 no longer counts.
  EXPECT_EQ(place(), 184);
  world.Destroy(eye->GetSceneObject());
  Step();
  EXPECT_EQ(place(), 184) << "without a camera they stand still";
  // A runner leaves his behind.
  MakeEye();
  stand(0);
  numbers.Add("-5", {}, 0);
  stand(1);
  Step();
  // Had it followed the run of one unit, it would be at 36.
  EXPECT_EQ(place(), 0);
}

TEST_F(FollowersTest, AWidgetWithoutATargetGoes) {
  // Held by references that turn false when the widget is destroyed, so they can still be asked
  // after the step.
  const engine::Ref<UIFollowTarget> gone(&MakeWidget()), kept(&MakeWidget());
  gone->target = kept->target = nullptr;
  kept->destroyWithTarget = false;
  Step();
  EXPECT_FALSE(gone);
  EXPECT_FALSE(kept->IsEnabled());
}

TEST_F(FollowersTest, ATargetIsFoundByItsPathOnceItExists) {
  SceneObject& widget = world.CreateObject("widget", &panel.GetTransform());
  widget.SetLayer(kPage);
  auto& follower = widget.AddComponent<UIFollowTargetEx>();
  follower.targetPath = "late/place";
  // Nothing has this path yet. The widget must get through the step and go on looking.
  Step();
  SceneObject& place = world.CreateObject("place", &world.CreateObject("late").GetTransform());
  place.SetLayer(kThings);
  Step();
  // The place is at the origin, and 144 / 36 puts the widget 4 units above it.
  EXPECT_EQ(PlaceOf(follower), Vector3(0, 144, 0));
  const engine::Ref<SceneObject> pivot = follower.pivot;
  world.Destroy(widget);
  Step();
  // The pivot is an object of its own and would be left behind if the widget didn't take it along.
  EXPECT_FALSE(pivot);
}

TEST_F(FollowersTest, AFollowerKeepsItsDistanceAndGoesWithItsTarget) {
  auto& follower = world.CreateObject("follower").AddComponent<Follower>();
  follower.GetTransform().SetEulerAngles({0, 90, 0});
  thing.GetTransform().SetPosition({1, 2, 3});
  follower.ResetTarget(&thing.GetTransform(), {0, 0, 2});
  // The offset is along the follower's own axes. Turned by 90 degrees its forward is x, so 2 is
  // added there: 1 + 2 = 3.
  EXPECT_EQ(follower.GetTransform().GetPosition(), Vector3(3, 2, 3));
  follower.disableWithTarget = true;
  thing.SetActive(false);
  Step();
  thing.SetActive(true);
  Step();
  // It went off with the target and isn't switched on again when the target returns.
  EXPECT_FALSE(follower.GetSceneObject().IsActiveSelf());
}

TEST_F(FollowersTest, ABillboardTurnsUprightToTheCamera) {
  auto& board = thing.AddComponent<Billboard>();
  eye->GetTransform().SetPosition({8, 30, 0});
  board.OnWillRender(*eye);
  // The height of 30 is left out, and of (8, 0, 0) the direction remains.
  EXPECT_EQ(thing.GetTransform().GetForward(), Vector3(1, 0, 0));
  eye->GetTransform().SetPosition({0, 30, 0});
  board.OnWillRender(*eye);
  // Straight above, no level direction is left to turn to, so the former one is kept.
  EXPECT_EQ(thing.GetTransform().GetForward(), Vector3(1, 0, 0)) << "from above there is no better way";
}

TEST_F(FollowersTest, ObjectsSwitchOffAfterTheirTime) {
  auto& timer = thing.AddComponent<AutoDeactive>();
  timer.Reset(0.5f);
  // The half second has to end between step 24 and step 26. The gap leaves room for rounding in
  // the sum of the steps.
  for (int i = 0; i < 24; ++i) Step();
  EXPECT_TRUE(thing.IsActiveSelf());
  for (int i = 0; i < 2; ++i) Step();
  EXPECT_FALSE(thing.IsActiveSelf());
}

}  // namespace
}  // namespace interface

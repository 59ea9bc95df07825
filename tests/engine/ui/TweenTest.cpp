/*
 * Tests the easing curves and the tweens that move a value of an object over time. The fixture
 * makes an Area 100 wide, and Widths lets frames pass and notes the width after each. A tween's
 * first frame only starts its clock and shows the starting value, so the progress in frame n is
 * that of n - 1 steps. A finished tween stays, switched off, and can be played again.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/ui/Area.h"
#include "engine/ui/Types.h"
#include "engine/ui/tween/Tweens.h"

namespace engine::ui {
namespace {

using testing::ElementsAre;
using testing::FloatNear;

TEST(Easing, GoesItsWay) {
  struct Case {
    Easing easing;
    float quarter, half, threeQuarters;
  };
  // EaseIn at a quarter is 1 - cos(22.5 degrees) = 0.0761, and EaseOut is the matching sine,
  // 0.3827. BounceIn mirrors BounceOut: 1 - 0.9727 = 0.0273.
  for (const Case& c : {Case{Easing::Linear, 0.25f, 0.5f, 0.75f},
                        {Easing::EaseIn, 0.0761f, 0.2929f, 0.6173f},
                        {Easing::EaseOut, 0.3827f, 0.7071f, 0.9239f},
                        {Easing::EaseInOut, 0.1464f, 0.5f, 0.8536f},
                        {Easing::BounceIn, 0.0273f, 0.2344f, 0.5273f},
                        {Easing::BounceOut, 0.4727f, 0.7656f, 0.9727f}}) {
    const auto name = testing::Message() << static_cast<int32_t>(c.easing);
    // The ends are compared exactly, so that a tween lands on its target and not just near it.
    EXPECT_EQ(Ease(c.easing, 0), 0) << name;
    EXPECT_NEAR(Ease(c.easing, 0.25f), c.quarter, 1e-4) << name;
    EXPECT_NEAR(Ease(c.easing, 0.5f), c.half, 1e-4) << name;
    EXPECT_NEAR(Ease(c.easing, 0.75f), c.threeQuarters, 1e-4) << name;
    EXPECT_EQ(Ease(c.easing, 1), 1) << name;
  }
}

class TweenTest : public testing::Test {
 protected:
  // Declared before the world, so that the types are registered when the object gets its Area.
  struct WithTypes {
    WithTypes() { RegisterTypes(); }
  } types;
  // The widths that the frames show.
  std::vector<int32_t> Widths(int frames, double seconds = 0.1) {
    std::vector<int32_t> widths;
    for (int i = 0; i < frames; ++i) {
      world.Frame(seconds);
      widths.push_back(area.GetWidth());
    }
    return widths;
  }
  World world;
  SceneObject& object = world.CreateObject("object");
  Area& area = object.AddComponent<Area>();
};

// The delay may still be set after Begin. The third frame is at 0.2 seconds, 0.05 past the delay,
// so the width is 100 + 200 * 0.05 / 0.4 = 125. The seventh would be at 0.45 and is held at 300.
TEST_F(TweenTest, RunsFromTheCurrentValueAndTellsItsEndOnce) {
  int32_t ends = 0;
  auto& tween = TweenWidth::Begin(object, 0.4f, 300);
  tween.delay = 0.15f;
  tween.SetOnFinished([&](Tweener*) { ++ends; });
  EXPECT_THAT(Widths(8), ElementsAre(100, 100, 125, 175, 225, 275, 300, 300));
  EXPECT_EQ(ends, 1);
  EXPECT_FALSE(tween.IsEnabled());
}

// In its first frame, creates a page with a running tween.
class Opener final : public Component {
 public:
  static void Describe(TypeBuilder<Opener>& type) { type.Name("Test.Opener").Base<Component>(); }
  void OnFrame() override {
    // Switches itself off so that later frames don't create further pages and replace area.
    SetEnabled(false);
    SceneObject& page = Service<World>().CreateObject("page");
    area = &page.AddComponent<Area>();
    auto& entrance = page.AddComponent<TweenWidth>();
    entrance.from = 50;
    entrance.duration = 0.4f;
    entrance.ignoreTimeScale = true;
  }
  Ref<Area> area;
};

TEST_F(TweenTest, AnEntranceBeginsAtItsStartHoweverLongItsPageLoaded) {
  Registry::Add<Opener>();
  auto& opener = object.AddComponent<Opener>();
  std::vector<int32_t> widths;
  for (const double seconds : {0.1, 2.0, 0.2, 0.2}) {
    world.Frame(seconds);
    widths.push_back(opener.area->GetWidth());
  }
  EXPECT_THAT(widths, ElementsAre(50, 50, 75, 100));
}

TEST_F(TweenTest, GoesBackFromWhereItIsAndFromTheEndAfterAReset) {
  auto& tween = TweenWidth::Begin(object, 0.4f, 200);
  Widths(3);
  tween.PlayReverse();
  // Turned round at 150, it goes back from there and not from 200, after one frame that still
  // shows 150.
  EXPECT_THAT(Widths(4), ElementsAre(150, 125, 100, 100));

  tween.ResetToBeginning();
  // A reset doesn't start a tween that has finished, while the one further down, still running,
  // stays on.
  EXPECT_FALSE(tween.IsEnabled());
  tween.PlayReverse();
  EXPECT_THAT(Widths(3), ElementsAre(200, 175, 150));
  tween.ResetToBeginning();
  EXPECT_TRUE(tween.IsEnabled());
  EXPECT_EQ(area.GetWidth(), 100);
}

TEST_F(TweenTest, FollowsScaledTimeUnlessToldOtherwise) {
  auto& tween = TweenWidth::Begin(object, 0.4f, 200);
  Widths(2);
  world.GetTime().scale = 0;
  // With a time scale of 0 the tween stands still at 125 but isn't over, and goes on from there
  // when it ignores the scale.
  EXPECT_THAT(Widths(2), ElementsAre(125, 125));
  tween.ignoreTimeScale = true;
  EXPECT_THAT(Widths(1), ElementsAre(150));
}

TEST_F(TweenTest, ItsEndMayBeginTheNext) {
  // The listener is registered for one end only. It begins a tween on the same object while the
  // first is still telling its end, and the new one starts from the 200 just reached.
  TweenWidth::Begin(object, 0.1f, 200).SetOnFinishedOnce([&](Tweener*) {
    TweenWidth::Begin(object, 0.2f, 400);
  });
  EXPECT_THAT(Widths(6), ElementsAre(100, 200, 200, 300, 400, 400));
  // With no duration the tween ends in its first frame, and its listener destroys the very object
  // it runs on.
  TweenWidth::Begin(object, 0, 50).SetOnFinished([&](Tweener*) { world.Destroy(object); });
  world.Frame(0.1);
  EXPECT_EQ(world.Find("object"), nullptr);
}

TEST_F(TweenTest, EachKindMovesItsOwnValue) {
  Transform& transform = object.GetTransform();
  TweenPosition::Begin(object, 0.2f, {10, 20, 0});
  TweenRotation::Begin(object, 0.2f, {0, 0, 360});
  TweenScale::Begin(object, 0.2f, {3, 3, 1});
  TweenColor::Begin(object, 0.2f, {0, 0.5f, 1, 1});
  TweenHeight::Begin(object, 0.2f, 0);
  // The second frame is at 0.1 of 0.2 seconds, so the values checked below are halfway.
  Widths(2);
  EXPECT_EQ(transform.GetLocalPosition(), Vector3(5, 10, 0));
  // The angles themselves are blended. A blend of rotations would see 0 and 360 as the same and
  // not turn at all.
  EXPECT_THAT(transform.GetLocalEulerAngles().z, FloatNear(180, 0.01f));
  EXPECT_EQ(transform.GetLocalScale(), Vector3(2, 2, 1));
  EXPECT_EQ(area.GetColor(), Color(0.5f, 0.75f, 1, 1));
  EXPECT_EQ(area.GetHeight(), 50);
  // Lets the tweens above finish before alpha starts from 1.
  Widths(1);
  TweenAlpha::Begin(object, 0.2f, 0);
  Widths(2);
  EXPECT_EQ(area.GetAlpha(), 0.5f);
}

}  // namespace
}  // namespace engine::ui

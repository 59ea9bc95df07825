/*
 * Steps clip players through the world frame by frame and checks weights, times, events, queues
 * and bone poses along the way. The fixture gives a test one object whose LayeredAnimation has two
 * layers, and three clips that the test may alter in place, since the states point at them. A test
 * acts on the player, lets Frames advance the world and reads the outcome through State, which
 * looks a state up by name and layer. Animator, LegacyAnimation and CutscenePlayer are tried on
 * further objects in the same world. Bone poses also depend on the static Animator::viewerCount,
 * so whoever raises it has to lower it again.
 */
#include "engine/scene/animation/LayeredAnimation.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/scene/animation/CutscenePlayer.h"
#include "engine/scene/animation/LegacyAnimation.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Keeps the texts of clip events in the order of their arrival. The events name their method by a
// string, which is why Describe has to list OnAnimationEvent among the type's methods.
class Listener final : public Component {
 public:
  static void Describe(TypeBuilder<Listener>& type) {
    type.Name("Test.Listener").Base<Component>().Methods<&Listener::OnAnimationEvent>();
  }
  void OnAnimationEvent(const std::string& text) { heard.push_back(text); }
  std::vector<std::string> heard;
};

// GoogleTest builds the fixture anew for each test, so altered clips and a stopped clock end with
// the test that made them.
class LayeredAnimationTest : public testing::Test {
 protected:
  LayeredAnimationTest() {
    Registry::Add<LayeredAnimation>();
    Registry::Add<LegacyAnimation>();
    Registry::Add<CutscenePlayer>();
    Registry::Add<Listener>();
    Set(once, "once", 1, false);
    Set(loop, "loop", 2, true);
    Set(other, "other", 1, false);
    // The lambda fills the layers while AddComponent is still at work. That is why "Default"
    // already has weight 1 before a frame has run.
    animation =
        &static_cast<LayeredAnimation&>(object.AddComponent(TypeOf<LayeredAnimation>(), [&](Component& made) {
          auto& layers = static_cast<LayeredAnimation&>(made).m_Layers;
          layers.resize(2);
          // A state's name is separate from its clip's name: the clip "loop" is reached as
          // "Default" on both layers. The states marked true play from the start.
          layers[0].states = {{&loop, "Default", true}, {&once, "once", false}, {&other, "other", false}};
          layers[1].states = {{&loop, "Default", true}};
        }));
  }
  static void Set(AnimationClip& clip, const char* name, float length, bool loops) {
    clip.name = name;
    clip.length = length;
    clip.isLooping = loops;
  }
  LayeredAnimation::State State(std::string_view name, int32_t layer = 0) {
    return animation->GetState(name, layer);
  }
  // An eighth of a second is exact in binary, so sums of frames hit clip lengths precisely and
  // times can be compared with EXPECT_EQ.
  void Frames(int count, double seconds = 0.125) {
    for (int i = 0; i < count; ++i) world.Frame(seconds);
  }

  // Has to be declared before object, whose initialiser already uses it.
  World world;
  AnimationClip once, loop, other;
  SceneObject& object = world.CreateObject("Hero");
  LayeredAnimation* animation;
};

TEST_F(LayeredAnimationTest, FadesFromOneClipToTheNext) {
  EXPECT_EQ(State("Default").weight(), 1);
  EXPECT_TRUE(animation->CrossFade("once", 0.25f, 0));
  // One frame is half of the 0.25 s fade: 0.125 / 0.25 = 0.5 for both clips.
  Frames(1);
  EXPECT_FLOAT_EQ(State("Default").weight(), 0.5f);
  EXPECT_FLOAT_EQ(State("once").weight(), 0.5f);
  // The running fade keeps its pace. Had the 10 s replaced it, the next frame would barely move
  // the weight instead of finishing at 1.
  animation->CrossFade("once", 10, 0);
  Frames(1);
  EXPECT_EQ(State("once").weight(), 1) << "a slower fade to the same clip changes nothing";
  EXPECT_FALSE(State("Default").enabled());
  EXPECT_TRUE(animation->IsPlaying("Default", 1)) << "layers don't touch each other";
  // With the two frames before, this makes 8 * 0.125 = 1 s, the whole length of "once".
  Frames(6);
  EXPECT_FALSE(animation->IsPlaying("once", 0)) << "over at its length";
  EXPECT_EQ(State("once").time(), 1);
  animation->Play("once", 0);
  EXPECT_EQ(State("once").time(), 0) << "a finished clip begins anew";
  Frames(100);
  EXPECT_TRUE(animation->IsPlaying("Default", 1)) << "a looping clip goes on";
}

TEST_F(LayeredAnimationTest, StatesThatNeverGainedWeightEndToo) {
  animation->CrossFade("once", 1, 0);
  // No frame runs between the two fades, so "once" is still at weight 0 when "other" displaces it.
  // It must be switched off all the same.
  animation->CrossFade("other", 1, 0);
  EXPECT_FALSE(State("once").enabled());
  world.GetTime().scale = 0;
  // A blend over 0 s has to arrive even though the stopped clock gives the frame no time to divide
  // by.
  animation->Blend("once", 0.5f, 0, 0);
  Frames(1);
  EXPECT_EQ(State("once").weight(), 0.5f) << "in a paused frame";
}

TEST_F(LayeredAnimationTest, ASecondLifeBeginsAtTheStart) {
  Frames(3);
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_EQ(State("Default").time(), 0);
}

TEST_F(LayeredAnimationTest, QueuedClipsPlayInTheirOrder) {
  // In frames: "once" runs from 0 to 8, "other" fades in at 4 and ends at 12, and the second
  // "once" runs from 12 to 20.
  animation->Play("once", 0);
  EXPECT_FALSE(animation->CrossFadeQueued("missing", 0.5f, QueueMode::CompleteOthers, 0));
  animation->CrossFadeQueued("other", 0.5f, QueueMode::CompleteOthers, 0);
  animation->PlayQueued("once", QueueMode::CompleteOthers, 0);
  Frames(3);
  EXPECT_FALSE(animation->IsPlaying("other", 0));
  Frames(1);
  EXPECT_TRUE(animation->IsPlaying("other", 0)) << "half a second before the end of the first";
  // Frame 11: the first "once" is over since frame 8, and the queued one still waits for "other"
  // to end.
  Frames(7);
  EXPECT_FALSE(State("once").enabled());
  Frames(1);
  EXPECT_TRUE(animation->IsPlaying("once", 0));
  EXPECT_FALSE(animation->IsPlaying("other", 0));
  // One frame more than the clip needs. A queued clip plays as a clone, which would raise the
  // count above the three states of the layer if it stayed behind.
  Frames(9);
  EXPECT_EQ(animation->GetClipCount(0), 3) << "the clones are gone";

  animation->PlayQueued("once", QueueMode::CompleteOthers, 0);
  animation->Play("Default", 0);
  Frames(30);
  EXPECT_EQ(animation->GetClipCount(0), 3) << "playing something at once forgets what waits";
}

TEST_F(LayeredAnimationTest, ClipsCallTheirObject) {
  auto& listener = object.AddComponent<Listener>();
  loop.AddEvent({"OnAnimationEvent", "step", 1});
  once.AddEvent({"OnAnimationEvent", "begin", 0});
  once.AddEvent({"OnAnimationEvent", "end", 1});
  // 24 frames are 3 s. The clip is 2 s long and its event lies at 1 s, so each layer passes it at
  // 1 s and at 3 s: four calls in all.
  Frames(24);
  EXPECT_THAT(listener.heard, ElementsAre("step", "step", "step", "step")) << "on both layers";
  listener.heard.clear();
  // Silences the second layer, as its "step" events would mix with those of "once". Play takes
  // care of "Default" on the first layer.
  animation->Stop("Default", 1);
  animation->Play("once", 0);
  // Runs past the end at 1 s: events exactly at the start and exactly at the length are each heard
  // once.
  Frames(12);
  EXPECT_THAT(listener.heard, ElementsAre("begin", "end"));
  listener.heard.clear();
  animation->Play("once", 0);
  // The time is set before a frame has run, so the next frame covers 0.5 to 0.625 s and the event
  // at 0 is skipped.
  State("once").time(0.5f);
  Frames(1);
  EXPECT_THAT(listener.heard, IsEmpty()) << "a jump passes nothing";
}

TEST_F(LayeredAnimationTest, TheSimulationReadsTheFieldsOnly) {
  EXPECT_TRUE(animation->FindClip("Default", 0)->loops);
  EXPECT_FALSE(animation->FindClip("once", 0)->loops);
  // Layers -1 and 2 lie outside the two that exist; layer 1 exists but has no state "once". All
  // three give an empty result and no exception.
  for (const int32_t layer : {-1, 1, 2}) EXPECT_FALSE(animation->FindClip("once", layer));
  animation->AddState(once, "new", 1);
  EXPECT_TRUE(animation->FindClip("new", 1));
  // Held across the removal on purpose: a handle belongs to one state, not to a name, so adding
  // "new" again must not revive it.
  const auto state = State("new", 1);
  animation->RemoveState("new", 1);
  EXPECT_FALSE(animation->FindClip("new", 1));
  EXPECT_FALSE(state.isValid());
  EXPECT_THROW(state.time(), std::logic_error);
  animation->AddState(once, "new", 1);
  EXPECT_FALSE(state.isValid()) << "another state in the same slot";
  once.legacy = true;
  EXPECT_THROW(animation->AddState(once, "legacy", 1), std::invalid_argument);

  // Here the fields are filled only after AddComponent has returned, and FindClip still sees them,
  // as it reads m_Layers directly.
  LayeredAnimation& blank = world.CreateBlank("Template").AddComponent<LayeredAnimation>();
  blank.m_Layers.resize(1);
  blank.m_Layers[0].states = {{&loop, "run", false}};
  EXPECT_TRUE(blank.FindClip("run", 0)) << "a template answers too";
}

TEST_F(LayeredAnimationTest, MissingStatesAreLogged) {
  const LogCapture log;
  EXPECT_FALSE(animation->Play("nothing", 0));
  EXPECT_TRUE(log.Contains("Cannot play state with name nothing because there is no state with that name"));
  EXPECT_FALSE(animation->AddState(once, "once", 0));
  EXPECT_TRUE(log.Contains("Cannot add state with name once, because a state with that name already exists"));
  // The layer doesn't exist, which makes Play return false as a missing state does.
  EXPECT_FALSE(animation->Play("once", 7));
}

TEST_F(LayeredAnimationTest, TheAnimatorStopsAndSpeedsUpTheLayers) {
  animation->Play("once", 0);
  // Two frames at double speed: 2 * 0.125 * 2 = 0.5 s of clip time. Once the animator is disabled,
  // that time stands still.
  animation->animator().speed = 2;
  Frames(2);
  EXPECT_FLOAT_EQ(State("once").time(), 0.5f);
  animation->animator().SetEnabled(false);
  Frames(2);
  EXPECT_FLOAT_EQ(State("once").time(), 0.5f);
  // Starting a clip switches the disabled animator on again.
  animation->CrossFade("once", 0, 0);
  EXPECT_TRUE(animation->animator().IsEnabled());
}

TEST_F(LayeredAnimationTest, AControllerFollowsItsParameters) {
  AnimatorController controller;
  controller.name = "moves";
  controller.parameters = {{"speed", AnimatorController::ParameterType::Float, 0},
                           {"jump", AnimatorController::ParameterType::Trigger, 0}};
  auto& layer = controller.layers.emplace_back();
  // "Move" mixes two clips along the parameter "speed", with "once" placed at 0 and "loop" at 4.
  // "Jump" has a single clip and needs no parameter.
  layer.states = {{"Move", 1, {{&once, {0, 0}}, {&loop, {4, 0}}}, "speed", ""},
                  {"Jump", 1, {{&other, {}}}, "", ""}};
  // The first transition names no state to leave and is taken out of "Move" when the trigger is
  // set. The second has no conditions and is taken once "Jump" has played through.
  layer.transitions = {{"", "Jump", 0.25f, -1, {{"jump", AnimatorController::Comparison::If, 0}}},
                       {"Jump", "Move", 0, 1, {}}};
  Animator& animator = world.CreateObject("Door").AddComponent<Animator>();
  animator.SetController(&controller);
  EXPECT_THAT(controller.GetClips(), ElementsAre(&once, &loop, &other));

  const auto samples = [&] {
    std::vector<std::pair<std::string, float>> seen;
    for (const ClipSample& sample : animator.GetPlayable()->GetSamples(0))
      seen.push_back({sample.clip->name, sample.weight});
    return seen;
  };
  EXPECT_THAT(samples(), ElementsAre(testing::Pair("once", 1)));
  // 1 is a quarter of the way from 0 to 4, hence 0.75 and 0.25. At 0 the clip without weight was
  // left out of the samples.
  animator.SetFloat(Animator::StringToHash("speed"), 1);
  EXPECT_THAT(samples(), ElementsAre(testing::Pair("once", 0.75f), testing::Pair("loop", 0.25f)));
  animator.SetTrigger(Animator::StringToHash("jump"));
  // The first frame only takes the transition, the second brings it to 0.125 / 0.25 = 0.5. The
  // shares of "Move" are halved to 0.375 and 0.125, and the sum remains 1.
  Frames(2);
  EXPECT_THAT(samples(), ElementsAre(testing::Pair("once", 0.375f), testing::Pair("loop", 0.125f),
                                     testing::Pair("other", 0.5f)));
  Frames(1);
  EXPECT_TRUE(animator.GetPlayable()->IsPlaying("Jump"));
  EXPECT_FALSE(animator.GetBool(Animator::StringToHash("jump"))) << "used up";
  Frames(8);
  EXPECT_TRUE(animator.GetPlayable()->IsPlaying("Move"));
  EXPECT_EQ(Animator::StringToHash(""), 0);
}

TEST_F(LayeredAnimationTest, ThePlainPlayerFindsClipsByName) {
  auto& player = world.CreateObject("Chest").AddComponent<LegacyAnimation>();
  player.AddClip(once, "open");
  EXPECT_TRUE(player.HasClip("open"));
  EXPECT_FALSE(player.IsPlaying("close"));
  EXPECT_FALSE(player.Play("close"));
  EXPECT_TRUE(player.Play("open"));
  Frames(7);
  EXPECT_TRUE(player.IsPlaying("open"));
  Frames(1);
  EXPECT_FALSE(player.IsPlaying("open"));
  // The wrap mode given here overrides the clip's own isLooping, which is false: after 2.5 s a
  // clip of 1 s still plays.
  player.CrossFade("open", WrapMode::Loop, 2);
  Frames(20);
  EXPECT_TRUE(player.IsPlaying());
}

TEST_F(LayeredAnimationTest, BonesMoveOnlyForThoseWhoLook) {
  // The clips below say "Hips", although the bone sits at "Body/Hips" as seen from the player.
  // They have to find it below the missing parent.
  Transform& body = world.CreateObject("Body", &object.GetTransform()).GetTransform();
  Transform& hips = world.CreateObject("Hips", &body).GetTransform();
  Transform& arm = world.CreateObject("Arm", &hips).GetTransform();
  // The arm swings from 0 to 90 degrees, then the other way; the hips rise.
  const auto swing = [](float degrees) {
    ClipCurves curves;
    auto& hipsTrack = curves.tracks.emplace_back();
    hipsTrack.path = "Hips";
    hipsTrack.position = {{0, 1}, {{0, 0, 0}, {0, 2, 0}}};
    auto& armTrack = curves.tracks.emplace_back();
    armTrack.path = "Hips/Arm";
    armTrack.rotation = {{0, 1}, {Quaternion(), Quaternion::Euler({0, degrees, 0})}};
    return curves;
  };
  // One clip takes its curves through the packed form and the other directly, so the poses below
  // also prove the round trip.
  once.SetCurves(ReadCurves(WriteCurves(swing(90))));
  other.SetCurves(swing(-90));
  animation->Stop();
  animation->Play("once", 0);
  // Without a viewer the clip's time runs on to 0.5 s, but no bone is written.
  Frames(4);
  EXPECT_EQ(hips.GetLocalPosition(), Vector3::Zero());
  ++Animator::viewerCount;
  // At 0.625 s the hips are at 2 * 0.625 = 1.25 and the arm at 90 * 0.625 = 56.25 degrees.
  Frames(1);
  EXPECT_NEAR(hips.GetLocalPosition().y, 1.25f, 1e-5);
  EXPECT_NEAR(arm.GetLocalEulerAngles().y, 56.25f, 1);
  State("once").time(1);
  State("once").speed(0);
  animation->Sample();
  EXPECT_NEAR(arm.GetLocalEulerAngles().y, 90, 0.01);

  AvatarMask arms;
  arms.paths = {"Hips/Arm"};
  animation->AddState(other, "other", 1);
  animation->SetLayerMask(1, &arms);
  animation->Play("other", 1);
  State("other", 1).time(1);
  // "other" would put the hips at 2. The 9 shows whether the mask keeps its track away from them;
  // the arm's -90 degrees read back as 270.
  hips.SetLocalPosition({0, 9, 0});
  animation->Stop("once", 0);
  animation->Sample();
  EXPECT_NEAR(arm.GetLocalEulerAngles().y, 270, 0.01);
  EXPECT_EQ(hips.GetLocalPosition().y, 9) << "not in the mask";

  // The same bones under another parent: the clips find them, and the mask may name their real path.
  hips.SetParent(&world.CreateObject("Body", &animation->GetTransform()).GetTransform());
  AvatarMask real;
  real.paths = {"Body/Hips/Arm"};
  animation->SetLayerMask(1, &real);
  // Clears the old pose, so that 270 can only come from the Sample that follows.
  arm.SetLocalRotation({});
  animation->Sample();
  EXPECT_NEAR(arm.GetLocalEulerAngles().y, 270, 0.01);
  animation->Stop();
  Frames(1);
  EXPECT_NEAR(arm.GetLocalEulerAngles().y, 270, 0.01) << "the last pose stays";
  --Animator::viewerCount;
}

TEST_F(LayeredAnimationTest, DoorsShowTheirFirstAndLastPoseAndOpenAnewWhenShownAgain) {
  ClipCurves curves;
  auto& track = curves.tracks.emplace_back();
  track.path = "Wing";
  track.position = {{0, 1}, {{0, 1, 0}, {0, 3, 0}}};
  once.SetCurves(curves);
  AnimatorController controller;
  controller.layers.emplace_back().states = {{"Open", 1, {{&once, {}}}, "", ""}};
  // One way to open the same door per player. The addPlayer lambdas refer to the controller and
  // the clip, which outlive the loop.
  struct Door {
    const char* player;
    std::function<void(SceneObject&)> addPlayer;
    bool startsAnew;
  } doors[] = {
      {"Animator", [&](SceneObject& o) { o.AddComponent<Animator>().SetController(&controller); }, true},
      {"Animation",
       [&](SceneObject& o) {
         o.AddComponent(TypeOf<LegacyAnimation>(),
                        [&](Component& made) { static_cast<LegacyAnimation&>(made).clip = &once; });
       },
       true},
      {"LayeredAnimation",
       [&](SceneObject& o) {
         o.AddComponent(TypeOf<LayeredAnimation>(), [&](Component& made) {
           static_cast<LayeredAnimation&>(made).m_Layers.emplace_back().states = {{&once, "Default", true}};
         });
       },
       false},
  };
  ++Animator::viewerCount;
  for (const Door& door : doors) {
    SCOPED_TRACE(door.player);
    SceneObject& made = world.CreateObject("Door");
    Transform& wing = world.CreateObject("Wing", &made.GetTransform()).GetTransform();
    // A height the clip never has, so the 1 below must have been written by the player.
    wing.SetLocalPosition({0, 9, 0});
    door.addPlayer(made);
    // A frame without duration: the first pose has to show before any time has passed.
    Frames(1, 0);
    EXPECT_EQ(wing.GetLocalPosition().y, 1);
    // The times are 0.3, 0.6, 0.9 and 1.2 s. The last step jumps over the end at 1 s, and the wing
    // must still land on 3 and not stay at the 2.8 of 0.9 s.
    Frames(4, 0.3);
    EXPECT_EQ(wing.GetLocalPosition().y, 3);
    if (!door.startsAnew) continue;
    Frames(1);
    made.SetActive(false);
    Frames(1);
    made.SetActive(true);
    Frames(1, 0);
    EXPECT_EQ(wing.GetLocalPosition().y, 1);
  }
  --Animator::viewerCount;
}

TEST_F(LayeredAnimationTest, CutscenesPlayOnWhileTheGameStands) {
  SceneObject& actor = world.CreateObject("Actor");
  actor.SetActive(false);
  auto& cutscene = world.CreateObject("Cutscene").AddComponent<CutscenePlayer>();
  cutscene.clip = &once;
  cutscene.actors = {&actor};
  int finished = 0;
  cutscene.onFinished.Add([&](CutscenePlayer&) { ++finished; });
  world.GetTime().scale = 0;
  cutscene.Play();
  EXPECT_TRUE(actor.IsActiveSelf());
  // The scale is 0, so only unscaled time can bring the scene on: 0.875 s now, then past 1 s with
  // the next two frames.
  Frames(7);
  EXPECT_EQ(finished, 0);
  Frames(2);
  EXPECT_EQ(finished, 1);
  EXPECT_FALSE(actor.IsActiveSelf());
  cutscene.Play();
  // Playing again ends the running scene first, and that end is reported like any other. Stopping
  // when nothing plays reports nothing.
  cutscene.Play();
  EXPECT_EQ(finished, 2) << "the first was stopped";
  cutscene.Stop();
  EXPECT_EQ(finished, 3);
  cutscene.Stop();
  EXPECT_EQ(finished, 3);
}

}  // namespace
}  // namespace engine

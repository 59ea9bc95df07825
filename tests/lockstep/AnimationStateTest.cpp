/*
 * Runs an animation-driven state inside a real state machine and checks its frames, loops,
 * effects, sounds and camera, and after that the curves that turn time into movement. Test doubles
 * write what they are asked to do into the shared list behind Calls; Calls::Take empties it, so an
 * expectation covers what happened since the previous Take. A tick advances BattleTime first and
 * the machine second. At speed one a tick is one frame of 0.05 seconds, so an animation of one
 * second has twenty frames.
 */
#include "core/HeldSwitch.h"
#include "core/MessengerEvents.h"
#include "lockstep/objects/AnimCurveManager.h"
#include "lockstep/states/AnimationBasedState.h"
#include "lockstep/states/StateComponent.h"
#include "tests/lockstep/BattleTime.h"
#include "tests/lockstep/Machine.h"
#include "tests/lockstep/TestBattle.h"

namespace battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Clips final : public AnimationClips {
 public:
  static void Describe(engine::TypeBuilder<Clips>& type) { type.Name("Test.Clips").Base<AnimationClips>(); }
  // The name alone decides: "missing" has no clip, "loop" has a looping one, and other names get a
  // clip that plays once.
  std::optional<Clip> FindClip(std::string_view name, int32_t) const override {
    if (name == "missing") return std::nullopt;
    return Clip{name == "loop"};
  }
  void SetTime(std::string_view, int32_t, float seconds) override { time = seconds; }
  void SetSpeed(std::string_view, int32_t, float value) override { speed = value; }
  float GetSpeed(std::string_view, int32_t) const override { return speed; }
  // Minus one means that no time has been set yet. Time and speed are shared by all names and
  // layers.
  float time = -1;
  float speed = 1.5f;
};

class Receiver final : public LayeredAnimationReceiver {
 public:
  static void Describe(engine::TypeBuilder<Receiver>& type) {
    type.Name("Test.Receiver").Base<LayeredAnimationReceiver>();
  }
  void OnAnimationState(const AIAnimationState&) override {}
  void OnAnimationState(std::span<const engine::Ref<AIAnimationState>> animations) override {
    // Notes the first animation of the list, which therefore must not be empty, and whether the
    // change skips its transition.
    Calls::Note("play " + animations[0]->name + (ignoreTransTime ? " at once" : ""));
  }
};

class AnimatedState final : public AnimationBasedState {
 public:
  static void Describe(engine::TypeBuilder<AnimatedState>& type) {
    type.Name("Test.AnimatedState").Base<AnimationBasedState>();
  }
  void DoAction(AIBehaviors& fsm) override {
    // The base goes first, so frames holds the frame of the step just made, and act may leave the
    // state after the base has done its part.
    AnimationBasedState::DoAction(fsm);
    frames.push_back(curAnimFrame);
    if (act) act();
  }
  void PostAction(AIBehaviors& fsm) override {
    AnimationBasedState::PostAction(fsm);
    ++posts;
  }
  using AnimationBasedState::SwitchAnimation;
  std::function<void()> act;
  int posts = 0;
  void onNewStateLoop(int32_t lastTimes) override { loops.push_back(lastTimes); }
  std::vector<int32_t> frames;
  std::vector<int32_t> loops;
};

// Stands in for effects, sounds and the camera while it lives, and delivers nothing by itself: the
// callbacks for a loaded effect and a finished camera recovery are kept until the test calls them.
// That lets a test choose whether an instance arrives before or after its state has ended.
class Player final : public EffectPlayer, public SoundPlayer, public CameraStage {
 public:
  Player() {
    EffectPlayer::current = this;
    SoundPlayer::current = this;
    CameraStage::current = this;
  }
  ~Player() override {
    EffectPlayer::current = nullptr;
    SoundPlayer::current = nullptr;
    CameraStage::current = nullptr;
  }
  void Play(const BaseFX& fx, engine::SceneObject&, ReadyCallback ready) override {
    Calls::Note("fx " + fx.stateFXName);
    pending.push_back(std::move(ready));
  }
  void Stop(const PlayedFX& played) override {
    if (played) Calls::Note("stop fx " + played.instance->GetName());
  }
  engine::Component* Play(const BaseAudioInfo& audio, engine::SceneObject& owner) override {
    Calls::Note("sound " + audio.audioClip.eventName);
    // A component that is at hand serves as the handle for the playing sound; Stop and Pause
    // ignore it.
    return &owner.GetTransform();
  }
  void Stop(const BaseAudioInfo& audio, engine::Component&) override {
    Calls::Note("stop sound " + audio.audioClip.eventName);
  }
  void Pause(const BaseAudioInfo& audio, engine::Component&, bool paused) override {
    Calls::Note((paused ? "pause " : "resume ") + audio.audioClip.eventName);
  }
  std::shared_ptr<void> HoldMainCamera() override { return camera.Hold(); }
  std::shared_ptr<void> HoldGUI() override { return gui.Hold(); }
  void RecoverFrom(engine::Vector3, engine::Quaternion, std::function<void()> completed) override {
    Calls::Note("recover");
    recovered = std::move(completed);
  }
  std::vector<ReadyCallback> pending;
  std::function<void()> recovered;
  // The switch goes off with the first hold and on again when the last hold is released, so
  // overlapping holders cause one note each way.
  core::HeldSwitch camera{[](bool on) { Calls::Note(on ? "camera on" : "camera off"); }};
  core::HeldSwitch gui{[](bool on) { Calls::Note(on ? "gui on" : "gui off"); }};
};

class AnimationState : public MachineTest {
 protected:
  AnimationState() {
    engine::Registry::Add<AnimatedState>();
    engine::Registry::Add<Clips>();
    engine::Registry::Add<Receiver>();
    // The state needs a receiver, a clips component and an animation on its object;
    // EndsAtOnceWhenSomethingIsMissing takes them away one by one.
    fsm.animationCallbackComponent = &object.AddComponent<Receiver>();
    object.AddComponent<Clips>();
    state = &AddState<AnimatedState>("Attack");
    animation = &object.AddComponent<AIAnimationState>();
    animation->name = "hit";
    animation->length = LFloat::one;
    state->animationStates = {animation};
    // The machine enters this state with its first tick, so tests can still change the state
    // before that.
    fsm.initialState = state;
    AddState("Idle");
  }
  // Until the state is finished; at most a hundred ticks.
  int32_t TicksToEnd() {
    for (int32_t ticks = 1; ticks <= 100; ++ticks) {
      Tick();
      if (state->isFinished) return ticks;
    }
    // The limit keeps an endless loop from hanging the test.
    return -1;
  }
  void Tick() {
    BattleTime::Tick();
    fsm.OnFixedUpdate();
  }

  BattleTime time;
  AnimatedState* state;
  AIAnimationState* animation;
};

TEST_F(AnimationState, CountsFramesAndEndsWithItsClip) {
  // Tick n shows frame n times speed, and a single pass ends on the tick after its last frame.
  // With a fade of 0.2 the last frame is 0.8 * 20 = 16, so tick 17 ends it; at half speed frame 20
  // comes with tick 40 and the end with tick 41. Two passes of a loop end on tick 40 itself, where
  // a third would begin, so 39 is the last frame. Without a number of passes a loop goes on, and
  // the limit of 100 ticks gives -1.
  const struct {
    const char* clip;
    LFloat speed, fade, passes;
    int32_t ticks;
    int32_t lastFrame;
  } cases[] = {
      // It fades out during the last 0.2 seconds.
      {"hit", LFloat::one, LFloat(0.2f), {}, 17, 16}, {"hit", LFloat::one, {}, {}, 21, 20},
      {"hit", LFloat::half, {}, {}, 41, 20},          {"hit", LFloat::two, {}, {}, 11, 20},
      {"loop", LFloat::one, {}, LFloat::two, 40, 39}, {"loop", LFloat::one, {}, {}, -1, 100},
  };
  int32_t number = 0;
  for (const auto& entry : cases) {
    SCOPED_TRACE(number++);
    animation->name = entry.clip;
    animation->speed = entry.speed;
    animation->defaultTransitionTime = entry.fade;
    state->maxAnimLoopTimes = entry.passes;
    Change("Attack");
    state->frames.clear();
    // Frame 0 counts as reached on entry, before any tick, so that things due at frame 0 are not
    // missed.
    EXPECT_TRUE(state->IsFrameJustMatched(0));
    EXPECT_EQ(TicksToEnd(), entry.ticks);
    EXPECT_EQ(state->frames.back(), entry.lastFrame);
  }
  // The last case ran for a hundred ticks; a new entry has to start its time from zero.
  Change("Attack");
  EXPECT_FALSE(state->isFinished);
  EXPECT_EQ(state->stateTime, LFloat::zero);
}

TEST_F(AnimationState, TellsOnceThatItIsFinished) {
  int told = 0;
  state->onStateFinished.Add([&told] { ++told; });
  TicksToEnd();
  const LFloat time = state->stateTime;
  // One more tick after the end must neither tell again nor move the time on.
  Tick();
  EXPECT_EQ(told, 1);
  EXPECT_EQ(state->stateTime, time);
}

TEST_F(AnimationState, GoesOnInItsLoopWhenItFollowsItself) {
  animation->name = "loop";
  state->allowLoop = true;
  state->loopBeginFrame = 10;
  state->loopEndFrame = 20;
  state->maxLoopTimes = 3;
  Tick();
  EXPECT_THAT(Calls::Take(), ElementsAre("play loop"));
  // Frame 1 lies before the section.
  Change("Attack");
  EXPECT_EQ(state->curAnimFrame, 0);
  // Minus one marks an entry that begins from the start: the first one and the change just made.
  EXPECT_THAT(std::exchange(state->loops, {}), ElementsAre(-1, -1));
  std::vector<int32_t> counts;
  // Ten ticks bring the state from frame 0 to 10 in the first round and from 10 to 20 in the later
  // ones. Both ends belong to the section, so following itself leads back to frame 10 instead of
  // 0.
  const auto loop = [&] {
    for (int i = 0; i < 10; ++i) Tick();
    Change("Attack");
    counts.push_back(state->stateLoopedTimes);
  };
  Calls::Take();
  for (int i = 0; i < 4; ++i) loop();
  EXPECT_EQ(state->curAnimFrame, 10);
  EXPECT_EQ(state->prevAnimFrame, -1);
  // Frame 10 of twenty per second is 0.5 seconds; the clip is moved there and played without a
  // transition, as a blend would show in the middle of a loop.
  EXPECT_EQ(object.GetComponent<Clips>()->time, 0.5f);
  // The hook gets the count from before the change, while counts below holds the one after it.
  EXPECT_THAT(state->loops, ElementsAre(0, 1, 2, 3));
  EXPECT_EQ(Calls::Take()[0], "play loop at once");
  // Until now the count stayed at its maximum of 3 in the fourth round; with Repeat it goes back
  // to 0.
  state->modeOnReachMax = AnimationBasedState::MaxLoopTimesMode::Repeat;
  loop();
  EXPECT_THAT(counts, ElementsAre(1, 2, 3, 3, 0));
  // Another state in between begins anew.
  Change("Idle");
  Change("Attack");
  EXPECT_EQ(state->curAnimFrame, 0);
  EXPECT_EQ(state->loops.back(), -1);
}

TEST_F(AnimationState, SwitchesAnimationsAndKeepsTheTime) {
  const engine::LogCapture log;
  auto& other = object.AddComponent<AIAnimationState>();
  auto& missing = object.AddComponent<AIAnimationState>();
  other.name = "loop";
  other.length = LFloat::two;
  missing.name = "missing";
  state->animationStates = {animation, &other, &missing};
  for (int i = 0; i < 4; ++i) Tick();
  state->SwitchAnimation(fsm, 2);
  // Asking twice for the animation without a clip logs one line, and the current animation goes on
  // with its length of one second.
  state->SwitchAnimation(fsm, 2);
  EXPECT_EQ(log.Lines().size(), 1u);
  Tick();
  EXPECT_EQ(state->totalAnimTime, LFloat::one);
  state->SwitchAnimation(fsm, 1);
  // Five ticks have passed, so the new clip is set to 5 * 0.05 = 0.25 seconds, and the next tick
  // shows frame 6 rather than 1.
  EXPECT_EQ(object.GetComponent<Clips>()->time, 0.25f);
  EXPECT_EQ(state->totalAnimTime, LFloat::two);
  Tick();
  EXPECT_EQ(state->curAnimFrame, 6);
}

// What a step begins after its state was left would never end.
TEST_F(AnimationState, AStepEndsWithItsEntry) {
  // PostAction belongs to the entry whose DoAction ran before it. Staying gives two posts in two
  // ticks; a step that leaves gets none, even when it leads back into the same state.
  const struct {
    const char* to;
    int posts;
  } cases[] = {{nullptr, 2}, {"Idle", 0}, {"Attack", 0}};
  for (const auto& entry : cases) {
    Change("Attack");
    state->posts = 0;
    state->act = [&] {
      if (entry.to) Change(entry.to);
    };
    Tick();
    if (!entry.to) Tick();
    EXPECT_EQ(state->posts, entry.posts);
    EXPECT_FALSE(state->isFinished);
  }
  // The last case entered Attack again in the middle of a step; the rest of that step must not
  // write its frame into the new entry.
  EXPECT_EQ(state->prevAnimFrame, -1);
}

TEST_F(AnimationState, EndsAtOnceWhenSomethingIsMissing) {
  engine::LogCapture log;
  // What is taken away stays away, yet each round logs one line. That fixes the order of the
  // checks: receiver, clips component, animation state and last the clip.
  animation->name = "missing";
  EXPECT_EQ(TicksToEnd(), 1);
  // The list must let go of the animation before it is destroyed.
  state->animationStates = {nullptr};
  world.Destroy(*animation);
  Change("Attack");
  EXPECT_EQ(TicksToEnd(), 1);
  world.Destroy(*object.GetComponent<Clips>());
  Change("Attack");
  EXPECT_EQ(TicksToEnd(), 1);
  world.Destroy(*object.GetComponent<Receiver>());
  Change("Attack");
  EXPECT_EQ(TicksToEnd(), 1);
  std::vector<std::string> lines;
  for (const auto& line : log.Lines()) lines.push_back(line.text);
  EXPECT_THAT(
      lines,
      ElementsAre(
          "Cannot find the animation [missing] when running in the state [Attack] of the game object "
          "[Goblin]",
          "No animation state is found for [AnimatedState] of game object [Goblin]",
          "No animation component is found for [AnimatedState] of game object [Goblin]",
          "No legacyAnimationCallback component is found for [AnimatedState] of game object [Goblin]"));
}

TEST_F(AnimationState, PlaysEffectsAndSoundsByFrame) {
  Player player;
  engine::SceneObject& instance = world.CreateObject("instance");
  state->stateFXs.resize(2);
  state->stateFXs[0].stateFXName = "dust";
  state->stateFXs[1].stateFXName = "glow";
  state->stateFXs[1].startFrame = 2;
  state->stateFXs[1].keepOnEnd = true;
  state->stateFXs[1].keepAfterFrame = 3;
  state->audioInfos.resize(1);
  state->audioInfos[0].audioClip.eventName = "step";
  // 0.1 seconds is frame 2, the same frame in which the second effect starts.
  state->audioInfos[0].startTime = 0.1f;
  Tick();
  EXPECT_THAT(Calls::Take(), ElementsAre("play hit", "fx dust"));
  Tick();
  Tick();
  EXPECT_THAT(Calls::Take(), ElementsAre("fx glow", "sound step"));
  // Both effects get the same instance, so the single stop noted below means that one of the two
  // was left playing.
  for (auto& ready : player.pending) ready({&instance, 1});
  Change("Idle");
  EXPECT_THAT(Calls::Take(), ElementsAre("stop fx instance", "stop sound step", "Idle.Init"));
  // One that arrives after its state stops at once, unless it was to stay.
  Change("Attack");
  Tick();
  Tick();
  Change("Idle");
  Calls::Take();
  // Entries 2 and 3 are the dust and the glow of the second entry; both were still loading when
  // the state was left.
  player.pending[2]({&instance, 1});
  player.pending[3]({&instance, 2});
  EXPECT_THAT(Calls::Take(), ElementsAre("stop fx instance"));
}

// Otherwise the effects of all missed states would be shown together.
TEST_F(AnimationState, MissedStatesKeepNoEffects) {
  Player player;
  engine::SceneObject& instance = world.CreateObject("instance");
  std::vector<ProjectileFX> trails(2);
  trails[0].keepOnEnd = trails[1].keepOnEnd = true;
  // From here on the world counts as catching up on ticks, which overrules keepOnEnd.
  const MissedTicks missed(world);
  StateComponent::PlayFX(object, 0, trails);
  // The first effect has arrived before StopFX and the second arrives after it; both ways must end
  // in a stop.
  player.pending[0]({&instance, 1});
  Calls::Take();
  StateComponent::StopFX(trails);
  EXPECT_THAT(Calls::Take(), ElementsAre("stop fx instance"));
  player.pending[1]({&instance, 2});
  EXPECT_THAT(Calls::Take(), ElementsAre("stop fx instance"));
}

TEST_F(AnimationState, ALoopingSoundStartsWithEveryPass) {
  Player player;
  animation->name = "loop";
  // Half a second is ten frames, so passes begin at frames 0, 10 and 20.
  animation->length = LFloat::half;
  state->audioInfos.resize(1);
  state->audioInfos[0].audioClip.eventName = "step";
  state->audioInfos[0].startFrame = 3;
  state->audioInfos[0].loop = true;
  std::vector<int32_t> started, stopped;
  for (int32_t i = 0; i < 25; ++i) {
    Tick();
    for (const std::string& call : Calls::Take()) {
      if (call == "sound step") started.push_back(state->curAnimFrame);
      if (call == "stop sound step") stopped.push_back(state->curAnimFrame);
    }
  }
  // Three frames into each pass the sound starts, and the beginning of the next pass stops it.
  EXPECT_THAT(started, ElementsAre(3, 13, 23));
  EXPECT_THAT(stopped, ElementsAre(10, 20));

  // Its frames go by in threes now.
  animation->speed = LFloat(3);
  // Idle in between makes Attack begin anew with the changed speed.
  Change("Idle");
  Change("Attack");
  Calls::Take();
  started.clear();
  for (int32_t i = 0; i < 8; ++i) {
    Tick();
    if (std::ranges::count(Calls::Take(), "sound step") > 0) started.push_back(state->curAnimFrame);
  }
  // The sound is due at 3, 13 and 23, but the frames shown are multiples of three. It starts with
  // the first one at or past its frame: 3, 15 and 24.
  EXPECT_THAT(started, ElementsAre(3, 15, 24));

  // Each frame lasts for five ticks.
  animation->speed = LFloat(0.2f);
  state->audioInfos[0].startFrame = 0;
  Change("Idle");
  Change("Attack");
  Calls::Take();
  int64_t starts = 0;
  // Tick 99 is still in frame 19, so two passes have begun, at frames 0 and 10. A check of the
  // frame alone would start the sound on all five ticks that such a frame lasts.
  for (int32_t i = 0; i < 99; ++i) {
    Tick();
    starts += std::ranges::count(Calls::Take(), "sound step");
  }
  EXPECT_EQ(starts, 2);
}

TEST_F(AnimationState, PlaysListsByTimeOrAtOnce) {
  Player player;
  engine::SceneObject& instance = world.CreateObject("instance");
  std::vector<ProjectileFX> timed(2);
  timed[0].stateFXName = "spark";
  timed[1].stateFXName = "trail";
  timed[1].startTime = 0.5f;
  timed[1].keepOnEnd = true;
  std::vector<ProjectileAudioInfo> hum(1);
  hum[0].audioClip.eventName = "hum";
  hum[0].startTime = 0.5f;
  // The lists are offered at each moment, but an entry starts once, when its time is reached, and
  // is not repeated at 0.6.
  for (const float time : {0.0f, 0.4f, 0.5f, 0.6f}) {
    StateComponent::PlayFX(object, time, timed);
    StateComponent::PlayAudio(object, time, hum);
  }
  EXPECT_THAT(Calls::Take(), ElementsAre("fx spark", "fx trail", "sound hum"));
  for (auto& ready : player.pending) ready({&instance, 1});
  StateComponent::PauseAudio(hum[0], true);
  // The trail is to stay, so one stop is noted for the spark. Resuming the hum after its stop does
  // nothing, as it no longer plays.
  StateComponent::StopFX(timed);
  StateComponent::StopAudio(hum);
  StateComponent::PauseAudio(hum[0], false);
  EXPECT_THAT(Calls::Take(), ElementsAre("pause hum", "stop fx instance", "stop sound hum"));

  std::vector<BaseFX> plain(1);
  plain[0].stateFXName = "glow";
  StateComponent::PlayFX(object, plain);
  // The list remembers that its effect is playing, so this second call starts nothing. PlayFXOnce
  // starts another one that the list does not know and StopFX cannot reach.
  StateComponent::PlayFX(object, plain);
  StateComponent::PlayFXOnce(object, plain);
  StateComponent::StopFX(plain);
  player.pending.back()({&instance, 1});  // nobody stops this one
  (player.pending.end() - 2)->operator()({&instance, 2});
  EXPECT_THAT(Calls::Take(), ElementsAre("fx glow", "fx glow", "stop fx instance"));

  // By their time when they have one, else by the frame.
  std::vector<StateFX> mixed(2);
  mixed[0].startTime = 0.5f;
  mixed[1].startFrame = 4;
  StateComponent::PlayFX(object, 3, 0.5f, mixed);
  // At frame 3 and 0.5 seconds the first entry is due by its time, while the second waits for
  // frame 4.
  EXPECT_TRUE(mixed[0].isPlaying && !mixed[1].isPlaying);
}

class Locks final : public TestBattle {
 public:
  void LockAllCharactersAI() override { Calls::Note("lock"); }
  void UnlockAllCharactersAI() override { Calls::Note("unlock"); }
  bool IsOver() const override { return isOver; }
  bool isOver = false;
};

// Starts with a customized camera already running: the first tick enters Attack, which locks the
// AI and then takes the camera and the interface. Leaving the state gives these back in steps, and
// the tests below differ in what interrupts that.
class CustomizedCameraOfState : public AnimationState {
 protected:
  CustomizedCameraOfState() {
    core::Messenger::AddListener(MessengerEvents::ON_CUSTOMIZED_CAMERA_OVER, Over);
    state->customizedCamera = &world.CreateBlank("camera");
    Tick();
    EXPECT_THAT(Calls::Take(), ElementsAre("lock", "camera off", "gui off", "play hit"));
  }
  ~CustomizedCameraOfState() override {
    core::Messenger::RemoveListener(MessengerEvents::ON_CUSTOMIZED_CAMERA_OVER, Over);
  }
  void Ticks(int32_t count) {
    // Moves the simulation's time without stepping the machine, so what happens here does not
    // depend on a state's update.
    for (int32_t i = 0; i < count; ++i) BattleTime::Tick();
  }
  // Adding and removing must name the same callback, so it is kept in one static object.
  static inline const core::Callback<> Over{+[] { Calls::Note("over"); }};
  Locks battle;
  Player player;
};

TEST_F(CustomizedCameraOfState, TheAIGoesOnByTheSimulationsTime) {
  ASSERT_TRUE(world.Find("camera(Clone)"));
  Change("Idle");
  EXPECT_THAT(Calls::Take(), ElementsAre("recover", "camera on", "Idle.Init"));
  EXPECT_FALSE(world.Find("camera(Clone)"));
  // The interface and the AI are held for 16 ticks after the state was left, which is 0.8 seconds
  // of simulation.
  Ticks(15);
  EXPECT_THAT(Calls::Take(), IsEmpty());
  // The interface comes first: whoever hears of the end may pause the game until it is touched.
  Ticks(1);
  EXPECT_THAT(Calls::Take(), ElementsAre("gui on", "unlock", "over"));
  // The end of the camera's recovery comes after the ticks have released everything, and must not
  // release it again.
  player.recovered();
  Ticks(50);
  EXPECT_THAT(Calls::Take(), IsEmpty());
}

TEST_F(CustomizedCameraOfState, DestructionUndoesItOnce) {
  world.Destroy(object);
  // With its object destroyed the wait is cut short: three ticks are enough instead of sixteen.
  // The camera's hold goes later, in the world's next frame.
  Ticks(3);
  EXPECT_THAT(Calls::Take(), ElementsAre("gui on", "unlock", "over"));
  world.Frame(0);
  EXPECT_THAT(Calls::Take(), ElementsAre("camera on"));
}

TEST_F(CustomizedCameraOfState, ABattleThatEndsShowsTheInterfaceAtOnce) {
  battle.isOver = true;
  CustomizedCamera::HideAll();
  // Neither an unlock nor the message about the end is sent when the battle is over.
  EXPECT_THAT(Calls::Take(), ElementsAre("camera on", "gui on"));
  EXPECT_FALSE(world.Find("camera(Clone)"));
  // Nobody steps the states any more: none of them may begin a camera, as that would never end.
  Change("Idle");
  Change("Attack");
  EXPECT_THAT(Calls::Take(), ElementsAre("Idle.Init", "Idle.Before(Attack)", "Idle.StateEnded", "play hit"));
}

TEST_F(CustomizedCameraOfState, TheLastOfTwoGivesBackTheScreen) {
  CustomizedCamera other;
  // The second camera locks the AI as well, but the screen is already taken, so no further switch
  // is noted.
  other.Play(world.CreateBlank("other camera"), *state);
  Change("Idle");
  // No tick passes in this test, so it is the finished recovery that drops the first camera's hold
  // on the interface. The other camera still has both, and its Abort gives them back.
  player.recovered();
  EXPECT_THAT(Calls::Take(), ElementsAre("lock", "recover", "Idle.Init"));
  other.Abort();
  EXPECT_THAT(Calls::Take(), ElementsAre("camera on", "gui on"));
}

TEST_F(CustomizedCameraOfState, ALockIsNotTakenOffTheNextBattle) {
  Change("Idle");
  Calls::Take();
  // The pending release belongs to the battle that ended. If it survived the restarts, it would
  // unlock the AI of the next one, and fifty ticks are well past the sixteen it waits for.
  BattleTime::Restart();  // the end
  BattleTime::Restart();
  Ticks(50);
  EXPECT_THAT(Calls::Take(), IsEmpty());
}

TEST_F(CustomizedCameraOfState, ALockFromBeforeTheStartEndsWithItsState) {
  // Here the restart comes while the state still runs. Its lock stays through fifty ticks, and
  // leaving the state must then release it after the usual sixteen.
  BattleTime::Restart();
  Ticks(50);
  EXPECT_THAT(Calls::Take(), IsEmpty());
  Change("Idle");
  Calls::Take();
  Ticks(16);
  EXPECT_THAT(Calls::Take(), ElementsAre("gui on", "unlock", "over"));
}

TEST(AnimCurve, GivesTheWayBetweenTwoMoments) {
  engine::Registry::Add<AnimCurveManager>();
  engine::World world;
  const auto point = [](int64_t x) { return LVector3::FromRaw(x, 0, 0); };
  LCurveItems own, more;
  // Raw numbers make the distances exact: curve a moves 1000 in its first frame and 3000 in its
  // second.
  own.curveItems = {{"a", {point(0), point(1000), point(4000)}}, {"empty", {}}};
  more.curveItems = {{"b", {point(5)}}, {"a", {point(0), point(7)}}};
  engine::LogCapture log;
  auto& curves = world.CreateObject("Goblin").AddComponent<AnimCurveManager>();
  EXPECT_TRUE(log.Contains("No curve json data is set in AnimCurveManager of [Goblin]"));
  curves.ResetCurveData(&own);

  const auto frames = [&](const char* id, float from, float to) -> std::optional<int64_t> {
    LVector3 move;
    if (curves.GetDeltaMoveByFrame(id, from, to, kFrameRate, move)) return move.x.RawValue();
    // A failed query must leave no movement behind for a caller that ignores the result.
    EXPECT_EQ(move, LVector3::zero);
    return std::nullopt;
  };
  const auto parts = [&](const char* id, float from, float to) -> std::optional<int64_t> {
    LVector3 move;
    if (curves.GetDeltaMoveByNormalizedTime(id, from, to, move)) return move.x.RawValue();
    return std::nullopt;
  };
  EXPECT_EQ(frames("a", 0, 0.05f), 1000);
  // 0.075 seconds is frame 1.5, so half of the second step is added: 1000 + 1500.
  EXPECT_EQ(frames("a", 0, 0.075f), 2500);
  // An end past the curve counts as its last point, 4000 - 1000, while a start below zero or an
  // empty span fails.
  EXPECT_EQ(frames("a", 0.05f, 9), 3000);
  EXPECT_EQ(frames("a", 0.05f, 0.05f), std::nullopt);
  EXPECT_EQ(frames("a", -1, 0.05f), std::nullopt);
  EXPECT_EQ(frames("empty", 0, 1), std::nullopt);
  EXPECT_EQ(frames("b", 0, 1), std::nullopt);
  // The normalized form treats its limits the other way round: a start below 0 counts as 0, but an
  // end above 1 fails. Half of three points is the middle one.
  EXPECT_EQ(parts("a", -1, 0.5f), 1000);
  EXPECT_EQ(parts("a", 0.5f, 1), 3000);
  EXPECT_EQ(parts("a", 0, 1.1f), std::nullopt);
  // Later data goes first, and another object's stays as it was.
  auto& other = world.CreateObject("Goblin").AddComponent<AnimCurveManager>();
  other.ResetCurveData(&own);
  curves.MergeCurveData(&more);
  EXPECT_EQ(frames("a", 0, 1), 7);
  // A curve with a single point is found and moves by nothing, unlike an empty or unknown one,
  // which fails.
  EXPECT_EQ(frames("b", 0, 1), 0);
  LVector3 move;
  EXPECT_TRUE(other.GetDeltaMoveByFrame("a", LFloat::zero, LFloat::one, kFrameRate, move));
  // Merging into one manager must not change the data that both were given.
  EXPECT_EQ(move.x.RawValue(), 4000);
}

}  // namespace
}  // namespace battle

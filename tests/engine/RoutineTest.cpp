/*
 * Checks coroutines that run on a component: when each kind of wait resumes, and what ends a
 * routine. Everything is recorded in one shared list, which Taken() hands over and empties, so
 * each expectation covers what happened since the last one. Held objects report when a routine's
 * memory is released. A routine runs up to its first wait inside StartRoutine() and is then
 * continued by World::Frame(). Many tests switch the Actor off first, since its own callbacks
 * would fill the list, while its routines go on.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/World.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

using testing::ElementsAre;

std::vector<std::string> calls;

std::vector<std::string> Taken() {
  // Leaves an empty list behind, whereas a plain move would promise no particular state.
  return std::exchange(calls, {});
}

// A local object of a routine. Its destructor shows that the routine's memory was released.
struct Held {
  explicit Held(std::string n) : name(std::move(n)) {}
  // A copy would report a release of its own and spoil the count.
  Held(const Held&) = delete;
  ~Held() { calls.push_back(name + " released"); }
  std::string name;
};

class Actor : public Component {
 public:
  static void Describe(TypeBuilder<Actor>& type) { type.Name("Test.Actor").Base<Component>(); }
  void OnFixedStep() override { calls.push_back("fixed"); }
  void OnFrame() override { calls.push_back("frame"); }
  void OnLateFrame() override { calls.push_back("late"); }
  void OnDisabled() override { calls.push_back("disabled"); }
};

class RoutineTest : public testing::Test {
 protected:
  RoutineTest() { calls.clear(); }
  World world;
  SceneObject& object = world.CreateObject("x");
  // The comma makes sure that the type is registered before the component is added, within a
  // single initializer.
  Actor& actor = (Registry::Add<Actor>(), object.AddComponent<Actor>());
};

template <class Wait>
Routine Repeat(std::string name, int times) {
  for (int i = 0; i < times; ++i) {
    calls.push_back(name);
    co_await Wait();
  }
  calls.push_back(name + " ended");
}

// Half a second holds two fixed steps of 0.25 s. The routines start in the order end, next, step
// but continue by the phase they wait for, each after the component's own callback for that phase.
TEST_F(RoutineTest, EachWaitHasItsPlaceInTheFrame) {
  world.GetTime().fixedDelta = 0.25f;
  actor.StartRoutine(Repeat<EndOfFrame>("end", 1));
  actor.StartRoutine(Repeat<NextFrame>("next", 1));
  actor.StartRoutine(Repeat<NextFixedStep>("step", 2));
  EXPECT_THAT(Taken(), ElementsAre("end", "next", "step"));
  world.Frame(0.5);
  EXPECT_THAT(Taken(), ElementsAre("fixed", "step", "fixed", "step ended", "frame", "next ended", "late",
                                   "end ended"));
}

TEST_F(RoutineTest, SecondsAreScaledAndLastAtLeastOneFrame) {
  const auto wait = [](double seconds, std::string name) -> Routine {
    co_await Seconds(seconds);
    calls.push_back(name);
  };
  object.GetComponent<Actor>()->SetEnabled(false);  // which stops no routine
  // Drops the "disabled" that the line above has just logged.
  Taken();
  actor.StartRoutine(wait(0, "0"));
  actor.StartRoutine(wait(0.5, "0.5"));
  world.GetTime().scale = 0.5f;
  // At half speed this frame counts as 0.125 s. The following ones bring the sum to 0.375 and then
  // to exactly 0.5. A wait of 0 is over now, but not before this frame.
  world.Frame(0.25);
  EXPECT_THAT(Taken(), ElementsAre("0"));
  world.Frame(0.5);
  EXPECT_THAT(Taken(), ElementsAre());
  world.Frame(0.25);
  EXPECT_THAT(Taken(), ElementsAre("0.5"));
}

TEST_F(RoutineTest, ConditionsSteppersAndOtherRoutines) {
  struct Countdown {
    int left;
    // True means "keep waiting". A count of 2 therefore takes three steps: true, true, false. The
    // first is made at once, so two frames pass.
    bool Step() { return left-- > 0; }
  };
  actor.SetEnabled(false);
  int ready = 0;
  // What a routine needs is passed as parameters and not captured: parameters live in the
  // coroutine's own memory, captures in the lambda object.
  const auto all = [](int& ready, RoutineHandle other) -> Routine {
    co_await Until([&] { return ready > 0; });
    co_await Countdown{0};  // done at its first step: no frame passes
    calls.push_back("ready");
    co_await Countdown{2};
    calls.push_back("counted");
    co_await other;
    calls.push_back("other ended");
  };
  RoutineHandle other = actor.StartRoutine(Repeat<NextFrame>("other", 100), "other");
  const RoutineHandle handle = actor.StartRoutine(all(ready, other));
  const auto frame = [&] {
    Taken();
    world.Frame(0.1);
    // The other routine logs in each of its frames, which is noise here.
    std::erase(calls, "other");
    return Taken();
  };
  EXPECT_THAT(frame(), ElementsAre());
  ready = 1;
  EXPECT_THAT(frame(), ElementsAre("ready"));
  EXPECT_THAT(frame(), ElementsAre());
  EXPECT_THAT(frame(), ElementsAre("counted"));
  EXPECT_THAT(frame(), ElementsAre());
  other.Stop();
  // Waiting for a routine ends when that routine is stopped, not only when it runs to its end. The
  // waiting one notices in the next frame.
  EXPECT_THAT(frame(), ElementsAre("other ended"));
  EXPECT_FALSE(handle.IsRunning());
}

Routine Inner(bool fail) {
  const Held held("inner");
  co_await NextFrame();
  if (fail) throw std::runtime_error("broken");
}
Routine Outer(bool fail) {
  const Held held("outer");
  try {
    // Inner runs as a part of this routine: stopping the outer one ends both, and an error from
    // the inner one arrives here as an exception.
    co_await Inner(fail);
  } catch (const std::runtime_error& error) {
    calls.push_back(error.what());
    throw;
  }
  co_await Seconds(10);
}

TEST_F(RoutineTest, APartEndsWithItsRoutineAndPassesItsErrorOn) {
  actor.SetEnabled(false);
  Taken();
  RoutineHandle handle = actor.StartRoutine(Outer(false));
  handle.Stop();
  // The inner part is released first, as if the calls were returning.
  EXPECT_THAT(Taken(), ElementsAre("inner released", "outer released"));

  const LogCapture log;
  handle = actor.StartRoutine(Outer(true));
  world.Frame(0.1);
  // Unwinding releases Inner before the handler logs the error. Thrown on, the error ends the
  // outer routine and is written to the log with the component's name; it does not reach Frame().
  EXPECT_THAT(Taken(), ElementsAre("inner released", "broken", "outer released"));
  EXPECT_FALSE(handle.IsRunning());
  EXPECT_TRUE(log.Contains("Test.Actor on [x]: broken"));
}

Routine Wait(std::string name) {
  const Held held(name);
  co_await Seconds(100);
}

TEST_F(RoutineTest, EndsByHandleNameComponentAndObject) {
  RoutineHandle byHandle = actor.StartRoutine(Wait("a"));
  actor.StartRoutine(Wait("b"), "name");
  actor.StartRoutine(Wait("c"), "name");
  actor.StartRoutine(Wait("d"));
  // This life ignores activity: "e" survives when the object is switched off, which ends "d".
  actor.StartRoutine(Wait("e"), "", RoutineLife::WhileItExists);
  byHandle.Stop();
  // A handle may be stopped again after its routine is gone.
  byHandle.Stop();
  EXPECT_THAT(Taken(), ElementsAre("a released"));
  actor.StopRoutine("name");
  EXPECT_THAT(Taken(), ElementsAre("b released", "c released"));
  object.SetActive(false);
  EXPECT_THAT(Taken(), ElementsAre("d released", "disabled"));

  const LogCapture log;
  EXPECT_FALSE(actor.StartRoutine(Wait("f"), "late").IsRunning());
  // Nothing was released because the body never began, so no Held was made.
  EXPECT_THAT(Taken(), ElementsAre());
  EXPECT_TRUE(log.Contains("Routine [late] of Test.Actor could not start: [x] is inactive"));
  actor.StartRoutine(Wait("g"), "", RoutineLife::WhileItExists);
  world.Destroy(object);
  // Destroy() takes effect in the next frame, and the routines last until then.
  EXPECT_THAT(Taken(), ElementsAre());
  world.Frame(0.1);
  EXPECT_THAT(Taken(), ElementsAre("e released", "g released"));
}

// The call that ends the routine goes on to the next wait, in memory that is still there.
TEST_F(RoutineTest, ARoutineMayEndItselfInAnyWay) {
  const auto end = [](World& world, std::string how, int frames) -> Routine {
    const Held held(how);
    SceneObject& own = world.CreateObject("own");
    Actor& self = own.AddComponent<Actor>();
    self.SetEnabled(false);
    Taken();
    const auto run = [](World& world, Actor& self, std::string how, int frames) -> Routine {
      const Held held(how);
      for (int i = 0; i < frames; ++i) co_await NextFrame();
      if (how == "destroy") world.Destroy(self.GetSceneObject());
      if (how == "destroy now") world.DestroyNow(self.GetSceneObject());
      if (how == "deactivate") self.GetSceneObject().SetActive(false);
      if (how == "stop") self.StopRoutine("self");
      if (how == "test") {
        // The first call only returns false, so the routine really waits. The second stops the
        // routine and then reads `rest`, which is long enough to need memory of its own. std::ref
        // leaves the lambda in the routine's memory, so that memory has to outlast the call.
        auto test = [&self, rest = std::string(100, 'x'), first = true]() mutable {
          if (!std::exchange(first, false)) self.StopRoutine("self");
          return rest.empty();
        };
        co_await Until(std::ref(test));
      }
      self.GetSceneObject().SetName("still readable");
      // The condition is already true, yet the routine must not pass this point, because it has
      // ended.
      co_await Until([] { return true; });
      calls.push_back("never");
    };
    const RoutineHandle handle = self.StartRoutine(run(world, self, how, frames), "self");
    co_await Seconds(1.5);
    EXPECT_FALSE(handle.IsRunning()) << how;
  };
  actor.SetEnabled(false);
  for (const std::string how : {"destroy", "destroy now", "deactivate", "stop", "test"}) {
    // With 0 the routine ends itself while StartRoutine() is still running, and with 1 while the
    // world is continuing it.
    for (const int frames : {0, 1}) {
      actor.StartRoutine(end(world, how, frames));
      // Five frames make 2.5 s, enough for the outer routine's wait of 1.5 s. Both routines hold a
      // Held of the same name, hence two equal lines.
      for (int i = 0; i < 5; ++i) world.Frame(0.5);
      EXPECT_THAT(Taken(), ElementsAre(how + " released", how + " released")) << frames;
    }
  }
}

TEST_F(RoutineTest, RepeatedCallsCatchUpAndStopTogether) {
  actor.SetEnabled(false);
  int count = 0;
  const auto call = [&] {
    if (++count == 8) actor.StopRoutine("fill");
    // An error in one call is logged and does not end the repetition.
    if (count == 1) throw std::runtime_error("broken");
  };
  const LogCapture log;
  actor.CallRepeatedly(call, 0, 0.25f, "fill");
  actor.CallRepeatedly(call, 0.5f, 0.25f, "fill");
  object.SetActive(false);
  // Even a delay of 0 waits for the next frame. The calls also go on while the object is inactive.
  EXPECT_EQ(count, 0);
  world.Frame(0.25);
  EXPECT_EQ(count, 2);  // the first at 0 and 0.25
  world.Frame(0.5);
  EXPECT_EQ(count, 6);  // both at 0.5 and 0.75
  world.Frame(1);
  world.Frame(1);
  // The eighth call stops both repetitions by their shared name, in the middle of a frame that had
  // more calls due.
  EXPECT_EQ(count, 8);
  EXPECT_TRUE(log.Contains("broken"));
}

}  // namespace
}  // namespace engine

/*
 * Runs a whole application against a stepped clock and a scratch preferences file, and judges it
 * by the strings that a component appends to one shared list. The fixture swaps in its own clock
 * and preferences before the application is built. Run() then fills the world with one enabled and
 * one disabled witness. A test steers the loop through the static hook Witness::frame, which the
 * enabled witness calls in its frames, and has to call Quit() from there for Run() to return.
 */
#include "engine/Application.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/Clock.h"
#include "engine/Preferences.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "tests/support/TestFolder.h"

namespace engine {
namespace {

using testing::ElementsAre;

std::vector<std::string> calls;

class Witness : public Component {
 public:
  static void Describe(TypeBuilder<Witness>& type) { type.Name("Test.Witness").Base<Component>(); }
  void OnCreated() override { calls.push_back("created"); }
  void OnFrame() override {
    calls.push_back("frame " + ToText(Service<World>().GetTime().realDelta));
    // The hook is empty outside a test body, and calling an empty std::function would throw.
    if (frame) frame();
  }
  void OnPaused(bool paused) override { calls.push_back(paused ? "paused" : "resumed"); }
  void OnQuit() override { calls.push_back("quit"); }
  void OnDestroyed() override { calls.push_back("destroyed"); }
  static inline std::function<void()> frame;
};

class ApplicationTest : public testing::Test {
 protected:
  ApplicationTest() {
    calls.clear();
    // Four frames a second make a step of 0.25 s, which a float holds exactly, so the text "frame
    // 0.25" can be compared.
    application.SetTargetFrameRate(4);
  }
  // The hook is static and captures locals of the test body by reference, so it must not outlive
  // the test.
  ~ApplicationTest() override { Witness::frame = nullptr; }
  void Run() {
    application.Run([](World& world) {
      Registry::Add<Witness>();
      world.CreateObject("a").AddComponent<Witness>();
      // Disabled after it was added, this one still reports created, quit and destroyed but no
      // frames.
      world.CreateObject("b").AddComponent<Witness>().SetEnabled(false);
    });
  }
  SteppedClock clock;
  const ServiceStandIn<Clock> replacedClock{clock};
  const TestFolder folder;
  const std::filesystem::path file = folder.path / "preferences.json";
  Preferences preferences{file};
  const ServiceStandIn<Preferences> replacedPreferences{preferences};
  Application application;
};

TEST_F(ApplicationTest, StartsRunsAtItsRateAndQuitsInOrder) {
  // Registered out of order on purpose: the numbers must still come out as 0, 1, 2, 3.
  for (const StartMoment moment : {StartMoment::AfterSceneLoad, StartMoment::BeforeFirstScreen,
                                   StartMoment::BeforeSceneLoad, StartMoment::ProgramLoaded}) {
    application.OnStart(moment, [=] { calls.push_back(ToText(static_cast<int64_t>(moment))); });
  }
  int frames = 0;
  Witness::frame = [&] {
    // The extra second falls into the third frame, whose delta is 1 instead of 0.25; the fourth is
    // back to 0.25, so the lost time is not made up.
    if (++frames == 2) clock.Advance(std::chrono::seconds(1));  // a slow frame
    if (frames == 4) application.Quit();
  };
  Run();
  EXPECT_THAT(calls, ElementsAre("0", "1", "2", "created", "created", "3", "frame 0", "frame 0.25", "frame 1",
                                 "frame 0.25", "quit", "quit", "destroyed", "destroyed"));
  EXPECT_FALSE(World::Exists());
}

TEST_F(ApplicationTest, HurriesForOneFrame) {
  int frames = 0;
  Witness::frame = [&] {
    if (++frames == 2) application.Hurry();
    if (frames == 4) application.Quit();
  };
  Run();
  EXPECT_THAT(calls, testing::IsSupersetOf({"frame 0.25", "frame 0"}));
  // Of four frames the first has delta 0 and the one after Hurry() does not wait either, which
  // leaves two of 0.25.
  EXPECT_EQ(std::ranges::count(calls, "frame 0.25"), 2);
}

TEST_F(ApplicationTest, PreferencesThatChangeInEachFrameAreWrittenOnceASecond) {
  std::vector<int32_t> written;
  Witness::frame = [&] {
    // A second Preferences object reads the file itself, so this records what is on disk and not
    // what is in memory.
    written.push_back(Preferences(file).GetInt("frame"));
    preferences.SetInt("frame", static_cast<int32_t>(written.size()));
    if (written.size() == 11) application.Quit();
  };
  Run();
  // The value 1 is saved after the first frame, and the next save comes a second, or four frames,
  // later with 5, then with 9.
  EXPECT_THAT(written, ElementsAre(0, 1, 1, 1, 1, 5, 5, 5, 5, 9, 9));
  // Quitting saves the last value although its second is not over.
  EXPECT_EQ(Preferences(file).GetInt("frame"), 11);
}

TEST_F(ApplicationTest, NoFramesRunWhilePaused) {
  class WakingClock : public SteppedClock {
   public:
    explicit WakingClock(Application& application) : application_(application) {}
    void SleepUntil(std::chrono::nanoseconds time) override {
      SteppedClock::SleepUntil(time);
      // The hook cannot run during a pause, so the clock has to end it, once the loop asks to
      // sleep past 10 s.
      if (time > std::chrono::seconds(10)) application_.SetPaused(false);
    }

   private:
    Application& application_;
  } waking(application);
  const ServiceStandIn<Clock> replaced(waking);
  int frames = 0;
  Witness::frame = [&] {
    if (++frames == 1) application.SetPaused(true);
    if (frames == 2) {
      // About ten seconds passed in the pause, yet the frame after it must not receive them as its
      // delta.
      EXPECT_LT(Service<World>().GetTime().delta, 0.5f);
      EXPECT_GT(Service<World>().GetTime().realNow, 10.0);
      application.Quit();
    }
  };
  Run();
  EXPECT_EQ(frames, 2);
  EXPECT_THAT(calls, testing::IsSupersetOf({"paused", "resumed"}));
}

}  // namespace
}  // namespace engine

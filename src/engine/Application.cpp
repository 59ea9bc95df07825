#include "engine/Application.h"

#include <utility>

#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/Service.h"
#include "engine/World.h"

namespace engine {
namespace {

using std::chrono::nanoseconds;

// Longer frames count as this many seconds for the scaled clock, so that nothing jumps after them.
constexpr float kLongestFrame = 1.0f / 3;
constexpr nanoseconds kPausedCheck = std::chrono::milliseconds(50);

}  // namespace

void Application::OnStart(StartMoment moment, std::function<void()> call) {
  starts_.at(static_cast<size_t>(moment)).push_back(std::move(call));
}

void Application::Start(StartMoment moment) {
  for (const auto& call : starts_[static_cast<size_t>(moment)]) call();
}

void Application::Run(const std::function<void(World&)>& loadScene) {
  World world;
  world.GetTime().longestDelta = kLongestFrame;
  Start(StartMoment::ProgramLoaded);
  Start(StartMoment::BeforeFirstScreen);
  Start(StartMoment::BeforeSceneLoad);
  loadScene(world);
  Start(StartMoment::AfterSceneLoad);
  RunFrames(world);
  world.Quit();
  Service<Preferences>().Save();
}

void Application::RunFrames(World& world) {
  Clock& clock = Service<Clock>();
  Preferences& preferences = Service<Preferences>();
  bool paused = false;
  nanoseconds last = clock.Monotonic();
  nanoseconds due = last;
  while (!quitting_) {
    for (const auto& call : beforeFrame_) call();
    if (paused != paused_) {
      world.Pause(paused = !paused);
      preferences.Save();
    }
    if (paused) {
      clock.SleepUntil(clock.Monotonic() + kPausedCheck);
      continue;
    }

    const nanoseconds now = clock.Monotonic();
    Service<Input>().BeginFrame();
    world.Frame(std::chrono::duration<double>(now - last).count());
    for (const auto& call : afterFrame_) call();
    preferences.SaveNowAndThen();
    last = now;

    // `due` is when the next frame starts. If that moment has already passed, the next frame starts at once
    // and later frames keep their full length.
    const bool waits = frameRate_ > 0 && !std::exchange(hurries_, false);
    const nanoseconds period(waits ? 1'000'000'000 / frameRate_ : 0);
    due = std::max(due + period, clock.Monotonic());
    clock.SleepUntil(due);
  }
}

}  // namespace engine

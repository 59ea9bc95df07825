// Runs the program from its start through the frame loop to its end.
#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

class World;

// Moments of the program's start. Each is reached once, in this order.
enum class StartMoment : uint8_t { ProgramLoaded, BeforeFirstScreen, BeforeSceneLoad, AfterSceneLoad, Count };

class Application {
 public:
  static std::unique_ptr<Application> Make() { return std::make_unique<Application>(); }

  void OnStart(StartMoment moment, std::function<void()> call);

  // Makes the world, loads the first scene and runs frames until Quit. All quit callbacks come before
  // anything is destroyed. An error of a start call or of `loadScene` ends the run and reaches the caller.
  void Run(const std::function<void(World&)>& loadScene);

  // `BeforeFrame` calls run before each frame, also while paused, so that the platform can report input.
  // `AfterFrame` calls run after each frame, to show it. Both run in the order added.
  void BeforeFrame(std::function<void()> call) { beforeFrame_.push_back(std::move(call)); }
  void AfterFrame(std::function<void()> call) { afterFrame_.push_back(std::move(call)); }

  // Ends `Run` after the current frame. Safe from any thread and from a signal.
  void Quit() { quitting_ = true; }
  bool IsQuitting() const { return quitting_; }

  // Frames a second; 0 or less for as many as possible.
  void SetTargetFrameRate(int32_t rate) { frameRate_ = rate; }
  // Makes the next frame follow this one without a wait, for work that should end soon.
  void Hurry() { hurries_ = true; }

  // Called by the platform, from any thread. Components get OnPaused before the next frame; no frames run
  // while paused.
  void SetPaused(bool paused) { paused_ = paused; }

 private:
  void Start(StartMoment moment);
  void RunFrames(World& world);

  std::array<std::vector<std::function<void()>>, static_cast<size_t>(StartMoment::Count)> starts_;
  std::vector<std::function<void()>> beforeFrame_;
  std::vector<std::function<void()>> afterFrame_;
  std::atomic<bool> quitting_{false};
  std::atomic<bool> paused_{false};
  static_assert(std::atomic<bool>::is_always_lock_free);
  int32_t frameRate_ = 60;
  bool hurries_ = false;
};

}  // namespace engine

// A sound event that can be started, as whoever plays it holds it. Copies mean the same instance.
#pragma once

#include <memory>
#include <string_view>

#include "engine/base/Geometry.h"

namespace engine {

enum class SoundResult : uint8_t {
  Ok,
  EventNotFound,
  EventNotLoaded,  // its bank is missing
  BankAlreadyLoaded,
  BankDamaged,
  NoInstance,  // the handle is empty or was released
};
std::string_view ToText(SoundResult result);

enum class PlaybackState : uint8_t { Playing, Stopping, Stopped };

class EventInstance {
 public:
  struct Run;
  EventInstance() = default;
  explicit EventInstance(std::shared_ptr<Run> run) : run_(std::move(run)) {}

  bool IsValid() const { return run_ != nullptr; }

  SoundResult SetVolume(float volume);
  SoundResult SetPaused(bool paused);
  // Counts for events that have a place.
  SoundResult SetPosition(Vector3 position);
  // From the beginning, also while it plays.
  SoundResult Start();
  // With the fade-out that its bank gives it, or at once.
  SoundResult Stop(bool fadeOut = true);
  // Lets go of it: it plays on to its end or to the end of its fade.
  SoundResult Release();
  // A paused one counts as playing.
  SoundResult GetPlaybackState(PlaybackState& state) const;

 private:
  template <class F>
  SoundResult Use(F&& use) const;
  std::shared_ptr<Run> run_;
};

}  // namespace engine

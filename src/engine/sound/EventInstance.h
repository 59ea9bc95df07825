// A handle to one instance of a sound event, which can be started and stopped. Copies mean the same instance.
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
  // Only has an effect for events that have a `farthest` distance.
  SoundResult SetPosition(Vector3 position);
  // Starts from the beginning, also while it plays.
  SoundResult Start();
  // Stops with the event's fade-out, or at once.
  SoundResult Stop(bool fadeOut = true);
  // Empties this handle. The sound plays on to its end, or to the end of its fade-out.
  SoundResult Release();
  // A paused instance counts as playing.
  SoundResult GetPlaybackState(PlaybackState& state) const;

 private:
  template <class F>
  SoundResult Use(F&& use) const;
  std::shared_ptr<Run> run_;
};

}  // namespace engine

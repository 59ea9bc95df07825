// A handle to one instance of a sound event, which can be started and stopped. Copies of a handle refer to
// the same instance.
#pragma once

#include <memory>
#include <string_view>

#include "engine/base/Geometry.h"

namespace engine {

enum class SoundResult : uint8_t {
  Ok,
  EventNotFound,
  EventNotLoaded,  // the event's bank isn't loaded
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
  // Has no effect on events whose `farthest` is 0, as they sound the same everywhere.
  SoundResult SetPosition(Vector3 position);
  // Starts the event from its beginning, even when it is already playing.
  SoundResult Start();
  // Stops the event: gradually, as its `fadeOut` says, or at once when the parameter is false.
  SoundResult Stop(bool fadeOut = true);
  // Empties this handle without stopping the sound.
  SoundResult Release();
  // A paused instance counts as playing.
  SoundResult GetPlaybackState(PlaybackState& state) const;

 private:
  template <class F>
  SoundResult Use(F&& use) const;
  std::shared_ptr<Run> run_;
};

}  // namespace engine

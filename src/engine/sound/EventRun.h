// State of a sound event's instance, shared by the EventInstance handles and the SoundSystem.
#pragma once

#include "engine/sound/EventInstance.h"
#include "engine/sound/SoundBank.h"
#include "engine/sound/Voice.h"

namespace engine {

struct EventInstance::Run {
  std::shared_ptr<const SoundBank> bank;
  const SoundEvent& event;
  std::optional<Voice> voice;
  PlaybackState state = PlaybackState::Stopped;
  float volume = 1;
  float fade = 1;  // volume factor that falls to 0 while the event stops
  bool paused = false;
  Vector3 position;

  void Start();
  void Stop(bool fadeOut);
  void Step(SoundOutput* output, double seconds);
};

}  // namespace engine

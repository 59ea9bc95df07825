// What an EventInstance stands for.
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
  float fade = 1;  // what is left while it stops
  bool paused = false;
  Vector3 position;

  void Start();
  void Stop(bool fadeOut);
  void Step(SoundOutput* output, double seconds);
};

}  // namespace engine

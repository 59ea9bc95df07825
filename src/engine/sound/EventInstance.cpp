/*
 * Plays one instance of a sound event. The handle's methods go through Use, which reports
 * NoInstance for an empty handle and otherwise changes the shared Run. Setters only store values;
 * Step, called regularly by the SoundSystem, passes them on to the voice.
 */
#include "engine/sound/EventInstance.h"

#include "engine/Random.h"
#include "engine/Service.h"
#include "engine/sound/EventRun.h"

namespace engine {

std::string_view ToText(SoundResult result) {
  using enum SoundResult;
  switch (result) {
    case Ok:
      return "Ok";
    case EventNotFound:
      return "EventNotFound";
    case EventNotLoaded:
      return "EventNotLoaded";
    case BankAlreadyLoaded:
      return "BankAlreadyLoaded";
    case BankDamaged:
      return "BankDamaged";
    case NoInstance:
      return "NoInstance";
  }
  return "";
}

void EventInstance::Run::Start() {
  Random& random = Service<Random>();
  const size_t choice = static_cast<size_t>(random.Below(0, static_cast<int32_t>(event.sounds.size())));
  // Replaces a voice that is still playing, which restarts the event. The lookup finds the sound
  // because SoundBank::Read rejects events with missing sounds.
  voice.emplace(bank->sounds.at(event.sounds[choice]), event.loops);
  voice->pitch = random.Between(event.lowestPitch, event.highestPitch);
  state = PlaybackState::Playing;
  fade = 1;
}

void EventInstance::Run::Stop(bool fadeOut) {
  if (state == PlaybackState::Stopped) return;
  // Only a `fadeOut` above 0 leads to Stopping, so Step can divide by it. A paused sound is silent
  // and has nothing to fade.
  if (fadeOut && event.fadeOut > 0 && !paused) {
    state = PlaybackState::Stopping;
  } else {
    voice.reset();
    state = PlaybackState::Stopped;
  }
}

void EventInstance::Run::Step(SoundOutput* output, double seconds) {
  if (state == PlaybackState::Stopping) {
    // With a `fadeOut` of 2, steps of 0.5 seconds take off 0.25 each, and the fourth one ends the
    // sound.
    fade -= static_cast<float>(seconds) / event.fadeOut;
    if (fade <= 0) Stop(false);
  }
  if (!voice) return;
  voice->gain = event.volume * volume * fade;
  voice->paused = paused;
  if (event.farthest > 0) voice->place = {position, event.nearest, event.farthest};
  voice->Step(output, seconds);
  // Marks a sound that ended by itself as Stopped, so that the SoundSystem can drop the run.
  if (voice->IsOver()) Stop(false);
}

template <class F>
SoundResult EventInstance::Use(F&& use) const {
  if (!run_) return SoundResult::NoInstance;
  use(*run_);
  return SoundResult::Ok;
}

SoundResult EventInstance::SetVolume(float volume) {
  return Use([&](Run& run) { run.volume = volume; });
}
SoundResult EventInstance::SetPaused(bool paused) {
  return Use([&](Run& run) { run.paused = paused; });
}
SoundResult EventInstance::SetPosition(Vector3 position) {
  return Use([&](Run& run) { run.position = position; });
}
SoundResult EventInstance::Start() {
  return Use([](Run& run) { run.Start(); });
}
SoundResult EventInstance::Stop(bool fadeOut) {
  return Use([&](Run& run) { run.Stop(fadeOut); });
}
SoundResult EventInstance::GetPlaybackState(PlaybackState& state) const {
  return Use([&](const Run& run) { state = run.state; });
}
SoundResult EventInstance::Release() {
  // Must come before the reset, or the result would be NoInstance each time.
  const SoundResult result = Use([](Run&) {});
  run_.reset();
  return result;
}

}  // namespace engine

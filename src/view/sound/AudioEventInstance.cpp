/*
 * Controls one event of the sound system, from its creation on first start to its release.
 * `LoadAndPlay` loads the event if necessary, enters this object in its source's list, sets volume
 * and position, and starts it. `SoundManager` runs the fades, while `fade` and `fadeRoutine`
 * record them here. Before loading, and after a failed load, calls that need the event do nothing,
 * but the volume is still remembered for a later start.
 */
#include "view/sound/AudioEventInstance.h"

#include <algorithm>

#include "engine/Service.h"
#include "engine/base/Log.h"
#include "engine/sound/SoundSystem.h"
#include "view/sound/AudioEventSource.h"
#include "view/sound/SoundManager.h"

namespace battle {
namespace {

constexpr std::string_view kEventPrefix = "event:/";

void CheckSound(engine::SoundResult result) {
  if (result != engine::SoundResult::Ok) engine::Log::Error("[Audio] {0}", engine::ToText(result));
}

// "ui/click" becomes "event:/ui/click"; a name that already has the prefix is left alone.
std::string PathOf(const AudioEventClip& clip) {
  return clip.eventName.starts_with(kEventPrefix) ? clip.eventName
                                                  : std::string(kEventPrefix) + clip.eventName;
}

}  // namespace

bool AudioEventInstance::Loops(const AudioEventClip& clip) {
  return clip.isValid() && engine::Service<engine::SoundSystem>().Loops(PathOf(clip));
}

bool AudioEventInstance::isPlaying() const {
  if (!isValid()) return false;
  // If the query fails without writing a state, the sound counts as stopped.
  auto state = engine::PlaybackState::Stopped;
  CheckSound(audioInstance_.GetPlaybackState(state));
  return state == engine::PlaybackState::Playing;
}

bool AudioEventInstance::IsPending() const {
  return audioSource && audioSource->IsPending(*this);
}

void AudioEventInstance::Load() {
  if (!clip.isValid()) return;
  const std::string path = PathOf(clip);
  const auto result = engine::Service<engine::SoundSystem>().CreateInstance(path, audioInstance_);
  if (result != engine::SoundResult::EventNotFound) CheckSound(result);
  if (!isValid()) engine::Log::Warning("AUDIO: {0} not found", path);
}

bool AudioEventInstance::LoadAndPlay(AudioEventSource& source) {
  audioSource = &source;
  if (isPlaying()) StopNow(true);
  Start();
  if (SoundManager::IsDebug()) engine::Log::Info("[Audio] Play: {0}", clip.eventName);
  return isPlaying();
}

void AudioEventInstance::Start() {
  if (!isValid()) Load();
  if (!isValid()) return;
  // `Add` also takes this object out of the list it was in before, so it is never listed twice.
  audioSource->Add(shared_from_this());
  // Set volume and position before the start, so that the sound doesn't begin with wrong ones.
  CheckSound(audioInstance_.SetVolume(level_));
  audioSource->UpdateAudioInstance3DAttributes(*this);
  CheckSound(audioInstance_.Start());
  if (fadeInStep > 0 && SoundManager::Instance)
    SoundManager::Instance->StartFadeIn(shared_from_this(), fadeInStep);
}

void AudioEventInstance::Stop(bool remove) {
  // A fade needs something audible: a sound that is silent or not playing stops at once.
  if (fadeOutStep > 0 && level_ > 0 && isPlaying() && SoundManager::Instance) {
    // A second call during the fade-out changes nothing, so the fade isn't started over.
    if (fade != Fade::Out) SoundManager::Instance->StartFadeOut(shared_from_this(), fadeOutStep, true, 0);
  } else {
    StopNow(remove);
  }
}

void AudioEventInstance::StopNow(bool remove) {
  // Keeps this object alive: the source may hold the last other reference.
  const auto self = shared_from_this();
  // End the fade first, or it would go on changing the volume of a released event.
  fadeRoutine.Stop();
  fade = Fade::None;
  // This comes before the check below, so that a sound that was never loaded leaves the waiting
  // list too.
  if (remove && audioSource) audioSource->Remove(*this);
  if (!isValid()) return;
  CheckSound(audioInstance_.Stop());
  CheckSound(audioInstance_.Release());
  if (SoundManager::IsDebug()) engine::Log::Info("[Audio] Stop: {0}", clip.eventName);
}

void AudioEventInstance::Pause(bool pause) {
  if (!isValid()) return;
  CheckSound(audioInstance_.SetPaused(pause));
  if (SoundManager::IsDebug()) engine::Log::Info("[Audio] Pause: {0}", clip.eventName);
}

void AudioEventInstance::UpdatePosition(engine::Vector3 position) {
  if (isValid()) CheckSound(audioInstance_.SetPosition(position));
}

void AudioEventInstance::volume(float value) {
  wanted_ = value;
  // During a fade the present volume may drop at once but never jumps up. At 0.3, a new value of
  // 0.8 leaves it at 0.3, while 0.2 lowers it to 0.2.
  level(fade == Fade::None ? value : std::min(level_, value));
}

void AudioEventInstance::level(float value) {
  level_ = value;
  if (isValid()) CheckSound(audioInstance_.SetVolume(value));
}

}  // namespace battle

/*
 * Plays sounds at the place of its object and keeps them in two lists: those that have been
 * started, and those that wait for the sound banks. `Play` puts a sound into one of them, and
 * `OnFrame` moves the started ones along, drops those that have ended, and starts the waiting ones
 * once the banks are loaded. A sound's `audioSource` must match the source that lists it, because
 * sounds remove themselves through it. When a pooled object is returned, only its loops are
 * stopped.
 */
#include "view/sound/AudioEventSource.h"

#include <algorithm>

#include "engine/ObjectPool.h"
#include "view/sound/AudioBankLoader.h"
#include "view/sound/SoundManager.h"

namespace battle {

void AudioEventSource::Describe(engine::TypeBuilder<AudioEventSource>& type) {
  using Self = AudioEventSource;
  engine::AddTypes<AudioEventClip, AudioEventType>();
  type.Base<Component>();
  type.Methods<&Self::StopInstance, &Self::StopAllInstance, &Self::PauseAllInstance>();
}

AudioEventInstancePtr AudioEventSource::Play(const AudioEventClip& clip, AudioEventType type, float volume,
                                             float fadeInStep, float fadeOutStep) {
  auto instance = std::make_shared<AudioEventInstance>(clip, type, volume, fadeInStep, fadeOutStep);
  Listen(engine::ObjectPool::onReturned, &AudioEventSource::OnReturned);
  // The caller still gets an object, but it is in no list and makes no sound.
  if (!SoundManager::enableAudioMiddleware) return instance;
  if (AudioBankLoader::banksLoaded) {
    instance->LoadAndPlay(*this);
  } else {
    instance->audioSource = this;
    pendingAudioInstances_.push_back(instance);
  }
  return instance;
}

void AudioEventSource::StopInstance(const std::string& eventName, bool /*remove*/) {
  const auto isMeant = [&](const auto& instance) { return instance->clip.eventName == eventName; };
  // Loops over a copy, since stopping a sound may take it out of the list.
  for (const auto& instance : Instances(audioInstances_)) {
    if (isMeant(instance)) instance->Stop(false);
  }
  // The sound leaves the list at once, even if it is still fading out.
  std::erase_if(audioInstances_, isMeant);
  std::erase_if(pendingAudioInstances_, isMeant);
}

void AudioEventSource::StopAllInstance(bool remove) {
  for (const auto& instance : Instances(audioInstances_)) instance->Stop(false);
  // Without `remove`, fading sounds stay listed and go on following this object, until `OnFrame`
  // finds that they have ended. Waiting sounds are dropped either way.
  if (remove) audioInstances_.clear();
  pendingAudioInstances_.clear();
}

void AudioEventSource::PauseAllInstance(bool pause) {
  for (const auto& instance : audioInstances_) instance->Pause(pause);
}

void AudioEventSource::SetVolume(float volume, AudioEventType type) {
  // Waiting sounds are included: they remember the volume and apply it when they start.
  for (const Instances* const list : {&audioInstances_, &pendingAudioInstances_}) {
    for (const auto& instance : *list) {
      if (instance->type == type) instance->volume(volume);
    }
  }
}

void AudioEventSource::Add(AudioEventInstancePtr instance) {
  // A sound belongs to one source only. The parameter is a pointer of its own, so the sound
  // survives its removal from the old list.
  if (instance->audioSource) instance->audioSource->Remove(*instance);
  instance->audioSource = this;
  audioInstances_.push_back(std::move(instance));
}

void AudioEventSource::Remove(const AudioEventInstance& instance) {
  for (Instances* const list : {&audioInstances_, &pendingAudioInstances_})
    std::erase_if(*list, [&](const auto& other) { return other.get() == &instance; });
}

void AudioEventSource::UpdateAudioInstance3DAttributes(AudioEventInstance& instance) const {
  instance.UpdatePosition(GetTransform().GetPosition());
}

// Moves the music rather than copying it: afterwards this source no longer lists it. Music that is
// playing goes on without a restart.
void AudioEventSource::CopyBgmTo(AudioEventSource& other) {
  const auto isMusic = [](const auto& instance) { return instance->type == AudioEventType::Music; };
  // The copy is needed because `Add` removes the sound from this very list.
  for (const auto& instance : Instances(audioInstances_)) {
    if (isMusic(instance)) other.Add(instance);
  }
  for (const auto& instance : pendingAudioInstances_) {
    if (!isMusic(instance)) continue;
    // Without this, `IsPending` would ask the old source and return false.
    instance->audioSource = &other;
    other.pendingAudioInstances_.push_back(instance);
  }
  std::erase_if(pendingAudioInstances_, isMusic);
}

bool AudioEventSource::IsPending(const AudioEventInstance& instance) const {
  return std::ranges::any_of(pendingAudioInstances_,
                             [&](const auto& other) { return other.get() == &instance; });
}

void AudioEventSource::OnFrame() {
  if (!audioInstances_.empty()) {
    const engine::Vector3 position = GetTransform().GetPosition();
    // `StopNow(true)` erases from `audioInstances_`, so go over a copy.
    const Instances all = audioInstances_;
    for (auto at = all.rbegin(); at != all.rend(); ++at) {
      (*at)->UpdatePosition(position);
      // Remove a sound that has already ended: it can't fade out.
      if ((*at)->isValid() && !(*at)->isPlaying()) (*at)->StopNow(true);
    }
    std::erase_if(audioInstances_, [](const auto& instance) { return !instance->isValid(); });
  }
  if (!AudioBankLoader::banksLoaded || pendingAudioInstances_.empty()) return;
  // Empty the list before starting the sounds: `Add` erases from it, which would break a loop over
  // the list itself.
  for (const auto& instance : std::exchange(pendingAudioInstances_, {})) instance->LoadAndPlay(*this);
}

// Loops would never end by themselves, so they are cut off without a fade. Other sounds may play
// to their end.
void AudioEventSource::StopLoops() {
  const auto loops = [](const auto& instance) { return AudioEventInstance::Loops(instance->clip); };
  for (const auto& instance : Instances(audioInstances_)) {
    if (loops(instance)) instance->StopNow(true);
  }
  std::erase_if(pendingAudioInstances_, loops);
}

void AudioEventSource::OnReturned() {
  // The call doesn't tell which object was returned, so ask about this one, and only if it has any
  // sounds.
  const bool isSilent = audioInstances_.empty() && pendingAudioInstances_.empty();
  if (!isSilent && engine::ObjectPool::IsUnused(GetSceneObject())) StopLoops();
}

void AudioEventSource::OnDestroyed() {
  // Pools destroy returned objects while their last sounds may still play.
  if (engine::ObjectPool::IsUnused(GetSceneObject())) {
    StopLoops();
  } else {
    // An object that isn't lying unused in a pool takes all its sounds with it, also those that
    // don't repeat; they fade out if they have a `fadeOutStep`.
    StopAllInstance(false);
  }
}

}  // namespace battle

// Plays sounds at its object's position. Sounds that are started before the sound banks are loaded wait in
// this object.
#pragma once

#include "view/sound/AudioEventInstance.h"

namespace battle {

class AudioEventSource final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<AudioEventSource>& type);

  AudioEventInstancePtr Play(const AudioEventClip& clip, AudioEventType type, float volume, float fadeInStep,
                             float fadeOutStep);
  AudioEventInstancePtr PlayOneShot(const AudioEventClip& clip, float volume) {
    return Play(clip, AudioEventType::Sound, volume, 0, 0);
  }
  // Stops all sounds with this event name, also those that are still waiting.
  void StopInstance(const std::string& eventName, bool remove);
  void StopAllInstance(bool remove);
  void PauseAllInstance(bool pause);

  void SetVolume(float volume, AudioEventType type);
  void SetBgmVolume(float volume) { SetVolume(volume, AudioEventType::Music); }
  void SetSoundVolume(float volume) { SetVolume(volume, AudioEventType::Sound); }
  void SetVoiceVolume(float volume) { SetVolume(volume, AudioEventType::Voice); }

  // Takes over a sound from the source that is playing it.
  void Add(AudioEventInstancePtr instance);
  void Remove(const AudioEventInstance& instance);
  void UpdateAudioInstance3DAttributes(AudioEventInstance& instance) const;
  // Hands the music over to `other`, also if it is still waiting for its sound bank.
  void CopyBgmTo(AudioEventSource& other);

  std::span<const AudioEventInstancePtr> GetInstances() const { return audioInstances_; }
  bool IsPending(const AudioEventInstance& instance) const;

  void OnFrame() override;
  void OnDestroyed() override;

 private:
  // Stops sounds that repeat if the object, or one above it, has returned to its pool. The others play to
  // their end. `OnDisabled` can't do this: an object that was hidden before it returns is not disabled again.
  void OnReturned();
  void StopLoops();

  using Instances = std::vector<AudioEventInstancePtr>;
  Instances audioInstances_;  // playing sounds, in the order in which they were started
  Instances pendingAudioInstances_;
};

}  // namespace battle

// Plays audio events at its object's position. Sounds started before the banks are loaded wait in this
// source.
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
  // Stops all instances of the event, waiting ones included.
  void StopInstance(const std::string& eventName, bool remove);
  void StopAllInstance(bool remove);
  void PauseAllInstance(bool pause);

  void SetVolume(float volume, AudioEventType type);
  void SetBgmVolume(float volume) { SetVolume(volume, AudioEventType::Music); }
  void SetSoundVolume(float volume) { SetVolume(volume, AudioEventType::Sound); }
  void SetVoiceVolume(float volume) { SetVolume(volume, AudioEventType::Voice); }

  // Moves the instance here from its present source.
  void Add(AudioEventInstancePtr instance);
  void Remove(const AudioEventInstance& instance);
  void UpdateAudioInstance3DAttributes(AudioEventInstance& instance) const;
  // Moves the music to `other`, waiting music included.
  void CopyBgmTo(AudioEventSource& other);

  std::span<const AudioEventInstancePtr> GetInstances() const { return audioInstances_; }
  bool IsPending(const AudioEventInstance& instance) const;

  void OnFrame() override;
  // Stops looping sounds only; others play to their end.
  void OnDespawned(engine::ObjectPool& pool) override;
  void OnDestroyed() override;

 private:
  using Instances = std::vector<AudioEventInstancePtr>;
  Instances audioInstances_;  // in the order of their start
  Instances pendingAudioInstances_;
};

}  // namespace battle

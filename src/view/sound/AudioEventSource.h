// Plays audio events where its object is. Plays made before the sound banks are loaded wait here.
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
  // All that play or wait to play this event.
  void StopInstance(const std::string& eventName, bool remove);
  void StopAllInstance(bool remove);
  void PauseAllInstance(bool pause);

  void SetVolume(float volume, AudioEventType type);
  void SetBgmVolume(float volume) { SetVolume(volume, AudioEventType::Music); }
  void SetSoundVolume(float volume) { SetVolume(volume, AudioEventType::Sound); }
  void SetVoiceVolume(float volume) { SetVolume(volume, AudioEventType::Voice); }

  // From whatever source it was on.
  void Add(AudioEventInstancePtr instance);
  void Remove(const AudioEventInstance& instance);
  void UpdateAudioInstance3DAttributes(AudioEventInstance& instance) const;
  // Hands the music over, also what still waits.
  void CopyBgmTo(AudioEventSource& other);

  std::span<const AudioEventInstancePtr> GetInstances() const { return audioInstances_; }
  bool IsPending(const AudioEventInstance& instance) const;

  void OnFrame() override;
  // Sounds that end by themselves ring out.
  void OnDespawned(engine::ObjectPool& pool) override;
  void OnDestroyed() override;

 private:
  using Instances = std::vector<AudioEventInstancePtr>;
  Instances audioInstances_;  // in the order of their start
  Instances pendingAudioInstances_;
};

}  // namespace battle

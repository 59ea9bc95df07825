// Where the game and its scripts play music, sounds and voices. It turns the player's settings into volumes
// and fades one piece of music into the next.
#pragma once

#include "view/sound/AudioEventSource.h"
#include "view/sound/BattleSounds.h"

namespace battle {

class SoundManager final : public engine::Component {
 public:
  using Clip = const AudioEventClip&;
  using Source = AudioEventSource*;

  static void Describe(engine::TypeBuilder<SoundManager>& type);
  static inline engine::Ref<SoundManager> Instance;
  // Without it sources make instances and never start them.
  static inline bool enableAudioMiddleware = true;
  static bool IsDebug() { return Instance && Instance->debug; }

  // Before the player's settings.
  float globalMusicVolume = 0.6f;
  float globalSoundVolume = 1;
  float globalVoiceVolume = 1;
  float globalUISoundVolume = 1;
  float fadeVolumeStep = 0.005f;             // in 10 ms
  float musicFadeOutTimeWhenLoading = 0.5f;  // seconds; for scripts
  float skillExtraAudioVolumeRate = 1;       // for scripts
  bool debug = false;

  float curGlobalMusicVolume() const;
  float curGlobalSoundVolume() const;
  float curGlobalVoiceVolume() const;
  float curGlobalUISoundVolume() const;

  // --- Volumes: for all that plays, whatever volume it began with ---

  void ForceMusicVolume(float volume) { Force(AudioEventType::Music, volume); }
  void ForceSoundVolume(float volume) { Force(AudioEventType::Sound, volume); }
  void ForceVoiceVolume(float volume) { Force(AudioEventType::Voice, volume); }
  void ForceUISoundVolume(float volume);
  void RestoreMusicVolume() { ForceMusicVolume(curGlobalMusicVolume()); }
  void RestoreSoundVolume() { ForceSoundVolume(curGlobalSoundVolume()); }
  void RestoreVoiceVolume() { ForceVoiceVolume(curGlobalVoiceVolume()); }
  void RestoreUISoundVolume() { ForceUISoundVolume(curGlobalUISoundVolume()); }
  void OnApplyMusic() { RestoreMusicVolume(); }
  void OnApplySound();
  void OnApplyVoice() { RestoreVoiceVolume(); }

  // --- Music ---

  // Goes over into it from what plays; the same again changes nothing. A step of 0 is the default one.
  void PlayMusic(Clip clip, float volume, float fadeInStep, float fadeOutStep);
  // Music counts as long as it plays, or waits for the banks, and isn't on its way out.
  bool currentHasMusic() const;
  // Also while it fades out.
  bool IsMusicHeard() const;
  const AudioEventInstancePtr& currentMusic() const { return currentMusic_; }
  void FadeInMusic(float step);
  void FadeOutMusic(float step);
  void FadeOutMusic(Clip clip);
  bool FadeOutMusicByTime(float seconds);
  float FadeOutMusicAndReturnTime();

  // --- Sounds and voices: the source that plays, or null ---

  Source PlaySound(Clip clip, float volume = 1, float fadeInStep = 0, float fadeOutStep = 0);
  Source PlaySound(Source source, Clip clip, float volume, float fadeInStep, float fadeOutStep);
  Source PlaySound(engine::SceneObject* owner, Clip clip, float volume, float fadeInStep, float fadeOutStep);
  Source PlayVoice(Clip clip, float volume = 1, float fadeInStep = 0, float fadeOutStep = 0);
  Source PlayVoice(Source source, Clip clip, float volume, float fadeInStep, float fadeOutStep);
  Source PlayVoice(engine::SceneObject* owner, Clip clip, float volume, float fadeInStep, float fadeOutStep);
  // With the final volume.
  Source PlayAudio(Source source, Clip clip, AudioEventType type, float volume, float fadeInStep,
                   float fadeOutStep);
  // Of the interface.
  Source PlayUISound(Clip clip, float volume);

  void StopAudio(Source source, const std::string& eventName, bool remove);
  void StopAllSAudio(Source source, bool remove);
  void PauseAllAudio(Source source, bool pause);

  // --- Fades; each ends the one that runs ---

  void StartFadeIn(AudioEventInstancePtr instance, float step);
  void StartFadeOut(AudioEventInstancePtr instance, float step, bool stop, float nextVolume);

  void OnCreated() override;
  void OnLateFrame() override;
  void OnPaused(bool paused) override;
  void OnDestroyed() override;

 private:
  static void DescribePlays(engine::TypeBuilder<SoundManager>& type);
  void Force(AudioEventType type, float volume);
  // None where nobody listens.
  static Source GetListenerSource();
  static Source GetSource(engine::SceneObject* owner);
  engine::Routine FadeIn(AudioEventInstancePtr instance, float step);
  engine::Routine FadeOut(AudioEventInstancePtr instance, float step, bool stop, float nextVolume);
  void LogFade(const char* format, const AudioEventInstance& instance, float step) const;

  AudioEventInstancePtr currentMusic_;
  BattleSounds battleSounds_;
};

}  // namespace battle

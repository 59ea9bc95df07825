// Plays music, sounds and voices for the game and its scripts, at the volumes that the player has set. Fades
// from one piece of music to the next.
#pragma once

#include "view/sound/AudioEventSource.h"
#include "view/sound/BattleSounds.h"

namespace battle {

class SoundManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<SoundManager>& type);
  static inline engine::Ref<SoundManager> Instance;
  // If false, no sound is started.
  static inline bool enableAudioMiddleware = true;
  static bool IsDebug() { return Instance && Instance->debug; }

  // Volumes that designers have set. The player's settings are factors on them.
  float globalMusicVolume = 0.6f;
  float globalSoundVolume = 1;
  float globalVoiceVolume = 1;
  float globalUISoundVolume = 1;
  // How much the volume changes per 10 ms, for fades without a step of their own.
  float fadeVolumeStep = 0.005f;
  float musicFadeOutTimeWhenLoading = 0.5f;  // seconds; only scripts use it
  float skillExtraAudioVolumeRate = 1;       // only scripts use it
  bool debug = false;

  float curGlobalMusicVolume() const;
  float curGlobalSoundVolume() const;
  float curGlobalVoiceVolume() const;
  float curGlobalUISoundVolume() const;

  // ---- Volumes of all playing instances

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

  // ---- Music

  // Fades out the present music and fades in `clip`. Does nothing if `clip` is playing already. A step of 0
  // stands for the usual speed.
  void PlayMusic(const AudioEventClip& clip, float volume, float fadeInStep, float fadeOutStep);
  // Returns whether there is music that isn't fading out. Music that waits for its sound bank counts, too.
  bool currentHasMusic() const;
  // Like `currentHasMusic`, but also true while the music is fading out.
  bool IsMusicHeard() const;
  const AudioEventInstancePtr& currentMusic() const { return currentMusic_; }
  void FadeInMusic(float step);
  void FadeOutMusic(float step);
  void FadeOutMusic(const AudioEventClip& clip);
  bool FadeOutMusicByTime(float seconds);
  float FadeOutMusicAndReturnTime();

  // ---- Sounds and voices. They return the source that plays, or null

  AudioEventSource* PlaySound(const AudioEventClip& clip, float volume = 1, float fadeInStep = 0,
                              float fadeOutStep = 0);
  AudioEventSource* PlaySound(AudioEventSource* source, const AudioEventClip& clip, float volume,
                              float fadeInStep, float fadeOutStep);
  AudioEventSource* PlaySound(engine::SceneObject* owner, const AudioEventClip& clip, float volume,
                              float fadeInStep, float fadeOutStep);
  AudioEventSource* PlayVoice(const AudioEventClip& clip, float volume = 1, float fadeInStep = 0,
                              float fadeOutStep = 0);
  AudioEventSource* PlayVoice(AudioEventSource* source, const AudioEventClip& clip, float volume,
                              float fadeInStep, float fadeOutStep);
  AudioEventSource* PlayVoice(engine::SceneObject* owner, const AudioEventClip& clip, float volume,
                              float fadeInStep, float fadeOutStep);
  // Plays a sound at exactly this volume: the player's settings are not applied.
  AudioEventSource* PlayAudio(AudioEventSource* source, const AudioEventClip& clip, AudioEventType type,
                              float volume, float fadeInStep, float fadeOutStep);
  AudioEventSource* PlayUISound(const AudioEventClip& clip, float volume);

  void StopAudio(AudioEventSource* source, const std::string& eventName, bool remove);
  void StopAllSAudio(AudioEventSource* source, bool remove);
  void PauseAllAudio(AudioEventSource* source, bool pause);

  // ---- Fades. Each replaces a running one

  void StartFadeIn(AudioEventInstancePtr instance, float step);
  void StartFadeOut(AudioEventInstancePtr instance, float step, bool stop, float nextVolume);

  void OnCreated() override;
  void OnLateFrame() override;
  void OnPaused(bool paused) override;
  void OnDestroyed() override;

 private:
  static void DescribePlays(engine::TypeBuilder<SoundManager>& type);
  void Force(AudioEventType type, float volume);
  // Returns the source that plays sounds without a place; null without a listener.
  static AudioEventSource* GetListenerSource();
  static AudioEventSource* GetSource(engine::SceneObject* owner);
  engine::Routine FadeIn(AudioEventInstancePtr instance, float step);
  engine::Routine FadeOut(AudioEventInstancePtr instance, float step, bool stop, float nextVolume);
  void LogFade(const char* format, const AudioEventInstance& instance, float step) const;

  AudioEventInstancePtr currentMusic_;
  BattleSounds battleSounds_;
};

}  // namespace battle

/*
 * Plays music, sounds and voices through an `AudioEventSource`, after scaling their volume by the
 * designers' values and the player's settings. Calls without a source go to the one of the
 * listener, calls with an owner to a component on that object, and the variants of `PlaySound` and
 * `PlayVoice` meet in `PlayAudio`. Music is a single shared instance, `currentMusic_`. Its
 * `volume` is the target and its `level` the present loudness, which the routines `FadeIn` and
 * `FadeOut` move frame by frame. `OnCreated` has to run first, because it publishes the manager
 * and its battle sounds to the rest of the program.
 */
#include "view/sound/SoundManager.h"

#include <algorithm>

#include "battle/fighters/Character.h"
#include "core/MessengerEvents.h"
#include "engine/Service.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/sound/SoundSystem.h"
#include "launcher/identity/GameSettings.h"
#include "view/sound/AudioBankLoader.h"
#include "view/sound/AudioEventListener.h"

namespace battle {
namespace {

// Seconds; the step of a fade tells how much the volume changes in this time.
constexpr float kFadeDelay = 0.01f;

AudioEventClip ClipOf(const std::string& eventName) {
  return {eventName};
}

}  // namespace

void SoundManager::OnCreated() {
  Instance = this;
  // Points into this object, so `OnDestroyed` has to take it back.
  SoundPlayer::current = &battleSounds_;
  engine::InterfaceSounds::current = &engine::Service<engine::SoundSystem>();
  // Apply the settings once by hand, since the messages below only report later changes.
  OnApplyMusic();
  OnApplySound();
  OnApplyVoice();
  Listen(MessengerEvents::ON_APPLY_MUSIC, &SoundManager::OnApplyMusic);
  Listen(MessengerEvents::ON_APPLY_SOUND, &SoundManager::OnApplySound);
  Listen(MessengerEvents::ON_APPLY_VOICE, &SoundManager::OnApplyVoice);
}

void SoundManager::OnLateFrame() {
  // The sound system advances by `realDelta`, whereas the fades in this class use `delta`.
  engine::Service<engine::SoundSystem>().Update(engine::Service<engine::World>().GetTime().realDelta);
}

void SoundManager::OnPaused(bool paused) {
  engine::Service<engine::SoundSystem>().SetPaused(paused);
}

void SoundManager::OnDestroyed() {
  // If a newer manager has registered itself in the meantime, its pointers must stay.
  if (SoundPlayer::current != &battleSounds_) return;
  SoundPlayer::current = nullptr;
  engine::InterfaceSounds::current = nullptr;
}

// ---- Volumes

float SoundManager::curGlobalMusicVolume() const {
  // With a factor of 0.5, the default of 0.6 becomes 0.3. Music that is switched off gets volume
  // 0, but `PlayMusic` still starts it.
  return launcher::GameSettings::enableMusic ? globalMusicVolume * launcher::GameSettings::musicFactor : 0;
}
float SoundManager::curGlobalSoundVolume() const {
  return launcher::GameSettings::enableSound ? globalSoundVolume * launcher::GameSettings::soundFactor : 0;
}
float SoundManager::curGlobalVoiceVolume() const {
  return launcher::GameSettings::enableVoice ? globalVoiceVolume * launcher::GameSettings::voiceFactor : 0;
}
float SoundManager::curGlobalUISoundVolume() const {
  return launcher::GameSettings::enableSound ? globalUISoundVolume * launcher::GameSettings::soundFactor : 0;
}

// Looks the sources up in the world at each call, so no list of them has to be kept up to date.
void SoundManager::Force(AudioEventType type, float volume) {
  for (AudioEventSource* const source :
       engine::Service<engine::World>().FindComponents<AudioEventSource>(true))
    source->SetVolume(volume, type);
}

void SoundManager::ForceUISoundVolume(float volume) {
  // Only stores the value. `PlayUISound` multiplies by it, so it takes effect when the next
  // interface sound starts.
  engine::InterfaceSounds::volume = volume;
}

// Updates both volumes, because the player's sound setting is a factor in each of them.
void SoundManager::OnApplySound() {
  RestoreSoundVolume();
  RestoreUISoundVolume();
}

// ---- Music

bool SoundManager::IsMusicHeard() const {
  // The pointer alone isn't enough, as it may still hold a piece that has ended.
  return currentMusic_ && (currentMusic_->isPlaying() || currentMusic_->IsPending());
}

bool SoundManager::currentHasMusic() const {
  return IsMusicHeard() && currentMusic_->fade != AudioEventInstance::Fade::Out;
}

// Crossfades: the new piece becomes `currentMusic_` at once, while the old one is held only by its
// fade and its source until it is silent. An invalid clip asks for silence.
void SoundManager::PlayMusic(const AudioEventClip& clip, float volume, float fadeInStep, float fadeOutStep) {
  if (!clip.isValid()) return FadeOutMusic(fadeOutStep);
  // A piece that is fading out doesn't count here, so asking for it again starts a new instance of
  // it.
  if (currentHasMusic() && currentMusic_->clip.eventName == clip.eventName) return;
  AudioEventSource* const source = GetListenerSource();
  if (!source) return;
  // Replace `currentMusic_` before the old piece fades out. Otherwise a fade that ends at once
  // would find the old piece there and clear the member.
  const AudioEventInstancePtr before = std::exchange(
      currentMusic_, source->Play(clip, AudioEventType::Music, curGlobalMusicVolume() * volume, 0, 0));
  StartFadeIn(currentMusic_, fadeInStep);
  // A piece that is already fading out keeps its own speed.
  if (before && before->fade != AudioEventInstance::Fade::Out) StartFadeOut(before, fadeOutStep, true, 0);
}

void SoundManager::FadeInMusic(float step) {
  if (!currentMusic_) return;
  // `FadeIn` rises from `level` to `volume`. With a volume of 0 it would end at once and nothing
  // would be heard.
  if (currentMusic_->volume() == 0) currentMusic_->volume(curGlobalMusicVolume());
  StartFadeIn(currentMusic_, step);
}

void SoundManager::FadeOutMusic(float step) {
  // Passing true for `stop` ends the music for good: the routine stops the instance and releases
  // `currentMusic_` once the level is 0.
  if (currentMusic_) StartFadeOut(currentMusic_, step, true, 0);
}

void SoundManager::FadeOutMusic(const AudioEventClip& clip) {
  if (currentMusic_ && currentMusic_->clip.eventName == clip.eventName) FadeOutMusic(0.0f);
}

// Returns false if there is no music to fade, so that the caller needn't wait.
bool SoundManager::FadeOutMusicByTime(float seconds) {
  if (!IsMusicHeard()) return false;
  const float level = currentMusic_->level();
  // Turns a duration into a step per 10 ms. A level of 0.6 and 2 seconds give 0.6 / 2 * 0.01 =
  // 0.003, which is 0.3 per second. Without a duration the step is the whole level, so the music
  // is gone after 10 ms of fading.
  FadeOutMusic(seconds > 0 ? level / seconds * kFadeDelay : level);
  return true;
}

float SoundManager::FadeOutMusicAndReturnTime() {
  if (!IsMusicHeard()) return 0;
  const float step = currentMusic_->fadeOutStep > 0 ? currentMusic_->fadeOutStep : fadeVolumeStep;
  const float seconds = currentMusic_->level() / step * kFadeDelay;
  FadeOutMusicByTime(seconds);
  return seconds;
}

// ---- Sounds and voices

AudioEventSource* SoundManager::GetListenerSource() {
  const AudioEventListener* const listener = AudioEventListener::instance.Get();
  return listener ? listener->audio() : nullptr;
}

// Adds a source to an object that has none. Callers therefore test the clip first, so that an
// invalid one doesn't leave a needless component behind.
AudioEventSource* SoundManager::GetSource(engine::SceneObject* owner) {
  return owner ? &owner->GetOrAddComponent<AudioEventSource>() : nullptr;
}

// The common end of the sound and voice calls. The result tells that source and clip were usable;
// whether `Play` gave an instance isn't checked.
AudioEventSource* SoundManager::PlayAudio(AudioEventSource* source, const AudioEventClip& clip,
                                          AudioEventType type, float volume, float fadeInStep,
                                          float fadeOutStep) {
  if (!source || !clip.isValid()) return nullptr;
  source->Play(clip, type, volume, fadeInStep, fadeOutStep);
  return source;
}

AudioEventSource* SoundManager::PlaySound(const AudioEventClip& clip, float volume, float fadeInStep,
                                          float fadeOutStep) {
  return PlaySound(GetListenerSource(), clip, volume, fadeInStep, fadeOutStep);
}
AudioEventSource* SoundManager::PlaySound(AudioEventSource* source, const AudioEventClip& clip, float volume,
                                          float fadeInStep, float fadeOutStep) {
  return PlayAudio(source, clip, AudioEventType::Sound, curGlobalSoundVolume() * volume, fadeInStep,
                   fadeOutStep);
}
AudioEventSource* SoundManager::PlaySound(engine::SceneObject* owner, const AudioEventClip& clip,
                                          float volume, float fadeInStep, float fadeOutStep) {
  return PlaySound(clip.isValid() ? GetSource(owner) : nullptr, clip, volume, fadeInStep, fadeOutStep);
}

AudioEventSource* SoundManager::PlayVoice(const AudioEventClip& clip, float volume, float fadeInStep,
                                          float fadeOutStep) {
  return PlayVoice(GetListenerSource(), clip, volume, fadeInStep, fadeOutStep);
}
AudioEventSource* SoundManager::PlayVoice(AudioEventSource* source, const AudioEventClip& clip, float volume,
                                          float fadeInStep, float fadeOutStep) {
  return PlayAudio(source, clip, AudioEventType::Voice, curGlobalVoiceVolume() * volume, fadeInStep,
                   fadeOutStep);
}
AudioEventSource* SoundManager::PlayVoice(engine::SceneObject* owner, const AudioEventClip& clip,
                                          float volume, float fadeInStep, float fadeOutStep) {
  return PlayVoice(clip.isValid() ? GetSource(owner) : nullptr, clip, volume, fadeInStep, fadeOutStep);
}

// Scales by the interface volume in place of `curGlobalSoundVolume`. The instance is still of type
// `Sound`, so a later `ForceSoundVolume` also addresses it.
AudioEventSource* SoundManager::PlayUISound(const AudioEventClip& clip, float volume) {
  AudioEventSource* const source = clip.isValid() ? GetListenerSource() : nullptr;
  if (source) source->PlayOneShot(clip, volume * engine::InterfaceSounds::volume);
  return source;
}

void SoundManager::StopAudio(AudioEventSource* source, const std::string& eventName, bool remove) {
  if (source) source->StopInstance(eventName, remove);
}
void SoundManager::StopAllSAudio(AudioEventSource* source, bool remove) {
  if (source) source->StopAllInstance(remove);
}
void SoundManager::PauseAllAudio(AudioEventSource* source, bool pause) {
  if (source) source->PauseAllInstance(pause);
}

// ---- Fades

// Takes the pointer by value, to keep the instance alive: a fade that has nothing to change ends within this
// call and may release the last other reference.
void SoundManager::StartFadeIn(AudioEventInstancePtr instance, float step) {
  // Two routines must not move the same level, so the running one ends first.
  instance->fadeRoutine.Stop();
  // A sound that is already fading starts from its present volume, any other from 0.
  if (instance->fade == AudioEventInstance::Fade::None) instance->level(0);
  // Set this before the routine starts. A fade that ends within `StartRoutine` resets it to
  // `None`, and setting it afterwards would mark a finished fade as running.
  instance->fade = AudioEventInstance::Fade::In;
  instance->fadeRoutine = StartRoutine(FadeIn(instance, step), {}, engine::RoutineLife::WhileItExists);
}

// If `stop` is false, the instance plays on silently and `nextVolume` becomes its volume, the
// target for a later fade in.
void SoundManager::StartFadeOut(AudioEventInstancePtr instance, float step, bool stop, float nextVolume) {
  instance->fadeRoutine.Stop();
  instance->fade = AudioEventInstance::Fade::Out;
  instance->fadeRoutine =
      StartRoutine(FadeOut(instance, step, stop, nextVolume), {}, engine::RoutineLife::WhileItExists);
}

// The formats choose from the clip's name {0}, the step {1} and the time {2}. The messages at the
// end of a fade leave out the step.
void SoundManager::LogFade(const char* format, const AudioEventInstance& instance, float step) const {
  if (debug)
    engine::Log::Info(format, instance.clip.eventName, step,
                      engine::Service<engine::World>().GetTime().realNow);
}

engine::Routine SoundManager::FadeIn(AudioEventInstancePtr instance, float step) {
  // The caller's step comes first, then the one of the instance, then the general one.
  if (step <= 0) step = instance->fadeInStep > 0 ? instance->fadeInStep : fadeVolumeStep;
  LogFade("[Audio] fade in {0}, step: {1} , start at: {2}", *instance, step);
  if (!AudioBankLoader::banksLoaded) {
    while (!AudioBankLoader::banksLoaded) co_await engine::NextFrame();
    // After a wait for the banks, the fade is ten times slower. A step of 0.005 becomes 0.0005, so
    // reaching 0.6 takes 12 seconds instead of 1.2.
    step /= 10;
  }
  // Read `volume()` in each frame: the player may change it during the fade.
  while (instance->level() < instance->volume()) {
    co_await engine::NextFrame();
    // The rise follows the time passed, not the number of frames. With a step of 0.005, a frame of
    // 0.02 seconds adds 0.01. The next line caps the level at the target.
    const float rise = engine::Service<engine::World>().GetTime().delta * step / kFadeDelay;
    instance->level(std::min(instance->level() + rise, instance->volume()));
  }
  // From here on `StartFadeIn` treats the instance as not fading and would begin at 0 again.
  instance->fade = AudioEventInstance::Fade::None;
  LogFade("[Audio] fade in {0} end at: {2}", *instance, step);
}

engine::Routine SoundManager::FadeOut(AudioEventInstancePtr instance, float step, bool stop,
                                      float nextVolume) {
  if (step <= 0) step = instance->fadeOutStep > 0 ? instance->fadeOutStep : fadeVolumeStep;
  LogFade("[Audio] fade out {0}, step: {1}, start at: {2}", *instance, step);
  // Music at level 0, such as a piece still waiting for its bank, skips the loop and is finished
  // within `StartFadeOut`.
  while (instance->level() > 0) {
    co_await engine::NextFrame();
    // The lower limit matters in the last frame: from 0.004, a drop of 0.01 gives 0 and not
    // -0.006.
    instance->level(std::max(
        0.0f, instance->level() - engine::Service<engine::World>().GetTime().delta / kFadeDelay * step));
  }
  instance->fade = AudioEventInstance::Fade::None;
  instance->volume(nextVolume);
  LogFade("[Audio] fade out {0} end at: {2}", *instance, step);
  if (!stop) co_return;
  // After `PlayMusic` the member already holds the next piece, which must stay. The routine's own
  // pointer keeps this instance alive for the call below.
  if (instance == currentMusic_) currentMusic_.reset();
  instance->StopNow(true);
}

// ---- Members for scripts

void SoundManager::Describe(engine::TypeBuilder<SoundManager>& type) {
  using Self = SoundManager;
  using engine::SceneObject;
  engine::Registry::Add<AudioEventSource>();
  type.Base<Component>();
  type.StaticProperty("Instance", [] { return Instance.Get(); });
  type.Properties<&Self::currentHasMusic>();
  // Registers a member both as a field and as a property under the same name.
  const auto setting = [&](const char* name, float Self::*member) {
    type.Field(name, member).Property(name, member);
  };
  setting("globalMusicVolume", &Self::globalMusicVolume);
  setting("globalSoundVolume", &Self::globalSoundVolume);
  setting("globalVoiceVolume", &Self::globalVoiceVolume);
  setting("globalUISoundVolume", &Self::globalUISoundVolume);
  setting("fadeVolumeStep", &Self::fadeVolumeStep);
  setting("musicFadeOutTimeWhenLoading", &Self::musicFadeOutTimeWhenLoading);
  setting("skillExtraAudioVolumeRate", &Self::skillExtraAudioVolumeRate);
  type.Fields<&Self::debug>().Properties<&Self::debug>();

  // Several entries share one name and differ in their parameters, like overloads in C++.
  type.Methods<&Self::PlayMusic>();
  type.Method("PlayMusic", [](Self& self, const std::string& name, float volume, float in, float out) {
    self.PlayMusic(ClipOf(name), volume, in, out);
  });
  // The owner is only tested for null. The music itself plays at the listener's source, as in the
  // other variants.
  type.Method("PlayMusic", [](Self& self, SceneObject* owner, const AudioEventClip& clip, float volume,
                              float in, float out) {
    if (owner) self.PlayMusic(clip, volume, in, out);
  });
  type.Methods<&Self::FadeInMusic>();
  // The cast chooses one of the two overloads, whose address would otherwise be ambiguous.
  type.Method("FadeOutMusic", static_cast<void (Self::*)(float)>(&Self::FadeOutMusic));
  type.Method("FadeOutMusic", static_cast<void (Self::*)(const AudioEventClip&)>(&Self::FadeOutMusic));
  type.Methods<&Self::FadeOutMusicByTime, &Self::FadeOutMusicAndReturnTime, &Self::StopAudio,
               &Self::StopAllSAudio, &Self::PauseAllAudio>();
  DescribePlays(type);
}

void SoundManager::DescribePlays(engine::TypeBuilder<SoundManager>& type) {
  using Self = SoundManager;
  using engine::SceneObject;
  // Default arguments aren't part of a member function's type, so a lambda is needed to offer the
  // call with a name alone. It plays at volume 1 with steps of 0.
  type.Method("PlaySound", [](Self& self, const std::string& name) { return self.PlaySound(ClipOf(name)); });
  type.Method("PlayVoice", [](Self& self, const std::string& name) { return self.PlayVoice(ClipOf(name)); });
  type.Method("PlaySound", [](Self& self, const std::string& name, float volume, float in, float out) {
    return self.PlaySound(ClipOf(name), volume, in, out);
  });
  type.Method("PlayVoice", [](Self& self, const std::string& name, float volume, float in, float out) {
    return self.PlayVoice(ClipOf(name), volume, in, out);
  });
  using OnListener = AudioEventSource* (Self::*)(const AudioEventClip&, float, float, float);
  using OnSource = AudioEventSource* (Self::*)(AudioEventSource*, const AudioEventClip&, float, float, float);
  using OnOwner = AudioEventSource* (Self::*)(SceneObject*, const AudioEventClip&, float, float, float);
  type.Method("PlaySound", static_cast<OnListener>(&Self::PlaySound));
  type.Method("PlaySound", static_cast<OnSource>(&Self::PlaySound));
  type.Method("PlaySound", static_cast<OnOwner>(&Self::PlaySound));
  type.Method("PlayVoice", static_cast<OnListener>(&Self::PlayVoice));
  type.Method("PlayVoice", static_cast<OnSource>(&Self::PlayVoice));
  type.Method("PlayVoice", static_cast<OnOwner>(&Self::PlayVoice));
  // These functions play the sound at a character's position.
  type.Method("PlaySound", [](Self& self, Character* player, const AudioEventClip& clip, float volume,
                              float in, float out) {
    // A null player becomes a null owner, for which no source is found, and the script gets null
    // back.
    return self.PlaySound(player ? &player->GetSceneObject() : nullptr, clip, volume, in, out);
  });
  type.Method("PlayVoice", [](Self& self, Character* player, const AudioEventClip& clip, float volume,
                              float in, float out) {
    return self.PlayVoice(player ? &player->GetSceneObject() : nullptr, clip, volume, in, out);
  });
  type.Methods<&Self::PlayAudio>();
  type.Method("PlayAudio", [](Self& self, SceneObject* owner, const AudioEventClip& clip, AudioEventType kind,
                              float volume, float in, float out) {
    return self.PlayAudio(clip.isValid() ? GetSource(owner) : nullptr, clip, kind, volume, in, out);
  });
  type.Method("PlayAudio",
              [](Self& self, const AudioEventClip& clip, AudioEventType kind, float volume, float in,
                 float out) { return self.PlayAudio(GetListenerSource(), clip, kind, volume, in, out); });
}

}  // namespace battle

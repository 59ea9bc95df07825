/*
 * Connects the battle's sound requests with `AudioEventSource`, which the callers hold only as a
 * plain component. `Play` chooses the source, filters out what must not start, and keeps weak
 * references to repeating sounds so that `StopLoops` can end them later. `Stop` and `Pause` get
 * back the component that `Play` returned, so the cast to `AudioEventSource` holds.
 */
#include "view/sound/BattleSounds.h"

#include "engine/Guard.h"
#include "engine/World.h"
#include "lockstep/loop/LockstepManager.h"
#include "view/sound/AudioEventListener.h"
#include "view/sound/SoundManager.h"

namespace battle {
engine::Component* BattleSounds::Play(const BaseAudioInfo& audio, engine::SceneObject& owner) {
  AudioEventSource* source = nullptr;
  engine::Guard("Sounds", [&] {
    SoundManager* const sounds = SoundManager::Instance.Get();
    if (!sounds || !audio.audioClip.isValid()) return;
    const int64_t frame = engine::Service<engine::World>().GetTime().frame;
    // `exchange` stores the present frame and returns the one before. With 7 stored, the first
    // call in frame 8 empties the set and a second call in frame 8 keeps it.
    if (std::exchange(frame_, frame) != frame) started_.clear();
    if (audio.is2D) {
      const AudioEventListener* const listener = AudioEventListener::instance.Get();
      source = listener ? listener->audio() : nullptr;
    } else {
      source = &owner.GetOrAddComponent<AudioEventSource>();
    }
    const bool loops = AudioEventInstance::Loops(audio.audioClip);
    if (LockstepManager::IsCatchingUp() && !loops) return;
    // Don't start a repeating sound if the match has ended earlier in this tick. Repeating sounds were
    // stopped then, and nothing would stop this one.
    const LockstepManager* const manager = LockstepManager::Instance.Get();
    if (loops && IsMatchOver() && manager && manager->IsInTick()) return;
    // A repeat in the same frame ends here, but the caller still gets the source.
    if (!source || !started_.emplace(source->GetInstanceID(), audio.audioClip.eventName).second) return;
    const auto instance =
        source->Play(audio.audioClip, AudioEventType::Sound,
                     sounds->curGlobalSoundVolume() * audio.audioVolume, audio.fadeInStep, audio.fadeOutStep);
    if (!loops) return;
    std::erase_if(loops_, [](const auto& loop) { return loop.expired(); });
    loops_.push_back(instance);
  });
  return source;
}

void BattleSounds::StopLoops() {
  for (const auto& loop : std::exchange(loops_, {})) {
    // Each instance has its own guard, so one that fails doesn't keep the others from being
    // stopped.
    if (const auto instance = loop.lock()) engine::Guard("Sounds", [&] { instance->Stop(true); });
  }
}

void BattleSounds::Stop(const BaseAudioInfo& audio, engine::Component& source) {
  engine::Guard("Sounds", [&] {
    // Forget the key, or the sound couldn't start again within this frame.
    started_.erase({source.GetInstanceID(), audio.audioClip.eventName});
    if (audio.audioClip.isValid())
      static_cast<AudioEventSource&>(source).StopInstance(audio.audioClip.eventName, false);
  });
}

void BattleSounds::Pause(const BaseAudioInfo& audio, engine::Component& source, bool paused) {
  engine::Guard("Sounds", [&] {
    if (audio.audioClip.isValid()) static_cast<AudioEventSource&>(source).PauseAllInstance(paused);
  });
}

}  // namespace battle

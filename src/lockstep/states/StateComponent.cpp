/*
 * Starts effects and sounds that are due and ends them through the current players. Callers may
 * repeat the timed Play functions each tick, because isPlaying marks the entries that have
 * started; the Stop functions clear it again. The object of an effect may be created after its
 * stop, so the entry and the player's callback share a Run that tells the callback what is still
 * wanted.
 */
#include "lockstep/states/StateComponent.h"

#include "engine/World.h"
#include "lockstep/loop/LockstepManager.h"

namespace battle::StateComponent {
namespace {

constexpr auto kAlways = [](const auto&) { return true; };
constexpr auto kNever = [](const auto&) { return false; };
constexpr auto kIfWanted = [](const auto& entry) { return entry.keepOnEnd; };

// With keepOnEnd and keepAfterFrame 20, an entry stopped at frame 15 ends and one stopped at frame
// 20 goes on.
auto KeptAt(int32_t curFrame) {
  return [curFrame](const auto& entry) { return entry.keepOnEnd && curFrame >= entry.keepAfterFrame; };
}

// While missed frames run, effects and sounds end with their state. Otherwise the effects of all missed
// states would be shown together.
bool CanKeep() {
  return !LockstepManager::IsCatchingUp();
}

void Start(engine::SceneObject& owner, BaseFX& fx) {
  // Set even without a player, so that the entry counts as started and isn't tried again each
  // tick.
  fx.isPlaying = true;
  if (!EffectPlayer::current) return;
  // The callback holds the run and not the entry: by the time it is called, the entry may have
  // been stopped or started again with another run.
  const auto run = fx.run = std::make_shared<BaseFX::Run>();
  EffectPlayer::current->Play(fx, owner, [run](const PlayedFX& played) {
    // Still wanted: remember the object, so that Stop can reach it. Otherwise the stop came first,
    // and the new object ends right here unless it may be kept.
    if (run->wanted) {
      run->played = played;
    } else if (!run->keepOnEnd && EffectPlayer::current) {
      EffectPlayer::current->Stop(played);
    }
  });
}

// Stops an effect. With `keep` a visible effect continues; with `keepLate` an effect may still appear if its
// object is created only after this call.
void Stop(BaseFX& fx, bool keep, bool keepLate) {
  fx.isPlaying = false;
  // Detaches the run, so a second stop finds nothing to do and the next start gets a run of its
  // own.
  const auto run = std::exchange(fx.run, nullptr);
  if (!run) return;
  // A callback that comes after this call reads these two flags; they are its only sign that the
  // effect was stopped.
  run->wanted = false;
  run->keepOnEnd = keepLate && CanKeep();
  if ((!keep || !CanKeep()) && EffectPlayer::current) EffectPlayer::current->Stop(run->played);
}

void Start(engine::SceneObject& owner, BaseAudioInfo& info) {
  info.isPlaying = true;
  if (SoundPlayer::current) info.audioSource = SoundPlayer::current->Play(info, owner);
}

void Silence(BaseAudioInfo& info) {
  info.isPlaying = false;
  if (info.audioSource && SoundPlayer::current) SoundPlayer::current->Stop(info, *info.audioSource);
}

// The type of the entry selects the Start overload, for effects or for sounds. Entries that play
// already are passed over before isDue is asked.
template <class T, class Due>
void PlayDue(engine::SceneObject& owner, std::span<T> entries, Due isDue) {
  for (T& entry : entries) {
    if (!entry.isPlaying && isDue(entry)) Start(owner, entry);
  }
}

template <class T, class Kept>
void StopAll(std::span<T> infos, Kept isKept) {
  for (T& info : infos) {
    if (!isKept(info) || !CanKeep()) Silence(info);
    // A kept sound is only forgotten: it plays on, but later stops and pauses can't reach it, and
    // the entry is free to start again.
    info.audioSource = nullptr;
    info.isPlaying = false;
  }
}

}  // namespace

// ---- Effects

void PlayFX(engine::SceneObject& owner, std::span<BaseFX> fxs) {
  PlayDue(owner, fxs, kAlways);
}

void PlayFX(engine::SceneObject& owner, int32_t curFrame, float curTime, std::span<StateFX> fxs) {
  PlayDue(owner, fxs, [=](const StateFX& fx) {
    // A start time above 0 takes precedence over the frame: with startTime 0.5 and startFrame 10
    // the effect waits for 0.5 seconds, whatever the frame.
    return fx.startTime > 0 ? curTime >= fx.startTime : curFrame >= fx.startFrame;
  });
}

void PlayFX(engine::SceneObject& owner, int32_t curFrame, std::span<StateFX> fxs) {
  PlayDue(owner, fxs, [=](const StateFX& fx) { return curFrame >= fx.startFrame; });
}

void PlayFX(engine::SceneObject& owner, float curTime, std::span<ProjectileFX> fxs) {
  PlayDue(owner, fxs, [=](const ProjectileFX& fx) { return curTime >= fx.startTime; });
}

void PlayFXOnce(engine::SceneObject& owner, std::span<const BaseFX> fxs) {
  // These effects can't be stopped later, as their objects are not remembered. Those of all missed
  // frames would otherwise appear together.
  if (LockstepManager::IsCatchingUp()) return;
  for (const BaseFX& fx : fxs) {
    if (EffectPlayer::current) EffectPlayer::current->Play(fx, owner, [](const PlayedFX&) {});
  }
}

void StopFX(std::span<BaseFX> fxs) {
  for (BaseFX& fx : fxs) Stop(fx, false, false);
}

void StopFX(std::span<StateFX> fxs, int32_t curFrame) {
  // The two flags differ before keepAfterFrame: with keepOnEnd set and the frame not yet reached,
  // a visible effect ends, but one whose object is still to be created may appear.
  for (StateFX& fx : fxs) Stop(fx, KeptAt(curFrame)(fx), fx.keepOnEnd);
}

void StopFX(std::span<StateFX> fxs) {
  for (StateFX& fx : fxs) Stop(fx, false, false);
}

void StopFX(std::span<ProjectileFX> fxs) {
  for (ProjectileFX& fx : fxs) Stop(fx, fx.keepOnEnd, fx.keepOnEnd);
}

// ---- Sounds

void PlayAudio(engine::SceneObject& owner, std::span<BaseAudioInfo> infos) {
  PlayDue(owner, infos, kAlways);
}

void PlayAudio(engine::SceneObject& owner, int32_t curFrame, float curTime, std::span<AudioInfo> infos,
               int32_t totalAnimFrame) {
  // Number of the current repetition: with 30 frames, frame 65 is in repetition 2, and a looping
  // sound with startFrame 5 is due from 2 * 30 + 5 = 65 on. A length of 0 counts as a single pass
  // and avoids a division by zero.
  const int32_t pass = totalAnimFrame == 0 ? 0 : curFrame / totalAnimFrame;
  for (AudioInfo& info : infos) {
    // Compare repetitions, not frames: a fast animation skips the first frame, a slow one stays in it for
    // several ticks.
    if (std::exchange(info.pass, pass) != pass && info.loop) Silence(info);
  }
  PlayDue(owner, infos, [=](const AudioInfo& info) {
    if (info.startTime != 0) return info.startTime <= curTime;
    return info.startFrame + (info.loop ? pass * totalAnimFrame : 0) <= curFrame;
  });
}

void PlayAudio(engine::SceneObject& owner, float curTime, std::span<ProjectileAudioInfo> infos) {
  PlayDue(owner, infos, [=](const ProjectileAudioInfo& info) { return curTime >= info.startTime; });
}

void PlayAudioOnce(engine::SceneObject& owner, std::span<BaseAudioInfo> infos) {
  for (BaseAudioInfo& info : infos) {
    // Leaves isPlaying alone, but keeps the source so that StopAudio and PauseAudio can reach it.
    if (SoundPlayer::current) info.audioSource = SoundPlayer::current->Play(info, owner);
  }
}

void StopAudio(std::span<BaseAudioInfo> infos) {
  StopAll(infos, kNever);
}
void StopAudio(std::span<AudioInfo> infos, int32_t curFrame) {
  StopAll(infos, KeptAt(curFrame));
}
void StopAudio(std::span<AudioInfo> infos) {
  StopAll(infos, kNever);
}
void StopAudio(std::span<ProjectileAudioInfo> infos) {
  StopAll(infos, kIfWanted);
}

// isPlaying stays set during a pause, so PlayAudio doesn't start the sound a second time.
void PauseAudio(const BaseAudioInfo& info, bool paused) {
  if (info.audioSource && SoundPlayer::current) {
    SoundPlayer::current->Pause(info, *info.audioSource, paused);
  }
}

}  // namespace battle::StateComponent

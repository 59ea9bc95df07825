#include "lockstep/states/StateComponent.h"

#include "engine/World.h"

namespace battle::StateComponent {
namespace {

void Play(engine::SceneObject& owner, StateFX& fx) {
  fx.isPlaying = true;
  if (!EffectPlayer::current) return;
  const auto run = fx.run = std::make_shared<BaseFX::Run>();
  EffectPlayer::current->Play(fx, owner, [run](engine::SceneObject& instance) {
    if (run->wanted) {
      run->instance = &instance;
    } else if (!run->keepOnEnd && EffectPlayer::current) {
      EffectPlayer::current->Stop(instance);
    }
  });
}

// What arrives later may stay by `keepLate`.
void Stop(StateFX& fx, bool keep, bool keepLate) {
  fx.isPlaying = false;
  const auto run = std::exchange(fx.run, nullptr);
  if (!run) return;
  run->wanted = false;
  run->keepOnEnd = keepLate;
  if (!keep && run->instance && EffectPlayer::current) EffectPlayer::current->Stop(*run->instance);
}

void Stop(BaseAudioInfo& info) {
  if (info.audioSource && EffectPlayer::current) EffectPlayer::current->Stop(info, *info.audioSource);
}

void Reset(BaseAudioInfo& info) {
  info.audioSource = nullptr;
  info.isPlaying = false;
}

template <class T>
bool IsKept(const T& entry, int32_t curFrame) {
  return entry.keepOnEnd && curFrame >= entry.keepAfterFrame;
}

}  // namespace

void PlayFX(engine::SceneObject& owner, int32_t curFrame, std::span<StateFX> fxs) {
  for (StateFX& fx : fxs) {
    if (!fx.isPlaying && curFrame >= fx.startFrame) Play(owner, fx);
  }
}

void StopFX(std::span<StateFX> fxs, int32_t curFrame) {
  for (StateFX& fx : fxs) Stop(fx, IsKept(fx, curFrame), fx.keepOnEnd);
}

void StopFX(std::span<StateFX> fxs) {
  for (StateFX& fx : fxs) Stop(fx, false, false);
}

void PlayAudio(engine::SceneObject& owner, int32_t curFrame, float curTime, std::span<AudioInfo> infos,
               int32_t totalAnimFrame) {
  for (AudioInfo& info : infos) {
    int32_t passed = 0;
    if (totalAnimFrame != 0 && info.loop) {
      if (curFrame % totalAnimFrame == 0) {
        Stop(info);
        info.isPlaying = false;
      }
      passed = curFrame / totalAnimFrame * totalAnimFrame;
    }
    const bool reached =
        info.startTime != 0 ? info.startTime <= curTime : info.startFrame + passed <= curFrame;
    if (info.isPlaying || !reached) continue;
    info.isPlaying = true;
    if (EffectPlayer::current) info.audioSource = EffectPlayer::current->Play(info, owner);
  }
}

void StopAudio(std::span<AudioInfo> infos, int32_t curFrame) {
  for (AudioInfo& info : infos) {
    if (!IsKept(info, curFrame)) Stop(info);
    Reset(info);
  }
}

void StopAudio(std::span<AudioInfo> infos) {
  for (AudioInfo& info : infos) {
    Stop(info);
    Reset(info);
  }
}

}  // namespace battle::StateComponent

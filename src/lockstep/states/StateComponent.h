// Plays and stops the effects and sounds listed on states, projectiles and pickups. Each entry plays once
// when its time has come; after a stop it may play again.
#pragma once

#include "lockstep/states/Effects.h"

namespace battle::StateComponent {

// `curFrame` counts animation frames, `curTime` seconds of the state.
void PlayFX(engine::SceneObject& owner, std::span<BaseFX> fxs);
void PlayFX(engine::SceneObject& owner, int32_t curFrame, float curTime, std::span<StateFX> fxs);
// Ignores `startTime` of the entries.
void PlayFX(engine::SceneObject& owner, int32_t curFrame, std::span<StateFX> fxs);
void PlayFX(engine::SceneObject& owner, float curTime, std::span<ProjectileFX> fxs);
// Plays all entries, even those that play already; nothing stops them later.
void PlayFXOnce(engine::SceneObject& owner, std::span<const BaseFX> fxs);

void StopFX(std::span<BaseFX> fxs);
// Stops all effects except those with `keepOnEnd`.
void StopFX(std::span<StateFX> fxs, int32_t curFrame);
// Stops all effects, including those with `keepOnEnd`.
void StopFX(std::span<StateFX> fxs);
// Stops all effects except those with `keepOnEnd`.
void StopFX(std::span<ProjectileFX> fxs);

void PlayAudio(engine::SceneObject& owner, std::span<BaseAudioInfo> infos);
// A looping sound restarts with every repetition of the animation.
void PlayAudio(engine::SceneObject& owner, int32_t curFrame, float curTime, std::span<AudioInfo> infos,
               int32_t totalAnimFrame);
void PlayAudio(engine::SceneObject& owner, float curTime, std::span<ProjectileAudioInfo> infos);
// Plays all entries, even those that play already.
void PlayAudioOnce(engine::SceneObject& owner, std::span<BaseAudioInfo> infos);

void StopAudio(std::span<BaseAudioInfo> infos);
void StopAudio(std::span<AudioInfo> infos, int32_t curFrame);
void StopAudio(std::span<AudioInfo> infos);
void StopAudio(std::span<ProjectileAudioInfo> infos);
void PauseAudio(const BaseAudioInfo& info, bool paused);

}  // namespace battle::StateComponent

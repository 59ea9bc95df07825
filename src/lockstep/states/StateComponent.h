// Plays the effects and sounds that designers list on states, projectiles and pickups, each once when its
// moment has come, and stops them. A stopped entry may play again.
#pragma once

#include "lockstep/states/Effects.h"

namespace battle::StateComponent {

// Frames are those of the animation, times are seconds of the state.
void PlayFX(engine::SceneObject& owner, std::span<BaseFX> fxs);
void PlayFX(engine::SceneObject& owner, int32_t curFrame, float curTime, std::span<StateFX> fxs);
void PlayFX(engine::SceneObject& owner, int32_t curFrame, std::span<StateFX> fxs);  // start times don't count
void PlayFX(engine::SceneObject& owner, float curTime, std::span<ProjectileFX> fxs);
// Every entry, whether or not it plays; nothing stops them later.
void PlayFXOnce(engine::SceneObject& owner, std::span<const BaseFX> fxs);

void StopFX(std::span<BaseFX> fxs);
void StopFX(std::span<StateFX> fxs, int32_t curFrame);  // unless kept
void StopFX(std::span<StateFX> fxs);                    // kept ones too
void StopFX(std::span<ProjectileFX> fxs);               // unless kept

void PlayAudio(engine::SceneObject& owner, std::span<BaseAudioInfo> infos);
// A looping sound starts again with every pass of the animation.
void PlayAudio(engine::SceneObject& owner, int32_t curFrame, float curTime, std::span<AudioInfo> infos,
               int32_t totalAnimFrame);
void PlayAudio(engine::SceneObject& owner, float curTime, std::span<ProjectileAudioInfo> infos);
// Every entry, whether or not it plays.
void PlayAudioOnce(engine::SceneObject& owner, std::span<BaseAudioInfo> infos);

void StopAudio(std::span<BaseAudioInfo> infos);
void StopAudio(std::span<AudioInfo> infos, int32_t curFrame);
void StopAudio(std::span<AudioInfo> infos);
void StopAudio(std::span<ProjectileAudioInfo> infos);
void PauseAudio(const BaseAudioInfo& info, bool paused);

}  // namespace battle::StateComponent

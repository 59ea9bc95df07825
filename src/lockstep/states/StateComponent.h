// Plays the effects and sounds of states when their moment has come, and stops them with the state.
#pragma once

#include "lockstep/states/Effects.h"

namespace battle::StateComponent {

// Each that isn't playing and whose start frame is reached.
void PlayFX(engine::SceneObject& owner, int32_t curFrame, std::span<StateFX> fxs);
// Unless kept; all may play again afterwards.
void StopFX(std::span<StateFX> fxs, int32_t curFrame);
// Without exception.
void StopFX(std::span<StateFX> fxs);

// The same; `curTime` in seconds of the state. A looping sound starts again with every pass of the animation.
void PlayAudio(engine::SceneObject& owner, int32_t curFrame, float curTime, std::span<AudioInfo> infos,
               int32_t totalAnimFrame);
void StopAudio(std::span<AudioInfo> infos, int32_t curFrame);
void StopAudio(std::span<AudioInfo> infos);

}  // namespace battle::StateComponent

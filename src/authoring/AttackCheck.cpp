#include "authoring/AttackCheck.h"

#include "battle/combat/AttackStateEx.h"
#include "engine/scene/animation/AnimationClips.h"
#include "lockstep/loop/Tick.h"
#include "lockstep/states/AIAnimationState.h"
#include "math/LMath.h"

namespace authoring {
namespace {

using battle::AttackStateEx;
using battle::kTick;
using Lockstep::Math::LFloat;

// The last frame in which the state acts, calculated as in AnimationBasedState; nullopt if it plays no
// animation.
std::optional<int32_t> FindLastFrame(const AttackStateEx& state, const battle::AIAnimationState& animation) {
  const LFloat step = kTick * animation.speed;
  if (step <= LFloat::zero) return {};
  // An attack that repeats itself while the attack key is held runs without the cross-fade at its end.
  const bool canLoop = state.allowLoop && !state.loopChangeState;
  const LFloat fade =
      canLoop ? LFloat::zero : Lockstep::Math::LMath::Max(animation.defaultTransitionTime, LFloat::zero);
  LFloat time = step;
  while (time < animation.length - fade) time += step;
  return (time * battle::kFrameRate).ToInt();
}

// Calls check(frame, field) with the `startFrame` of each entry and the path of that field.
template <class Infos, class F>
void ForEachStart(const Infos& infos, std::string_view field, F&& check) {
  for (size_t i = 0; i < infos.size(); ++i)
    check(infos[i].startFrame, engine::Format("{0}/{1}/startFrame", field, i));
}

void CheckAttack(const AttackStateEx& state, const engine::AnimationClips* clips, packer::Content& content) {
  const auto* const animation = state.animationStates.empty() ? nullptr : state.animationStates.front().Get();
  const auto last = animation ? FindLastFrame(state, *animation) : std::nullopt;
  if (!last) return;
  const auto clip = clips ? clips->FindClip(animation->name, animation->layer) : std::nullopt;
  if (clip && clip->loops) return;
  const auto check = [&](int32_t frame, const std::string& field) {
    if (frame <= *last) return;
    const std::string what = engine::Format(
        "it begins in frame {0}, but the animation \"{1}\" ends with frame {2}, as a second has 20: write a "
        "startFrame up to {2}, or a greater length",
        frame, animation->name, *last);
    // Only warn about an unknown clip: it may be in a weapon's file, and reach the frame because it loops.
    clip ? content.Complain(state, what, field) : content.Warn(state, what, field);
  };
  ForEachStart(state.attackInfos, "attackInfos", check);
  ForEachStart(state.projectiles, "projectiles", check);
  ForEachStart(state.batchProjectiles, "batchProjectiles", check);
}

}  // namespace

void CheckAttacks(const engine::SceneObject& root, packer::Content& content) {
  const auto clips = root.GetComponentsInChildren<engine::AnimationClips>(true);
  for (const auto* const state : root.GetComponentsInChildren<AttackStateEx>(true)) {
    CheckAttack(*state, clips.empty() ? nullptr : clips.front(), content);
    if (state->attackScopeType == battle::AttackScopeType::Parabola && !state->parabolaInfo.IsVaild())
      content.Warn(*state,
                   "aiming shows no curve without a moveRange and a totalMoveTime in its parabolaInfo",
                   "attackScopeType");
  }
}

}  // namespace authoring

/*
 * Changes how a fighter shoots while a status effect lasts: extra projectiles, projectiles that
 * follow a target, and shots fired twice. The first logic launches projectiles itself from
 * `OnUpdate`. The other two only work on a `Player`: `OnStart` hands it a pointer to settings
 * stored in the logic, and `OnFinish` has to withdraw that pointer before the logic goes away.
 */
#include "battle/effects/ShotLogics.h"

#include "battle/data/StatusEffectData.h"
#include "battle/effects/CombatActions.h"
#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "lockstep/states/AnimationBasedState.h"

namespace battle {

void GenerateProjectailLogic::Describe(engine::TypeBuilder<GenerateProjectailLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&GenerateProjectailLogic::projectiles, &GenerateProjectailLogic::selfStates>();
}

void ProjectileFollowLogic::Describe(engine::TypeBuilder<ProjectileFollowLogic>& type) {
  using Self = ProjectileFollowLogic;
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&Self::startTime, &Self::endTime, &Self::weaponMinAmmo, &Self::weaponMaxAmmo,
              &Self::readFollowRatioOfConfig, &Self::followRatio, &Self::overrideTarget,
              &Self::targetFindMode, &Self::targetFindRadius, &Self::faceToMoveDir>();
}

void WeaponDoubleAttackLogic::Describe(engine::TypeBuilder<WeaponDoubleAttackLogic>& type) {
  type.In("StatusEffectNameSpace").Base<CharacterBaseLogic>();
  type.Fields<&WeaponDoubleAttackLogic::afterFrame>();
}

// ---- More shots

bool GenerateProjectailLogic::OnUpdate() {
  if (!selfStates.empty() &&
      std::ranges::find(selfStates, character->GetCurrentStateName()) == selfStates.end())
    return true;
  for (const ProjectileInfo& info : projectiles) {
    const int32_t count = info.loop ? info.maxLoopTimes : 1;
    for (int32_t turn = 0; turn < count; ++turn) {
      // `IsDue` has to come before the roll, so that the chance is tested only for a shot that is
      // due and not on each update spent waiting.
      if (!IsDue(info, turn) || !effectData() || !UtilEx::TestRatio(effectData()->triggerRatio)) continue;
      GenerateProjectailAction::Launch(info, *character, nullptr, GetSceneObject().GetName());
    }
  }
  return true;
}

bool GenerateProjectailLogic::IsDue(const ProjectileInfo& info, int32_t turn) {
  const auto* const state = engine::As<AnimationBasedState>(fsm ? fsm->GetCurrentState() : nullptr);
  // Outside an animation-based state there are no frames to wait for, so the shot is due at once.
  if (!state) return true;
  if (!character->attackBoxShow) {
    // With the attack box gone the wait starts afresh, so the next time it shows gets its own
    // start frame.
    showAttackFrame_ = kWaiting;
    return false;
  }
  if (showAttackFrame_ == kWaiting) showAttackFrame_ = state->curAnimFrame;
  // Frames count from the one at which the attack box was first seen: seen at 10 with a
  // `startFrame` of 3, turn 0 is due from frame 13. Testing for at least that frame, not for
  // equality, keeps a skipped frame from losing the shot.
  if (showAttackFrame_ < 1 ||
      state->curAnimFrame < showAttackFrame_ + info.startFrame + turn * info.loopIntervalFrame) {
    return false;
  }
  showAttackFrame_ = kLaunched;
  return true;
}

// ---- Shots that follow

void ProjectileFollowLogic::OnStart() {
  auto* const player = engine::As<Player>(character.Get());
  const StatusEffectData* const data = effectData();
  if (!player || !data) return;
  if (readFollowRatioOfConfig) followRatio = data->followRatio;
  follow_ = {.startTime = startTime,
             .endTime = endTime,
             .overrideTarget = overrideTarget,
             .targetFindMode = targetFindMode,
             .targetFindRadius = targetFindRadius,
             .faceToMoveDir = faceToMoveDir,
             .weaponMinAmmo = weaponMinAmmo,
             .weaponMaxAmmo = weaponMaxAmmo,
             .followRatio = followRatio,
             .followTargetCoefficient = data->followTargetCoefficient};
  player->projectileFollowDatas.push_back(&follow_);
}

void ProjectileFollowLogic::OnFinish() {
  if (auto* const player = engine::As<Player>(character.Get())) {
    // Compares addresses, so follow data from other effects stays, and nothing happens if
    // `OnStart` returned early.
    std::erase(player->projectileFollowDatas, &follow_);
  }
}

// ---- Every shot twice

void WeaponDoubleAttackLogic::OnStart() {
  auto* const player = engine::As<Player>(character.Get());
  if (!player || !effectData()) return;
  doubleAttack_ = {afterFrame, effectData()->duoAmmoCoefficient};
  player->doubleAttack = true;
  // Replaces the settings of an effect of this kind that started earlier: the latest one wins.
  player->weaponDoubleAttackData = &doubleAttack_;
}

void WeaponDoubleAttackLogic::OnFinish() {
  auto* const player = engine::As<Player>(character.Get());
  if (!player) return;
  WeaponDoubleAttackLogic* const other = FindOther<WeaponDoubleAttackLogic>();
  // If another such logic with data is found, its settings take over and double shots go on; they
  // are switched off only when there is none.
  player->weaponDoubleAttackData = other && other->effectData() ? &other->doubleAttack_ : nullptr;
  if (!player->weaponDoubleAttackData) player->doubleAttack = false;
}

}  // namespace battle

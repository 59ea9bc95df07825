#include "battle/effects/ShotLogics.h"

#include "battle/effects/CombatActions.h"
#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "lockstep/states/AnimationBasedState.h"

namespace battle {

// ---- More shots

bool GenerateProjectailLogic::OnUpdate() {
  if (!selfStates.empty() &&
      std::ranges::find(selfStates, character->GetCurrentStateName()) == selfStates.end())
    return true;
  for (const ProjectileInfo& info : projectiles) {
    const int32_t count = info.loop ? info.maxLoopTimes : 1;
    for (int32_t turn = 0; turn < count; ++turn) {
      if (!IsDue(info, turn) || !effectData() || !UtilEx::TestRatio(effectData()->triggerRatio)) continue;
      GenerateProjectailAction::Launch(info, *character, nullptr, GetSceneObject().GetName());
    }
  }
  return true;
}

bool GenerateProjectailLogic::IsDue(const ProjectileInfo& info, int32_t turn) {
  const auto* const state = engine::As<AnimationBasedState>(fsm ? fsm->GetCurrentState() : nullptr);
  if (!state) return true;
  if (!character->attackBoxShow) {
    showAttackFrame = kWaiting;
    return false;
  }
  if (showAttackFrame == kWaiting) showAttackFrame = state->curAnimFrame;
  if (showAttackFrame < 1 ||
      state->curAnimFrame < showAttackFrame + info.startFrame + turn * info.loopIntervalFrame) {
    return false;
  }
  showAttackFrame = kLaunched;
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
    std::erase(player->projectileFollowDatas, &follow_);
  }
}

// ---- Every shot twice

void WeaponDoubleAttackLogic::OnStart() {
  auto* const player = engine::As<Player>(character.Get());
  if (!player || !effectData()) return;
  doubleAttack_ = {afterFrame, effectData()->duoAmmoCoefficient};
  player->doubleAttack = true;
  player->weaponDoubleAttackData = &doubleAttack_;
}

void WeaponDoubleAttackLogic::OnFinish() {
  auto* const player = engine::As<Player>(character.Get());
  if (!player) return;
  player->doubleAttack = false;
  player->weaponDoubleAttackData = nullptr;
}

// ---- Description

void GenerateProjectailLogic::Describe(engine::TypeBuilder<GenerateProjectailLogic>& type) {
  type.Name("StatusEffectNameSpace.GenerateProjectailLogic").Base<CharacterBaseLogic>();
  type.Field("projectiles", &GenerateProjectailLogic::projectiles);
  type.Field("selfStates", &GenerateProjectailLogic::selfStates);
}

void ProjectileFollowLogic::Describe(engine::TypeBuilder<ProjectileFollowLogic>& type) {
  using Self = ProjectileFollowLogic;
  type.Name("StatusEffectNameSpace.ProjectileFollowLogic").Base<CharacterBaseLogic>();
  type.Field("startTime", &Self::startTime).Field("endTime", &Self::endTime);
  type.Field("weaponMinAmmo", &Self::weaponMinAmmo).Field("weaponMaxAmmo", &Self::weaponMaxAmmo);
  type.Field("readFollowRatioOfConfig", &Self::readFollowRatioOfConfig);
  type.Field("followRatio", &Self::followRatio).Field("overrideTarget", &Self::overrideTarget);
  type.Field("targetFindMode", &Self::targetFindMode).Field("targetFindRadius", &Self::targetFindRadius);
  type.Field("faceToMoveDir", &Self::faceToMoveDir);
}

void WeaponDoubleAttackLogic::Describe(engine::TypeBuilder<WeaponDoubleAttackLogic>& type) {
  type.Name("StatusEffectNameSpace.WeaponDoubleAttackLogic").Base<CharacterBaseLogic>();
  type.Field("afterFrame", &WeaponDoubleAttackLogic::afterFrame);
}

}  // namespace battle

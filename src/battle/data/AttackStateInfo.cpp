/*
 * Tells the engine's type system which members of the attack-state records make up their data.
 * Each Describe is static and gets a builder for its own type. It passes pointers to members, so
 * it reads and changes no record. RegisterDataTypes lists these records, and a member not named
 * here stays out of its record's description.
 */
#include "battle/data/AttackStateInfo.h"

#include "core/FixedPointFields.h"
#include "engine/SceneObject.h"
#include "engine/scene/animation/AnimationClip.h"

namespace battle {

void AttackBuffInfo::Describe(engine::TypeBuilder<AttackBuffInfo>& type) {
  using Self = AttackBuffInfo;
  // `target` is left out because it is no setting: it holds the character that has received the
  // effect during a battle.
  type.Fields<&Self::targetType, &Self::effectName, &Self::startFrame, &Self::removeOnEnd,
              &Self::loadPlayerEffectDataFromConfig>();
}

void FreeMove::Describe(engine::TypeBuilder<FreeMove>& type) {
  using Self = FreeMove;
  type.Fields<&Self::startFrame, &Self::endFrame, &Self::faceToMoveDir, &Self::moveSpeedRatio,
              &Self::enableAnimController, &Self::controllerName, &Self::controllerLayer,
              &Self::controllerMoveParam>();
}

void Recoil::Describe(engine::TypeBuilder<Recoil>& type) {
  using Self = Recoil;
  type.Fields<&Self::distance, &Self::time, &Self::delay>();
}

void LayerInfo::Describe(engine::TypeBuilder<LayerInfo>& type) {
  using Self = LayerInfo;
  type.Fields<&Self::layer, &Self::startFrame, &Self::endFrame>();
}

void FaceTargetInfo::Describe(engine::TypeBuilder<FaceTargetInfo>& type) {
  using Self = FaceTargetInfo;
  type.Fields<&Self::enabled, &Self::startFrame, &Self::endFrame>();
}

void SkillShowInfo::Describe(engine::TypeBuilder<SkillShowInfo>& type) {
  using Self = SkillShowInfo;
  type.Fields<&Self::enabled, &Self::keepOnEnd, &Self::startFrame, &Self::shadeDuration,
              &Self::potraitDelay>();
}

void AssistSkillShowInfo::Describe(engine::TypeBuilder<AssistSkillShowInfo>& type) {
  using Self = AssistSkillShowInfo;
  type.Fields<&Self::enabled, &Self::keepOnEnd, &Self::startFrame, &Self::potraitDelay>();
}

void AutoLockInfo::Describe(engine::TypeBuilder<AutoLockInfo>& type) {
  using Self = AutoLockInfo;
  // This record also declares a constructor and properties. The properties repeat the three
  // fields, so a new member must go into both lists to be known in both ways.
  type.Constructor<>();
  type.Fields<&Self::lockInAngle, &Self::lockInDistance, &Self::lockingPreference>();
  type.Properties<&Self::lockInAngle, &Self::lockInDistance, &Self::lockingPreference>();
}

void AnimOverrideInfo::Describe(engine::TypeBuilder<AnimOverrideInfo>& type) {
  type.Fields<&AnimOverrideInfo::name, &AnimOverrideInfo::clip>();
}

}  // namespace battle

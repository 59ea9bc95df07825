#include "battle/data/AttackStateInfo.h"

#include "core/FixedPointFields.h"
#include "engine/SceneObject.h"

namespace battle {

void DescribeType(engine::TypeBuilder<AttackBuffInfo::Target>& type) {
  using E = AttackBuffInfo::Target;
  type.Name("AttackBuffInfo.Target");
  type.Enumerator("Self", E::Self).Enumerator("Owner", E::Owner);
  type.Enumerator("AIAttackTarget", E::AIAttackTarget);
}

void AttackBuffInfo::Describe(engine::TypeBuilder<AttackBuffInfo>& type) {
  type.Name("AttackBuffInfo");
  type.Field("targetType", &AttackBuffInfo::targetType).Field("effectName", &AttackBuffInfo::effectName);
  type.Field("startFrame", &AttackBuffInfo::startFrame).Field("removeOnEnd", &AttackBuffInfo::removeOnEnd);
  type.Field("loadPlayerEffectDataFromConfig", &AttackBuffInfo::loadPlayerEffectDataFromConfig);
}

void StateLoopInfo::Describe(engine::TypeBuilder<StateLoopInfo>& type) {
  type.Name("StateLoopInfo");
  type.Field("stateLoopedTimes", &StateLoopInfo::stateLoopedTimes);
  type.Field("stateFXs", &StateLoopInfo::stateFXs).Field("audioInfos", &StateLoopInfo::audioInfos);
  type.Field("attackInfos", &StateLoopInfo::attackInfos);
  type.Field("batchProjectiles", &StateLoopInfo::batchProjectiles);
}

void FreeMove::Describe(engine::TypeBuilder<FreeMove>& type) {
  type.Name("FreeMove");
  type.Field("startFrame", &FreeMove::startFrame).Field("endFrame", &FreeMove::endFrame);
  type.Field("faceToMoveDir", &FreeMove::faceToMoveDir).Field("moveSpeedRatio", &FreeMove::moveSpeedRatio);
  type.Field("enableAnimController", &FreeMove::enableAnimController);
  type.Field("controllerName", &FreeMove::controllerName);
  type.Field("controllerLayer", &FreeMove::controllerLayer);
  type.Field("controllerMoveParam", &FreeMove::controllerMoveParam);
}

void Recoil::Describe(engine::TypeBuilder<Recoil>& type) {
  type.Name("Recoil");
  type.Field("distance", &Recoil::distance).Field("time", &Recoil::time).Field("delay", &Recoil::delay);
}

void DescribeType(engine::TypeBuilder<LayerInfo::Layer>& type) {
  using E = LayerInfo::Layer;
  type.Name("LayerInfo.Layer");
  type.Enumerator("Default", E::Default).Enumerator("Float", E::Float);
}

void LayerInfo::Describe(engine::TypeBuilder<LayerInfo>& type) {
  type.Name("LayerInfo");
  type.Field("layer", &LayerInfo::layer).Field("startFrame", &LayerInfo::startFrame);
  type.Field("endFrame", &LayerInfo::endFrame);
}

void FaceTargetInfo::Describe(engine::TypeBuilder<FaceTargetInfo>& type) {
  type.Name("FaceTargetInfo");
  type.Field("enabled", &FaceTargetInfo::enabled).Field("startFrame", &FaceTargetInfo::startFrame);
  type.Field("endFrame", &FaceTargetInfo::endFrame);
}

void SkillShowInfo::Describe(engine::TypeBuilder<SkillShowInfo>& type) {
  type.Name("SkillShowInfo");
  type.Field("enabled", &SkillShowInfo::enabled).Field("keepOnEnd", &SkillShowInfo::keepOnEnd);
  type.Field("startFrame", &SkillShowInfo::startFrame).Field("shadeDuration", &SkillShowInfo::shadeDuration);
  type.Field("potraitDelay", &SkillShowInfo::potraitDelay);
}

void AssistSkillShowInfo::Describe(engine::TypeBuilder<AssistSkillShowInfo>& type) {
  type.Name("AssistSkillShowInfo");
  type.Field("enabled", &AssistSkillShowInfo::enabled).Field("keepOnEnd", &AssistSkillShowInfo::keepOnEnd);
  type.Field("startFrame", &AssistSkillShowInfo::startFrame);
  type.Field("potraitDelay", &AssistSkillShowInfo::potraitDelay);
}

void AutoLockInfo::Describe(engine::TypeBuilder<AutoLockInfo>& type) {
  type.Name("AutoLockInfo");
  type.Field("lockInAngle", &AutoLockInfo::lockInAngle);
  type.Field("lockInDistance", &AutoLockInfo::lockInDistance);
  type.Field("lockingPreference", &AutoLockInfo::lockingPreference);
}

void AnimOverrideInfo::Describe(engine::TypeBuilder<AnimOverrideInfo>& type) {
  type.Name("AnimOverrideInfo");
  type.Field("name", &AnimOverrideInfo::name).Field("clip", &AnimOverrideInfo::clip);
}

}  // namespace battle

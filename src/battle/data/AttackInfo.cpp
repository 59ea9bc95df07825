#include "battle/data/AttackInfo.h"

#include "core/FixedPointFields.h"
#include "engine/SceneObject.h"

namespace battle {

void DescribeType(engine::TypeBuilder<AttackBoxType>& type) {
  using E = AttackBoxType;
  type.Name("AttackBoxType");
  type.Enumerator("Box", E::Box).Enumerator("Sphere", E::Sphere);
}

void DescribeType(engine::TypeBuilder<AttackBoxLayer>& type) {
  using E = AttackBoxLayer;
  type.Name("AttackBoxLayer");
  type.Enumerator("AttackBox", E::AttackBox).Enumerator("AttackBoxGPE", E::AttackBoxGPE);
}

void DescribeType(engine::TypeBuilder<AttackInfo::FlinchDirMode>& type) {
  using E = AttackInfo::FlinchDirMode;
  type.Name("AttackInfo.FlinchDirMode");
  type.Enumerator("AttackerAsCenter", E::AttackerAsCenter);
  type.Enumerator("AttackBoxAsCenter", E::AttackBoxAsCenter);
  type.Enumerator("SameDirAsAttackBox", E::SameDirAsAttackBox);
}

void AttackInfo::Describe(engine::TypeBuilder<AttackInfo>& type) {
  type.Name("AttackInfo");
  type.Field("attackBoxType", &AttackInfo::attackBoxType);
  type.Field("attackBoxLayer", &AttackInfo::attackBoxLayer).Field("attackType", &AttackInfo::attackType);
  type.Field("attackSkillType", &AttackInfo::attackSkillType).Field("boxSize", &AttackInfo::boxSize);
  type.Field("sphereRadius", &AttackInfo::sphereRadius).Field("boxOffset", &AttackInfo::boxOffset);
  type.Field("boxRotation", &AttackInfo::boxRotation).Field("limitAngle", &AttackInfo::limitAngle);
  type.Field("limitAngleOffset", &AttackInfo::limitAngleOffset);
  type.Field("placeOnGround", &AttackInfo::placeOnGround).Field("storageValue", &AttackInfo::storageValue);
  type.Field("maxStoreMultiple", &AttackInfo::maxStoreMultiple).Field("effectID", &AttackInfo::effectID);
  type.Field("skillID", &AttackInfo::skillID).Field("startFrame", &AttackInfo::startFrame);
  type.Field("endFrame", &AttackInfo::endFrame).Field("pauseFrame", &AttackInfo::pauseFrame);
  type.Field("pauseFramesOnAttack", &AttackInfo::pauseFramesOnAttack);
  type.Field("cameraShake", &AttackInfo::cameraShake);
  type.Field("cameraShakeIntensity", &AttackInfo::cameraShakeIntensity);
  type.Field("flinchDirMode", &AttackInfo::flinchDirMode);
  type.Field("attackLockedOpponentOnce", &AttackInfo::attackLockedOpponentOnce);
  type.Field("isTrigger", &AttackInfo::isTrigger).Field("targetToAttach", &AttackInfo::targetToAttach);
  type.Field("hitOnEffectProvider", &AttackInfo::hitOnEffectProvider);
  type.Field("enableBattleCamera", &AttackInfo::enableBattleCamera);
  type.Field("battleCameraArg", &AttackInfo::battleCameraArg);
  type.Field("specifiedAttackIndex", &AttackInfo::specifiedAttackIndex);
  type.Field("isBlock", &AttackInfo::isBlock).Field("isPenetrateWall", &AttackInfo::isPenetrateWall);
  type.Field("maxLoopTimes", &AttackInfo::maxLoopTimes);
  type.Field("loopIntervalFrame", &AttackInfo::loopIntervalFrame);
  type.Field("getAttackEfficiencyFromOwner", &AttackInfo::getAttackEfficiencyFromOwner);
}

HitOnInfo* AttackInfo::hitOnInfo() {
  if (!_hitOnInfo && hitOnEffectProvider) {
    CharacterUtils::SetupHitOnInfo(_hitOnInfo.emplace(), hitOnEffectProvider.Get());
  }
  return _hitOnInfo ? &*_hitOnInfo : nullptr;
}

}  // namespace battle

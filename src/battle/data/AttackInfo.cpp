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
  using Self = AttackInfo;
  type.Name("AttackInfo");
  type.Fields<&Self::attackBoxType, &Self::attackBoxLayer, &Self::attackType, &Self::attackSkillType,
              &Self::boxSize, &Self::sphereRadius, &Self::boxOffset, &Self::boxRotation, &Self::limitAngle,
              &Self::limitAngleOffset, &Self::placeOnGround, &Self::storageValue, &Self::maxStoreMultiple,
              &Self::effectID, &Self::skillID, &Self::startFrame, &Self::endFrame, &Self::pauseFrame,
              &Self::pauseFramesOnAttack, &Self::cameraShake, &Self::cameraShakeIntensity,
              &Self::flinchDirMode, &Self::attackLockedOpponentOnce, &Self::isTrigger, &Self::targetToAttach,
              &Self::hitOnEffectProvider, &Self::enableBattleCamera, &Self::battleCameraArg,
              &Self::specifiedAttackIndex, &Self::isBlock, &Self::isPenetrateWall, &Self::maxLoopTimes,
              &Self::loopIntervalFrame, &Self::getAttackEfficiencyFromOwner>();
}

HitOnInfo* AttackInfo::hitOnInfo() {
  if (!hitOnInfo_ && hitOnEffectProvider) {
    CharacterUtils::SetupHitOnInfo(hitOnInfo_.emplace(), hitOnEffectProvider.Get());
  }
  return hitOnInfo_ ? &*hitOnInfo_ : nullptr;
}

}  // namespace battle

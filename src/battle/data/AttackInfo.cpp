/*
 * Lists the attack window's fields for the type system and builds its hit effects on first use.
 */
#include "battle/data/AttackInfo.h"

#include "core/FixedPointFields.h"
#include "engine/SceneObject.h"

namespace battle {

void AttackInfo::Describe(engine::TypeBuilder<AttackInfo>& type) {
  using Self = AttackInfo;
  // Of the members set during the battle, only `getAttackEfficiencyFromOwner` is listed, among the
  // inert ones.
  type.Fields<&Self::attackBoxType, &Self::attackBoxLayer, &Self::attackType, &Self::attackSkillType,
              &Self::boxSize, &Self::sphereRadius, &Self::boxOffset, &Self::boxRotation, &Self::limitAngle,
              &Self::limitAngleOffset, &Self::placeOnGround, &Self::storageValue, &Self::maxStoreMultiple,
              &Self::effectID, &Self::skillID, &Self::startFrame, &Self::endFrame, &Self::pauseFrame,
              &Self::pauseFramesOnAttack, &Self::cameraShake, &Self::cameraShakeIntensity,
              &Self::flinchDirMode, &Self::attackLockedOpponentOnce, &Self::isTrigger, &Self::targetToAttach,
              &Self::hitOnEffectProvider, &Self::specifiedAttackIndex, &Self::isBlock, &Self::isPenetrateWall,
              &Self::maxLoopTimes, &Self::loopIntervalFrame>()
      .InertFields<&Self::enableBattleCamera, &Self::battleCameraArg, &Self::getAttackEfficiencyFromOwner>();
}

const HitOnInfo* AttackInfo::hitOnInfo() const {
  // Without a provider nothing is stored, so one that is set later still takes effect. Once built,
  // the result stays even if the provider changes. The returned pointer leads into this AttackInfo
  // and must not outlive it.
  if (!hitOnInfo_ && hitOnEffectProvider) {
    CharacterUtils::SetupHitOnInfo(hitOnInfo_.emplace(), hitOnEffectProvider.Get());
  }
  return hitOnInfo_ ? &*hitOnInfo_ : nullptr;
}

}  // namespace battle

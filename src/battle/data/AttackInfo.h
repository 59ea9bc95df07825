// One window of an attack in which it can hit: the box that tests for targets, and what a hit does.
#pragma once

#include "battle/data/AttackTypes.h"
#include "battle/data/CameraTypes.h"
#include "battle/data/HitOnInfo.h"
#include "math/LVector3.h"

namespace battle {

class CharacterAttackController;
class FightableCharacter;
using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

enum class AttackBoxType : int32_t { Box, Sphere };
// The engine layer of the attack's box.
enum class AttackBoxLayer : int32_t { AttackBox, AttackBoxGPE };

struct AttackInfo {
  // Which way a hit pushes its target.
  enum class FlinchDirMode : int32_t { AttackerAsCenter, AttackBoxAsCenter, SameDirAsAttackBox };
  static void Describe(engine::TypeBuilder<AttackInfo>& type);

  AttackBoxType attackBoxType = AttackBoxType::Box;
  AttackBoxLayer attackBoxLayer = AttackBoxLayer::AttackBox;
  AttackType attackType = AttackType::NormalAttack;
  AttackSkillType attackSkillType = AttackSkillType::MeleeSkill;
  LVector3 boxSize;
  LFloat sphereRadius = LFloat::one;
  LVector3 boxOffset;
  LVector3 boxRotation;       // degrees
  LFloat limitAngle;          // half the opening of the cone that targets must stand in; 0 for no cone
  LVector3 limitAngleOffset;  // the cone's tip, in the box's own space
  bool placeOnGround = false;
  LFloat storageValue;      // charge at the hit; the state sets it and `maxStoreMultiple`
  LFloat maxStoreMultiple;  // damage multiple at full charge
  int32_t effectID = 0;     // position in the skill's `effectIDs`, counted from 1; 0 also means the first
  // 0 to find the skill by the state's name. Set it if attacks of two weapons have states of one name.
  int32_t skillID = 0;
  int32_t startFrame = 0;
  int32_t endFrame = 0;
  bool pauseFrame = false;
  int32_t pauseFramesOnAttack = 0;
  CameraShakeMode cameraShake = CameraShakeMode::None;
  CameraShakeIntensity cameraShakeIntensity = CameraShakeIntensity::Normal;
  FlinchDirMode flinchDirMode = FlinchDirMode::AttackerAsCenter;
  bool attackLockedOpponentOnce = true;           // hits one target only: the locked opponent if there is one
  bool isTrigger = false;                         // only reports contacts, never hits
  engine::Ref<engine::Transform> targetToAttach;  // the box's parent in place of the attacker
  engine::Ref<engine::SceneObject> hitOnEffectProvider;
  bool enableBattleCamera = false;
  BattleCameraArgs battleCameraArg;
  // Position in the skill's `efficiencies`, counted from 1; 0 also means the first.
  int32_t specifiedAttackIndex = 0;
  bool isBlock = false;          // a player's attack box destroys this projectile
  bool isPenetrateWall = false;  // targets are pushed through walls
  int32_t maxLoopTimes = 0;
  int32_t loopIntervalFrame = 0;

  // All members from here on are set during the battle.
  LVector3 characterPosOnStart;
  engine::Ref<engine::SceneObject> attackBox;
  bool getAttackEfficiencyFromOwner = false;
  int32_t attackIndex = 0;
  std::string stateName;
  int32_t loopedTimes = 0;
  int32_t begunTimes = 0;
  bool executing = false;
  bool endsNextTick = false;  // the window began and ended within one tick

  // The visual effects and sounds of this window's hits, from `hitOnEffectProvider`; null without a provider.
  const HitOnInfo* hitOnInfo() const;

 private:
  mutable std::optional<HitOnInfo> hitOnInfo_;  // set by the first call of `hitOnInfo`
};

}  // namespace battle

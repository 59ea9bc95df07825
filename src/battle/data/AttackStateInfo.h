// What designers set on attack states besides their hit windows. Frames are those of the animation.
#pragma once

#include "battle/data/CharacterTypes.h"
#include "engine/LifeRef.h"
#include "math/LFloat.h"

namespace engine {
class AnimationClip;
}

namespace battle {

class Character;
using Lockstep::Math::LFloat;

// A status effect that an attack's state gives.
struct AttackBuffInfo {
  enum class Target : int32_t { Self, Owner, AIAttackTarget };
  static void Describe(engine::TypeBuilder<AttackBuffInfo>& type);
  Target targetType = Target::Self;
  std::string effectName;
  int32_t startFrame = 0;
  bool removeOnEnd = false;
  bool loadPlayerEffectDataFromConfig = false;  // the effect has the level of the player's skill

  engine::LifeRef<Character> target;  // the character that has received the effect
};

// Lets the attacker walk during the attack.
struct FreeMove {
  static void Describe(engine::TypeBuilder<FreeMove>& type);
  int32_t startFrame = 1;
  int32_t endFrame = 0;  // 0 for the state's end
  bool faceToMoveDir = true;
  LFloat moveSpeedRatio = LFloat::one;
  bool enableAnimController = false;
  std::string controllerName;
  int32_t controllerLayer = 0;
  // Bool parameter of the animation controller; true while the attacker walks.
  std::string controllerMoveParam;
};

struct Recoil {
  static void Describe(engine::TypeBuilder<Recoil>& type);
  LFloat distance;
  LFloat time;   // seconds for which the attacker is pushed back
  LFloat delay;  // seconds of the animation before the attacker is pushed
};

// Puts the attacker on another collision layer.
struct LayerInfo {
  enum class Layer : int32_t { Default, Float };
  static void Describe(engine::TypeBuilder<LayerInfo>& type);
  Layer layer = Layer::Default;
  int32_t startFrame = 0;
  int32_t endFrame = 0;
};

struct FaceTargetInfo {
  static void Describe(engine::TypeBuilder<FaceTargetInfo>& type);
  bool enabled = false;
  int32_t startFrame = 0;
  int32_t endFrame = 0;  // 0 for the state's end
};

struct SkillShowInfo {
  static void Describe(engine::TypeBuilder<SkillShowInfo>& type);
  bool enabled = false;
  bool keepOnEnd = false;
  int32_t startFrame = 0;
  float shadeDuration = 0;
  float potraitDelay = 0;
};

struct AssistSkillShowInfo {
  static void Describe(engine::TypeBuilder<AssistSkillShowInfo>& type);
  bool enabled = false;
  bool keepOnEnd = false;
  int32_t startFrame = 0;
  float potraitDelay = 0;
};

// How an attack locks its target.
struct AutoLockInfo {
  static void Describe(engine::TypeBuilder<AutoLockInfo>& type);
  LFloat lockInAngle;  // degrees
  LFloat lockInDistance;
  LockingPreference lockingPreference = LockingPreference::UseDefault;
};

// Replaces the animation `name` of an AI template when the template's states are added to a character.
struct AnimOverrideInfo {
  static void Describe(engine::TypeBuilder<AnimOverrideInfo>& type);
  std::string name;
  engine::Ref<engine::AnimationClip> clip;
};

}  // namespace battle

// Geometric questions about fighters: who is near, in front, or the one to lock on to. All work on simulated
// positions; ties go to the later one in the list.
#pragma once

#include <optional>

#include "battle/data/AttackStateInfo.h"
#include "battle/fighters/FightableCharacter.h"

namespace UtilEx {

using battle::CharacterFindMode;
using battle::FightableCharacter;
using Lockstep::Collision::VTTransform;
using Lockstep::Math::LFloat;
using Lockstep::Math::LVector3;

// False for null, dead and inactive fighters.
bool IsValid(const FightableCharacter* cha);

// Distances are measured from `center` to the edge of a fighter's body; without a radius there is no limit.
// The mode `Random` draws a random number only if it can choose between at least two fighters.
FightableCharacter* FindCharacter(std::span<FightableCharacter* const> list, const LVector3& center,
                                  std::optional<LFloat> radius, CharacterFindMode mode);
FightableCharacter* FindCharacter(std::span<FightableCharacter* const> list, engine::Vector3 center,
                                  float radius, CharacterFindMode mode);

FightableCharacter* FindOpponentToLock(std::span<FightableCharacter* const> list, FightableCharacter& self,
                                       const LVector3& dir, const battle::AutoLockInfo& lockInfo);

bool IsLCharacterInRadius(const FightableCharacter* cha, const LVector3& center, LFloat radius,
                          LFloat& distance);
bool IsLCharacterInRadius(const FightableCharacter* cha, const LVector3& center, LFloat radius);
// Whether the whole body is between two circles around `center` with the radii `min` and `max`.
bool IsCharacterInRing(const FightableCharacter* cha, engine::Vector3 center, float min, float max);
// Whether the body touches a rectangle around `center` that is enlarged by `threshold` on all sides. `rect`
// holds half of its width and half of its length; the length runs along the forward direction of `center`.
bool IsCharacterInRectangle(const FightableCharacter* cha, const engine::Transform& center,
                            engine::Vector2 rect, float threshold);

// Whether `self` stands in front of or behind `target`, at most the angle with the cosine `cosAngle` off the
// target's forward or backward direction. False if both stand at the same position.
bool IsInFrontOf(const VTTransform& self, const VTTransform& target, LFloat cosAngle);
bool IsInBackOf(const VTTransform& self, const VTTransform& target, LFloat cosAngle);

}  // namespace UtilEx

/*
 * Answers geometric questions about fighters in two number types: the LFloat functions read
 * `transform3D()` and `bodyLRadius`, the float ones `SimulatedPosition()` and `bodyRadius`. Both
 * FindCharacter overloads supply only a way to measure and leave filtering and choosing to Find.
 * FindOpponentToLock has a loop of its own, because its limits tighten while it searches. The
 * other functions test one fighter or a pair of transforms and keep no state.
 */
#include "battle/fighters/CharacterQueries.h"

#include "battle/fighters/FactionManager.h"
#include "collision/SimulatedPose.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"

namespace UtilEx {
namespace {

// Chooses one of the fighters in `list` that are within `radius`, by `mode`.
template <class Distance, class MeasureTo>
FightableCharacter* Find(std::span<FightableCharacter* const> list, std::optional<Distance> radius,
                         CharacterFindMode mode, MeasureTo measure) {
  // Searches never nest, so one scratch list serves all.
  static std::vector<FightableCharacter*> candidates;
  // The memory is kept between searches, but the entries must go, or `Random` could return a
  // fighter of an earlier list.
  candidates.clear();
  FightableCharacter* result = nullptr;
  Distance best{};
  for (FightableCharacter* const character : list) {
    // Entries are used without a null check, so `list` must not contain null.
    if (!character->IsValid()) continue;
    const Distance distance = measure(*character);
    // The distance is negative if the center is inside the body: 1 away from a fighter with radius
    // 1.5 gives -0.5.
    if (radius && distance > *radius) continue;
    candidates.push_back(character);
    // `!result` lets the first candidate win whatever `best` starts with. Equal distances replace
    // the winner: for 3, 2, 2 `Closest` returns the third fighter. `Random` leaves `result` null.
    const bool wins = mode == CharacterFindMode::Closest    ? !result || distance <= best
                      : mode == CharacterFindMode::Farthest ? !result || distance >= best
                                                            : false;
    if (!wins) continue;
    result = character;
    best = distance;
  }
  if (mode != CharacterFindMode::Random || candidates.empty()) return result;
  if (candidates.size() == 1) return candidates.front();
  // The upper bound is the last index, 2 for three candidates. The index follows the order of
  // `list`, so the same draw gives the same fighter only for the same order.
  const int32_t drawn = RandomRange(0, static_cast<int32_t>(candidates.size()) - 1);
  return candidates[static_cast<size_t>(drawn)];
}

// Compares cosines instead of angles: a larger cosine means a smaller angle, so 0.5 accepts up to
// 60 degrees. `direction` must have length 1.
bool IsTowards(const VTTransform& self, const VTTransform& target, const LVector3& direction,
               LFloat cosAngle) {
  const LVector3 way = self.position() - target.position();
  return way != LVector3::zero && LVector3::Dot(way.normalized(), direction) >= cosAngle;
}

}  // namespace

bool IsValid(const FightableCharacter* cha) {
  return cha && !cha->isDead && cha->GetSceneObject().IsActiveSelf();
}

FightableCharacter* FindCharacter(std::span<FightableCharacter* const> list, const LVector3& center,
                                  std::optional<LFloat> radius, CharacterFindMode mode) {
  return Find<LFloat>(list, radius, mode, [&](const FightableCharacter& character) {
    return (center - character.transform3D()->position()).magnitude() - character.bodyLRadius;
  });
}

FightableCharacter* FindCharacter(std::span<FightableCharacter* const> list, engine::Vector3 center,
                                  float radius, CharacterFindMode mode) {
  return Find<float>(list, radius, mode, [&](const FightableCharacter& character) {
    return (center - character.SimulatedPosition()).Length() - character.bodyRadius;
  });
}

FightableCharacter* FindOpponentToLock(std::span<FightableCharacter* const> list, FightableCharacter& self,
                                       const LVector3& dir, const battle::AutoLockInfo& lockInfo) {
  if (list.empty()) return nullptr;
  const LVector3 place = self.transform3D()->position();
  LFloat maxDistance = lockInfo.lockInDistance;
  // The limit applies to either side of `dir`, which must have length 1 for the comparison below
  // to hold.
  LFloat cosLimit = Lockstep::Math::MathHelper::CosDegree(lockInfo.lockInAngle);
  FightableCharacter* best = nullptr;
  for (FightableCharacter* const character : list) {
    if (!character->IsValid()) continue;
    if (!battle::FactionManager::Instance->PlayerInGrassHasAgainst(*character, self)) continue;
    const LVector3 way = character->transform3D()->position() - place;
    // A fighter at the same spot has no direction to compare. It ends the search at once, even if
    // `best` is already set.
    if (way == LVector3::zero) return character;
    const LFloat distance = way.magnitude() - character->bodyLRadius;
    // Under the `Distance` preference this limit shrinks with each hit: with a limit of 10 and
    // distances 6, 8, 6 the second fighter is skipped and the third replaces the first.
    if (distance > maxDistance) continue;
    if (lockInfo.lockingPreference == battle::LockingPreference::Distance) {
      best = character;
      maxDistance = distance;
    } else if (lockInfo.lockingPreference == battle::LockingPreference::Angle) {
      const LFloat cosine = LVector3::Dot(dir, way.normalized());
      // Here the distance limit stays as it was, so among fighters in range only the angle
      // decides.
      if (cosine < cosLimit) continue;
      best = character;
      cosLimit = cosine;
    }
  }
  return best;
}

bool IsLCharacterInRadius(const FightableCharacter* cha, const LVector3& center, LFloat radius,
                          LFloat& distance) {
  // Set even when the answer is false, and measured to the middle of the body, not to its edge as
  // in Find.
  distance = cha ? (center - cha->transform3D()->position()).magnitude() : LFloat::zero;
  return cha && radius + cha->bodyLRadius >= distance;
}

bool IsLCharacterInRadius(const FightableCharacter* cha, const LVector3& center, LFloat radius) {
  LFloat distance;
  return IsLCharacterInRadius(cha, center, radius, distance);
}

bool IsCharacterInRing(const FightableCharacter* cha, engine::Vector3 center, float min, float max) {
  if (!cha) return false;
  const float distance = (center - cha->SimulatedPosition()).Length();
  return min <= distance - cha->bodyRadius && max >= distance + cha->bodyRadius;
}

bool IsCharacterInRectangle(const FightableCharacter* cha, const engine::Transform& center,
                            engine::Vector2 rect, float threshold) {
  if (!cha) return false;
  const Lockstep::Collision::SimulatedPose place(center);
  const engine::Vector3 way = cha->SimulatedPosition() - place.GetFloatPosition();
  const engine::Vector3 local = place.GetFloatRotation().Inverse() * way;
  // With a half width of 2, a body radius of 0.5 and a threshold of 0.5, `local.x` may be up to 3
  // to either side. Height is ignored.
  const float reach = cha->bodyRadius + threshold;
  return std::abs(local.x) <= rect.x + reach && std::abs(local.z) <= rect.y + reach;
}

bool IsInFrontOf(const VTTransform& self, const VTTransform& target, LFloat cosAngle) {
  return IsTowards(self, target, target.forward(), cosAngle);
}

bool IsInBackOf(const VTTransform& self, const VTTransform& target, LFloat cosAngle) {
  return IsTowards(self, target, -target.forward(), cosAngle);
}

}  // namespace UtilEx

/*
 * Collects and picks fighters by their faction towards a given character. The GetL functions
 * append to a list, applying faction, validity and, for opponents, visibility in grass. The Find
 * functions fill a Scratch list that way, narrow it with Choose and leave the final pick to
 * UtilEx. A valid locked opponent takes the place of the whole search for opponents or targets.
 */
#include "battle/fighters/FactionManager.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"

namespace battle {
namespace {

// A list whose memory is reused between searches. A nested search gets a list of its own.
class Scratch {
 public:
  // Taking the memory leaves `spare_` empty, so a search that starts before this one ends begins
  // with an empty list.
  Scratch() : list(std::exchange(spare_, {})) {}
  ~Scratch() {
    // Clearing keeps the capacity, which is what the next search reuses.
    list.clear();
    spare_ = std::move(list);
  }
  FactionManager::Fighters list;

 private:
  static inline FactionManager::Fighters spare_;
};

// Removes the fighters that don't pass `predicate`, and returns the one that `find` then finds in `list`.
template <class Find>
FightableCharacter* Choose(FactionManager::Fighters& list, const FactionManager::Predicate& predicate,
                           int32_t* count, Find find) {
  if (predicate) std::erase_if(list, [&](FightableCharacter* fighter) { return !predicate(*fighter); });
  // Counted after the predicate but before the radius: if 3 of 5 opponents pass and 1 of them is
  // near, the count is 3.
  if (count) *count = static_cast<int32_t>(list.size());
  // `find` must not run on an empty list: for a null character the list is empty, and the callers'
  // lambdas dereference the character.
  return list.empty() ? nullptr : find();
}

}  // namespace

void FactionManager::Describe(engine::TypeBuilder<FactionManager>&) {}

FightableCharacter* FactionManager::GetLockedOpponent(const FightableCharacter& character) {
  FightableCharacter* const locked = character.lockedOpponent();
  // A lock can outlive its reason, so the opponent must still be valid and hostile.
  return UtilEx::IsValid(locked) && IsAgainstFaction(character, *locked) ? locked : nullptr;
}

bool FactionManager::IsSelfTeamFriend(const FightableCharacter& fighter) {
  const auto* const player = engine::As<Player>(&fighter);
  // Decides for the own player without asking the battlefield. For others, no own player means no
  // friend.
  if (player && player->isSelf()) return true;
  const Player* const self = Battlefield::current->GetSelfPlayer();
  return self && IsFriendlyFaction(fighter.faction(), self->faction());
}

bool FactionManager::PlayerInGrassHasAgainst(const FightableCharacter& other,
                                             const FightableCharacter& character) const {
  if (!other.IsInCloakGrass()) return true;
  for (const auto& fighter : Battlefield::current->GetFightableCharacters()) {
    // It's enough that one friendly fighter shares the grass with `other`; `character` itself may
    // stand elsewhere.
    if (fighter && IsFriendlyFaction(&character, fighter.Get()) &&
        fighter->IsOtherInMyGrass(other.networkID())) {
      return true;
    }
  }
  return false;
}

// Appends to `opponents` without clearing it. Unless `alwaysGetAll` is set, a valid locked
// opponent is the only result, and neither the radius nor `onlyGetMonster` is applied to it.
void FactionManager::GetLOpponents(FightableCharacter* character, Fighters& opponents, bool alwaysGetAll,
                                   std::optional<LFloat> detectionRadius, bool onlyGetMonster) const {
  if (!character) return;
  if (FightableCharacter* const locked = alwaysGetAll ? nullptr : GetLockedOpponent(*character)) {
    opponents.push_back(locked);
    return;
  }
  const LVector3 center = character->transform3D()->position();
  for (const auto& fighter : Battlefield::current->GetFightableCharacters()) {
    if (!fighter || (onlyGetMonster && !fighter->isMonster())) continue;
    if (!IsAgainstFaction(*character, *fighter) || !fighter->IsValid()) continue;
    if (!PlayerInGrassHasAgainst(*fighter, *character)) continue;
    if (detectionRadius && !UtilEx::IsLCharacterInRadius(fighter.Get(), center, *detectionRadius)) continue;
    opponents.push_back(fighter.Get());
  }
}

// Appends like GetLOpponents, but grass doesn't matter, and there is no shortcut for a locked
// fighter.
void FactionManager::GetLFriends(FightableCharacter* character, Fighters& friends, bool includeSelf,
                                 std::optional<LFloat> detectionRadius) const {
  if (!character) return;
  const LVector3 center = character->transform3D()->position();
  for (const auto& fighter : Battlefield::current->GetFightableCharacters()) {
    if (!fighter || !fighter->IsValid() || !IsFriendlyFaction(character, fighter.Get())) continue;
    if (fighter == character && !includeSelf) continue;
    if (detectionRadius && !UtilEx::IsLCharacterInRadius(fighter.Get(), center, *detectionRadius)) continue;
    friends.push_back(fighter.Get());
  }
}

// The locked fighter is taken without a check of its faction, unlike in GetLOpponents. Otherwise
// all opponents are wanted, hence `true`. A null character adds nothing.
void FactionManager::GetLTargets(FightableCharacter* character, Fighters& targets) const {
  if (character && UtilEx::IsValid(character->lockedOpponent())) {
    targets.push_back(character->lockedOpponent());
  } else {
    GetLOpponents(character, targets, true);
  }
}

// Gives 1 while a valid opponent is locked, however many others there are.
int32_t FactionManager::GetOpponentCount(FightableCharacter* character) const {
  Scratch found;
  GetLOpponents(character, found.list, false);
  return static_cast<int32_t>(found.list.size());
}

FightableCharacter* FactionManager::FindLOpponent(FightableCharacter* character, const Predicate& predicate,
                                                  std::optional<LFloat> radius, CharacterFindMode mode,
                                                  int32_t* totalOpponentCount) const {
  Scratch found;
  GetLOpponents(character, found.list, false);
  return Choose(found.list, predicate, totalOpponentCount, [&] {
    return UtilEx::FindCharacter(found.list, character->transform3D()->position(), radius, mode);
  });
}

// Collects the same opponents as FindLOpponent, but measures in float from the simulated position,
// and a radius is required.
FightableCharacter* FactionManager::FindOpponent(FightableCharacter* character, const Predicate& predicate,
                                                 float radius, CharacterFindMode mode,
                                                 int32_t* totalOpponentCount) const {
  Scratch found;
  GetLOpponents(character, found.list, false);
  return Choose(found.list, predicate, totalOpponentCount, [&] {
    return UtilEx::FindCharacter(found.list, character->SimulatedPosition(), radius, mode);
  });
}

FightableCharacter* FactionManager::FindLTarget(FightableCharacter* character, const Predicate& predicate,
                                                std::optional<LFloat> radius, CharacterFindMode mode) const {
  Scratch found;
  GetLTargets(character, found.list);
  return Choose(found.list, predicate, nullptr, [&] {
    return UtilEx::FindCharacter(found.list, character->transform3D()->position(), radius, mode);
  });
}

FightableCharacter* FactionManager::FindLFriend(FightableCharacter* character, std::optional<LFloat> radius,
                                                CharacterFindMode mode) const {
  Scratch found;
  // The character must be left out: its distance to itself is minus its body radius, so `Closest`
  // would tend to return it.
  GetLFriends(character, found.list, false);
  return Choose(found.list, {}, nullptr, [&] {
    return UtilEx::FindCharacter(found.list, character->transform3D()->position(), radius, mode);
  });
}

FightableCharacter* FactionManager::FindFriend(FightableCharacter* character, const Predicate& predicate,
                                               float radius, CharacterFindMode mode) const {
  Scratch found;
  GetLFriends(character, found.list, false);
  return Choose(found.list, predicate, nullptr, [&] {
    return UtilEx::FindCharacter(found.list, character->SimulatedPosition(), radius, mode);
  });
}

// Searches with `lockInfo` first and, if that finds nobody and `enableDefaultLock` is set, again
// with the default lock settings. Both passes use the same list, which holds just the locked
// fighter if there is a valid one.
FightableCharacter* FactionManager::FindOpponentToLock(FightableCharacter& character, const LVector3& dir,
                                                       AutoLockInfo& lockInfo, bool enableDefaultLock) const {
  Scratch found;
  GetLTargets(&character, found.list);
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (lockInfo.lockingPreference == LockingPreference::UseDefault && settings) {
    // Written into the caller's `lockInfo`, which therefore keeps the resolved preference after
    // the call. Without settings it stays `UseDefault`, and then only a fighter at the very same
    // position can be found.
    lockInfo.lockingPreference = settings->attackLockingOptions.defaultLockingPref;
  }
  FightableCharacter* const target = UtilEx::FindOpponentToLock(found.list, character, dir, lockInfo);
  if (target || !enableDefaultLock || !settings) return target;
  return UtilEx::FindOpponentToLock(found.list, character, dir,
                                    settings->attackLockingOptions.defaultLockInfo);
}

}  // namespace battle

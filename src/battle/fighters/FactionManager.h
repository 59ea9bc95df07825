// Who is friend and who is opponent, and the searches for either. Stealth grass hides players from the other
// side; a side sees into a grass when one of its players stands in it.
#pragma once

#include "battle/fighters/CharacterQueries.h"
#include "core/Single.h"

namespace battle {

class Player;

class FactionManager {
 public:
  using Fighters = std::vector<FightableCharacter*>;
  using Predicate = std::function<bool(const FightableCharacter&)>;

  static void Describe(engine::TypeBuilder<FactionManager>& type);
  static constexpr core::Single<FactionManager> Instance{};

  // Faction 0 is nobody's friend and nobody's opponent.
  static bool IsAgainstFaction(int32_t a, int32_t b) { return a != 0 && b != 0 && a != b; }
  static bool IsFriendlyFaction(int32_t a, int32_t b) { return a != 0 && a == b; }
  static bool IsAgainstFaction(const FightableCharacter& a, const FightableCharacter& b) {
    return IsAgainstFaction(a.faction(), b.faction());
  }
  // Null counts as friendly.
  static bool IsFriendlyFaction(const FightableCharacter* a, const FightableCharacter* b) {
    return !a || !b || IsFriendlyFaction(a->faction(), b->faction());
  }
  // The fighter that `character` has locked, if it is a living opponent; otherwise null. Characters can lock
  // friends, too.
  static FightableCharacter* GetLockedOpponent(const FightableCharacter& character);
  // Whether `fighter` is on the side of this device's player. For display only, since clients differ.
  static bool IsSelfTeamFriend(const FightableCharacter& fighter);
  // False when stealth grass hides `other` from the side of `character`.
  bool PlayerInGrassHasAgainst(const FightableCharacter& other, const FightableCharacter& character) const;

  // Append fighters in the order of the battle's list. Without `alwaysGetAll`, a locked opponent is the only
  // result. A locked friend doesn't count.
  void GetLOpponents(FightableCharacter* character, Fighters& opponents, bool alwaysGetAll,
                     std::optional<LFloat> detectionRadius = {}, bool onlyGetMonster = false) const;
  void GetLFriends(FightableCharacter* character, Fighters& friends, bool includeSelf,
                   std::optional<LFloat> detectionRadius = {}) const;
  // For attacks and effects that may also heal or bless: the locked fighter, even a friend, or all opponents.
  void GetLTargets(FightableCharacter* character, Fighters& targets) const;
  int32_t GetOpponentCount(FightableCharacter* character) const;

  // Each returns one fighter or null. The predicate may be empty.
  FightableCharacter* FindLOpponent(FightableCharacter* character, const Predicate& predicate,
                                    std::optional<LFloat> radius, CharacterFindMode mode,
                                    int32_t* totalOpponentCount = nullptr) const;
  FightableCharacter* FindOpponent(FightableCharacter* character, const Predicate& predicate, float radius,
                                   CharacterFindMode mode, int32_t* totalOpponentCount = nullptr) const;
  // Searches `GetLTargets`.
  FightableCharacter* FindLTarget(FightableCharacter* character, const Predicate& predicate,
                                  std::optional<LFloat> radius, CharacterFindMode mode) const;
  FightableCharacter* FindLFriend(FightableCharacter* character, std::optional<LFloat> radius,
                                  CharacterFindMode mode) const;
  FightableCharacter* FindFriend(FightableCharacter* character, const Predicate& predicate, float radius,
                                 CharacterFindMode mode) const;
  // Finds which of `GetLTargets` an attack locks on to, or null. If `lockInfo` has the preference
  // `UseDefault`, replaces it by the preference of the global settings.
  FightableCharacter* FindOpponentToLock(FightableCharacter& character, const LVector3& dir,
                                         AutoLockInfo& lockInfo, bool enableDefaultLock) const;
};

}  // namespace battle

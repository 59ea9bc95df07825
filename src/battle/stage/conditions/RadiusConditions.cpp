/*
 * Tests whether fighters stand within a radius of the condition's own object. Each evaluation
 * picks a set of fighters by trigger type, either one shared list or one list per player who is no
 * bot, and passes it to a test that measures from the object's simulated position. One condition
 * asks for any or all of the set, the other compares a number of fighters, which may build up over
 * evaluations. Both gather fighters in two file-wide buffers that the next query overwrites, so a
 * result must be used up before then.
 */
#include "battle/stage/conditions/RadiusConditions.h"

#include "battle/actors/Puppet.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "collision/SimulatedPose.h"
#include "engine/As.h"

namespace battle {

using Lockstep::Collision::SimulatedPose;

namespace {

using Fighters = FactionManager::Fighters;

// Reused to avoid allocations: a result is valid until the next query.
Fighters candidates;
Fighters found;

// Each fills `found` with fighters as seen by one player.
void FindSelf(Player& player) {
  found.push_back(&player);
}
void FindFriends(Player& player) {
  FactionManager::Instance->GetLFriends(&player, found, false);
}
void FindSelfAndFriends(Player& player) {
  FactionManager::Instance->GetLFriends(&player, found, true);
}
void FindOpponents(Player& player) {
  FactionManager::Instance->GetLOpponents(&player, found, true);
}
// Starts from the player's opponents and keeps those that are puppets, so a friendly puppet
// doesn't count unless the opponent query returns it.
void FindPuppets(Player& player) {
  FindOpponents(player);
  std::erase_if(found, [](FightableCharacter* fighter) { return !engine::As<Puppet>(fighter); });
}
using Find = void (*)(Player& player);

// Runs `find` for each player who is no bot, until `test` holds for what it found and the player's ID.
template <class Test>
bool AnyPerson(Find find, Test&& test) {
  // Stops at the first player for whom the test holds. `found` must be emptied for each player, as
  // `FindSelf` only appends and would otherwise leave the previous player in the list.
  return std::ranges::any_of(Battlefield::current->GetRealPlayers(), [&](const auto& player) {
    if (player->IsRobot()) return false;
    found.clear();
    find(*player);
    return test(found, player->playerID());
  });
}

template <class T>
Fighters& ToFighters(const std::vector<engine::Ref<T>>& refs) {
  candidates.clear();
  for (const auto& ref : refs) {
    // Empty references are dropped here, so the tests can use the pointers without a null check.
    if (ref) candidates.push_back(ref.Get());
  }
  return candidates;
}

// Compares squares to save the root, and includes the edge: with radius 5, an offset of (3, 0, 4)
// gives 25 <= 25 and is near. Height counts as much as the other axes.
bool IsNear(engine::Vector3 place, const FightableCharacter& fighter, float radius) {
  return (fighter.SimulatedPosition() - place).SquaredLength() <= radius * radius;
}

}  // namespace

void RbcRadius::Describe(engine::TypeBuilder<RbcRadius>& type) {
  using Self = RbcRadius;
  type.Base<RoomBehaviorCondition>().Fields<&Self::triggerType, &Self::triggerMode, &Self::activeRadius>();
}

void RbcRadiusCount::Describe(engine::TypeBuilder<RbcRadiusCount>& type) {
  using Self = RbcRadiusCount;
  type.Base<RoomBehaviorCondition>()
      .Fields<&Self::handlers, &Self::triggerType, &Self::calculateType, &Self::compareType,
              &Self::activeRadius, &Self::triggerCount>();
}

// ---- RbcRadius

bool RbcRadius::Evaluate() {
  const engine::Vector3 place = SimulatedPose(GetTransform()).GetFloatPosition();
  const auto holds = [&](Fighters& fighters, int32_t /*playerID*/ = 0) {
    // Fighters that aren't valid go first, or a single one could keep `All` from holding. This
    // changes the shared buffer, which is harmless because each query fills it anew.
    std::erase_if(fighters, [](const FightableCharacter* fighter) { return !fighter->IsValid(); });
    const auto isNear = [&](const FightableCharacter* fighter) {
      return IsNear(place, *fighter, activeRadius);
    };
    if (triggerMode == TriggerMode::Any) return std::ranges::any_of(fighters, isNear);
    // `all_of` is true for an empty list, so the explicit check keeps `All` from holding when
    // nobody is there.
    return triggerMode == TriggerMode::All && !fighters.empty() && std::ranges::all_of(fighters, isNear);
  };
  switch (triggerType) {
    case TriggerType::RealPlayers:
      return holds(ToFighters(Battlefield::current->GetRealPlayers()));
    case TriggerType::Self:
      return AnyPerson(&FindSelf, holds);
    case TriggerType::Friends:
      return AnyPerson(&FindFriends, holds);
    case TriggerType::SelfAndFriends:
      return AnyPerson(&FindSelfAndFriends, holds);
    case TriggerType::Opponents:
      return AnyPerson(&FindOpponents, holds);
    case TriggerType::Any:
      return holds(ToFighters(Battlefield::current->GetFightableCharacters()));
  }
  return false;
}

// ---- RbcRadiusCount

bool RbcRadiusCount::Evaluate() {
  if (!HoldsForAnybody()) return false;
  // Once the condition has held, the counts of all players start over, so an accumulated total
  // must be reached again from zero.
  counted_.clear();
  return true;
}

bool RbcRadiusCount::HoldsForAnybody() {
  const auto holds = [this](const Fighters& fighters, int32_t playerID = 0) {
    // `counted_` creates an empty list for a player ID on first use. Queries without a player fall
    // back to the key 0.
    return Holds(fighters, counted_[playerID]);
  };
  switch (triggerType) {
    case TriggerType::Opponents:
      // While the awaited waves aren't complete, `&&` skips the count, so opponents who are near
      // before then don't add to an accumulated total.
      return waves_.AllOf(handlers, [](const MonsterSpawner& spawner) {
        return spawner.IsSpawnCompleted();
      }) && AnyPerson(&FindOpponents, holds);
    case TriggerType::RealPlayers:
      return holds(ToFighters(Battlefield::current->GetRealPlayers()));
    case TriggerType::Friends:
      return AnyPerson(&FindFriends, holds);
    case TriggerType::Puppet:
      return AnyPerson(&FindPuppets, holds);
    case TriggerType::Any:
      return holds(ToFighters(Battlefield::current->GetFightableCharacters()));
  }
  return false;
}

bool RbcRadiusCount::Holds(const Fighters& fighters, Counted& counted) const {
  // `RealTime` forgets earlier evaluations. `AccumulativeTotal` keeps them: if two fighters came
  // near and left, and a third comes now, the number is 3 instead of 1.
  if (calculateType == CalculateType::RealTime) counted.clear();
  const engine::Vector3 place = SimulatedPose(GetTransform()).GetFloatPosition();
  for (FightableCharacter* const fighter : fighters) {
    if (!fighter->IsValid() || !IsNear(place, *fighter, activeRadius)) continue;
    // Adds each fighter once, so one who stays near or returns doesn't raise the total again.
    if (std::ranges::find(counted, fighter) == counted.end()) counted.emplace_back(fighter);
  }
  return Compare(compareType, static_cast<int32_t>(counted.size()), triggerCount);
}

}  // namespace battle

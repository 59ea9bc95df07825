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

Fighters& GetNobody() {
  candidates.clear();
  return candidates;
}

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
using Find = void (*)(Player& player);

// Runs `find` for each player who is no bot, until `test` holds for what it found.
template <class Test>
bool AnyPerson(Find find, Test&& test) {
  return std::ranges::any_of(Battlefield::current->GetRealPlayers(), [&](const auto& player) {
    if (player->IsRobot()) return false;
    found.clear();
    find(*player);
    return test(found);
  });
}

// Joins the results of `find` for all players who are no bots, without duplicates.
Fighters& AroundPeople(Find find) {
  GetNobody();
  AnyPerson(find, [](const Fighters& fighters) {
    for (FightableCharacter* const fighter : fighters) {
      if (std::ranges::find(candidates, fighter) == candidates.end()) candidates.push_back(fighter);
    }
    return false;
  });
  return candidates;
}

template <class T>
Fighters& ToFighters(const std::vector<engine::Ref<T>>& refs) {
  GetNobody();
  for (const auto& ref : refs) {
    if (ref) candidates.push_back(ref.Get());
  }
  return candidates;
}

bool IsNear(engine::Vector3 place, const FightableCharacter& fighter, float radius) {
  return (fighter.SimulatedPosition() - place).SquaredLength() <= radius * radius;
}

}  // namespace

// ---- RbcRadius

bool RbcRadius::Evaluate() {
  const engine::Vector3 place = SimulatedPose(GetTransform()).GetFloatPosition();
  const auto holds = [&](Fighters& fighters) {
    std::erase_if(fighters, [](const FightableCharacter* fighter) { return !fighter->IsValid(); });
    const auto isNear = [&](const FightableCharacter* fighter) {
      return IsNear(place, *fighter, activeRadius);
    };
    if (triggerMode == TriggerMode::Any) return std::ranges::any_of(fighters, isNear);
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

void RbcRadiusCount::OnCreated() {
  for (const auto& handler : handlers) {
    if (handler) Listen(handler->onImplementerCreated, &RbcRadiusCount::OnImplementerCreated);
  }
}

void RbcRadiusCount::OnImplementerCreated(const RoomCommandHandler::Implementer& implementer) {
  implementers_.emplace_back(dynamic_cast<MonsterSpawner*>(implementer.Get()));
}

bool RbcRadiusCount::AreAllSpawned() const {
  return implementers_.size() >= handlers.size() &&
         std::ranges::all_of(implementers_,
                             [](const auto& spawner) { return !spawner || spawner->IsSpawnCompleted(); });
}

bool RbcRadiusCount::Evaluate() {
  const auto collect = [this]() -> Fighters& {
    switch (triggerType) {
      case TriggerType::Opponents:
        return AroundPeople(&FindOpponents);
      case TriggerType::RealPlayers:
        return ToFighters(Battlefield::current->GetRealPlayers());
      case TriggerType::Friends:
        return AroundPeople(&FindFriends);
      case TriggerType::Puppet: {
        Fighters& puppets = AroundPeople(&FindOpponents);
        std::erase_if(puppets, [](FightableCharacter* fighter) { return !engine::As<Puppet>(fighter); });
        return puppets;
      }
      case TriggerType::Any:
        return ToFighters(Battlefield::current->GetFightableCharacters());
    }
    return GetNobody();
  };
  if (triggerType == TriggerType::Opponents && !AreAllSpawned()) return false;
  if (calculateType == CalculateType::RealTime) counted_.clear();
  const engine::Vector3 place = SimulatedPose(GetTransform()).GetFloatPosition();
  for (FightableCharacter* const fighter : collect()) {
    if (!fighter->IsValid() || !IsNear(place, *fighter, activeRadius)) continue;
    if (std::ranges::find(counted_, fighter) == counted_.end()) counted_.emplace_back(fighter);
  }
  if (!Compare(compareType, static_cast<int32_t>(counted_.size()), triggerCount)) return false;
  counted_.clear();
  return true;
}

// ---- Description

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

}  // namespace battle

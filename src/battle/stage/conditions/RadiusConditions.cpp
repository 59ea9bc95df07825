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

// Runs `collect` for each player who is no bot, and joins the results without duplicates.
template <class Collect>
Fighters& AroundPeople(Collect&& collect) {
  GetNobody();
  for (const auto& player : Battlefield::current->GetRealPlayers()) {
    if (player->IsRobot()) continue;
    found.clear();
    collect(*player);
    for (FightableCharacter* const fighter : found) {
      if (std::ranges::find(candidates, fighter) == candidates.end()) candidates.push_back(fighter);
    }
  }
  return candidates;
}

Fighters& GetPeople() {
  return AroundPeople([](Player& player) { found.push_back(&player); });
}
Fighters& GetFriends(bool includeSelf) {
  return AroundPeople(
      [=](Player& player) { FactionManager::Instance->GetLFriends(&player, found, includeSelf); });
}
Fighters& GetOpponents() {
  return AroundPeople([](Player& player) { FactionManager::Instance->GetLOpponents(&player, found, true); });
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
  const auto collect = [this]() -> Fighters& {
    switch (triggerType) {
      case TriggerType::RealPlayers:
        return ToFighters(Battlefield::current->GetRealPlayers());
      case TriggerType::Self:
        return GetPeople();
      case TriggerType::Friends:
        return GetFriends(false);
      case TriggerType::SelfAndFriends:
        return GetFriends(true);
      case TriggerType::Opponents:
        return GetOpponents();
      case TriggerType::Any:
        return ToFighters(Battlefield::current->GetFightableCharacters());
    }
    return GetNobody();
  };
  std::erase_if(collect(), [](const FightableCharacter* fighter) { return !fighter->IsValid(); });
  const engine::Vector3 place = SimulatedPose(GetTransform()).GetFloatPosition();
  const auto isNear = [&](const FightableCharacter* f) { return IsNear(place, *f, activeRadius); };
  if (triggerMode == TriggerMode::Any) return std::ranges::any_of(candidates, isNear);
  return triggerMode == TriggerMode::All && !candidates.empty() && std::ranges::all_of(candidates, isNear);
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
        return GetOpponents();
      case TriggerType::RealPlayers:
        return ToFighters(Battlefield::current->GetRealPlayers());
      case TriggerType::Friends:
        return GetFriends(false);
      case TriggerType::Puppet: {
        Fighters& puppets = GetOpponents();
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

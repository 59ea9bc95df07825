/*
 * Decides when a bot attacks and which pickup, friend or opponent it goes for. The aiming triggers
 * test the locked opponent with the shared helpers GetTarget, IsInRange and IsWallBetween. The
 * searching triggers fix the kind of target in Init and leave the search to
 * DistanceToTargetTrigger; those for food, weapons and friends store its result in RobotAI, where
 * RobotFollowState picks it up. The two skill triggers already act inside Evaluate, so a call that
 * succeeds spends something.
 */
#include "battle/bots/RobotTriggers.h"

#include "battle/room/Room.h"
#include "collision/VTPhysicsManager.h"
#include "core/FixedPointFields.h"
#include "engine/As.h"

namespace battle {

// ---- Attacks

void RobotAimTrigger::Init(AIBehaviors& fsm) {
  PlayerBaseTrigger::Init(fsm);
  robotAI = player && player->IsRobot() ? engine::As<RobotAI>(player->robotAI()) : nullptr;
}

// A result other than null also proves that `player` and `robotAI` are set. The Evaluate methods
// below rely on this and use both without further checks.
FightableCharacter* RobotAimTrigger::GetTarget() const {
  if (!player || !player->IsRobot() || !robotAI || player->locked) return nullptr;
  return FactionManager::GetLockedOpponent(*player);
}

bool RobotAimTrigger::IsInRange(const FightableCharacter& target, LFloat distance) const {
  return UtilEx::IsLCharacterInRadius(player.Get(), target.transform3D()->position(), distance);
}

// The ray is as long as the way to the target, so an obstacle behind the target doesn't count.
bool RobotAimTrigger::IsWallBetween(const FightableCharacter& target) const {
  constexpr int32_t kObstacles = 14;  // collider layer that blocks the sight
  const LVector3 from = player->transform3D()->position();
  const LVector3 way = target.transform3D()->position() - from;
  // Cast no ray between equal positions: the length 0 would set no limit.
  return way != LVector3() &&
         collision::VTPhysicsManager::New().Raycast(from, way.normalized(), way.magnitude(), kObstacles);
}

void RobotAimTrigger::Describe(engine::TypeBuilder<RobotAimTrigger>& type) {
  type.Base<PlayerBaseTrigger>().Fields<&RobotAimTrigger::checkWall>();
}

void RobotAttackDistanceTrigger::Init(AIBehaviors& fsm) {
  RobotAimTrigger::Init(fsm);
  // Zero marks that no valid attack data has been read, and Evaluate then returns false.
  checkDistance_ = LFloat::zero;
  if (robotAI) RefreshDistance();
}

void RobotAttackDistanceTrigger::RefreshDistance() {
  // Reset the skill data first: the bot's weapon may have changed.
  robotAI->ResetSkillData();
  const SkillInitiativeData& data =
      checkAttackType == CheckAttackType::Skill ? robotAI->skillAttackData : robotAI->normalAttackData;
  // An attackDistance of 3 with distancePlusOrMinus -0.5 gives 2.5. Invalid data leaves the former
  // distance in place.
  if (data.IsValid()) checkDistance_ = data.attackDistance + distancePlusOrMinus;
}

bool RobotAttackDistanceTrigger::Evaluate(AIBehaviors&) {
  const FightableCharacter* const target = GetTarget();
  if (!target || checkDistance_ == LFloat::zero) return false;
  RefreshDistance();
  // The wall test comes last, so a ray is cast only for a target within range.
  return IsInRange(*target, checkDistance_) && !(checkWall && IsWallBetween(*target));
}

bool RobotCharacterSkillTrigger::Evaluate(AIBehaviors& fsm) {
  const FightableCharacter* const target = GetTarget();
  // The skill needs a full charge: with rageValue 100, a finalValue of 99 is refused and 100 is
  // enough. A rageValue of 0 or less turns the skill off, as each finalValue from 0 up would reach
  // it.
  if (!target || !IsInRange(*target, LFloat(player->atkDis)) || player->rageValue <= 0 ||
      player->finalValue < player->rageValue || player->isMount || (checkWall && IsWallBetween(*target))) {
    return false;
  }
  const int32_t level = std::max(1, player->castSkillLevel);
  // Level 0 is raised to 1 and enters "Skill01"; level 3 enters "Skill03". The charge is spent
  // only if the change succeeds, so a refused cast can be tried again.
  if (fsm.ChangeActiveStateByName("Skill0" + std::to_string(level), nullptr)) player->finalValue = 0;
  // After a cast the trigger never passes, inverted or not: its transition would end the skill at once.
  return invertResult;
}

bool RobotSecretSkillTrigger::Evaluate(AIBehaviors&) {
  const FightableCharacter* const target = GetTarget();
  // These tests all come before the use is taken, so a failed one costs nothing. Room::current is
  // checked ahead of the use count that is read through it.
  if (!target || player->secretBuffLevel <= 0 || player->isMount || !Room::current ||
      !IsInRange(*target, LFloat(player->secretAtkDis)) ||
      Room::current->secrets.GetSecretUseCount(player->playerID()) <= 0) {
    return false;
  }
  Room::current->secrets.ReduceSecretUseCount(player->playerID(), player->secretCd);
  player->AddBuff(player->secretBuff, player->secretBuffLevel, LFloat::zero, BuffType::PlayerSkillBuff,
                  &player->GetSceneObject(), {}, false);
  return true;
}

// ---- Searches

void RobotFindTrigger::Init(AIBehaviors& fsm) {
  DistanceToTargetTrigger::Init(fsm);
  robotAI = fsm.GetComponent<RobotAI>();
}

void RobotFindFoodTrigger::Init(AIBehaviors& fsm) {
  RobotFindTrigger::Init(fsm);
  // Set after the base's Init, so it replaces a kind that was there before. The other searching
  // triggers do the same.
  targetType = TargetType::Food;
}

void RobotFindFoodTrigger::TrySetCharacterTarget() {
  // Through the setter the bot also releases the claim on its former food.
  if (robotAI) robotAI->CurFoodTarget(engine::As<Pickup>(compareTarget.Get()));
}

void RobotFindWeaponTrigger::Init(AIBehaviors& fsm) {
  RobotFindTrigger::Init(fsm);
  targetType = TargetType::Weapon;
}

void RobotFindWeaponTrigger::TrySetCharacterTarget() {
  if (robotAI) robotAI->CurWeaponTarget(engine::As<Pickup>(compareTarget.Get()));
}

void RobotFindFriendTrigger::Init(AIBehaviors& fsm) {
  RobotFindTrigger::Init(fsm);
  targetType = TargetType::Friend;
}

void RobotFindFriendTrigger::TrySetCharacterTarget() {
  if (robotAI) robotAI->curFriendTarget = engine::As<FightableCharacter>(compareTarget.Get());
  // Food and weapons are stored only in RobotAI; a friend goes through the base's handling as
  // well.
  RobotFindTrigger::TrySetCharacterTarget();
}

// ---- RobotFindOppoTrigger

void RobotFindOppoTrigger::Init(AIBehaviors& fsm) {
  RobotFindTrigger::Init(fsm);
  friends_.clear();
  // Devils and FriendAttackingTarget have no target kind of their own: they search among
  // opponents, and IsRejected narrows the result.
  targetType = oppoType == OppoType::Monster      ? TargetType::Monster
               : oppoType == OppoType::RealPlayer ? TargetType::RealPlayer
                                                  : TargetType::Opponent;
}

void RobotFindOppoTrigger::GetOpponents(FactionManager::Fighters& targets, bool onlyGetMonster) {
  FactionManager::Instance->GetLOpponents(characer.Get(), targets, true, {}, onlyGetMonster);
  std::erase_if(targets, [this](FightableCharacter* candidate) { return IsRejected(*candidate); });
}

void RobotFindOppoTrigger::GetRealPlayerTargets(FactionManager::Fighters& targets) {
  for (const auto& other : Battlefield::current->GetRealPlayers()) {
    // This list isn't sorted by faction yet; for the type RealPlayer, IsRejected drops those who
    // aren't against the bot.
    if (other != characer && other->IsValid() && !IsRejected(*other)) targets.push_back(other.Get());
  }
}

// Returns true for a candidate to drop. Cloaked fighters are dropped for each type; the other
// rules depend on oppoType.
bool RobotFindOppoTrigger::IsRejected(FightableCharacter& candidate) {
  if (candidate.cloaking) return true;
  if (oppoType == OppoType::Devils) {
    const auto* const devil = engine::As<Player>(&candidate);
    return !devil || !devil->playerData.isDevils;
  }
  if (oppoType == OppoType::RealPlayer) {
    // A player in stealth grass counts only if the bot stands in the same grass.
    return !FactionManager::IsAgainstFaction(*characer, candidate) ||
           (candidate.IsInCloakGrass() && !characer->IsOtherInMyGrass(candidate.networkID()));
  }
  if (oppoType != OppoType::FriendAttackingTarget) return false;
  // The friends are fetched when first needed and kept until the next Init, so one who joins later
  // isn't seen before that. While the list is empty, the search is repeated for each candidate.
  if (friends_.empty()) {
    FactionManager::Fighters found;
    FactionManager::Instance->GetLFriends(characer.Get(), found, false);
    friends_.assign(found.begin(), found.end());
  }
  // With no friends this rule drops nobody. Otherwise a candidate stays only if at least one
  // friend has locked it.
  return !friends_.empty() && std::ranges::none_of(friends_, [&](const auto& own) {
    return own && own->lockedOpponent() == &candidate;
  });
}

bool RobotFindOppoTrigger::Evaluate(AIBehaviors& fsm) {
  // The search goes first, since it may change the locked opponent that CompareValues reads.
  return RobotFindTrigger::Evaluate(fsm) && CompareValues();
}

// Returns the result of the last comparison in `compareValueInfos`; the others don't count.
bool RobotFindOppoTrigger::CompareValues() const {
  if (compareValueInfos.empty()) return true;
  const FightableCharacter* const opponent = characer ? characer->lockedOpponent() : nullptr;
  if (!opponent) return false;
  bool holds = true;
  for (const CompareValueInfo& info : compareValueInfos) {
    const bool isHP = info.compareValueType == CompareValueType::Hp;
    // The difference is the bot's value minus the opponent's: 300 HP against 450 gives -150. A
    // type other than Hp compares levels.
    const LFloat now(isHP ? characer->curHP() - opponent->curHP() : characer->level() - opponent->level());
    // As a percentage the limits are fractions of the bot's own maxHP: with maxHP 1000, a
    // compareValue of -0.1 becomes -100, so a difference of -150 passes LessThan. Levels ignore
    // the flag.
    const LFloat unit = isHP && info.valueAsPercentage ? LFloat(characer->maxHP()) : LFloat::one;
    const LFloat value = info.compareValue * unit;
    const LFloat min = info.betweenMinValue * unit;
    const LFloat max = info.betweenMaxValue * unit;
    switch (info.valueCompareType) {
      case ValueCompareType::LessThan:
        holds = now < value;
        break;
      case ValueCompareType::LessThanOrEquals:
        holds = now <= value;
        break;
      case ValueCompareType::GreaterThan:
        holds = now > value;
        break;
      case ValueCompareType::GreaterThanOrEquals:
        holds = now >= value;
        break;
      case ValueCompareType::Equals:
        holds = now == value;
        break;
      case ValueCompareType::BetweenInclusive:
        holds = min <= now && now <= max;
        break;
      // Unlike BetweenInclusive this leaves out the upper limit: with 0 and 10, a difference of 10
      // fails here but passes there.
      case ValueCompareType::BetweenInclusiveLeft:
        holds = min <= now && now < max;
        break;
      default:
        holds = false;
    }
  }
  return holds;
}

// ---- Description

void RobotAttackDistanceTrigger::Describe(engine::TypeBuilder<RobotAttackDistanceTrigger>& type) {
  using Self = RobotAttackDistanceTrigger;
  // checkWall isn't listed below, because the description of RobotAimTrigger already has it.
  type.Base<RobotAimTrigger>();
  type.Fields<&Self::checkAttackType, &Self::distancePlusOrMinus>();
}

// Which limits count depends on valueCompareType: the two Between types read betweenMinValue and
// betweenMaxValue, the other five compareValue.
void RobotFindOppoTrigger::CompareValueInfo::Describe(engine::TypeBuilder<CompareValueInfo>& type) {
  using Self = CompareValueInfo;
  type.Fields<&Self::compareValueType, &Self::valueCompareType, &Self::compareValue, &Self::betweenMinValue,
              &Self::betweenMaxValue, &Self::valueAsPercentage>();
}

void RobotFindOppoTrigger::Describe(engine::TypeBuilder<RobotFindOppoTrigger>& type) {
  type.Base<RobotFindTrigger>();
  type.Fields<&RobotFindOppoTrigger::oppoType, &RobotFindOppoTrigger::compareValueInfos>();
}

}  // namespace battle

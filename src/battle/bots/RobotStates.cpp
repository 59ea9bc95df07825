/*
 * Lets a bot choose between fight and flight, start an attack, and walk to a goal.
 * RobotActionAIState and RobotAttackState hand over to another state by name in DoAction, while
 * RobotFollowState stays until its goal is reached, lost or given up. The states share the RobotAI
 * of their game object, which holds the attack data and the claimed targets; Init fetches it anew
 * at each entry. DoAction uses pointers that PreAction checks, so it may run only after a
 * PreAction that returned true.
 */
#include "battle/bots/RobotStates.h"

#include "battle/bots/RobotAIUtils.h"
#include "battle/fighters/CharacterQueries.h"
#include "battle/fighters/FactionManager.h"
#include "battle/pickups/Food.h"
#include "core/FixedPointFields.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/base/Log.h"
#include "lockstep/states/AnimationPasses.h"

namespace battle {

void RobotAttackState::Describe(engine::TypeBuilder<RobotAttackState>& type) {
  type.Base<CharacterBaseState>();
  type.Fields<&RobotAttackState::doAttackType>();
}

void RobotFollowState::Describe(engine::TypeBuilder<RobotFollowState>& type) {
  using Self = RobotFollowState;
  type.Base<CharacterBaseState>().Fields<&Self::targetType, &Self::specialPoint, &Self::randomRadius>();
}

void RobotFrogFollowState::Describe(engine::TypeBuilder<RobotFrogFollowState>& type) {
  using Self = RobotFrogFollowState;
  type.Base<RobotFollowState>().Fields<&Self::durationMove, &Self::moveStartFrame, &Self::moveEndFrame>();
}

// ---- RobotActionAIState

void RobotActionAIState::Init(AIBehaviors& fsm, const InitParam* param) {
  GameObjectBaseState::Init(fsm, param);
  aiPlayer_ = fsm.GetComponent<Player>();
  robotAI_ = fsm.GetComponent<RobotAI>();
}

bool RobotActionAIState::PreAction(AIBehaviors& fsm) {
  return GameObjectBaseState::PreAction(fsm) && robotAI_ && robotAI_->IsEnabled() &&
         UtilEx::IsValid(aiPlayer_.Get()) && FactionManager::GetLockedOpponent(*aiPlayer_);
}

void RobotActionAIState::DoAction(AIBehaviors& fsm) {
  bool runs = true;
  // Without enough SP for the normal attack `runs` stays true and the bot flees. With enough, a
  // drawn value above one half means flight, and one half or less means attack.
  if (robotAI_->CheckSkillRequirement()) runs = UtilEx::RandomValue() > LFloat::half;
  fsm.ChangeActiveStateByName(runs ? "RunAway" : "AttackAI", nullptr);
}

// ---- RobotAttackState

const SkillInitiativeData& RobotAttackState::GetData() const {
  // Needs robotAI_. The result refers to data inside RobotAI, so it changes when that data is read
  // again.
  return doAttackType == DoAttackType::Skill ? robotAI_->skillAttackData : robotAI_->normalAttackData;
}

void RobotAttackState::Init(AIBehaviors& fsm, const InitParam* param) {
  cooldownable = true;
  CharacterBaseState::Init(fsm, param);
  robotAI_ = fsm.GetComponent<RobotAI>();
  // Reset before the early return: the object may still hold the value of its last entry, and
  // PreAction relies on it to refuse a bot without RobotAI.
  hasState_ = false;
  if (!robotAI_) return;
  cooldownTime = GetData().cdTime;
  // PreAction lets the state run only if the name in the attack data leads to a state of the kind
  // Attack.
  hasState_ = KindOf(fsm.GetStateByName(GetData().stateName)) == StateKind::Attack;
}

bool RobotAttackState::PreAction(AIBehaviors& fsm) {
  return CharacterBaseState::PreAction(fsm) && robotAI_ && robotAI_->IsEnabled() && hasState_ &&
         UtilEx::IsValid(player.Get());
}

void RobotAttackState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  if (IsStepOver()) return;
  // The lines after the state change work on this copy, so they don't depend on what leaving this
  // state does to `player`.
  const engine::Ref<Player> attacker = player;
  // Set before the change, so that it already holds when the attack state is entered.
  player->usesOwnSkill = doAttackType == DoAttackType::Skill;
  fsm.ChangeActiveStateByName(GetData().stateName, nullptr);
  const FightableCharacter* const opponent =
      attacker && attacker->moveAgent() ? FactionManager::GetLockedOpponent(*attacker) : nullptr;
  if (!opponent) return;
  // The bot may step back, so turn it to its opponent and not to where it moves.
  attacker->OnFreeMove(LFloat::one, false);
  attacker->moveAgent()->LookAt(opponent->transform3D()->position());
}

void RobotAttackState::StateEnded(AIBehaviors& fsm) {
  if (moveAgent()) moveAgent()->Stop();
  CharacterBaseState::StateEnded(fsm);
}

// ---- RobotFollowState

void RobotFollowState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  robotAI_ = fsm.GetComponent<RobotAI>();
  // Without a RobotAI the walk counts as completed from the start: PreAction then returns false,
  // and GetMoveTarget, which needs robotAI_, isn't called.
  isCompleted_ = !robotAI_;
  pickup_ = nullptr;
  if (robotAI_) return GetMoveTarget();
  engine::Log::Error("{0} is needed for {1} of game object [{2}]", "RobotAI", GetType().GetName(),
                     fsm.GetSceneObject().GetName());
}

// Sets the goal once per entry. Food and weapons come from the bot's claims; only food has a
// fallback, a search of its own, so a weapon walk without a claim has no target and PreAction
// refuses it. The base and a special point don't use moveTarget_: PreAction and DoAction get them
// from GetFixedPlace.
void RobotFollowState::GetMoveTarget() {
  const auto poseOf = [](const GameplayObject* object) { return object ? object->transform3D() : nullptr; };
  switch (targetType) {
    case TargetType::Food:
      pickup_ = robotAI_->CurFoodTarget();
      if (!pickup_)
        pickup_ = RobotAIUtils::FindFood(player.Get(), EFoodType::None, {}, CharacterFindMode::Closest);
      moveTarget_ = poseOf(pickup_.Get());
      return;
    case TargetType::Grass:
      // If no grass is found, the target of the last entry stays.
      if (VTTransform* const grass = RobotAIUtils::FindGrass(player.Get())) moveTarget_ = grass;
      return;
    case TargetType::Opponent:
      moveTarget_ =
          poseOf(fightableCharacter ? FactionManager::GetLockedOpponent(*fightableCharacter) : nullptr);
      return;
    case TargetType::Friend:
      moveTarget_ = poseOf(robotAI_->curFriendTarget.Get());
      return;
    case TargetType::Weapon:
      pickup_ = robotAI_->CurWeaponTarget();
      moveTarget_ = poseOf(pickup_.Get());
      return;
    case TargetType::Base:
      return;
    case TargetType::SpecialPoint: {
      // Drawing into variables fixes the order, x before z; as function arguments the two calls
      // could run in either order. The offsets fill a square: with radius 2 around (10, 0, 10), x
      // and z each lie about 8 to 12, and a corner is about 2.83 away.
      const LFloat dx = UtilEx::RandomRange(-randomRadius, randomRadius);
      const LFloat dz = UtilEx::RandomRange(-randomRadius, randomRadius);
      place_ = specialPoint + LVector3(dx, LFloat::zero, dz);
      return;
    }
  }
}

std::optional<LVector3> RobotFollowState::GetFixedPlace() const {
  if (targetType == TargetType::Base) return character->InitialPosition();
  if (targetType == TargetType::SpecialPoint) return place_;
  return std::nullopt;
}

bool RobotFollowState::PreAction(AIBehaviors& fsm) {
  constexpr LFloat kNear = LFloat::FromRaw(3000);
  if (!CharacterBaseState::PreAction(fsm) || isCompleted_ || !fightableCharacter) return false;
  // A fixed place has no transform that could vanish, so distance alone decides here: the walk
  // goes on until the fighter is within kNear.
  if (const auto place = GetFixedPlace()) {
    return !UtilEx::IsLCharacterInRadius(fightableCharacter.Get(), *place, kNear);
  }
  return moveTarget_ && moveTarget_->IsActiveAndEnabled() && robotAI_ && robotAI_->IsEnabled() && moveAgent();
}

void RobotFollowState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  if (IsStepOver()) return;
  const auto place = GetFixedPlace();
  // The position is read anew at each call, so the walk follows a target that moves.
  WalkTo(place ? *place : moveTarget_->position());
}

// Completion only sets a flag; the next PreAction sees it and returns false. A rune that the bot
// failed to reach isn't held by the check below and is given up like other pickups.
void RobotFollowState::OnMoveToCompleted(bool reached) {
  if (isFinished) return;
  const auto* const food = engine::As<Food>(pickup_.Get());
  // A rune must be captured: stay on it after arrival.
  if (reached && food && food->foodType == EFoodType::FoodRune) return;
  isCompleted_ = true;
  // The pickup is still there: don't choose it again, unless the walk was only stopped by a lock or a
  // teleport.
  if (pickup_ && robotAI_ && !IsWalkStopped()) robotAI_->GiveUp(*pickup_);
}

void RobotFollowState::StateEnded(AIBehaviors& fsm) {
  if (moveAgent()) moveAgent()->Stop();
  // Clear a target only if it is still this state's: a trigger may have just set another one.
  if (robotAI_ && pickup_ && pickup_ == robotAI_->CurFoodTarget()) robotAI_->CurFoodTarget(nullptr);
  // The setter with null also clears the pickup's isAITarget, which frees it for other bots.
  if (robotAI_ && pickup_ && pickup_ == robotAI_->CurWeaponTarget()) robotAI_->CurWeaponTarget(nullptr);
  // This state keeps a friend only as a transform, so that is what it compares to tell whether the
  // friend target is still its own.
  if (robotAI_ && targetType == TargetType::Friend && robotAI_->curFriendTarget &&
      moveTarget_ == robotAI_->curFriendTarget->transform3D()) {
    robotAI_->curFriendTarget = nullptr;
  }
  CharacterBaseState::StateEnded(fsm);
}

void RobotFollowState::Dump(engine::JsonObject& json) {
  CharacterBaseState::Dump(json);
  if (!moveTarget_) return;
  // The raw fixed-point numbers keep the exact position, with no rounding to decimals.
  json.Set("targetType", engine::Value::Of(targetType).ToText());
  json.Set("moveTarget.x", moveTarget_->position().x.RawValue());
  json.Set("moveTarget.z", moveTarget_->position().z.RawValue());
}

void RobotFollowState::DumpBuffer(std::string& text) const {
  CharacterBaseState::DumpBuffer(text);
  if (!moveTarget_) return;
  const LVector3 position = moveTarget_->position();
  text += engine::Format("ty:{0} ", engine::Value::Of(targetType).ToText());
  text += engine::Format("tpos:{0},{1} ", position.x.RawValue(), position.z.RawValue());
}

void RobotFollowRuneState::Init(AIBehaviors& fsm, const InitParam* param) {
  // Must come before the base's Init, which calls GetMoveTarget and there reads targetType.
  targetType = TargetType::Food;
  RobotFollowState::Init(fsm, param);
}

// ---- RobotFrogFollowState

void RobotFrogFollowState::SetMovable(bool movable) {
  if (moveAI_) moveAI_->GetFollower().movable = movable;
}

void RobotFrogFollowState::Init(AIBehaviors& fsm, const InitParam* param) {
  RobotFollowState::Init(fsm, param);
  moveAI_ = fsm.GetComponent<VTMoveAgentAI>();
  SetMovable(false);
}

bool RobotFrogFollowState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = RobotFollowState::PreAction(fsm);
  if (!durationMove) return goesOn;
  // For a pass with firstFrame 20, moveStartFrame 5 and moveEndFrame 12, the bot may move from
  // frame 25 and stops at 32. If both frames are equal, the second line wins and the bot stays in
  // place.
  ForEachPass(*this, [this](int32_t firstFrame) {
    if (IsFrameJustMatched(firstFrame + moveStartFrame)) SetMovable(true);
    if (IsFrameJustMatched(firstFrame + moveEndFrame)) SetMovable(false);
  });
  return goesOn;
}

void RobotFrogFollowState::StateEnded(AIBehaviors& fsm) {
  RobotFollowState::StateEnded(fsm);
  // The flag belongs to the follower in a component of the game object, which outlasts this state.
  // Left at false, it would hold the bot in place in later states too.
  SetMovable(true);
}

}  // namespace battle

/*
 * A state in which a fighter gives a status effect to friends or opponents in range, once or
 * repeatedly. Init loads an ExecutionInfo into `curInfo_` and sets `ticker_`; DoAction counts that
 * down by animation frames, gives the effect and notes the receivers in `affectedCharacters_`. A
 * new loop of the state can bring its own ExecutionInfo, visual effects and sounds.
 * UninitExecutionInfo removes effects by the name in `curInfo_`, so it has to come before
 * InitExecutionInfo, which overwrites that name and clears the list.
 */
#include "battle/effects/StatusEffectState.h"

#include "battle/fighters/FactionManager.h"
#include "battle/fighters/PreAttackContext.h"
#include "core/FixedPointFields.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

void StatusEffectState::ExecutionInfo::Describe(engine::TypeBuilder<ExecutionInfo>& type) {
  using Self = ExecutionInfo;
  type.Fields<&Self::detectionRadius, &Self::effectName, &Self::effectLevel>();
}

void StatusEffectState::StateLoopInfo::Describe(engine::TypeBuilder<StateLoopInfo>& type) {
  using Self = StateLoopInfo;
  type.Fields<&Self::stateLoopedTimes, &Self::stateFXs, &Self::audioInfos, &Self::executionInfo>();
}

void StatusEffectState::Describe(engine::TypeBuilder<StatusEffectState>& type) {
  using Self = StatusEffectState;
  type.Base<CharacterBaseState>()
      .Fields<&Self::targetType, &Self::detectionRadius, &Self::effectName, &Self::effectLevel,
              &Self::startFrame, &Self::executionMode, &Self::interval, &Self::affectSelf, &Self::removeOnEnd,
              &Self::removeOnAway, &Self::awayThreshold, &Self::loadPlayerEffectDataFromConfig,
              &Self::stateLoopInfos>();
}

void StatusEffectState::OnCreated() {
  CharacterBaseState::OnCreated();
  executionInfo_ = {detectionRadius, effectName, effectLevel};
}

// ---- Start and end of giving the status effect

void StatusEffectState::InitExecutionInfo(const ExecutionInfo& info) {
  curInfo_ = info;
  if (!curInfo_.IsValid()) return;
  affectedCharacters_.clear();
  // A negative `startFrame` counts as 0, because a ticker below 0 means that the effect was
  // already given.
  ticker_ = std::max(startFrame, 0);
}

void StatusEffectState::UninitExecutionInfo() {
  if (!curInfo_.IsValid()) return;
  // The list is emptied first, so a second call finds nothing to remove. It is emptied without
  // `removeOnEnd` too, and the effects then run on.
  for (const auto& affected : std::exchange(affectedCharacters_, {})) {
    if (removeOnEnd && affected && !affected->isDead) affected->RemoveStatusEffect(curInfo_.effectName);
  }
}

void StatusEffectState::Init(AIBehaviors& fsm, const InitParam* param) {
  UninitExecutionInfo();  // end the last pass: a looping state restarts without an exit
  InitExecutionInfo(executionInfo_);
  CharacterBaseState::Init(fsm, param);
  if (!fightableCharacter) return;
  // Giving the effect is reported as an attack: OnPreAttack here, OnAttack when the ticker runs
  // out, OnPostAttack in StateEnded.
  PreAttackContext context;
  fightableCharacter->OnPreAttack(context);
}

// ---- Each tick

bool StatusEffectState::PreAction(AIBehaviors& fsm) {
  // DoAction uses `fightableCharacter` without a check of its own.
  return CharacterBaseState::PreAction(fsm) && fightableCharacter;
}

void StatusEffectState::DoAction(AIBehaviors& fsm) {
  CharacterBaseState::DoAction(fsm);
  if (IsStepOver()) return;
  fightableCharacter->GenerateStatusEffectByStateName(name, 0, prevAnimFrame, curAnimFrame,
                                                      *fightableCharacter);
  if (IsStepOver()) return;
  UpdateExecutionInfo();
  StateLoopInfo* const loop = GetStateLoopInfo(stateLoopedTimes);
  if (!loop || IsStepOver()) return;
  engine::SceneObject& object = character->GetSceneObject();
  StateComponent::PlayFX(object, curAnimFrame, stateTime.ToFloat(), loop->stateFXs);
  StateComponent::PlayAudio(object, curAnimFrame, stateTime.ToFloat(), loop->audioInfos, totalAnimFrame);
}

void StatusEffectState::UpdateExecutionInfo() {
  if (!curInfo_.IsValid()) return;
  if (removeOnAway) RemoveEffectFromAwayCharacters();
  const int32_t before = ticker_;
  ticker_ -= curAnimFrame - prevAnimFrame;
  // Goes on in the tick in which the ticker falls below 0: from 3, at one frame per tick, that is
  // the fourth. If `before` is negative, this has already happened, so without Loop the effect is
  // given once per pass.
  if (before < 0 || ticker_ >= 0 || IsStepOver()) return;
  fightableCharacter->OnAttack();
  AddEffectToValidTargets();
  // Surplus frames are dropped: a ticker of 3 and a jump of 15 frames give -12, one execution, and
  // a restart at the full `interval`.
  if (executionMode == ExecutionMode::Loop && !IsStepOver()) ticker_ = interval;
}

void StatusEffectState::AddEffectToValidTargets() {
  FactionManager::Fighters targets;
  if (targetType == TargetType::Opponent) {
    FactionManager::Instance->GetLTargets(fightableCharacter.Get(), targets);
  } else {
    FactionManager::Instance->GetLFriends(fightableCharacter.Get(), targets, true);
  }
  // Giving an effect to one target may kill or remove another, so the loop has its own list and
  // tests each target when its turn comes.
  const std::vector<engine::Ref<FightableCharacter>> all(targets.begin(), targets.end());
  for (const auto& target : all) {
    if (IsStepOver()) return;
    const bool isSelf = target == fightableCharacter.Get();
    if (!target || (isSelf && !affectSelf) || target->isDead ||
        std::ranges::find(affectedCharacters_, target.Get()) != affectedCharacters_.end()) {
      continue;
    }
    // With a radius of 0 the fighter itself still counts as in range, without a measurement.
    const bool inRange = (isSelf && curInfo_.detectionRadius <= LFloat::zero) ||
                         UtilEx::IsLCharacterInRadius(target.Get(), character->transform3D()->position(),
                                                      curInfo_.detectionRadius);
    // A target that didn't take the effect isn't noted, so a later execution tries it again. Noted
    // ones are passed over, which leaves repeated executions to newcomers.
    if (inRange && AddBuffToTarget(*target)) affectedCharacters_.push_back(target);
  }
}

bool StatusEffectState::AddBuffToTarget(FightableCharacter& target) {
  engine::SceneObject* const maker = &character->GetSceneObject();
  if (!loadPlayerEffectDataFromConfig) return target.AddStatusEffect(curInfo_.effectName, maker);
  // Level 0 stands for the level that the giving fighter, not the target, has for this state.
  const int32_t level =
      curInfo_.effectLevel != 0 ? curInfo_.effectLevel : fightableCharacter->GetBuffLevelByStateName(name);
  return target.AddBuff(curInfo_.effectName, level, LFloat::zero, BuffType::PlayerSkillBuff, maker, {},
                        false);
}

void StatusEffectState::RemoveEffectFromAwayCharacters() {
  decltype(affectedCharacters_) staying;
  // The margin stops a character at the edge from losing and regaining the effect: with radius 5
  // and threshold 1 it is given within 5 and taken away beyond 6. Whoever loses it can get it
  // again.
  const LFloat radius = curInfo_.detectionRadius + awayThreshold;
  for (const auto& affected : std::exchange(affectedCharacters_, {})) {
    if (!affected) continue;
    if (!affected->isDead &&
        UtilEx::IsLCharacterInRadius(affected.Get(), character->transform3D()->position(), radius)) {
      staying.push_back(affected);
    } else {
      affected->RemoveStatusEffect(curInfo_.effectName);
    }
  }
  affectedCharacters_ = std::move(staying);
}

// ---- Loops and the end

StatusEffectState::StateLoopInfo* StatusEffectState::GetStateLoopInfo(int32_t loopedTimes) {
  const auto found = std::ranges::find(stateLoopInfos, loopedTimes, &StateLoopInfo::stateLoopedTimes);
  return allowLoop && found != stateLoopInfos.end() ? &*found : nullptr;
}

void StatusEffectState::StopLoop(int32_t loopedTimes) {
  StateLoopInfo* const loop = GetStateLoopInfo(loopedTimes);
  // Without an entry for this loop nothing is ended, and the current ExecutionInfo stays at work.
  if (!loop) return;
  StateComponent::StopFX(loop->stateFXs, curAnimFrame);
  StateComponent::StopAudio(loop->audioInfos, curAnimFrame);
  UninitExecutionInfo();
}

void StatusEffectState::onNewStateLoop(int32_t lastTimes) {
  CharacterBaseState::onNewStateLoop(lastTimes);
  // The old loop ends first, while `curInfo_` still names the effect that it gave.
  StopLoop(lastTimes);
  if (const StateLoopInfo* const next = GetStateLoopInfo(stateLoopedTimes)) {
    InitExecutionInfo(next->executionInfo);
  }
}

void StatusEffectState::StateEnded(AIBehaviors& fsm) {
  if (fightableCharacter) {
    fightableCharacter->RemoveStatusEffectByStateName(name, 0, prevAnimFrame, *fightableCharacter);
    fightableCharacter->OnPostAttack(name, 0);
  }
  // Called apart from StopLoop, which returns early if the loop has no entry. If there is one, the
  // second call finds an empty list.
  UninitExecutionInfo();
  StopLoop(stateLoopedTimes);
  CharacterBaseState::StateEnded(fsm);
}

}  // namespace battle

#include "battle/bots/SkillTriggerAI.h"

#include "battle/data/SkillDataManager.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/ports/World.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/base/Log.h"

namespace battle {

using Lockstep::Math::MathHelper;
using Mask = SkillTrigger::TransitionMask;

// ---- The choice

void SkillTriggerAI::Init(AIBehaviors& fsm) {
  PlayerBaseTrigger::Init(fsm);
  nextStrategy.reset();
  nextAction = ActionType::None;
  const BaseState* const state = fsm.GetCurrentState();
  if (!player || !player->aiEnabled() || player->locked || !state) return;
  if (!sklTrigger) {
    for (const auto& trigger : state->triggers) {
      if (!sklTrigger) sklTrigger = engine::As<SkillTrigger>(trigger.Get());
    }
  }
  if (!sklTrigger) {
    return engine::Log::Error("SkillTrigger is needed for SkillTriggerAI to work correctly in state: {0}",
                              state->name);
  }
  if (strategies.empty()) return;
  ChooseStrategy();
  ChooseAction();
}

void SkillTriggerAI::ChooseStrategy() {
  const StrategyByLevel* chosen = &strategies.front();
  for (const StrategyByLevel& strategy : strategies) {
    if (strategy.strategyLevel <= player->strategyLevel && strategy.strategyLevel > chosen->strategyLevel) {
      chosen = &strategy;
    }
  }
  nextStrategy = chosen->args;
}

bool SkillTriggerAI::Allows(Mask action) const {
  return HasAny(sklTrigger->transitionMask, action);
}

void SkillTriggerAI::ChooseAction() {
  const float attack = Allows(Mask::Attack) ? nextStrategy->attackProbability : 0;
  const float skill = Allows(Mask::Skill) ? nextStrategy->skillProbability : 0;
  const float dodge = Allows(Mask::Dodge) ? nextStrategy->dodgeProbability : 0;
  const float drawn = MathHelper::RandomRatio(1);
  nextAction = attack > drawn                   ? ActionType::Attack
               : attack + skill > drawn         ? ActionType::Skill
               : attack + skill + dodge > drawn ? ActionType::Dodge
                                                : ActionType::None;
  const LFloat range(nextStrategy->skillMinSPRatioRange);
  const LFloat offset = UtilEx::RandomRange(-range, range);
  requiredSP =
      (LFloat(nextStrategy->skillMinSPRatio) + offset).ToFloat() * static_cast<float>(player->maxSP());
}

// ---- Each tick

bool SkillTriggerAI::Evaluate(AIBehaviors& fsm) {
  if (!PlayerBaseTrigger::Evaluate(fsm) || !World::Get().IsInBattleRoom() || !player->aiEnabled() ||
      !sklTrigger || !nextStrategy || nextAction == ActionType::None) {
    return false;
  }
  const int32_t frame = GetCurrentAnmFrame(fsm);
  const bool canAttack = CheckFrames(sklTrigger->attackFrames, frame);
  if (nextAction == ActionType::Skill && TrySkill(frame)) return true;
  if (nextAction == ActionType::Attack && canAttack && TryAttack()) return true;
  return nextStrategy->attackByDefault && Allows(Mask::Attack) && canAttack && TryAttack();
}

bool SkillTriggerAI::CheckFrames(const SkillTrigger::Frames& frames, int32_t frame) {
  return frames.empty() || std::ranges::any_of(frames, [=](const SkillTrigger::FrameScope& scope) {
           // Time counts as 0 here.
           if (scope.useTime) return scope.minTime <= 0;
           return frame >= scope.minFrame && (scope.maxFrame <= 0 || frame <= scope.maxFrame);
         });
}

const SkillAIData::DistanceInfo* SkillTriggerAI::GetDistance(const SkillAIData* data) const {
  if (!data || data->distanceByStrategyLevels.empty()) return nullptr;
  const auto last = static_cast<int32_t>(data->distanceByStrategyLevels.size()) - 1;
  return &data->distanceByStrategyLevels[static_cast<size_t>(std::clamp(player->strategyLevel, 0, last))];
}

bool SkillTriggerAI::TryAttack() {
  const SkillInitiativeData& attack = sklTrigger->attackSkillData;
  const auto* const distance =
      GetDistance(SkillDataManager::GetSkillAIData(attack.stateName, player->playerData));
  if (!distance ||
      !FactionManager::Instance().FindOpponent(player.Get(), {}, distance->max, CharacterFindMode::Closest)) {
    return false;
  }
  changeToSkill = attack;
  return true;
}

bool SkillTriggerAI::TrySkill(int32_t frame) {
  const bool hasSP = requiredSP <= static_cast<float>(player->curSP()) ||
                     player->ContainsStatus(CharacterStatusMask::IgnoreSPConsumption);
  if (!hasSP || !CheckFrames(sklTrigger->skillFrames, frame)) return false;
  for (int32_t slot = 0; slot < SkillDataManager::SKILL_EQUIP_SLOT_COUNT; ++slot) {
    if (TryUpdateChangeToSkill(slot)) return true;
  }
  return false;
}

bool SkillTriggerAI::TryUpdateChangeToSkill(int32_t slot) {
  if (!SkillDataManager::GetEquippedSkillData(slot, player->playerData, changeToSkill, false)) return false;
  sklTrigger->TransfromSkill(changeToSkill);
  const SkillAIData* const data = SkillDataManager::GetSkillAIData(changeToSkill.skillID);
  if (!data || !sklTrigger->IsSkillCastable(changeToSkill)) return false;
  const FightableCharacter* const opponent = FactionManager::Instance().FindOpponent(
      player.Get(), {}, std::numeric_limits<float>::max(), CharacterFindMode::Closest);
  if (!opponent && data->needTarget) return false;
  if (opponent) {
    const auto* const range = GetDistance(data);
    const float distance = (opponent->SimulatedPosition() - player->SimulatedPosition()).Length();
    if (!range || distance < range->min || distance > range->max) return false;
  }
  const auto has = [this](const std::string& buff) { return player->ContainsStatusEffect(buff); };
  if (std::ranges::any_of(data->noBuffs, has)) return false;
  if (!data->checkHP) return true;
  // In whole numbers, as the tables are made for.
  const int32_t part = player->maxHP() == 0 ? 0 : player->curHP() / player->maxHP();
  return static_cast<float>(part) < data->hpLessThan;
}

void SkillTriggerAI::ChangeToTransitionState(AIBehaviors& fsm) {
  if (sklTrigger) sklTrigger->ChangeToTransitionState(fsm, changeToSkill);
}

// ---- Description

void SkillTriggerAI::StrategyArgs::Describe(engine::TypeBuilder<StrategyArgs>& type) {
  using Self = StrategyArgs;
  type.Name("SkillTriggerAI.StrategyArgs").Field("dodgeProbability", &Self::dodgeProbability);
  type.Field("attackProbability", &Self::attackProbability)
      .Field("skillProbability", &Self::skillProbability);
  type.Field("attackByDefault", &Self::attackByDefault).Field("dodgeDistance", &Self::dodgeDistance);
  type.Field("skillMinSPRatio", &Self::skillMinSPRatio);
  type.Field("skillMinSPRatioRange", &Self::skillMinSPRatioRange);
}

void SkillTriggerAI::StrategyByLevel::Describe(engine::TypeBuilder<StrategyByLevel>& type) {
  type.Name("SkillTriggerAI.StrategyByLevel").Field("strategyLevel", &StrategyByLevel::strategyLevel);
  type.Field("args", &StrategyByLevel::args);
}

void SkillTriggerAI::Describe(engine::TypeBuilder<SkillTriggerAI>& type) {
  type.Name("SkillTriggerAI").Base<PlayerBaseTrigger>().Field("strategies", &SkillTriggerAI::strategies);
}

}  // namespace battle

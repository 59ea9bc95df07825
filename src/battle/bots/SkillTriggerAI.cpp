/*
 * Lets a player under AI control attack or cast skills out of its current state. Init draws one
 * action and one SP threshold for each entry; Evaluate then tries that action tick by tick until
 * frame window, SP and distance allow it. A successful try leaves its skill in `changeToSkill_`,
 * which ChangeToTransitionState hands to the SkillTrigger of the same state. That SkillTrigger
 * also supplies the permitted transitions and the frame windows, so without one this trigger
 * doesn't pass.
 */
#include "battle/bots/SkillTriggerAI.h"

#include "battle/data/SkillDataManager.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "engine/As.h"
#include "engine/base/Log.h"

namespace battle {

using Lockstep::Math::MathHelper;
using Mask = SkillTrigger::TransitionMask;

void SkillTriggerAI::StrategyArgs::Describe(engine::TypeBuilder<StrategyArgs>& type) {
  using Self = StrategyArgs;
  type.Fields<&Self::dodgeProbability, &Self::attackProbability, &Self::skillProbability,
              &Self::attackByDefault, &Self::skillMinSPRatio, &Self::skillMinSPRatioRange>()
      .InertFields<&Self::dodgeDistance>();
}

void SkillTriggerAI::StrategyByLevel::Describe(engine::TypeBuilder<StrategyByLevel>& type) {
  type.Fields<&StrategyByLevel::strategyLevel, &StrategyByLevel::args>();
}

void SkillTriggerAI::Describe(engine::TypeBuilder<SkillTriggerAI>& type) {
  type.Base<PlayerBaseTrigger>().Fields<&SkillTriggerAI::strategies>();
}

// ---- Choice of an action

void SkillTriggerAI::Init(AIBehaviors& fsm) {
  PlayerBaseTrigger::Init(fsm);
  // Cleared before the early returns below: an empty strategy makes Evaluate return false until
  // the next entry that gets through.
  nextStrategy_.reset();
  nextAction_ = ActionType::None;
  const BaseState* const state = fsm.GetCurrentState();
  if (!player || !player->aiEnabled() || player->locked || !state) return;
  // The first SkillTrigger of the state is looked up once and kept for later entries.
  if (!sklTrigger_) {
    for (const auto& trigger : state->triggers) {
      if (!sklTrigger_) sklTrigger_ = engine::As<SkillTrigger>(trigger.Get());
    }
  }
  if (!sklTrigger_) {
    return engine::Log::Error("SkillTrigger is needed for SkillTriggerAI to work correctly in state: {0}",
                              state->name);
  }
  if (strategies.empty()) return;
  ChooseStrategy();
  ChooseAction();
}

// Picks the highest level that doesn't exceed the player's: of levels 0, 2 and 5, a player at 3
// gets 2. The search starts from the first entry and only moves to higher levels, so the first
// entry must have the lowest level; it also serves when no other fits.
void SkillTriggerAI::ChooseStrategy() {
  const StrategyByLevel* chosen = &strategies.front();
  for (const StrategyByLevel& strategy : strategies) {
    if (strategy.strategyLevel <= player->strategyLevel && strategy.strategyLevel > chosen->strategyLevel) {
      chosen = &strategy;
    }
  }
  nextStrategy_ = chosen->args;
}

bool SkillTriggerAI::Allows(Mask action) const {
  return HasAny(sklTrigger_->transitionMask, action);
}

void SkillTriggerAI::ChooseAction() {
  // A forbidden action gets probability 0, and its share isn't spread over the others. The sums
  // below form adjoining ranges: with 0.4 for attack, 0.4 for skill and 0.2 for dodge, a draw of
  // 0.5 is past 0.4 but below 0.8 and gives Skill. With attack forbidden, the same draw gives
  // Dodge, as 0.4 + 0.2 is above 0.5.
  const float attack = Allows(Mask::Attack) ? nextStrategy_->attackProbability : 0;
  const float skill = Allows(Mask::Skill) ? nextStrategy_->skillProbability : 0;
  const float dodge = Allows(Mask::Dodge) ? nextStrategy_->dodgeProbability : 0;
  const float drawn = MathHelper::RandomRatio(1);
  nextAction_ = attack > drawn                   ? ActionType::Attack
                : attack + skill > drawn         ? ActionType::Skill
                : attack + skill + dodge > drawn ? ActionType::Dodge
                                                 : ActionType::None;
  const LFloat range(nextStrategy_->skillMinSPRatioRange);
  const LFloat offset = UtilEx::RandomRange(-range, range);
  // The threshold varies by entry: a ratio of 0.5 with an offset of 0.05 and a maximum of 200 SP
  // requires about 110 SP.
  requiredSP_ =
      (LFloat(nextStrategy_->skillMinSPRatio) + offset).ToFloat() * static_cast<float>(player->maxSP());
}

// ---- Each tick

bool SkillTriggerAI::Evaluate(AIBehaviors& fsm) {
  if (!PlayerBaseTrigger::Evaluate(fsm) || !Battlefield::current->IsInBattleRoom() || !player->aiEnabled() ||
      !sklTrigger_ || !nextStrategy_ || nextAction_ == ActionType::None) {
    return false;
  }
  const int32_t frame = GetCurrentAnmFrame(fsm);
  const bool canAttack = CheckFrames(sklTrigger_->attackFrames, frame);
  if (nextAction_ == ActionType::Skill && TrySkill(frame)) return true;
  if (nextAction_ == ActionType::Attack && canAttack && TryAttack()) return true;
  // The fallback for a drawn action that can't be done in this tick. TryAttack overwrites what a
  // failed TrySkill left in `changeToSkill_`.
  return nextStrategy_->attackByDefault && Allows(Mask::Attack) && canAttack && TryAttack();
}

// No windows at all means that the action is open at any frame.
bool SkillTriggerAI::CheckFrames(const SkillTrigger::Frames& frames, int32_t frame) {
  return frames.empty() || std::ranges::any_of(frames, [=](const SkillTrigger::FrameScope& scope) {
           // Bots don't track seconds: a window in seconds counts as open if it begins at 0, else as closed.
           if (scope.useTime) return scope.minTime <= 0;
           // Both limits are inclusive, and a `maxFrame` of 0 or less means no end: 10 to 0 is
           // open from frame 10 on.
           return frame >= scope.minFrame && (scope.maxFrame <= 0 || frame <= scope.maxFrame);
         });
}

const SkillAIData::DistanceInfo* SkillTriggerAI::GetDistance(const SkillAIData* data) const {
  // The empty list must be ruled out first, as std::clamp needs an upper limit that isn't below 0.
  // With three entries, level 7 uses the last one and level -1 the first.
  if (!data || data->distanceByStrategyLevels.empty()) return nullptr;
  const auto last = static_cast<int32_t>(data->distanceByStrategyLevels.size()) - 1;
  return &data->distanceByStrategyLevels[static_cast<size_t>(std::clamp(player->strategyLevel, 0, last))];
}

// The closest opponent within `radius`, or the locked one.
const FightableCharacter* SkillTriggerAI::FindOpponent(float radius) {
  opponents_.clear();
  FactionManager::Instance->GetLOpponents(player.Get(), opponents_, false);
  return UtilEx::FindCharacter(opponents_, player->SimulatedPosition(), radius, CharacterFindMode::Closest);
}

bool SkillTriggerAI::TryAttack() {
  const SkillInitiativeData& attack = sklTrigger_->attackSkillData;
  const auto* const distance =
      GetDistance(SkillDataManager::GetSkillAIData(attack.stateName, player->playerData));
  // Just the maximum distance counts here; the minimum is tested for skills alone.
  if (!distance || !FindOpponent(distance->max)) return false;
  changeToSkill_ = attack;
  return true;
}

bool SkillTriggerAI::TrySkill(int32_t frame) {
  const bool hasSP = requiredSP_ <= static_cast<float>(player->curSP()) ||
                     player->ContainsStatus(CharacterStatusMask::IgnoreSPConsumption);
  if (!hasSP || !CheckFrames(sklTrigger_->skillFrames, frame)) return false;
  // Slots are tried in order, and the first one that can be cast wins.
  for (int32_t slot = 0; slot < SkillDataManager::SKILL_EQUIP_SLOT_COUNT; ++slot) {
    if (TryUpdateChangeToSkill(slot)) return true;
  }
  return false;
}

bool SkillTriggerAI::TryUpdateChangeToSkill(int32_t slot) {
  if (!SkillDataManager::GetEquippedSkillData(slot, player->playerData, changeToSkill_, false)) return false;
  // The transformation comes before the look-up by `skillID` and the castable test, so that both
  // judge the skill that would really be cast.
  sklTrigger_->TransfromSkill(changeToSkill_);
  const SkillAIData* const data = SkillDataManager::GetSkillAIData(changeToSkill_.skillID);
  if (!data || !sklTrigger_->IsSkillCastable(changeToSkill_)) return false;
  const FightableCharacter* const opponent = FindOpponent(std::numeric_limits<float>::max());
  // Without an opponent, a skill that needs no target skips the distance test and goes on to the
  // buff and HP conditions.
  if (!opponent && data->needTarget) return false;
  if (opponent) {
    const auto* const range = GetDistance(data);
    const float distance = (opponent->SimulatedPosition() - player->SimulatedPosition()).Length();
    if (!range || distance < range->min || distance > range->max) return false;
  }
  const auto has = [this](const std::string& buff) { return player->ContainsStatusEffect(buff); };
  if (std::ranges::any_of(data->noBuffs, has)) return false;
  if (!data->checkHP) return true;
  // Keep the integer division: `part` is 0 below full HP, else 1. The limits in the tables rely on that.
  const int32_t part = player->maxHP() == 0 ? 0 : player->curHP() / player->maxHP();
  // With a limit of 0.5, 99 of 100 HP counts as 0 and passes, while 100 of 100 counts as 1 and
  // fails.
  return static_cast<float>(part) < data->hpLessThan;
}

bool SkillTriggerAI::ChangeToTransitionState(AIBehaviors& fsm) {
  return sklTrigger_ && sklTrigger_->ChangeToTransitionState(fsm, changeToSkill_);
}

}  // namespace battle

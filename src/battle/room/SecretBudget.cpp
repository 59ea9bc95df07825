/*
 * Registers a bot's uses once and starts it resting. The count reads as 0 until the timer ends
 * that rest, and each use takes one off and starts another rest.
 */
#include "battle/room/SecretBudget.h"

#include "core/TimeInfoManager.h"

namespace battle {

void SecretBudget::SetSecretData(const Player& bot) {
  // Later calls for a registered bot change nothing, so uses already spent stay spent.
  if (!bot.IsRobot() || budgets_->contains(bot.playerID())) return;
  (*budgets_)[bot.playerID()].count = bot.useCount;
  Rest(bot.playerID(), bot.secretCd);
}

int32_t SecretBudget::GetSecretUseCount(int32_t playerID) const {
  const auto found = budgets_->find(playerID);
  return found == budgets_->end() || found->second.resting ? 0 : found->second.count;
}

void SecretBudget::ReduceSecretUseCount(int32_t playerID, int32_t cooldown) {
  const auto found = budgets_->find(playerID);
  if (found == budgets_->end()) return;
  found->second.count = std::max(0, found->second.count - 1);
  Rest(playerID, cooldown);
}

void SecretBudget::Rest(int32_t playerID, int32_t seconds) {
  (*budgets_)[playerID].resting = true;
  core::TimeInfoManager::WithLTimeout(
      seconds, [budgets = budgets_, playerID] { (*budgets)[playerID].resting = false; });
}

}  // namespace battle

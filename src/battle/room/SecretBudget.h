// Counts how often each bot may still give itself the status effect `secretBuff`, and times the cooldown.
#pragma once

#include <map>
#include <memory>

#include "battle/fighters/Player.h"

namespace battle {

class SecretBudget {
 public:
  void SetSecretData(const Player& bot);
  int32_t GetSecretUseCount(int32_t playerID) const;
  void ReduceSecretUseCount(int32_t playerID, int32_t cooldown);

 private:
  struct Budget {
    int32_t count = 0;
    bool resting = false;
  };
  using Budgets = std::map<int32_t, Budget>;
  void Rest(int32_t playerID, int32_t seconds);

  // Shared with the cooldown timers, which may outlive the room.
  std::shared_ptr<Budgets> budgets_ = std::make_shared<Budgets>();
};

}  // namespace battle

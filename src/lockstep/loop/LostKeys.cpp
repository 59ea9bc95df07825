#include "lockstep/loop/LostKeys.h"

#include <algorithm>

#include "lockstep/loop/LockstepFrame.h"

namespace battle {

void LostKeys::Keep(const LockstepInput& input) {
  if (input.eventID == 0) LockstepFrame::UpdateInputs(kept_, input);
}

void LostKeys::OnSent(std::span<const LockstepInput> inputs) {
  for (const LockstepInput& input : inputs) {
    if (input.eventID == 0) LockstepFrame::UpdateInputs(underWay_, input);
  }
}

void LostKeys::OnSeen(std::span<const LockstepInput> inputs) {
  std::erase_if(underWay_,
                [&](const LockstepInput& entry) { return LockstepFrame::IsEquals(inputs, entry); });
}

void LostKeys::OnConnectionLost(std::vector<LockstepInput>& sent) {
  for (const LockstepInput& lost : std::exchange(underWay_, {})) {
    std::erase_if(sent, [&](const LockstepInput& entry) { return entry.IsEquals(lost); });
    const bool newer =
        std::ranges::any_of(kept_, [&](const LockstepInput& entry) { return entry.key == lost.key; });
    if (!newer) kept_.push_back(lost);
  }
}

void LostKeys::Forget(BattleKeyType key) {
  std::erase_if(kept_, [key](const LockstepInput& entry) { return entry.key == key; });
}

std::vector<LockstepInput> LostKeys::Take(std::span<const LockstepInput> sent) {
  std::erase_if(kept_, [&](const LockstepInput& entry) { return LockstepFrame::IsEquals(sent, entry); });
  return std::exchange(kept_, {});
}

void LostKeys::Clear() {
  kept_.clear();
  underWay_.clear();
}

}  // namespace battle

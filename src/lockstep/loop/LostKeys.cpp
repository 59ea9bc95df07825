#include "lockstep/loop/LostKeys.h"

#include <algorithm>
#include <iterator>

#include "lockstep/loop/LockstepFrame.h"

namespace battle {

void LostKeys::Keep(const LockstepInput& input) {
  if (input.eventID != 0) return;
  Forget(input.key);
  kept_.push_back(input);
}

void LostKeys::OnSent(std::span<const LockstepInput> inputs) {
  std::ranges::copy_if(inputs, std::back_inserter(underWay_),
                       [](const LockstepInput& input) { return input.eventID == 0; });
}

// Equal states of a key may be under way together, as after two quick taps. They return in their order.
void LostKeys::OnSeen(std::span<const LockstepInput> inputs) {
  for (const LockstepInput& input : inputs) {
    const auto isSame = [&](const LockstepInput& entry) { return entry.IsEquals(input); };
    std::erase_if(unconfirmed_, isSame);
    const auto found = std::ranges::find_if(underWay_, isSame);
    if (found == underWay_.end()) continue;
    const auto isOlder = [&](const LockstepInput& entry) { return entry.key == input.key; };
    underWay_.erase(std::remove_if(underWay_.begin(), found + 1, isOlder), found + 1);
  }
}

void LostKeys::OnConnectionLost(std::vector<LockstepInput>& sent, std::span<const LockstepInput> pending) {
  for (const LockstepInput& lost : std::exchange(underWay_, {})) {
    std::erase_if(sent, [&](const LockstepInput& entry) { return entry.IsEquals(lost); });
    const bool isOld = LockstepFrame::HasKey(kept_, lost.key) || LockstepFrame::HasKey(pending, lost.key);
    if (!isOld) LockstepFrame::UpdateInputs(unconfirmed_, lost);
  }
}

void LostKeys::Forget(BattleKeyType key) {
  for (auto* const list : {&kept_, &unconfirmed_}) {
    std::erase_if(*list, [key](const LockstepInput& entry) { return entry.key == key; });
  }
}

bool LostKeys::Has(BattleKeyType key) const {
  return LockstepFrame::HasKey(kept_, key) || LockstepFrame::HasKey(unconfirmed_, key) ||
         LockstepFrame::HasKey(underWay_, key);
}

std::vector<LockstepInput> LostKeys::Take(std::span<const LockstepInput> sent) {
  std::vector<LockstepInput> taken = std::exchange(kept_, {});
  const std::vector<LockstepInput> unconfirmed = std::exchange(unconfirmed_, {});
  taken.insert(taken.end(), unconfirmed.begin(), unconfirmed.end());
  std::erase_if(taken, [&](const LockstepInput& entry) { return LockstepFrame::IsEquals(sent, entry); });
  return taken;
}

void LostKeys::Clear() {
  kept_.clear();
  unconfirmed_.clear();
  underWay_.clear();
}

}  // namespace battle

/*
 * Tracks the local player's keys until a frame returns them, in two lists: states that were never
 * sent, and states sent but not yet returned. A lost connection only marks the sent ones, so a
 * late frame can still confirm them. `Take` merges both lists for sending, and a never-sent state
 * wins over a lost one of the same key.
 */
#include "lockstep/loop/LostKeys.h"

#include <algorithm>
#include <iterator>

namespace battle {

void LostKeys::Keep(const LockstepInput& input) {
  if (input.eventID != 0) return;
  Forget(input.key);
  kept_.push_back(input);
}

void LostKeys::OnSent(std::span<const LockstepInput> inputs) {
  for (const LockstepInput& input : inputs) {
    if (input.eventID == 0) underWay_.push_back({input});
  }
}

// Equal states of a key may be under way together, as after two quick taps. They return in their order, also
// those that were sent over a lost connection.
bool LostKeys::OnSeen(std::span<const LockstepInput> inputs) {
  bool wereAwaited = true;
  for (const LockstepInput& input : inputs) {
    const auto found =
        std::ranges::find_if(underWay_, [&](const Sent& entry) { return entry.input.IsEquals(input); });
    if (found == underWay_.end()) {
      // Events are never tracked, so only an unknown key makes the result false.
      wereAwaited = wereAwaited && input.eventID != 0;
      continue;
    }
    // A returned state also settles the older ones of its key: with down, up, down under way, a
    // returned up leaves only the last down. Other keys in between stay.
    const auto isOlder = [&](const Sent& entry) { return entry.input.key == input.key; };
    underWay_.erase(std::remove_if(underWay_.begin(), found + 1, isOlder), found + 1);
  }
  return wereAwaited;
}

void LostKeys::OnConnectionLost(std::vector<LockstepInput>& sent) {
  for (Sent& lost : underWay_) {
    lost.isLost = true;
    // Otherwise `Take` would drop the key as already sent.
    std::erase_if(sent, [&](const LockstepInput& entry) { return entry.IsEquals(lost.input); });
  }
}

void LostKeys::Forget(BattleKeyType key) {
  std::erase_if(kept_, [key](const LockstepInput& entry) { return entry.key == key; });
}

bool LostKeys::IsUnderWay(BattleKeyType key) const {
  return std::ranges::any_of(underWay_, [key](const Sent& entry) { return entry.input.key == key; });
}

std::vector<LockstepInput> LostKeys::Take(std::span<const LockstepInput> sent,
                                          std::span<const LockstepInput> pending) {
  std::vector<LockstepInput> lost;
  for (const Sent& entry : underWay_) {
    if (entry.isLost) LockstepFrame::UpdateInputs(lost, entry.input);
  }
  // Must precede the loop below, so that `IsUnderWay` finds only keys that aren't marked as lost.
  std::erase_if(underWay_, [](const Sent& entry) { return entry.isLost; });
  std::vector<LockstepInput> taken = TakeKept();
  for (const LockstepInput& input : lost) {
    const bool isOld = LockstepFrame::HasKey(taken, input.key) || LockstepFrame::HasKey(pending, input.key) ||
                       IsUnderWay(input.key);
    if (!isOld) taken.push_back(input);
  }
  std::erase_if(taken, [&](const LockstepInput& entry) { return LockstepFrame::IsEquals(sent, entry); });
  return taken;
}

void LostKeys::Clear() {
  kept_.clear();
  underWay_.clear();
}

}  // namespace battle

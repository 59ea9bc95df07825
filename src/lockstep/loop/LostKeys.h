// The keys of the local player that the server may never have heard of, each in its newest state. Without
// them a stick released while the network was away would go on running the character.
#pragma once

#include <span>
#include <vector>

#include "lockstep/loop/LockstepInput.h"

namespace battle {

class LostKeys {
 public:
  // Could not go out. Events are not kept.
  void Keep(const LockstepInput& input);
  // Went out, and may get lost until a frame brings it back.
  void OnSent(std::span<const LockstepInput> inputs);
  void OnSeen(std::span<const LockstepInput> inputs);
  // What has not come back by now never will. It is no longer among those `sent`.
  void OnConnectionLost(std::vector<LockstepInput>& sent);
  // The key has a newer state.
  void Forget(BattleKeyType key);
  // What has to go out now; a key that is back in the state `sent` last is no news.
  std::vector<LockstepInput> Take(std::span<const LockstepInput> sent);
  void Clear();

 private:
  std::vector<LockstepInput> kept_;
  std::vector<LockstepInput> underWay_;
};

}  // namespace battle

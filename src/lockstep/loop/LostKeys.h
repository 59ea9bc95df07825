// The local player's keys that the server may not have received, each with its newest state. Without them the
// character would keep running when the stick is released during a network failure.
#pragma once

#include <span>
#include <vector>

#include "lockstep/loop/LockstepInput.h"

namespace battle {

class LostKeys {
 public:
  // Keeps a key that could not be sent. Ignores events.
  void Keep(const LockstepInput& input);
  // Keeps sent keys until a frame returns them, as they may get lost.
  void OnSent(std::span<const LockstepInput> inputs);
  void OnSeen(std::span<const LockstepInput> inputs);
  // Removes the unconfirmed keys from `sent`, and marks them for sending again, unless `pending` holds a
  // newer state. Frames that are received later may still confirm them: the server may have got them.
  void OnConnectionLost(std::vector<LockstepInput>& sent, std::span<const LockstepInput> pending);
  // Call when a newer state of the key is sent.
  void Forget(BattleKeyType key);
  // Whether the key waits to be sent again, or was sent and not confirmed yet.
  bool Has(BattleKeyType key) const;
  // Removes and returns the keys to send now, without those whose state equals that in `sent`.
  std::vector<LockstepInput> Take(std::span<const LockstepInput> sent);
  void Clear();

 private:
  std::vector<LockstepInput> kept_;         // never sent
  std::vector<LockstepInput> underWay_;     // sent over the present connection
  std::vector<LockstepInput> unconfirmed_;  // sent over a lost connection
};

}  // namespace battle

// The local player's keys that the server may not have received, each with its newest state. Without them the
// character would keep running when the stick is released during a network failure.
#pragma once

#include <span>
#include <utility>
#include <vector>

#include "lockstep/loop/LockstepFrame.h"

namespace battle {

class LostKeys {
 public:
  // Keeps a key that could not be sent. Ignores events.
  void Keep(const LockstepInput& input);
  // Keeps sent keys until a frame returns them, as they may get lost.
  void OnSent(std::span<const LockstepInput> inputs);
  // Call for the keys that a frame returns. Returns whether all of them were awaited.
  bool OnSeen(std::span<const LockstepInput> inputs);
  // Removes the unconfirmed keys from `sent`, and marks them for sending again. Frames that are received
  // later may still confirm them: the server may have got them.
  void OnConnectionLost(std::vector<LockstepInput>& sent);
  // Drops the kept state of a key. Call when a newer one is about to be sent.
  void Forget(BattleKeyType key);
  // Whether the key was kept and waits to be sent.
  bool IsKept(BattleKeyType key) const { return LockstepFrame::HasKey(kept_, key); }
  // Whether the key waits to be sent again, or was sent and not confirmed yet.
  bool Has(BattleKeyType key) const { return IsKept(key) || IsUnderWay(key); }
  // Removes and returns the keys that were never sent.
  std::vector<LockstepInput> TakeKept() { return std::exchange(kept_, {}); }
  // Removes and returns the keys to send now, each in its newest state, without those whose state equals that
  // in `sent` or of which `pending` holds a newer one.
  std::vector<LockstepInput> Take(std::span<const LockstepInput> sent,
                                  std::span<const LockstepInput> pending);
  void Clear();

 private:
  struct Sent {
    LockstepInput input;
    bool isLost = false;  // sent over a connection that is lost
  };
  bool IsUnderWay(BattleKeyType key) const;

  std::vector<LockstepInput> kept_;  // never sent
  std::vector<Sent> underWay_;       // not confirmed, oldest first
};

}  // namespace battle

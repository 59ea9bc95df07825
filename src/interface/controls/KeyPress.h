// Sends the presses and releases of one battle key.
#pragma once

#include <deque>

#include "battle/fighters/Player.h"

namespace interface {

// If press and release reached the simulation in the same frame, a short tap would do nothing. So each change
// waits until the one before has arrived, for half a second at most.
class KeyPress {
 public:
  explicit KeyPress(battle::BattleKeyType key) : key_(key) {}

  // The player who gets the key.
  engine::Ref<battle::Player> player;

  void Press();
  // Sends the release even without a press before.
  void Release(const battle::LVector3& dir = {}, battle::LFloat storage = {});
  // Drops waiting changes and releases the key if it is down. For presses that no finger ends.
  void Cancel();
  // Whether a finger holds the key.
  bool IsHeld() const { return held_; }
  // Whether the key is held and its press has been sent.
  bool IsSent() const { return held_ && waiting_.empty(); }
  // Call it in every frame.
  void Update();

 private:
  struct Change {
    battle::BattleKeyState state;
    battle::LVector3 dir;
    battle::LFloat storage;
  };
  void Add(const Change& change);
  void Send(const Change& change);
  bool HasArrived() const;

  const battle::BattleKeyType key_;
  bool held_ = false;
  std::deque<Change> waiting_;
  battle::BattleKeyState sent_ = battle::BattleKeyState::KeyNone;
  double arrivesBy_ = 0;
};

}  // namespace interface

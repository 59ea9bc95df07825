// A key of the battle under a finger.
#pragma once

#include <deque>

#include "battle/fighters/Player.h"

namespace interface {

// In one frame of the simulation a release would undo its press, and a short tap would do nothing. So each of
// them waits until the one before has arrived, for half a second at most.
class KeyPress {
 public:
  explicit KeyPress(battle::BattleKeyType key) : key_(key) {}

  // Whose key it is.
  engine::Ref<battle::Player> player;

  void Press();
  // Without a press it is sent all the same.
  void Release(const battle::LVector3& dir = {}, battle::LFloat storage = {});
  // Ends a press, if there is one, that no finger will end.
  void Cancel();
  // By a finger.
  bool IsHeld() const { return held_; }
  // Held, and on its way into the simulation.
  bool IsSent() const { return held_ && waiting_.empty(); }
  // Every frame.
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

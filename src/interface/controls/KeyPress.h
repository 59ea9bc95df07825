// A key of the battle under a finger.
#pragma once

#include "battle/fighters/Player.h"

// In one frame of the simulation a release would undo its press, and a short tap would do nothing. So the
// release waits until the press has arrived, for half a second at most.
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
  bool IsHeld() const { return phase_ == Phase::Held; }
  // Every frame.
  void Update();

 private:
  // Of the press on its way into the simulation.
  enum class Phase { None, Held, Released };
  void Send(battle::BattleKeyState state, const battle::LVector3& dir, battle::LFloat storage);

  const battle::BattleKeyType key_;
  Phase phase_ = Phase::None;
  battle::LVector3 dir_;
  battle::LFloat storage_;
  double release_by_ = 0;
};

// Sends the presses and releases of one battle key.
#pragma once

#include <deque>
#include <optional>

#include "battle/fighters/Player.h"

namespace interface {

// Sends each press and release when the simulation has got the one before. On a server a tap holds the key
// for 0.1 s instead: a shorter one may miss the frames in which an attack takes the next tap, and during a
// longer one quick weapons strike twice.
class KeyPress {
 public:
  explicit KeyPress(battle::BattleKeyType key) : key_(key) {}

  // The player whose key is pressed.
  engine::Ref<battle::Player> player;

  void Press();
  // Sends a release, even if there was no press. `actsAlone`: the release attacks by itself, so the
  // simulation need not see the press before it.
  void Release(const battle::LVector3& dir = {}, battle::LFloat storage = {}, bool actsAlone = false);
  // Drops what isn't sent yet, and releases the key if it is pressed. Call it when the finger's release can't
  // be noticed, for example because the button was hidden.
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
  // Whether the next change may be sent.
  bool IsFree() const;

  const battle::BattleKeyType key_;
  bool held_ = false;
  std::deque<Change> waiting_;
  battle::BattleKeyState sent_ = battle::BattleKeyState::KeyNone;
  std::optional<double> leftAt_;  // when `sent_` left this device, in seconds of real time
};

}  // namespace interface

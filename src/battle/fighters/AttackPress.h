// Which weapon a press of the attack key is for. A press may come shortly before a change of weapons, and its
// release after it.
#pragma once

#include "lockstep/loop/LockstepInput.h"

namespace battle {

class AttackPress {
 public:
  // Call for each confirmed state of the attack key. Returns false if it belongs to a press that has ended.
  bool Apply(BattleKeyState state) {
    const bool isDown = state == BattleKeyState::KeyDown;
    // A tap may consist of its release alone: a newer state of a key replaces one that isn't sent yet.
    if (!isHeld_) answer_ = isDown ? Answer::Open : Answer::OpenOnRelease;
    isHeld_ = isDown;
    return answer_ != Answer::Ended;
  }
  // Call when an attack begins.
  void OnAttack() {
    if (answer_ != Answer::Ended) answer_ = Answer::Struck;
  }
  // Call when the weapon changes. Returns whether the press ends. Otherwise it is for the new weapon.
  bool OnChangeWeapon(bool isCharging) {
    const bool ends = answer_ == Answer::Struck || answer_ == Answer::Ended || (isCharging && isHeld_);
    answer_ = ends ? Answer::Ended : Answer::OpenOnRelease;
    return ends;
  }
  // Whether the weapon may attack upon the release, although it attacks when the key is pressed: it hasn't
  // seen the press.
  bool IsOpenOnRelease() const { return answer_ == Answer::OpenOnRelease; }

 private:
  enum class Answer { Open, OpenOnRelease, Struck, Ended };
  Answer answer_ = Answer::Open;
  bool isHeld_ = false;
};

}  // namespace battle

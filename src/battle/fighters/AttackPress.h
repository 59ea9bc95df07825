// Remembers what the present or last touch of the attack button has done. A touch does one thing: once it has
// begun an attack or opened something, its release begins nothing more.
#pragma once

#include "lockstep/loop/LockstepInput.h"

namespace battle {

class AttackPress {
 public:
  // Call for each confirmed state of the attack key. Returns false if the touch is over, so that the key must
  // not take that state.
  bool Apply(BattleKeyState state) {
    const bool isDown = state == BattleKeyState::KeyDown;
    // A tap may consist of its release alone: a newer state of a key replaces one that isn't sent yet. A
    // stick that is still held after a lock presses anew when it aims.
    if (!isHeld_ || (isDown && deed_ == Deed::Locked)) *this = {};
    isHeld_ = isDown;
    return deed_ != Deed::Over && deed_ != Deed::Locked;
  }
  // Call when an attack begins.
  void OnAttack() {
    if (deed_ == Deed::None) deed_ = Deed::Attack;
    hasCharged_ = false;
  }
  // Call when the player begins to charge a shot, which may follow a first attack of the same touch.
  void OnCharge() { hasCharged_ = true; }
  // Call when the player opens something instead of attacking.
  void OnOpen() { deed_ = Deed::Opening; }
  // Call when the player holds another weapon or has another body. Returns whether that ends the touch.
  // Otherwise the touch is for the new weapon.
  bool OnChangeWeapon() {
    if (deed_ == Deed::Locked) return true;
    if (deed_ != Deed::None || (hasCharged_ && isHeld_)) deed_ = Deed::Over;
    hasCharged_ = false;
    return deed_ == Deed::Over;
  }
  // Call when the player receives a weapon. As `OnChangeWeapon`, but a player who holds the button to attack
  // again and again goes on.
  bool OnNewWeapon() {
    constexpr int32_t kLongestTap = 10;  // ticks
    const bool goesOn = isHeld_ && deed_ == Deed::Attack && !hasCharged_ && heldTicks_ > kLongestTap;
    return !goesOn && OnChangeWeapon();
  }
  void OnTick() { ++heldTicks_; }
  // Call when the keys are cleared because the players are locked.
  void OnLock() {
    if (isHeld_) deed_ = Deed::Locked;
  }

  // Whether the held key may begin attacks. One attack may follow the other while it is held.
  bool AttacksWhileHeld() const { return deed_ != Deed::Opening; }
  // Whether the release may begin an attack.
  bool AttacksOnRelease() const { return deed_ == Deed::None; }
  // Whether the release may begin a shot that can be charged.
  bool ShootsOnRelease() const { return AttacksOnRelease() || hasCharged_; }

 private:
  enum class Deed { None, Attack, Opening, Over, Locked };
  Deed deed_ = Deed::None;
  bool isHeld_ = false;
  bool hasCharged_ = false;
  int32_t heldTicks_ = 0;  // ticks since the touch began
};

}  // namespace battle

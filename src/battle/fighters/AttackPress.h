// Remembers what the present or last touch of the attack button has done. A touch does one thing: once it has
// begun an attack or opened something, its release begins nothing more.
#pragma once

#include "lockstep/loop/LockstepInput.h"

namespace battle {

class AttackPress {
 public:
  // Call for each confirmed state of the attack key. Returns false if the key must not take that state.
  bool Apply(BattleKeyState state) {
    const bool isDown = state == BattleKeyState::KeyDown;
    // A tap may consist of its release alone: a newer state of a key replaces one that isn't sent yet.
    if (!isHeld_) *this = {};
    isHeld_ = isDown;
    if (!isLocked_) return deed_ != Deed::Over;
    if (isDown) {
      aimsOn_ = true;
      return GoOn();
    }
    isLocked_ = !aimsOn_ || !hasCharged_;
    return !isLocked_;
  }
  // Whether the touch aims on after a lock, but may not attack yet.
  bool IsWaiting() const { return isLocked_ && isHeld_ && aimsOn_; }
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
    if (!isLocked_ && (deed_ != Deed::None || (hasCharged_ && isHeld_))) deed_ = Deed::Over;
    hasCharged_ = false;
    return isLocked_ || deed_ == Deed::Over;
  }
  // Call when the player receives a weapon. As `OnChangeWeapon`, but a player who holds the button to attack
  // again and again goes on.
  bool OnNewWeapon() {
    constexpr int32_t kLongestTap = 10;  // ticks
    const bool goesOn = isHeld_ && deed_ == Deed::Attack && !hasCharged_ && heldTicks_ > kLongestTap;
    return !goesOn && OnChangeWeapon();
  }
  // Call in each tick. Returns whether a waiting touch attacks on, so that the key is pressed again.
  bool OnTick() {
    ++heldTicks_;
    return IsWaiting() && GoOn();
  }
  // Call when the keys are cleared because the players are locked. A touch that is held on afterwards, as its
  // stick shows by aiming, begins anew.
  void OnLock() {
    // Ticks until the release of a tap before the lock has arrived over a slow link (200 ms each way).
    constexpr int32_t kLongestWay = 12;
    isLocked_ = isHeld_;
    goesOnAt_ = heldTicks_ + kLongestWay;
  }

  // Whether the held key may begin attacks. One attack may follow the other while it is held.
  bool AttacksWhileHeld() const { return deed_ != Deed::Opening; }
  // Whether the release may begin an attack.
  bool AttacksOnRelease() const { return deed_ == Deed::None; }
  // Whether the release may begin a shot that can be charged.
  bool ShootsOnRelease() const { return AttacksOnRelease() || hasCharged_; }

 private:
  enum class Deed { None, Attack, Opening, Over };

  // Begins the touch anew after a lock, unless its present press may be that of a tap before the lock, which
  // has had its effect.
  bool GoOn() {
    if (deed_ != Deed::None && heldTicks_ <= goesOnAt_) return false;
    deed_ = Deed::None;
    isLocked_ = aimsOn_ = hasCharged_ = false;
    return true;
  }

  Deed deed_ = Deed::None;
  bool isHeld_ = false;
  bool hasCharged_ = false;
  bool isLocked_ = false;  // the keys were cleared during this touch
  bool aimsOn_ = false;    // the stick has sent another press since then
  int32_t heldTicks_ = 0;  // ticks since the touch began
  int32_t goesOnAt_ = 0;   // the value of `heldTicks_` after which a locked touch may attack on
};

}  // namespace battle

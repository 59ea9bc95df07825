// The sticks and buttons of this device's player, as the battle tells them things.
#pragma once

#include "math/LFloat.h"

namespace battle {

class Player;

class LocalControls {
 public:
  // Null where nobody plays.
  static inline LocalControls* current = nullptr;

  virtual ~LocalControls() = default;
  virtual void Lock(bool locked) = 0;
  // Ends what the fingers do.
  virtual void Stop() = 0;
  virtual void OnSelfPlayerInitialize(Player& player, bool isInTutorial) = 0;
  virtual void OnSelfPlayerCastSkill(int32_t skillID) = 0;
  // Its charge so far, from 0 to 1.
  virtual Lockstep::Math::LFloat AttackStorageValue() const = 0;
  virtual void ShowStorageTip() = 0;
  // It may turn its charged attack from now on.
  virtual void AllowStorageRotate() = 0;
  // An attack found no ammunition.
  virtual void AmmoShark() = 0;
  // What the player holds is another now, nothing, or the scroll of a mount; then the mount was called.
  virtual void OnChangeWeapon() = 0;
  virtual void OnClearWeapon() = 0;
  virtual void BuyMount() = 0;
  virtual void CallMount() = 0;
  // The button that changes between two.
  virtual void SetChangeWeaponEnable(bool enabled) = 0;
};

}  // namespace battle

// How the battle notifies the sticks and buttons of this device's player.
#pragma once

#include <memory>

namespace battle {

class Player;

class LocalControls {
 public:
  // Null in programs without controls.
  static inline LocalControls* current = nullptr;

  // Locks the controls until the returned handle is released, even controls that are created in the meantime.
  static std::shared_ptr<void> Hold();
  static bool AreHeld();

  virtual ~LocalControls() = default;
  // Locks or unlocks the controls for scripts. This lock is independent of `Hold`.
  virtual void Lock(bool locked) = 0;
  // Cancels all current touches.
  virtual void Stop() = 0;
  virtual void OnSelfPlayerInitialize(Player& player, bool isInTutorial) = 0;
  virtual void OnSelfPlayerCastSkill(int32_t skillID) = 0;
  virtual void ShowStorageTip() = 0;
  // Lets the player turn a charged attack from now on.
  virtual void AllowStorageRotate() = 0;
  // Called when an attack finds no ammunition.
  virtual void AmmoShark() = 0;
  // Called when the player changes weapons, holds nothing any more, gets the scroll of a mount, or calls the
  // mount.
  virtual void OnChangeWeapon() = 0;
  virtual void OnClearWeapon() = 0;
  virtual void BuyMount() = 0;
  virtual void CallMount() = 0;
  // Enables the button that changes between two weapons.
  virtual void SetChangeWeaponEnable(bool enabled) = 0;
};

}  // namespace battle

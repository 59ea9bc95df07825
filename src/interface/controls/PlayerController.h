// Connects the sticks of the interface with this device's player.
#pragma once

#include "battle/fighters/Player.h"
#include "battle/fighters/ports/LocalControls.h"
#include "interface/controls/UIJoystickAttack.h"
#include "interface/controls/UIJoystickMove.h"
#include "interface/controls/UIJoystickSkill.h"
#include "interface/controls/UIRotator.h"

namespace interface {

class PlayerController final : public engine::Component, public battle::LocalControls {
 public:
  static void Describe(engine::TypeBuilder<PlayerController>& type);

  static inline engine::Ref<PlayerController> Instance;
  // Set by the sticks themselves, perhaps before the controller exists.
  static inline engine::Ref<UIJoystickSkill> curSkillJoystick;
  static inline engine::Ref<UIJoystickMove> curMoveJoystick;
  static inline engine::Ref<UIJoystickAttack> curAttackJoystick;

  static bool IsLocked() { return AreHeld() || (Instance && Instance->locked_); }
  // Applies the mode from the game settings.
  void SetJoystickMode();

  // Called by the battle, inside its ticks.
  void Lock(bool lock) override;
  void Stop() override;
  void OnSelfPlayerInitialize(battle::Player& player, bool isInTutorial) override;
  void OnSelfPlayerCastSkill(int32_t skillID) override;
  battle::LFloat AttackStorageValue() const override;
  void ShowStorageTip() override;
  void AllowStorageRotate() override;
  void AmmoShark() override;
  void OnChangeWeapon() override;
  void OnClearWeapon() override;
  void BuyMount() override;
  void CallMount() override;
  void SetChangeWeaponEnable(bool enabled) override;

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void OnLoadingCompleted();
  void OnBattleStart();
  void OnStageOver();
  void OnPlayerRelive(int32_t playerID);
  void OnPlayerDead(battle::FightableCharacter* attacker, battle::FightableCharacter& victim);

  engine::Ref<UIRotator> rotator_;    // turns the camera
  bool locked_ = false;               // set by scripts
  std::shared_ptr<void> touchesOff_;  // holds off touches while a battle loads; null otherwise
};

}  // namespace interface

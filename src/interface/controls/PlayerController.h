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
  // The sticks set these themselves, perhaps before the controller exists.
  static inline engine::Ref<UIJoystickSkill> curSkillJoystick;
  static inline engine::Ref<UIJoystickMove> curMoveJoystick;
  static inline engine::Ref<UIJoystickAttack> curAttackJoystick;

  static bool IsLocked() { return AreHeld() || (Instance && Instance->locked_); }
  // Gives the sticks the mode that the player has chosen in the game settings.
  void SetJoystickMode();

  // The battle calls these functions inside its ticks.
  void Lock(bool lock) override;
  void Stop() override;
  void OnSelfPlayerInitialize(battle::Player& player, bool isInTutorial) override;
  void OnSelfPlayerCastSkill(int32_t skillID) override;
  void ShowStorageTip() override;
  void AllowStorageRotate() override;
  void AmmoShark() override;
  void OnChangeWeapon() override;
  void OnClearWeapon() override;
  void BuyMount() override;
  void CallMount() override;
  void SetChangeWeaponEnable(bool enabled) override;

  void OnCreated() override;
  void OnLateFrame() override;
  void OnPaused(bool paused) override;
  void OnDestroyed() override;

 private:
  void ShowSticks(bool isDead);
  void OnLoadingCompleted();
  void OnBattleStart();
  void OnStageOver();
  void OnPlayerRelive(int32_t playerID);
  void OnPlayerDead(battle::FightableCharacter* attacker, battle::FightableCharacter& victim);

  engine::Ref<battle::Player> player_;  // whom the attack and skill sticks obey
  bool isInTutorial_ = false;           // whether scripts decide if the skill stick is shown
  bool isDead_ = false;                 // whether the sticks are hidden because of a death
  engine::Ref<UIRotator> rotator_;      // turns the camera
  bool locked_ = false;                 // whether the battle or a script has locked the sticks
  std::shared_ptr<void> touchesOff_;  // keeps touches off from the end of loading to the start of the battle
};

}  // namespace interface

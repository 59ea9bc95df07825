// The attack button, also a stick: a press attacks, a drag aims, and holding it charges some weapons.
#pragma once

#include "battle/data/SkillInitiativeData.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "interface/controls/KeyPress.h"
#include "interface/controls/UIJoystick.h"

namespace interface {

class UIJoystickAttack final : public UIJoystick {
 public:
  using LFloat = battle::LFloat;
  using LVector3 = battle::LVector3;
  static void Describe(engine::TypeBuilder<UIJoystickAttack>& type);

  std::string unarmedAtkSpriteName;  // the button shows this sprite while the player has no weapon
  LFloat storageDelay = LFloat::FromRaw(3500);
  engine::Ref<engine::SceneObject> storageTip;  // shown while the attack is being charged

  void ResetPlayerSkill(battle::Player* player);
  void OnCastSkill(int32_t skillID);
  void OnChangeWeapon();
  void OnClearWeapon();
  void BuyMount();
  void CallMount();
  void ShowStorageTip();
  // Ends the aim and the charge without attacking.
  void Cancel() override;

  bool AllowStorageRotate = false;  // whether the player may still turn while charging

  void OnFrame() override;

 protected:
  void Init() override;
  void OnPressed(bool pressed) override;
  // The finger must move by this fraction of the stick's radius before it aims, so that a tap doesn't aim by
  // accident. An attack without an aim goes to the nearest opponent.
  float GetTapRadius() const override { return 0.2f; }
  void OnMove(engine::Vector2 axis) override;
  void OnMoveEnd(engine::Vector2 axis) override;

 private:
  LVector3 GetCorrectAttackDir() const;
  bool CircleIndicator() const;
  // Data of the weapon's charged attack; null if the player can't charge now.
  const battle::SkillInitiativeData* GetStorageData() const;
  bool IsStoreageAttacking() const;
  // Whether a tap attacks although the weapon can be charged. The simulation attacks when the key is
  // released.
  bool ShootsOnRelease() const;
  void CheckStoreage();
  void ResetStorage();
  void HandleStoreage();
  void Charge(const battle::SkillInitiativeData& data);
  void TurnCharge();
  void UpdateCD();
  void UpdateAmmo();
  void ShowPicture();

  engine::Ref<battle::Player> ownerPlayer_;
  KeyPress key_{battle::BattleKeyType::Attack};
  engine::Ref<engine::ui::Sprite> ammoMask_, cdMask_, attackSprite_, storageSlider_;
  engine::Ref<engine::ui::Label> ammoText_, storageText_;
  engine::Ref<engine::SceneObject> callMountText_;
  std::string origAtkSpriteName_;

  LVector3 attackDir_, lastAttackDir_, lastStorageDir_;
  LFloat storageValue_;  // how far the attack is charged, from 0 to 1
  // For weapons that attack a point on the ground: the distance of that point, from 0 at the player to 1 for
  // the furthest. Other weapons always have 1.
  LFloat axisMagnitude_ = LFloat::one;
  LFloat storageDelayTimer_;  // seconds since the press
  LFloat storageTimer_;       // seconds that the attack has been charging
  bool allowStorage_ = false;
  bool singleStorage_ = false;    // the charge starts at once, not after `storageDelay`
  bool enterStoragePre_ = false;  // the start of this charge was sent to the simulation
  engine::Vector2 moveAxis_;
};

}  // namespace interface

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

  std::string unarmedAtkSpriteName;  // the button's sprite without a weapon
  LFloat storageDelay = LFloat::FromRaw(3500);
  engine::Ref<engine::SceneObject> storageTip;  // shown during a charge

  void ResetPlayerSkill(battle::Player* player);
  void OnCastSkill(int32_t skillID);
  void OnChangeWeapon();
  void OnClearWeapon();
  void BuyMount();
  void CallMount();
  void ShowStorageTip();
  // Ends aim and charge without an attack.
  void Cancel() override;

  const LVector3& AttackDir() const { return attackDir_; }
  // The charge, from 0 to 1.
  LFloat StorageValue() const { return storageValue_; }
  // Distance of an attack aimed at a point, from 0 to 1.
  LFloat AxisMagnitude() const { return axisMagnitude_; }
  bool AllowStorageRotate = false;  // whether the charged attack may still turn

  void OnFrame() override;

 protected:
  void Init() override;
  void OnPressed(bool pressed) override;
  // Keeps a tap from aiming by accident. Without an aim the attack goes to the nearest opponent.
  float GetTapRadius() const override { return 0.2f; }
  void OnMove(engine::Vector2 axis) override;
  void OnMoveEnd(engine::Vector2 axis) override;

 private:
  LVector3 GetCorrectAttackDir() const;
  bool CircleIndicator() const;
  // The weapon's charged attack; null if it can't charge now.
  const battle::SkillInitiativeData* GetStorageData() const;
  bool IsStoreageAttacking() const;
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
  LFloat storageValue_;
  LFloat axisMagnitude_ = LFloat::one;
  LFloat storageDelayTimer_;  // seconds since the press
  LFloat storageTimer_;       // seconds in the charging state
  bool allowStorage_ = false;
  bool singleStorage_ = false;    // the charge starts without a delay
  bool enterStoragePre_ = false;  // the start of this charge was sent to the simulation
  engine::Vector2 moveAxis_;
};

}  // namespace interface

// The attack button, which is a stick too: a press attacks, a drag aims, and with some weapons holding it
// charges.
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

  std::string unarmedAtkSpriteName;  // the button's picture without a weapon
  LFloat storageDelay = LFloat::FromRaw(3500);
  engine::Ref<engine::SceneObject> storageTip;  // shown while it charges

  void ResetPlayerSkill(battle::Player* player);
  void OnCastSkill(int32_t skillID);
  void OnChangeWeapon();
  void OnClearWeapon();
  void BuyMount();
  void CallMount();
  void ShowStorageTip();
  // From outside: nothing is aimed or charged any more.
  void Cancel() override;

  const LVector3& AttackDir() const { return attackDir_; }
  // The charge, from 0 to 1.
  LFloat StorageValue() const { return storageValue_; }
  // How far a release at a place aims.
  LFloat AxisMagnitude() const { return axisMagnitude_; }
  bool AllowStorageRotate = false;  // the charged attack may still turn

  void OnFrame() override;

 protected:
  void Init() override;
  void OnPressed(bool pressed) override;
  // Taps tremble, and what isn't aimed goes to the nearest opponent.
  float GetTapRadius() const override { return 0.2f; }
  void OnMove(engine::Vector2 axis) override;
  void OnMoveEnd(engine::Vector2 axis) override;

 private:
  LVector3 GetCorrectAttackDir() const;
  bool CircleIndicator() const;
  // The weapon's charged attack; null when it can't charge now.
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
  LFloat storageDelayTimer_;  // since the press
  LFloat storageTimer_;       // in the charging state
  bool allowStorage_ = false;
  bool singleStorage_ = false;    // charges without a delay
  bool enterStoragePre_ = false;  // the simulation was told of this charge
  engine::Vector2 moveAxis_;
};

}  // namespace interface

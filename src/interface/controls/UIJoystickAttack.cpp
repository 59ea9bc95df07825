/*
 * Turns touches on the attack button into key events and lockstep inputs, and shows the weapon's
 * ammo, cooldown and charge. A press clears the last aim and charge; drags then update
 * `moveAxis_`, from which `GetCorrectAttackDir` makes a fixed-point direction. Once the press has
 * been sent, `OnFrame` passes on changed aims or lets the charge grow. A release must first go
 * through `ResetStorage`, which settles the direction and magnitude that `key_` then sends.
 */
#include "interface/controls/UIJoystickAttack.h"

#include "battle/data/ChargeEvents.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Scroll.h"
#include "battle/fighters/Weapon.h"
#include "core/FixedPointFields.h"
#include "interface/controls/AttackRange.h"
#include "interface/controls/FindPart.h"
#include "interface/controls/PlayerController.h"
#include "interface/controls/StickDirection.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/states/SkillCD.h"
#include "math/LMathExtension.h"

namespace interface {

using battle::LockstepManager;
using battle::Player;
using battle::SkillInitiativeData;
using battle::StateKind;
using engine::SceneObject;
using Lockstep::Math::LMathExtension;

namespace {

// A null part is ignored, so callers can pass widgets that `FindPart` didn't find.
void ShowPart(const engine::Component* part, bool shown) {
  if (part) part->GetSceneObject().SetActive(shown);
}

// Goes by the state that the player is in, not by the finger: holding the button is no charge
// until the player has entered this state.
bool IsCharging(const Player& player) {
  return player.GetCurrentStateName() == "Storage";
}

StateKind StateOf(const Player& player) {
  return battle::KindOf(player.GetCurrentState());
}

}  // namespace

void UIJoystickAttack::Describe(engine::TypeBuilder<UIJoystickAttack>& type) {
  using Self = UIJoystickAttack;
  type.Base<UIJoystick>().Fields<&Self::unarmedAtkSpriteName, &Self::storageDelay, &Self::storageTip>();
}

void UIJoystickAttack::Init() {
  UIJoystick::Init();
  SceneObject* const own = &GetSceneObject();
  // Hide the parts that show a skill's cooldown: this button shows the weapon's cooldown instead.
  battle::SkillCD().Init(*own);
  PlayerController::curAttackJoystick = this;
  ammoMask_ = FindPart<engine::ui::Sprite>(own, "AmmoMask");
  ammoText_ = FindPart<engine::ui::Label>(ammoMask_ ? &ammoMask_->GetSceneObject() : nullptr, "Text");
  cdMask_ = FindPart<engine::ui::Sprite>(own, "CDMask");
  attackSprite_ = FindPart<engine::ui::Sprite>(own, "Thumb");
  storageSlider_ = FindPart<engine::ui::Sprite>(own, "StorageTip");
  storageText_ =
      FindPart<engine::ui::Label>(storageSlider_ ? &storageSlider_->GetSceneObject() : nullptr, "Text");
  callMountText_ = CommonExtern::FindChild(own, "CallMount");
  // Remember the sprite of the armed button before `ShowPicture` first replaces it with the
  // unarmed one.
  if (attackSprite_) origAtkSpriteName_ = attackSprite_->GetSpriteName();
  ShowPart(ammoMask_.Get(), false);
  if (callMountText_) callMountText_->SetActive(false);
  if (storageTip) storageTip->SetActive(false);
}

void UIJoystickAttack::ResetPlayerSkill(Player* player) {
  if (!player) return;
  ownerPlayer_ = key_.player = player;
  // Clear the button: it may still show the weapon of the last match.
  OnClearWeapon();
  OnChangeWeapon();
}

// ---- The aim

battle::LVector3 UIJoystickAttack::GetCorrectAttackDir() const {
  // Without an aim, the attack goes to the closest target within this distance, or straight ahead
  // if there is none. Callers must have checked `ownerPlayer_`.
  constexpr LFloat kSight(20);
  engine::Vector3 direction = StickDirection(moveAxis_);
  if (moveAxis_ == engine::Vector2()) {
    const engine::Transform& own = ownerPlayer_->GetTransform();
    const auto* const target = battle::FactionManager::Instance->FindLTarget(
        ownerPlayer_.Get(), {}, kSight, battle::CharacterFindMode::Closest);
    direction =
        target ? (target->GetTransform().GetPosition() - own.GetPosition()).Normalized() : own.GetForward();
  }
  // Normalize again after the conversion, because rounding to fixed point can change the length
  // slightly.
  return LMathExtension::ToLVector3(direction).normalized();
}

bool UIJoystickAttack::CircleIndicator() const {
  const auto* const aimed =
      ownerPlayer_ && ownerPlayer_->weapon ? ownerPlayer_->weapon->GetIndicatorAttackData() : nullptr;
  return aimed && aimed->attackRangeType == battle::AttackRangeType::Circle;
}

void UIJoystickAttack::OnMove(engine::Vector2 axis) {
  if (PlayerController::IsLocked() || !ownerPlayer_) return;
  // Keep the axis even if the code below returns early: during a charge, `Charge` and `TurnCharge`
  // read it through `GetCorrectAttackDir`.
  moveAxis_ = axis;
  if (!key_.IsHeld() || IsCharging(*ownerPlayer_)) return;
  attackDir_ = GetCorrectAttackDir();
  if (!ownerPlayer_->isMount && ownerPlayer_->weapon && ownerPlayer_->weapon->HasAmmo()) {
    AttackRange(*ownerPlayer_).LookTo(attackDir_, axis);
  } else {
    AttackRange(*ownerPlayer_).Hide();
  }
}

void UIJoystickAttack::OnMoveEnd(engine::Vector2 axis) {
  if (PlayerController::IsLocked() || !ownerPlayer_) return;
  // `axis` is the last deflection before zero, so a finger that slides back to the middle keeps
  // its last aim.
  moveAxis_ = axis;
  attackDir_ = GetCorrectAttackDir();
  AttackRange(*ownerPlayer_).Hide();
}

// ---- The press

const SkillInitiativeData* UIJoystickAttack::GetStorageData() const {
  if (!ownerPlayer_ || ownerPlayer_->isMount || !ownerPlayer_->weapon || !ownerPlayer_->weapon->IsCastable())
    return nullptr;
  return ownerPlayer_->weapon->GetStorageAttackData();
}

bool UIJoystickAttack::IsStoreageAttacking() const {
  const SkillInitiativeData* const data = GetStorageData();
  // `data` is null without a player, so it must be tested before `StateOf`, which needs one.
  return data && data->CanCharge() && StateOf(*ownerPlayer_) == StateKind::Attack;
}

// A lock refuses new presses but lets a release pass, so that a key pressed before the lock is let
// go.
void UIJoystickAttack::OnPressed(bool pressed) {
  if (!ownerPlayer_ || (pressed && PlayerController::IsLocked())) return;
  const bool wasSent = key_.IsHeld();
  // Measure the aim from the point where the finger went down, so that only a drag aims.
  if (pressed) mode = CircleIndicator() ? Mode::Follow : Mode::Pinned;
  UIJoystick::OnPressed(pressed);
  if (pressed) {
    // Ignore the press while a charged attack runs.
    if (IsStoreageAttacking()) return;
    CheckStoreage();
    key_.Press();
  } else if (wasSent) {
    // Must come before `Release`: it settles `attackDir_` and `axisMagnitude_`, and leaves
    // `storageValue_` as it is. With a circular target area, a direction of (1, 0, 0) and a
    // deflection of 0.5 send (0.5, 0, 0).
    ResetStorage();
    key_.Release(attackDir_ * axisMagnitude_, storageValue_, ShootsOnRelease());
  } else {
    // This press was ignored. Forget its aim, or the next charged attack would use it.
    moveAxis_ = {};
  }
}

// Whether a tap shoots when it is released. If the weapon's first attack doesn't charge, it begins with the
// press.
bool UIJoystickAttack::ShootsOnRelease() const {
  // A rider counts as unarmed. A weapon with a single attack gives false too, even if that attack
  // charges.
  const battle::Weapon* const weapon = ownerPlayer_->isMount ? nullptr : ownerPlayer_->weapon.Get();
  return weapon && weapon->GetStorageAttackData() && weapon->weaponData &&
         weapon->weaponData->attackIDs.size() > 1 &&
         weapon->weaponSkills.front()->storagePowerType != battle::StoragePowerType::None;
}

// Clears what `ResetStorage` had to keep for the last release. A charge is allowed only if the
// player is idle or running; otherwise `allowStorage_` stays false, as `ResetStorage` left it.
void UIJoystickAttack::CheckStoreage() {
  attackDir_ = {};
  storageValue_ = {};
  axisMagnitude_ = LFloat::one;
  const SkillInitiativeData* const data = GetStorageData();
  const StateKind state = StateOf(*ownerPlayer_);
  if (data && (state == StateKind::Run || state == StateKind::Idle)) {
    allowStorage_ = data->CanCharge();
    const battle::WeaponData* const weapon = ownerPlayer_->weapon->weaponData;
    if (allowStorage_) singleStorage_ = weapon && weapon->attackIDs.size() == 1;
  }
}

void UIJoystickAttack::ResetStorage() {
  if (ownerPlayer_) {
    AttackRange(*ownerPlayer_).Hide();
    // During a charge `OnMove` doesn't update `attackDir_`, so take the final aim here, before
    // `moveAxis_` is cleared below. Without a charge, the direction of the last drag stays, or
    // zero after a tap.
    if (storageValue_ > LFloat::zero) attackDir_ = GetCorrectAttackDir();
  }
  allowStorage_ = enterStoragePre_ = AllowStorageRotate = false;
  storageTimer_ = storageDelayTimer_ = {};
  if (storageSlider_) storageSlider_->SetFillAmount(0);
  if (storageText_) storageText_->SetText("");
  axisMagnitude_ = CircleIndicator() ? LFloat(moveAxis_.Length()) : LFloat::one;
  moveAxis_ = {};
  lastStorageDir_ = {};
  if (storageTip) storageTip->SetActive(false);
}

void UIJoystickAttack::Cancel() {
  Stop();
  // Clear the charge before `ResetStorage`, which would otherwise work out an aim for an attack
  // that is given up.
  storageValue_ = {};
  ResetStorage();
  key_.Cancel();
}

// ---- Every frame

void UIJoystickAttack::OnFrame() {
  if (!isValid()) return;
  // Update the key first: `HandleStoreage` asks whether the press has been sent.
  key_.Update();
  UpdateCD();
  UpdateAmmo();
  if (ownerPlayer_) HandleStoreage();
  ShowPicture();
}

void UIJoystickAttack::HandleStoreage() {
  if (allowStorage_) {
    storageDelayTimer_ += LFloat(engine::Service<engine::World>().GetTime().delta);
    // Wait until the press is sent to the simulation. Before that, the simulation still has the release of
    // the last attack and refuses the charge.
    if (key_.IsSent() && (storageDelayTimer_ >= storageDelay || singleStorage_)) {
      const SkillInitiativeData* const data =
          ownerPlayer_->weapon ? ownerPlayer_->weapon->GetStorageAttackData() : nullptr;
      // The player can die or lose the weapon while the finger is still down. The charge is then
      // dropped.
      if (ownerPlayer_->isDead || !data) {
        ResetStorage();
      } else {
        Charge(*data);
      }
    }
  } else if (key_.IsSent() && attackDir_ != lastAttackDir_) {
    // Send the key again only when the direction has changed, so that a still finger adds no
    // input. This branch can also run after a full charge, when `Charge` has cleared
    // `allowStorage_`.
    lastAttackDir_ = attackDir_;
    ownerPlayer_->GetInputManager().OnBattleKey(battle::BattleKeyType::Attack,
                                                battle::BattleKeyState::KeyDown, attackDir_, {});
  }
  if (AllowStorageRotate && IsCharging(*ownerPlayer_)) TurnCharge();
}

void UIJoystickAttack::Charge(const SkillInitiativeData& data) {
  // `Charge` runs in many frames but announces itself once. `ResetStorage` clears the flag for the
  // next charge.
  if (!std::exchange(enterStoragePre_, true) && LockstepManager::Instance)
    LockstepManager::Instance->AddInput(battle::kChargeBegin, engine::Json::Object());
  // Until the player has entered the charging state, no charging time is counted.
  if (!IsCharging(*ownerPlayer_)) return;
  if (storageTip) storageTip->SetActive(true);
  storageTimer_ += LFloat(engine::Service<engine::World>().GetTime().delta);
  // For example, 1.5 seconds of 2 give 0.75, shown as 75%. A maximum of zero gives 0 instead of a
  // division by zero, and the last line then ends the charge at once.
  const LFloat fill = data.maxStoreTimes > LFloat::zero ? storageTimer_ / data.maxStoreTimes : LFloat::zero;
  storageValue_ = std::min(fill, LFloat::one);
  if (storageSlider_) storageSlider_->SetFillAmount(storageValue_.ToFloat());
  if (storageText_) storageText_->SetText(engine::Format("{0}%", (storageValue_ * LFloat(100)).ToInt()));
  std::optional<float> stretch;
  if (data.storagePowerType == battle::StoragePowerType::Range) stretch = storageValue_.ToFloat();
  AttackRange(*ownerPlayer_).LookTo(GetCorrectAttackDir(), {}, stretch);
  // Only the counting stops here: `storageValue_` and the slider keep their values until the
  // release.
  if (storageTimer_ >= data.maxStoreTimes) allowStorage_ = false;
}

void UIJoystickAttack::TurnCharge() {
  const LVector3 direction = GetCorrectAttackDir();
  // Send only changes. `ResetStorage` sets `lastStorageDir_` to zero, so the first direction of a
  // charge counts as a change.
  if (direction == lastStorageDir_ || !LockstepManager::Instance) return;
  lastStorageDir_ = direction;
  LockstepManager::Instance->AddInput(
      battle::kChargeDirection,
      engine::Json::Object({{"dirX", direction.x.RawValue()}, {"dirZ", direction.z.RawValue()}}));
}

// ---- Display

void UIJoystickAttack::UpdateCD() {
  const battle::Weapon* const weapon = ownerPlayer_ ? ownerPlayer_->weapon.Get() : nullptr;
  if (!cdMask_) return;
  const bool coolsDown = weapon && weapon->cooldownable && weapon->cdTime > LFloat::zero;
  ShowPart(cdMask_.Get(), coolsDown);
  if (!coolsDown) return;
  const float whole = weapon->maxCDTime.ToFloat();
  // With 1 second left of 4, a quarter of the mask is filled.
  if (whole > 0) cdMask_->SetFillAmount(weapon->cdTime.ToFloat() / whole);
}

void UIJoystickAttack::UpdateAmmo() {
  const battle::Weapon* const weapon = ownerPlayer_ ? ownerPlayer_->weapon.Get() : nullptr;
  if (!weapon || weapon->hasInfiniteAmmo) return;
  if (ammoMask_ && weapon->maxAmmo > 0)
    ammoMask_->SetFillAmount(static_cast<float>(weapon->ammo) / static_cast<float>(weapon->maxAmmo));
  if (ammoText_) ammoText_->SetText(engine::Format("{0}/{1}", weapon->ammo, weapon->maxAmmo));
}

void UIJoystickAttack::ShowPicture() {
  if (!attackSprite_ || !ownerPlayer_) return;
  const std::string& name = ownerPlayer_->weapon ? origAtkSpriteName_ : unarmedAtkSpriteName;
  if (attackSprite_->GetSpriteName() != name) attackSprite_->SetSpriteName(name);
}

void UIJoystickAttack::OnCastSkill(int32_t) {
  UpdateAmmo();
}

void UIJoystickAttack::OnChangeWeapon() {
  if (!ownerPlayer_) return;
  const battle::EquipObj* const scroll = ownerPlayer_->scroll.Get();
  if (callMountText_) callMountText_->SetActive(scroll && ownerPlayer_->equipObj.Get() == scroll);
  const battle::Weapon* const weapon = ownerPlayer_->weapon.Get();
  // Without a weapon the ammo display isn't touched here; `OnClearWeapon` hides it.
  if (!weapon) return;
  ShowPart(ammoMask_.Get(), !weapon->hasInfiniteAmmo);
  UpdateAmmo();
  ShowStorageTip();
  // Shown even if the weapon is ready: the next `UpdateCD` hides the mask when no time is left.
  ShowPart(cdMask_.Get(), weapon->cooldownable);
}

void UIJoystickAttack::OnClearWeapon() {
  ShowPart(ammoMask_.Get(), false);
}

void UIJoystickAttack::BuyMount() {
  ShowPart(ammoMask_.Get(), false);
  if (callMountText_) callMountText_->SetActive(true);
}

void UIJoystickAttack::CallMount() {
  const battle::Weapon* const weapon = ownerPlayer_ ? ownerPlayer_->weapon.Get() : nullptr;
  // Brings back the ammo display that `BuyMount` hid, but only for a weapon whose ammo is limited.
  ShowPart(ammoMask_.Get(), weapon && !weapon->hasInfiniteAmmo);
  if (callMountText_) callMountText_->SetActive(false);
}

// Only hides the tip, when the player has no weapon; `Charge` is what shows it.
void UIJoystickAttack::ShowStorageTip() {
  if (storageTip && ownerPlayer_ && !ownerPlayer_->weapon) storageTip->SetActive(false);
}

}  // namespace interface

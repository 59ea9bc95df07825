#include "interface/controls/UIJoystickAttack.h"

#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Scroll.h"
#include "battle/fighters/Weapon.h"
#include "core/FixedPointFields.h"
#include "interface/controls/FindPart.h"
#include "interface/controls/PlayerController.h"
#include "interface/controls/StickDirection.h"
#include "lockstep/loop/LockstepManager.h"
#include "lockstep/states/SkillCD.h"

using battle::LockstepManager;
using battle::Player;
using battle::SkillInitiativeData;
using battle::StateKind;
using engine::SceneObject;
using Lockstep::Math::LMathExtension;

namespace {

constexpr int32_t kCircleRange = 3;  // an attack that strikes at a place
constexpr int32_t kHurtMore = 1, kReachFarther = 2;
constexpr int32_t kChargeBegins = 10001, kChargeTurns = 10002;

void ShowPart(const engine::Component* part, bool shown) {
  if (part) part->GetSceneObject().SetActive(shown);
}

bool CanCharge(const SkillInitiativeData& data) {
  return data.storagePowerType == kHurtMore || data.storagePowerType == kReachFarther;
}

bool IsCharging(const Player& player) {
  const auto* const machine = player.fsm();
  const auto* const state = machine ? machine->GetCurrentState() : nullptr;
  return state && state->name == "Storage";
}

StateKind StateOf(const Player& player) {
  const auto* const machine = player.fsm();
  return battle::KindOf(machine ? machine->GetCurrentState() : nullptr);
}

}  // namespace

void UIJoystickAttack::Describe(engine::TypeBuilder<UIJoystickAttack>& type) {
  using Self = UIJoystickAttack;
  type.Name("UIJoystickAttack").Base<UIJoystick>().Field("unarmedAtkSpriteName", &Self::unarmedAtkSpriteName);
  type.Field("storageDelay", &Self::storageDelay).Field("storageTip", &Self::storageTip);
}

void UIJoystickAttack::Init() {
  UIJoystick::Init();
  SceneObject* const own = &GetSceneObject();
  // Hides the parts of a skill's button; the cooldown that shows here is the weapon's.
  battle::SkillCD().Init(*own);
  PlayerController::curAttackJoystick = this;
  ammoMask = FindPart<engine::ui::Sprite>(own, "AmmoMask");
  ammoText = FindPart<engine::ui::Label>(ammoMask ? &ammoMask->GetSceneObject() : nullptr, "Text");
  cdMask = FindPart<engine::ui::Sprite>(own, "CDMask");
  attackSprite = FindPart<engine::ui::Sprite>(own, "Thumb");
  storageSlider = FindPart<engine::ui::Sprite>(own, "StorageTip");
  storageText =
      FindPart<engine::ui::Label>(storageSlider ? &storageSlider->GetSceneObject() : nullptr, "Text");
  callMountText = CommonExtern::FindChild(own, "CallMount");
  if (attackSprite) origAtkSpriteName = attackSprite->GetSpriteName();
  ShowPart(ammoMask.Get(), false);
  if (callMountText) callMountText->SetActive(false);
  if (storageTip) storageTip->SetActive(false);
}

void UIJoystickAttack::ResetPlayerSkill(Player* player) {
  if (player) ownerPlayer = key_.player = player;
}

// --- The aim ---

battle::LVector3 UIJoystickAttack::GetCorrectAttackDir() const {
  constexpr float kSight = 20;
  engine::Vector3 direction = StickDirection(moveAxis);
  if (moveAxis == engine::Vector2()) {
    const engine::Transform& own = ownerPlayer->GetTransform();
    const auto* const opponent = battle::FactionManager::Instance().FindOpponent(
        ownerPlayer.Get(), {}, kSight, battle::CharacterFindMode::Closest);
    direction = opponent ? (opponent->GetTransform().GetPosition() - own.GetPosition()).Normalized()
                         : own.GetForward();
  }
  return LMathExtension::ToLVector3(direction).normalized();
}

bool UIJoystickAttack::CircleIndicator() const {
  const auto* const aimed =
      ownerPlayer && ownerPlayer->weapon ? ownerPlayer->weapon->GetIndicatorAttackData() : nullptr;
  return aimed && aimed->attackRangeType == kCircleRange;
}

void UIJoystickAttack::OnMove(engine::Vector2 axis) {
  if (PlayerController::IsLocked() || !ownerPlayer) return;
  moveAxis = axis;
  if (!key_.IsHeld() || IsCharging(*ownerPlayer)) return;
  attackDir_ = GetCorrectAttackDir();
  if (!ownerPlayer->isMount && ownerPlayer->weapon && ownerPlayer->weapon->HasAmmo()) {
    ownerPlayer->AttackRangeLookTo(attackDir_, false, axis);
  } else {
    ownerPlayer->HideAttackRange();
  }
}

void UIJoystickAttack::OnMoveEnd(engine::Vector2 axis) {
  if (PlayerController::IsLocked() || !ownerPlayer) return;
  moveAxis = axis;
  attackDir_ = GetCorrectAttackDir();
  ownerPlayer->HideAttackRange();
}

// --- The press ---

const SkillInitiativeData* UIJoystickAttack::GetStorageData() const {
  if (!ownerPlayer || ownerPlayer->isMount || !ownerPlayer->weapon || !ownerPlayer->weapon->IsCastable())
    return nullptr;
  return ownerPlayer->weapon->GetStorageAttackData();
}

bool UIJoystickAttack::IsStoreageAttacking() const {
  const SkillInitiativeData* const data = GetStorageData();
  return data && CanCharge(*data) && StateOf(*ownerPlayer) == StateKind::Attack;
}

void UIJoystickAttack::OnPressed(bool pressed) {
  if (!ownerPlayer || (pressed && PlayerController::IsLocked())) return;
  const bool wasSent = key_.IsHeld();
  // Where the finger lands is the middle, so that only a drag aims.
  if (pressed) mode = CircleIndicator() ? Mode::Follow : Mode::Pinned;
  UIJoystick::OnPressed(pressed);
  if (pressed) {
    // A charged attack under way takes no other.
    if (IsStoreageAttacking()) return;
    CheckStoreage();
    key_.Press();
  } else if (wasSent) {
    ResetStorage();
    key_.Release(attackDir_ * axisMagnitude_, storageValue_);
  } else {
    // The next charge isn't aimed by a press that did nothing.
    moveAxis = {};
  }
}

void UIJoystickAttack::CheckStoreage() {
  attackDir_ = {};
  storageValue_ = {};
  axisMagnitude_ = LFloat::one;
  const SkillInitiativeData* const data = GetStorageData();
  const StateKind state = StateOf(*ownerPlayer);
  if (data && (state == StateKind::Run || state == StateKind::Idle)) {
    allowStorage = CanCharge(*data);
    const battle::WeaponData* const weapon = ownerPlayer->weapon->weaponData;
    if (allowStorage) singleStorage = weapon && weapon->attackIDs.size() == 1;
  }
}

void UIJoystickAttack::ResetStorage() {
  if (!ownerPlayer) return;
  ownerPlayer->HideAttackRange();
  if (storageValue_ > LFloat::zero) attackDir_ = GetCorrectAttackDir();
  allowStorage = enterStoragePre = AllowStorageRotate = false;
  storageTimer = storageDelayTimer = {};
  if (storageSlider) storageSlider->SetFillAmount(0);
  if (storageText) storageText->SetText("");
  axisMagnitude_ = CircleIndicator() ? LFloat(moveAxis.Length()) : LFloat::one;
  moveAxis = {};
  lastStorageDir = {};
  if (storageTip) storageTip->SetActive(false);
}

void UIJoystickAttack::Cancel() {
  Stop();
  storageValue_ = {};
  ResetStorage();
  key_.Cancel();
}

// --- Every frame ---

void UIJoystickAttack::OnFrame() {
  if (!isValid()) return;
  key_.Update();
  UpdateCD();
  UpdateAmmo();
  if (ownerPlayer) HandleStoreage();
  ShowPicture();
}

void UIJoystickAttack::HandleStoreage() {
  if (allowStorage) {
    storageDelayTimer += LFloat(engine::World::Get().GetTime().delta);
    if (storageDelayTimer >= storageDelay || singleStorage) {
      const SkillInitiativeData* const data =
          ownerPlayer->weapon ? ownerPlayer->weapon->GetStorageAttackData() : nullptr;
      if (ownerPlayer->isDead || !data) {
        ResetStorage();
      } else {
        Charge(*data);
      }
    }
  } else if (key_.IsSent() && attackDir_ != lastAttackDir) {
    lastAttackDir = attackDir_;
    ownerPlayer->GetInputManager().OnBattleKey(battle::BattleKeyType::Attack, battle::BattleKeyState::KeyDown,
                                               attackDir_, {});
  }
  if (AllowStorageRotate && IsCharging(*ownerPlayer)) TurnCharge();
}

void UIJoystickAttack::Charge(const SkillInitiativeData& data) {
  if (!std::exchange(enterStoragePre, true) && LockstepManager::Instance)
    LockstepManager::Instance->AddInput(kChargeBegins, engine::Json::Object());
  if (!IsCharging(*ownerPlayer)) return;
  if (storageTip) storageTip->SetActive(true);
  storageTimer += LFloat(engine::World::Get().GetTime().delta);
  const LFloat fill = data.maxStoreTimes > LFloat::zero ? storageTimer / data.maxStoreTimes : LFloat::zero;
  storageValue_ = std::min(fill, LFloat::one);
  if (storageSlider) storageSlider->SetFillAmount(storageValue_.ToFloat());
  if (storageText) storageText->SetText(engine::Format("{0}%", (storageValue_ * LFloat(100)).ToInt()));
  ownerPlayer->AttackRangeLookTo(GetCorrectAttackDir(), data.storagePowerType == kReachFarther, {});
  if (storageTimer >= data.maxStoreTimes) allowStorage = false;
}

void UIJoystickAttack::TurnCharge() {
  const LVector3 direction = GetCorrectAttackDir();
  if (direction == lastStorageDir || !LockstepManager::Instance) return;
  lastStorageDir = direction;
  LockstepManager::Instance->AddInput(kChargeTurns, engine::Json::Object({{"dirX", direction.x.RawValue()},
                                                                          {"dirZ", direction.z.RawValue()}}));
}

// --- What it shows ---

void UIJoystickAttack::UpdateCD() {
  const battle::Weapon* const weapon = ownerPlayer ? ownerPlayer->weapon.Get() : nullptr;
  if (!cdMask || !weapon || !weapon->cooldownable) return;
  ShowPart(cdMask.Get(), weapon->cdTime > LFloat::zero);
  const float whole = weapon->maxCDTime.ToFloat();
  if (whole > 0) cdMask->SetFillAmount(weapon->cdTime.ToFloat() / whole);
}

void UIJoystickAttack::UpdateAmmo() {
  const battle::Weapon* const weapon = ownerPlayer ? ownerPlayer->weapon.Get() : nullptr;
  if (!weapon || weapon->hasInfiniteAmmo) return;
  if (ammoMask && weapon->maxAmmo > 0)
    ammoMask->SetFillAmount(static_cast<float>(weapon->ammo) / static_cast<float>(weapon->maxAmmo));
  if (ammoText) ammoText->SetText(engine::Format("{0}/{1}", weapon->ammo, weapon->maxAmmo));
}

void UIJoystickAttack::ShowPicture() {
  if (!attackSprite || !ownerPlayer) return;
  const std::string& name = ownerPlayer->weapon ? origAtkSpriteName : unarmedAtkSpriteName;
  if (attackSprite->GetSpriteName() != name) attackSprite->SetSpriteName(name);
}

void UIJoystickAttack::OnCastSkill(int32_t) {
  UpdateAmmo();
}

void UIJoystickAttack::OnChangeWeapon() {
  const battle::Weapon* const weapon = ownerPlayer ? ownerPlayer->weapon.Get() : nullptr;
  if (!weapon) return;
  const battle::EquipObj* const scroll = ownerPlayer->scroll.Get();
  if (callMountText) callMountText->SetActive(scroll && ownerPlayer->equipObj.Get() == scroll);
  ShowPart(ammoMask.Get(), !weapon->hasInfiniteAmmo);
  UpdateAmmo();
  ShowStorageTip();
  ShowPart(cdMask.Get(), weapon->cooldownable);
}

void UIJoystickAttack::OnClearWeapon() {
  ShowPart(ammoMask.Get(), false);
}

void UIJoystickAttack::BuyMount() {
  ShowPart(ammoMask.Get(), false);
  if (callMountText) callMountText->SetActive(true);
}

void UIJoystickAttack::CallMount() {
  ShowPart(ammoMask.Get(), true);
  if (callMountText) callMountText->SetActive(false);
}

void UIJoystickAttack::ShowStorageTip() {
  if (storageTip && ownerPlayer && !ownerPlayer->weapon) storageTip->SetActive(false);
}

/*
 * Keeps a weapon's ammunition, cooldown and list of skills. Init must find the table row first;
 * Reset then fills the weapon, and InitSkills builds the skills for the player who holds it.
 * Casting takes ammunition and starts the cooldown, while DoUpdate lets both recover each tick.
 * Depending on `recoverAmmoType`, ammunition returns shot by shot, all at once after a wait, or by
 * a mix of the two. Changes of `ammo` through AddAmmo also tell the local player's display and end
 * a refill that is no longer needed.
 */
#include "battle/fighters/Weapon.h"

#include "battle/data/ItemDataManagers.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/LocalControls.h"
#include "engine/SceneObject.h"
#include "engine/base/Log.h"
#include "lockstep/loop/Tick.h"

namespace battle {

using core::Messenger;
using RecoverType = WeaponAmmoRecoverType;

void Weapon::Describe(engine::TypeBuilder<Weapon>& type) {
  type.Base<EquipObj>().Fields<&Weapon::secondaryPrefab, &Weapon::mainWeaponRoot>();
}

// ---- Set-up

void Weapon::Init() {
  weaponData = WeaponDataManager::GetWeaponData(weaponID);
  if (!weaponData) {
    engine::Log::Warning("Cannot find weaponData weaponID:{0}", weaponID);
    return;
  }
  maxAmmo = weaponData->ammo;
  maxCDTime = weaponData->cdTime;
  cooldownable = maxCDTime > LFloat::zero;
  // Both -1 and 0 in the table mean that casting takes no ammunition and nothing refills. `ammo`
  // then simply holds that number after Reset.
  hasInfiniteAmmo = weaponData->ammo == -1 || weaponData->ammo == 0;
  // Must come last, because it copies `maxAmmo`.
  Reset();
}

void Weapon::Reset() {
  ammo = maxAmmo;
  cdTime = LFloat::zero;
  TellAmmo();
  EndNeedlessRefill();
  RevertStatus();
}

void Weapon::RevertStatus() {
  // A doubled attack takes two shots for one, so it needs at least 2 left. This only switches
  // doubling on, never off.
  if (ammo > 1 && player && player->weaponDoubleAttackData) player->doubleAttack = true;
}

void Weapon::InitSkills() {
  EquipObj::InitSkills();
  InitSkillInitiativeData();
  if (LocalControls::current) LocalControls::current->ShowStorageTip();
}

void Weapon::InitSkillInitiativeData() {
  // Done before the checks, so a weapon without a table row or player has no skills left over from
  // earlier.
  weaponSkills.clear();
  if (!weaponData || !player) return;
  for (const int32_t skillID : weaponData->attackIDs) {
    auto& skill = weaponSkills.emplace_back(std::make_shared<SkillInitiativeData>());
    SkillDataManager::GetSkillInitiativeData(skillID, player->playerData, *skill);
  }
  // The first entry of `attackIDs` is the starting choice for both attacks, so the order in the
  // table matters.
  if (!weaponSkills.empty()) attackSkillData = runAttackSkillData = weaponSkills.front();
}

void Weapon::GetAILoadInfos(AILoadInfos& loadInfos, bool loadAsMainAI) {
  if (weaponData) AddAIToLoad(loadInfos, weaponData->aiName, loadAsMainAI, 0);
}

// ---- The weapon's skills

const SkillInitiativeData* Weapon::FindSkill(bool (*fits)(const SkillInitiativeData&)) const {
  // The order of `attackIDs` decides between several matches. The result doesn't own the skill,
  // and InitSkillInitiativeData clears the list, so don't keep the pointer across that call.
  for (const auto& skill : weaponSkills) {
    if (fits(*skill)) return skill.get();
  }
  return nullptr;
}

const SkillInitiativeData* Weapon::GetStorageAttackData() const {
  return FindSkill(
      [](const SkillInitiativeData& skill) { return skill.attackRangeType > 0 && skill.CanCharge(); });
}

const SkillInitiativeData* Weapon::GetChargedSkill(const std::string& stateName) const {
  for (const auto& skill : weaponSkills) {
    // The first skill with this state decides. If it can't be charged, the answer is null, even if
    // another skill of the weapon can.
    if (skill->stateName == stateName) return skill->CanCharge() ? skill.get() : nullptr;
  }
  // No skill of the weapon has this state, but the state's hits may name the charged skill by `skillID`. So
  // holding the attack key strengthens hits in this state, too. Exception: states named "Skill..." belong to
  // the player's own skills, which have another key.
  const SkillInitiativeData* const charged =
      FindSkill([](const SkillInitiativeData& skill) { return skill.CanCharge(); });
  if (!charged || stateName.starts_with("Skill")) return nullptr;
  SkillInitiativeData own;
  // The state may belong to a skill of the player instead. If that one can't be charged, the
  // weapon's charged skill must not strengthen it.
  const bool isPlain = player && player->FindSkillData(stateName, own) && !own.CanCharge();
  return isPlain ? nullptr : charged;
}

const SkillInitiativeData* Weapon::GetbranchAttackData() const {
  return FindSkill([](const SkillInitiativeData& skill) { return skill.ammoCost == 0; });
}

const SkillInitiativeData* Weapon::GetIndicatorAttackData() const {
  return FindSkill([](const SkillInitiativeData& skill) {
    return skill.attackRangeType > 0 && skill.attackDistance > LFloat::zero;
  });
}

bool Weapon::HasMeleeAttack() const {
  return FindSkill([](const SkillInitiativeData& skill) {
           return skill.attackRangeType == AttackRangeType::Melee && skill.attackDistance > LFloat::zero;
         }) != nullptr;
}

bool Weapon::CanBranchAttack() const {
  // Looks at the selected skill only, while GetbranchAttackData searches the whole list.
  return attackSkillData && attackSkillData->ammoCost == 0;
}

void Weapon::OnCastSkill(int32_t changeAmmo) {
  EquipObj::OnCastSkill(changeAmmo);
  // The base class has handled the cast by now; a weapon that isn't castable pays no ammunition
  // and gets no cooldown.
  if (!IsCastable()) return;
  if (!hasInfiniteAmmo && ammo > 0) {
    // With 5 shots and a `changeAmmo` of 1, a doubled attack leaves 3 and a plain one 4. AddAmmo
    // stops at 0 if fewer shots are left than the attack costs.
    AddAmmo(player && player->doubleAttack ? -2 * changeAmmo : -changeAmmo);
    engine::Log::Info("Weapon {0} OnCastSkill left ammo {1} player:{2}", GetSceneObject().GetName(), ammo,
                      playerID);
  }
  TriggerCooldown();
}

void Weapon::TriggerCooldown() {
  if (cooldownable) cdTime = maxCDTime;
}

// ---- Ammunition

void Weapon::AddAmmo(int32_t amount) {
  isReduceAmmo_ = amount < 0;
  // Each loss restarts the quiet time that RecoverAmmo demands before it refills a weapon that
  // isn't empty.
  if (isReduceAmmo_) recoverIntervalTimer_ = LFloat::zero;
  // Limit to 0 last: `maxAmmo` may be -1 for weapons that never run out.
  ammo = std::max(0, std::min(ammo + amount, maxAmmo));
  TellAmmo();
  EndNeedlessRefill();
}

// Ends a running refill when ammunition from another source has made it unnecessary.
void Weapon::EndNeedlessRefill() {
  const bool onlyWhenEmpty = weaponData && weaponData->recoverAmmoType == RecoverType::BlendRecover;
  // With 2 of 6 shots, a BlendRecover refill ends, since it serves empty weapons only, and an
  // OverallRecover refill goes on until 6.
  if (!isRecovering_ || (ammo < maxAmmo && !(onlyWhenEmpty && ammo > 0))) return;
  isRecovering_ = false;
  HideRecoverSlider();
}

void Weapon::TellAmmo() {
  if (player && player->isSelf())
    Messenger::Broadcast(MessengerEvents::ON_UPDATE_AMMO_FLOATING_INFO, player.Get());
}

void Weapon::DoUpdate() {
  UpdateCD(kTick);
  RecoverAmmo(kTick);
}

void Weapon::UpdateCD(LFloat dt) {
  // The last step may leave `cdTime` slightly below zero, where it stays until the next cast.
  if (cdTime > LFloat::zero) cdTime -= dt;
}

void Weapon::RecoverAmmo(LFloat dt) {
  if (hasInfiniteAmmo || ammo == maxAmmo || !weaponData || !player) return;
  const StateKind state = KindOf(player->GetCurrentState());
  // The call resets the refill of OverallRecover weapons only. For the other types an attack just
  // skips the tick, and their timers keep what they have gathered.
  if (state == StateKind::Attack) return InterruptAmmoRecover(false);
  isPauseRecover_ = false;
  const bool gotHit = state == StateKind::GotHit;
  const bool isCurrent = player->weapon == this;
  switch (weaponData->recoverAmmoType) {
    case RecoverType::OverallRecover:
      if (gotHit) return InterruptAmmoRecover(false);
      // A weapon of this type doesn't refill while the player holds another one.
      if (!isCurrent) return;
      if (ammo > 0) {
        recoverIntervalTimer_ += dt;
        // With shots left, a refill starts only after `recoverIntervalTime` without a loss, an
        // attack or a hit. An empty weapon skips this wait, and a refill that has begun doesn't
        // wait again.
        if (recoverIntervalTimer_ < weaponData->recoverIntervalTime && !isRecovering_) return;
      }
      return HandleOverallRecover(dt);
    case RecoverType::BlendRecover:
      if (gotHit) return;
      // Only an empty weapon in the player's hands refills as a whole. One that is put away gains
      // single shots, even from 0.
      if (ammo == 0 && isCurrent) return HandleOverallRecover(dt);
      return HandleImmediatelyRecover(dt);
    default:
      if (!gotHit) HandleImmediatelyRecover(dt);
  }
}

LFloat Weapon::RecoverSpeed() const {
  // Bonuses of 0.2 and 0.3 give 1.5, so a wait of 3 seconds takes 2. A sum below zero becomes 0,
  // which halts the timers instead of running them backwards. Needs a player, which RecoverAmmo
  // has checked.
  const LFloat speed =
      LFloat::one + player->enhancement.recoverAmmoEnh + player->playerData.ammoRecoverySpeedBonus;
  return speed < LFloat::zero ? LFloat::zero : speed;
}

// An interval of 0 means that the weapon doesn't refill shot by shot. Skills still interrupt doubled shots
// only for a moment.
void Weapon::HandleImmediatelyRecover(LFloat dt) {
  if (weaponData->ammoRecoverInterval <= LFloat::zero) return RevertStatus();
  ammoRecoverTimer_ += dt * RecoverSpeed();
  // Sent before the check below, so the fraction can exceed 1 on the tick that adds the shot.
  if (player->isSelf() && IsImmediatelyRecovering() && player->weapon == this) {
    Messenger::Broadcast(MessengerEvents::ON_UPDATE_AMMO_CHARGING, player.Get(),
                         (ammoRecoverTimer_ / weaponData->ammoRecoverInterval).ToFloat());
  }
  if (ammoRecoverTimer_ < weaponData->ammoRecoverInterval) return;
  AddAmmo(1);
  RevertStatus();
  // Time beyond the interval is dropped, and one call adds at most one shot.
  ammoRecoverTimer_ = LFloat::zero;
}

void Weapon::HandleOverallRecover(LFloat dt) {
  if (isPauseRecover_) return;
  isRecovering_ = true;
  recoverWaitTimer_ += dt * RecoverSpeed();
  if (player->isSelf()) {
    Messenger::Broadcast(MessengerEvents::ON_Player_Ammo_Recover, player.Get(), recoverWaitTimer_.ToFloat(),
                         weaponData->recoverWaitTime.ToFloat());
  }
  // The wait must be exceeded, not just reached.
  if (recoverWaitTimer_ <= weaponData->recoverWaitTime) return;
  // `isRecovering_` must still be true here: AddAmmo fills the weapon and calls EndNeedlessRefill,
  // which hides the bar only for a running refill.
  AddAmmo(maxAmmo);
  RevertStatus();
  recoverWaitTimer_ = recoverIntervalTimer_ = LFloat::zero;
  isRecovering_ = false;
}

void Weapon::InterruptAmmoRecover(bool changeWeapon) {
  if (!weaponData) return;
  // Putting away a BlendRecover weapon hides the bar but keeps `recoverWaitTimer_`, so the time
  // already waited isn't lost.
  if (changeWeapon && weaponData->recoverAmmoType == RecoverType::BlendRecover) return HideRecoverSlider();
  if (weaponData->recoverAmmoType != RecoverType::OverallRecover) return;
  isPauseRecover_ = true;
  isRecovering_ = false;
  // An OverallRecover refill starts over after an interruption; no part of the wait is kept.
  recoverWaitTimer_ = recoverIntervalTimer_ = LFloat::zero;
  HideRecoverSlider();
}

bool Weapon::IsImmediatelyRecovering() const {
  return weaponData && weaponData->recoverAmmoType == RecoverType::ImmediatelyRecover;
}

// Reports the refill as complete, which hides its bar.
void Weapon::HideRecoverSlider() {
  if (player && player->isSelf())
    Messenger::Broadcast(MessengerEvents::ON_Player_Ammo_Recover, player.Get(), 1.f, 1.f);
}

void Weapon::ShowWhileLoaded() {
  if (weaponData && weaponData->hideOnNoAmmo) Show(HasAmmo());
}

void Weapon::Show(bool visible) {
  // The second piece is optional and skipped when null. With a player, visibility goes through
  // ShowWeaponPart, so that the player has a say in it; a weapon without one is switched directly.
  for (engine::SceneObject* const piece : {&GetSceneObject(), secondary.Get()}) {
    if (!piece) continue;
    if (player) {
      player->ShowWeaponPart(*piece, visible);
    } else {
      piece->SetActive(visible);
    }
  }
}

}  // namespace battle

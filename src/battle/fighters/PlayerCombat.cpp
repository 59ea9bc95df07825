// Combat that only players have: aiming, lock-on, the costs of skills.
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/ItemDataManagers.h"
#include "battle/data/LandedHit.h"
#include "battle/data/SkillDataManager.h"
#include "battle/data/StatusEffectShowData.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/PlayerSkillRecords.h"
#include "battle/fighters/Scroll.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/fighters/ports/LocalControls.h"
#include "collision/VTPhysicsManager.h"
#include "engine/As.h"
#include "engine/World.h"
#include "lockstep/loop/Tick.h"
#include "lockstep/states/StateComponent.h"
#include "script_slots/LuaFunctionHelper.h"

namespace battle {

using core::Messenger;

// ---- Before an attack

void Player::OnPreAttack(PreAttackContext& context) {
  FightableCharacter::OnPreAttack(context);
  LookAtTarget(context);
}

void Player::LookAtTarget(PreAttackContext& context) {
  using DirMode = PreAttackContext::DirMode;
  // How to read the code in a dump: 1 means no move agent, 4 a turn to the aimed direction, 9 a
  // target found, 10 none found, and 8 none found while a direction was held in a mode other than
  // Fixed.
  lookTargetCount_ = 1;
  if (!moveAgent()) return;
  lookTargetCount_ = 2;
  if (context.dirMode == DirMode::Fixed) {
    lookTargetCount_ = 3;
    TryLockTarget(context);
    return;
  }
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  const LVector3 aim = inputManager_.SkillDir();
  // An aimed direction goes before lock-on, but only in Auto mode and if the settings allow it. No
  // target is searched for then, and an opponent locked earlier stays locked.
  if (context.dirMode == DirMode::Auto && aim != LVector3::zero && settings &&
      settings->playerControllerSetting.enableChooseSkillDir) {
    moveAgent()->LookTo(aim);
    lookTargetCount_ = 4;
    return;
  }
  if (!TryLockTarget(context) && inputManager_.IsDirectionArrowDown()) lookTargetCount_ = 8;
}

bool Player::TryLockTarget(PreAttackContext& context) {
  lookTargetCount_ = 10;
  // An attack without firstLock doesn't search and leaves the present lock alone.
  if (!context.firstLock) return false;
  // A held direction lets the player pick a target beside or behind it. In Fixed mode the search
  // follows the way it faces.
  const bool byStick =
      context.dirMode != PreAttackContext::DirMode::Fixed && inputManager_.IsDirectionArrowDown();
  const LVector3 direction = byStick ? inputManager_.MoveDir() : transform3D()->forward();
  // Bots lock the friends they walk to, but attack opponents.
  if (aiEnabled_ && !FactionManager::GetLockedOpponent(*this)) lockedOpponent(nullptr);
  FightableCharacter* const found =
      FactionManager::Instance->FindOpponentToLock(*this, direction, *context.firstLock, false);
  // An opponent locked earlier stays locked here, although this attack finds no target of its own.
  if (!found) return false;
  lookTargetCount_ = 9;
  lockedOpponent(found);
  context.lockedTarget = found;
  return true;
}

bool Player::IsInLockingDegree(const VTTransform& target) const {
  const LVector3 way = target.position() - transform3D()->position();
  // A target on the very same spot counts as inside, because a zero vector has no direction.
  // Otherwise the dot product is the cosine of the angle to the held direction: 20 degrees give
  // 0.94 and pass the limit of 0.866, 40 degrees give 0.77 and fail.
  return way == LVector3::zero ||
         LVector3::Dot(way.normalized(), inputManager_.MoveDir()) >= lockingDegreeThreshold_;
}

// ---- During an attack

bool Player::OnFreeMove(LFloat moveSpeed, bool faceToMoveDir) {
  if (locked) return false;  // the attack or charge goes on, but on the spot
  LVector3 direction;
  const FightableCharacter* const opponent = aiEnabled_ ? FactionManager::GetLockedOpponent(*this) : nullptr;
  // A held direction goes before the bot's own choice of way; a person without one doesn't move.
  if (inputManager_.IsDirectionArrowDown()) {
    direction = inputManager_.MoveDir();
  } else if (opponent) {
    // A bot keeps its distance, and steps aside where something stands in the way.
    const LVector3 own = transform3D()->position();
    const LVector3 way = opponent->transform3D()->position() - own;
    const LFloat distance = way.magnitude();
    // With an attackDistance of 5, a bot 3 away from its opponent backs off and one 8 away closes
    // in. The distance comes from the last skill look-up stored in skillData.
    direction = distance < skills_->skillData.attackDistance ? -way : way;
    constexpr int32_t kObstacles = 14;
    if (collision::VTPhysicsManager::instance &&
        collision::VTPhysicsManager::instance->Raycast(own, direction.normalized(), distance, kObstacles)) {
      direction = transform3D()->right();
    }
  }
  // The direction is zero if a person holds none or a bot stands exactly on its opponent. False
  // tells the caller that nothing was moved or turned.
  if (direction == LVector3::zero || !moveAgent()) return false;
  direction.Normalize();
  // Cut off at zero, so that strong slowing stops the player but never drives it backwards: a
  // speed of 10 with a change of -0.3 gives 7, with -1.5 it gives 0.
  const LFloat speed = moveSpeed * std::max(LFloat::zero, LFloat::one + buffChangeMove);
  if (speed != LFloat::zero) moveAgent()->Move(direction * speed * kTick);
  // Also reached at speed 0: a player slowed to a stop can still turn, and the call counts as a
  // success.
  if (faceToMoveDir) moveAgent()->LookTo(direction);
  return true;
}

void Player::OnCastSkill(const std::string& skillStateName, bool castManually) {
  // Comes before the early return, so that the attack press is handled for mounts and shown
  // avatars, too. A player's own skill is not an attack press.
  if (!usesOwnSkill) inputManager_.GetAttackPress().OnAttack();
  // During a match nothing reloads the weapons of avatars on pages.
  if (isDead || isMount || IsOnlyShown()) return;
  FightableCharacter::OnCastSkill(skillStateName, castManually);
  // Stays 0 if the state belongs to no known skill. The weapon or scroll in use is told of the
  // cast all the same.
  int32_t ammoCost = 0;
  if (SkillDataManager::GetSkillInitiativeData(skillStateName, playerData, skills_->castSkillData)) {
    ammoCost = skills_->castSkillData.ammoCost;
    cooldown.OnCastSkill(skills_->castSkillData.skillID);
    if (isSelf() && LocalControls::current) {
      LocalControls::current->OnSelfPlayerCastSkill(skills_->castSkillData.skillID);
    }
  }
  if (!equipObj) return;
  // Only the object in use pays. A scroll is spared when the player's own skill was cast, while a
  // weapon in hand is charged that skill's ammoCost.
  if (!weapon || equipObj != weapon.Get()) {
    if (scroll && !usesOwnSkill) scroll->OnCastSkill(ammoCost);
    return;
  }
  // Read before the weapon pays, to catch the one cast that empties it. Later casts with an empty
  // weapon don't reset the bot's skill data again.
  const bool hadAmmo = weapon->HasAmmo();
  // Tested before the cost is taken, so the last shot, fired at an ammo of 1, is no longer
  // doubled.
  if (weaponDoubleAttackData && weapon->ammo <= 1) doubleAttack = false;
  weapon->OnCastSkill(ammoCost);
  // The weapon is tested again, because the call above may have taken it from the player.
  if (hadAmmo && weapon && !weapon->HasAmmo() && playerData.aiEnabled && robotAI_) robotAI_->ResetSkillData();
}

void Player::OnChangeToSkillState() {
  // A local record, so that a failed or invalid look-up leaves curAttackSkillData as it was.
  SkillInitiativeData attackData;
  if (!SkillDataManager::GetAttackSkillData(1, playerData, attackData, true) || !attackData.IsValid()) return;
  // The weapon's skill replaces the player's basic one only while the weapon can be cast, so an
  // empty weapon falls back to the basic attack.
  const bool byWeapon = weapon && weapon->IsCastable() && !isMount && weapon->attackSkillData;
  skills_->curAttackSkillData.CopyFrom(byWeapon ? *weapon->attackSkillData : attackData);
}

void Player::CallMount() {
  if (scroll) Messenger::Broadcast(MessengerEvents::ON_PLAYER_CALLMOUNT, scroll->scrollID);
}

void Player::EnableMainWeapon(bool enabled) {
  if (customization_) customization_->EnableMainWeapon(enabled);
}

// ---- Hits, damage, death

FightContext Player::OnAttacking(const LandedHit& hit) {
  if (isSelf())
    Messenger::Broadcast(MessengerEvents::ON_SELF_PLAYER_ATTACKING, static_cast<int32_t>(hit.status));
  return FightableCharacter::OnAttacking(hit);
}

void Player::OnAttacked(const LandedHit& hit) {
  FightableCharacter::OnAttacked(hit);
  // Hits without damage are not reported.
  if (isSelf() && hit.damage > 0) Messenger::Broadcast(MessengerEvents::ON_SELF_PLAYER_ATTACKED, true);
}

void Player::OnHPChanged(int32_t change) {
  FightableCharacter::OnHPChanged(change);
  // The base call has already run, so isDead includes this change. A deadly one therefore sends no
  // ON_SELF_PLAYER_HP_CHANGED, but ON_PLAYER_INJURED below goes out for every loss and every
  // player.
  if (isDead) {
    SetMovable(false);
    if (statusController()) statusController()->RemoveAllStatuses();
  } else if (isSelf()) {
    Messenger::Broadcast(MessengerEvents::ON_SELF_PLAYER_HP_CHANGED, GetHpRatio());
  }
  if (change < 0) Messenger::Broadcast(MessengerEvents::ON_PLAYER_INJURED, this, change);
}

void Player::OnDamaged(FightableCharacter* attacker, int32_t value, ChangeStatus status,
                       const std::string& buffName, bool ignoreDeadState, int32_t lastHP) {
  FightableCharacter::OnDamaged(attacker, value, status, buffName, ignoreDeadState, lastHP);
  if (isSelf()) Messenger::Broadcast(MessengerEvents::ON_SELF_PLAYER_DAMAGED);
  if (!TakeDeathNews()) return;
  // OnFixedUpdate doesn't advance cooldowns while the player is dead. Without this they would
  // still be running after its revival.
  cooldown.ClearAllSkillCD();
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_DEAD, this);
}

void Player::OnSPChanged(int32_t change, ChangeStatus status) {
  FightableCharacter::OnSPChanged(change, status);
  if (isSelf()) Messenger::Broadcast(MessengerEvents::ON_SELF_PLAYER_SP_CHANGED, this);
}

void Player::OnDeadStateBegin() {
  FightableCharacter::OnDeadStateBegin();
  // Otherwise the grass count would stay above zero and IsInCloakGrass would go on answering true
  // for the dead player.
  stealth.LeaveAllGrasses();
}

// A dead player is an inactive object until its revival.
void Player::OnDeadStateEnd() {
  FightableCharacter::OnDeadStateEnd();
  if (isSelf()) engine::Service<engine::World>().GetTime().scale = 1;
  onDeadStateEnd();
  // The listeners called above may have revived the player or ended the object, so both are tested
  // before it is switched off.
  if (IsAlive() && isDead) GetSceneObject().SetActive(false);
}

void Player::EnableBaseFXs(bool enabled) {
  FightableCharacter::EnableBaseFXs(enabled);
  onEnableBaseFXs(enabled);
}

// ---- Effects of skills on status effects

int32_t Player::GetBuffLevelByStateName(const std::string& stateName) {
  // The look-up writes into the shared skillData, so merely asking for a level also changes the
  // record whose attackDistance OnFreeMove uses for bots.
  return SkillDataManager::GetSkillInitiativeData(stateName, playerData, skills_->skillData)
             ? skills_->skillData.level
             : FightableCharacter::GetBuffLevelByStateName(stateName);
}

bool Player::TestAdditionalStatusEffectImmnueImpl(const std::string& effectName) {
  return SkillDataManager::TestBuffImmune(effectName, playerData);
}

LFloat Player::GetBuffTimeBonus(const std::string& effectName) {
  return SkillDataManager::GetBuffTimeBonus(effectName, playerData);
}

bool Player::OnTestImmune(const CharacterEffect& buff) const {
  return FightableCharacter::OnTestImmune(buff) ||
         std::ranges::find(immuneBuffs, buff.name) != immuneBuffs.end();
}

bool Player::IsAwaked(int32_t weaponSlot) {
  // The scripts decide if they have filled this slot; otherwise the base class does.
  if (!script_slots::LuaFunctionHelper::IsWeaponAwaked) return FightableCharacter::IsAwaked(weaponSlot);
  return script_slots::LuaFunctionHelper::IsWeaponAwaked(weaponSlot, playerData.luaData).To<bool>();
}

void Player::OnBuffTagTriggered(const StatusEffectShowData& data) {
  FightableCharacter::OnBuffTagTriggered(data);
  Messenger::Broadcast(MessengerEvents::ON_BUFF_TRIGGERED, playerID(), data.showName, data.buffTagIcon);
}

// ---- Pickups and interactive objects

void Player::OnEatFood(const VTTransform& food, int32_t foodID) {
  if (isSelf() && GameGlobalSettings::Instance) {
    BaseAudioInfo sound = GameGlobalSettings::Instance->playerOptions.audioOnGetFood;
    StateComponent::PlayAudioOnce(GetSceneObject(), {&sound, 1});
  }
  const FoodData* const data = FoodDataManager::GetFoodData(foodID);
  // Recorded for every player on every device, unlike the sound above, because lastGetRunePos asks
  // the battlefield for this place.
  if (data && data->foodType == EFoodType::FoodRune) {
    Battlefield::current->OnRuneTaken(playerID(), food.position());
  }
}

void Player::OnSPBallPicked() {
  if (!isDead) ChangeSP(maxSP(), ChangeStatus::RecSPCommon);
}

void Player::OnEffectItemPicked(const std::string& effectName) {
  if (!isDead) AddStatusEffect(effectName, &GetSceneObject());
}

void Player::RegisterInteractiveObject(PartRef<Interactive> object) {
  // An object is listed at most once, so a single UnregisterInteractiveObject is enough to remove
  // it.
  if (!object || !object.Get()->available() ||
      std::ranges::find(interactiveObjects_, object) != interactiveObjects_.end()) {
    return;
  }
  interactiveObjects_.insert(interactiveObjects_.begin(), object);
  TellInteractiveObject();
}

void Player::UnregisterInteractiveObject(const PartRef<Interactive>& object) {
  const auto found = std::ranges::find(interactiveObjects_, object);
  if (found == interactiveObjects_.end()) return;
  // Must be read before erase, which makes the iterator invalid. If A and then B were registered,
  // B is the current one: removing B announces A, while removing A first changes nothing for the
  // interface.
  const bool wasCurrent = found == interactiveObjects_.begin();
  interactiveObjects_.erase(found);
  if (wasCurrent) TellInteractiveObject();
}

PartRef<Interactive> Player::GetCurrentInteractiveObject() const {
  return interactiveObjects_.empty() ? PartRef<Interactive>() : interactiveObjects_.front();
}

// Tells the interface which interactive object is within reach, so that it shows the right button.
void Player::TellInteractiveObject() {
  if (!isSelf()) return;
  const Interactive* const current = GetCurrentInteractiveObject().Get();
  // An empty name means that nothing is in reach and lets the interface take its button away.
  Messenger::Broadcast(MessengerEvents::ON_INTERACTIVE_OBJECT_UPDATED,
                       current ? current->ClassName() : std::string());
}

}  // namespace battle

/*
 * Carries a fighter through its life in a pool, its simulation tick, its state changes and its
 * hits. A tick lets the AI pick states, steps the orders, runs the base character, then checks for
 * a fall out of the map and counts down the animation pause. Wanted states pass
 * `ChangeStateHandler`, which can name another one when the fighter is dead or held by a lock.
 * Attacks and hits set flags, store a `FightContext` and tell listeners through events and
 * `Messenger`. As pooled fighters are used again, despawning drops the lock, the projectiles and
 * the `onDead` listeners.
 */
#include "battle/fighters/FightableCharacter.h"

#include "battle/data/GameGlobalSettings.h"
#include "battle/data/LandedHit.h"
#include "battle/data/SkillInitiativeData.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/CharacterQueries.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/As.h"
#include "lockstep/loop/StepGuard.h"
#include "lockstep/states/AnimationBasedState.h"

namespace battle {

using core::Messenger;

namespace {

// Without settings no state is allowed, so a held fighter can then only idle.
bool IsAllowedOnLock(std::string_view state) {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  return settings && std::ranges::find(settings->characterOptions.allowedStatesOnLock, state) !=
                         settings->characterOptions.allowedStatesOnLock.end();
}

}  // namespace

void FightableCharacter::Describe(engine::TypeBuilder<FightableCharacter>& type) {
  type.Base<Character>();
  type.Fields<&FightableCharacter::globalInvicibleStatus>();
}

AIBehaviorManager* FightableCharacter::aiBehaviorManager() const {
  return aiBehaviorManager_.Get();
}

// ---- Creation and end

void FightableCharacter::OnCreated() {
  Character::OnCreated();
  damageCom_ = GetComponent<DamageReceiver>();
  aiBehaviorManager_ = GetComponent<AIBehaviorManager>();
  invincibleStatusMask = globalInvicibleStatus;
  // Bound to `IsDying` rather than `isDead`, so it also answers true while a state of the dead is
  // still killing the fighter.
  if (fsm()) fsm()->isDying = {this, &FightableCharacter::IsDying};
}

void FightableCharacter::OnSpawned(engine::ObjectPool& pool) {
  // Iterates over a copy, since an `OnReset` that registers or unregisters a listener would
  // invalidate iterators into the member.
  const auto listeners = characterListeners_;
  for (const auto& listener : listeners) {
    if (listener) listener.Get()->OnReset();
  }
  if (attackController()) attackController()->Reset();
  Character::OnSpawned(pool);
}

void FightableCharacter::OnDespawned(engine::ObjectPool& pool) {
  // Otherwise those who listened for this death would also hear of the death of the next fighter
  // that reuses the object.
  onDead.Clear();
  lockedOpponent(nullptr);
  ClearProjectiles();
  Character::OnDespawned(pool);
  headInfo_ = nullptr;  // may show another fighter soon
}

void FightableCharacter::OnDestroyed() {
  ClearProjectiles();
  Character::OnDestroyed();
}

// ---- A tick

void FightableCharacter::OnFixedUpdate() {
  // `Lives()` is asked again before each stage, so that a stage which ends the fighter keeps the
  // later ones from running on it.
  if (aiBehaviorManager_ && Lives()) aiBehaviorManager_->PickStates();
  if (Lives()) isDead ? orders.DropWaiting() : orders.Step();
  // Keep a fighter that was killed before its first tick in its dead state. Otherwise the state machine would
  // enter its initial state, and the fighter would never finish dying.
  if (isDead && fsm() && Lives()) fsm()->ChangeInitState(false);
  Character::OnFixedUpdate();
  if (!Lives()) return;
  if (aiBehaviorManager_) aiBehaviorManager_->DoUpdate();
  CheckFallOut();
  UpdatePauseFrame();
}

void FightableCharacter::CheckFallOut() {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  if (!settings || !IsValid() || SimulatedPosition().y >= settings->characterOptions.charcterSafePosY) return;
  // Killing is the last resort, for a fighter that can't be teleported back. `Kill(false)` still
  // lets status effects save it.
  if (moveAgent() && moveAgent()->TeleportSafe()) return;
  if (Battlefield::current->IsInBattleRoom()) Kill(false);
}

// A new pause replaces the rest of the old one, even if it is shorter: with 5 frames left, a call
// with 3 leaves 3. Zero or less doesn't end a running pause.
void FightableCharacter::PuaseFrame(int32_t frames) {
  if (frames <= 0) return;
  remainPauseFrames = frames;
  if (auto* const state = engine::As<AnimationBasedState>(GetCurrentState())) state->PauseAnim(frames);
}

void FightableCharacter::UpdatePauseFrame() {
  // After `PuaseFrame(3)` the counter goes 2, 1, 0, and the third update resumes the animation. At
  // 0 the first test returns, so it is resumed once for each pause. The state resumed is the
  // current one, which may not be the one that was paused.
  if (remainPauseFrames <= 0 || --remainPauseFrames > 0) return;
  if (auto* const state = engine::As<AnimationBasedState>(GetCurrentState())) state->ResumeAnim();
}

// ---- Tests

bool FightableCharacter::interactive() const {
  return !IsOnlyShown() && Battlefield::current->IsInBattleRoom();
}

bool FightableCharacter::isBuilding() const {
  return aiBehaviorManager_ && aiBehaviorManager_->isBuilding();
}

bool FightableCharacter::IsValid() const {
  // `ContainsStatus` also looks at the flags of the current state, so a state can take its fighter
  // out of attack detection without a status effect.
  return IsAlive() && GetSceneObject().IsActiveInHierarchy() && IsVisible() && interactive() && !isDead &&
         !ContainsStatus(CharacterStatusMask::IgnoreAttackDetection);
}

bool FightableCharacter::IsBlocked() const {
  return ContainsStatusEffect("Stun") || ContainsStatusEffect("Frozen") || ContainsStatusEffect("Paraly");
}

bool FightableCharacter::IsInFrontOf(const FightableCharacter& target, LFloat cosAngle) const {
  return UtilEx::IsInFrontOf(*transform3D(), *target.transform3D(), cosAngle);
}

bool FightableCharacter::IsInBackOf(const FightableCharacter& target, LFloat cosAngle) const {
  return UtilEx::IsInBackOf(*transform3D(), *target.transform3D(), cosAngle);
}

float FightableCharacter::GetHpRatio() const {
  // The casts keep the fraction: 50 of 200 HP gives 0.25, where integers would give 0. A maximum
  // of 0 gives 0 instead of a division by zero.
  return maxHP() <= 0 ? 0 : static_cast<float>(curHP()) / static_cast<float>(maxHP());
}

int32_t FightableCharacter::CalcActualSPCost(const SkillInitiativeData& skillData) const {
  return skillData.spRequirement;
}

bool FightableCharacter::CanBeFlinched(AttackType attackType, bool ignoreTP) const {
  if (!interactive() || (isDead && !canFallOnDead()) ||
      ContainsInvincibleStatus(InvincibleStatusMask::FlinchImmune)) {
    return false;
  }
  // TP only protects from normal attacks. With 5 TP left, a `NormalAttack` flinches the fighter
  // only if `ignoreTP` is set, while other types always get through here.
  return ignoreTP || attackType != AttackType::NormalAttack || curTP() <= 0;
}

bool FightableCharacter::CanBeInjured(AttackType, bool) const {
  return interactive() && !isDead && curTP() <= 0;
}

bool FightableCharacter::IsNextSkillValidInState(std::string_view stateName) const {
  constexpr std::string_view kAttack = "Attack0";
  // True for "Attack01" to "Attack06" only. "Attack07" and longer names such as "Attack011" don't
  // count as attacks here.
  const bool isAttack =
      stateName.size() == 8 && stateName.starts_with(kAttack) && stateName[7] >= '1' && stateName[7] <= '6';
  return stateName != "Dodge" && !isAttack;
}

int32_t FightableCharacter::GetExecuteSkillID() const {
  const FightableCharacter* const opponent = lockedOpponent();
  // A distance of 0 or less turns the skill off. It must be tested here, since squaring below
  // would make -3 count as 3.
  if (!interactive() || isDead || !opponent || distanceTarget <= 0 || checkStateName.empty()) return 0;
  const engine::Vector3 way = SimulatedPosition() - opponent->SimulatedPosition();
  // Compares squares to save the root: with the default distance of 3, an opponent 2 away gives 4
  // <= 9 and is near.
  const bool isNear = way.SquaredLength() <= distanceTarget * distanceTarget;
  return isNear && opponent->GetCurrentStateName() == checkStateName ? executeSkillID : 0;
}

// ---- States

void FightableCharacter::InitController() {
  InitPos();
  if (moveAgent()) moveAgent()->DoInit();
}

BaseState* FightableCharacter::GetIdleState() const {
  return GetStateByName("Idle");
}

void FightableCharacter::ChangeToIdleState(bool force) {
  if (force) {
    ForceChangeState(GetIdleState(), nullptr);
  } else {
    ChangeActiveState(GetIdleState());
  }
}

// Locked fighters aren't moved, and would walk on the spot.
void FightableCharacter::OnLocked() {
  const auto* const state = engine::As<CharacterBaseState>(GetCurrentState());
  // Only a walk is cut short; an attack or another state that is running stays as it is.
  if (!isDead && state && state->IsWalk()) ChangeToIdleState(false);
}

bool FightableCharacter::IsHeldFrom(const BaseState& state) const {
  return IsHeldIdle() && !isDead && !IsAllowedOnLock(state.name);
}

bool FightableCharacter::MustWaitFor(const BaseState& state) const {
  // The first step would replace the state by the initial one.
  const bool isNew = interactive() && fsm() && !fsm()->InitStated;
  const auto* const own = engine::As<CharacterBaseState>(&state);
  const bool isWalkOfDead = isDead && own && own->IsWalk();
  // Idle is exempt from the hold, because it is the state in which a held fighter is kept, whether
  // or not the settings list it.
  return isNew || isWalkOfDead || (IsHeldFrom(state) && &state != GetIdleState());
}

std::function<void()> FightableCharacter::GiveUpWalk() {
  // Must be read before `DropWalk`, which takes the walk out of the orders. The returned function
  // isn't called here, so the caller can tell the script once the fighter has left the walk.
  const bool isWalking = orders.IsWalking();
  auto done = orders.DropWalk();
  if (isWalking) ChangeToIdleState(false);
  return done;
}

// An empty result raises no objection to `newState`, a state is to be entered instead of it, and
// null names no replacement. An answer of the base class goes first.
std::optional<BaseState*> FightableCharacter::ChangeStateHandler(BaseState* curState, BaseState& newState) {
  if (const auto answer = Character::ChangeStateHandler(curState, newState)) return answer;
  const StateKind wanted = KindOf(&newState);
  // A dead fighter that is told to attack or patrol is sent to its dead state, unless it is
  // already in one.
  if (interactive() && isDead && (wanted == StateKind::Attack || wanted == StateKind::Patrol)) {
    if (KindOf(curState) == StateKind::Dead || !damageCom_) return nullptr;
    return damageCom_->GetDefualtDeadState();
  }
  if (!IsHeldFrom(newState)) return std::nullopt;
  // A held fighter in an allowed state gets no replacement and so isn't pushed out of it; from a
  // forbidden state, or from none, it goes to idle.
  return !curState || !IsAllowedOnLock(GetCurrentStateName()) ? GetIdleState() : nullptr;
}

void FightableCharacter::OnStateChanged(BaseState* newState, BaseState* previousState) {
  Character::OnStateChanged(newState, previousState);
  // Reset before `onNewState`, so that bonuses which listeners add for the new state aren't wiped.
  attackingEnhancement.Reset();
  const StateKind kind = KindOf(newState);
  const StateFlag flag = kind == StateKind::Attack ? StateFlag::AttackState
                         : kind == StateKind::Idle ? StateFlag::IdleState
                                                   : StateFlag::None;
  onNewState(GetCurrentStateName(), mainWeaponType(), flag,
             previousState ? previousState->name : std::string());
}

// Null or a dead fighter clears the lock. Status effects may lock onto their maker after it has died.
void FightableCharacter::lockedOpponent(FightableCharacter* opponent) {
  values_.lockedOpp = opponent && !opponent->isDead ? opponent : nullptr;
  // Also counts an attempt to lock a dead fighter, which clears the lock. Passing null doesn't
  // count.
  if (opponent) ++values_.lockOppTimes;
}

// ---- Attacks

void FightableCharacter::OnPreAttack(PreAttackContext&) {
  isAttacking = true;
  Messenger::Broadcast(MessengerEvents::ON_CHARACTER_ATTACKING, this);
}

void FightableCharacter::OnPostAttack(const std::string&, int32_t) {
  isAttacking = false;
  attackBoxShow = false;
  lockedOpponent(nullptr);
  // The frames 2 and 1 can't come from `OnAttackCast`, which never reports a frame past the start
  // frame.
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_CAST, this, 2, 1);
}

void FightableCharacter::OnAttackCast(int32_t curFrame, int32_t attackStartFrame) {
  // Reports frames up to and including the start: with a start frame of 5, frame 5 is broadcast
  // and 6 isn't. A start frame of 0 means no report at all.
  if (curFrame - attackStartFrame <= 0 && attackStartFrame != 0 && !isDead) {
    Messenger::Broadcast(MessengerEvents::ON_PLAYER_CAST, this, curFrame, attackStartFrame);
  }
}

FightContext FightableCharacter::GetAttackingContext(const LandedHit& hit) const {
  return {&hit.defender,
          hit.status,
          mainWeaponType(),
          hit.attackType,
          hit.attackSkillType,
          hit.attackStateName,
          hit.defender.GetCurrentStateName(),
          hit.damage,
          hit.actualDamage,
          attack()};
}

FightContext FightableCharacter::GetAttackedContext(const LandedHit& hit) const {
  // Mirrors `GetAttackingContext`: the first field is the other fighter, and the fighter's own
  // state name comes before the other's. Weapon and attack value are the attacker's in both.
  return {&hit.attacker,        hit.status,          hit.attacker.mainWeaponType(),
          hit.attackType,       hit.attackSkillType, GetCurrentStateName(),
          hit.attackStateName,  hit.damage,          hit.actualDamage,
          hit.attacker.attack()};
}

// Listeners get a copy of the context, here and below: a hit that they cause replaces the member.
FightContext FightableCharacter::OnAttacking(const LandedHit& hit) {
  FightContext context = GetAttackingContext(hit);
  lastAttackingContext = context;
  onAttacking(context);
  return context;
}

void FightableCharacter::OnAttacked(const LandedHit& hit) {
  const FightContext context = GetAttackedContext(hit);
  lastAttackedContext = context;
  onAttacked(context);
  // A hit with an `actualDamage` of 0 still raises `onAttacked`, but not `onDamaged`.
  if (hit.actualDamage > 0) onDamaged(context);
}

// ---- Projectiles, listeners, grass

void FightableCharacter::AddProjectile(engine::SceneObject& projectile) {
  projectileList_.push_back(&projectile);
}

void FightableCharacter::RemoveProjectile(const engine::SceneObject& projectile) {
  // Also sweeps out references to projectiles that no longer exist.
  std::erase_if(projectileList_, [&](const auto& own) { return !own || own == &projectile; });
}

void FightableCharacter::ClearProjectiles() {
  // Empties the member first, so that a `RemoveProjectile` during the destruction can't disturb
  // this loop. The newest projectile goes first.
  const auto projectiles = std::exchange(projectileList_, {});
  for (auto projectile = projectiles.rbegin(); projectile != projectiles.rend(); ++projectile) {
    if (*projectile) Battlefield::current->DestoryProjectileReal(**projectile);
  }
}

void FightableCharacter::RegisterCharacterListener(PartRef<ICharactertListener> listener) {
  // A listener registered twice would otherwise get `OnReset` twice for each spawn.
  if (std::ranges::find(characterListeners_, listener) == characterListeners_.end()) {
    characterListeners_.push_back(listener);
  }
}

void FightableCharacter::UnregisterCharacterListener(const PartRef<ICharactertListener>& listener) {
  std::erase(characterListeners_, listener);
}

void FightableCharacter::OnEnterGrass(CloakGrass&) {
  if (!IsInCloakGrass()) onEnterGrass();
}

void FightableCharacter::OnPlayExitGrass(CloakGrass&) {
  // Expects the count to still include the grass being left. With two overlapping grasses, leaving
  // the first sees 2 and stays silent; leaving the second sees 1 and raises the event.
  // `OnEnterGrass` likewise must run before the new grass is counted.
  if (GetInGrassCount() == 1) onExitGrass();
}

}  // namespace battle

/*
 * Runs one attack or skill of a fighter as an animation state: frame by frame it opens melee hit
 * windows, launches projectiles, applies status effects and controls facing, recoil and layer.
 * Init undoes the previous pass, then prepares the target context, charge and doubled shots that
 * DoAction uses each tick. Status effects, layer, collider and hit windows are taken back by
 * StateEnded or the next Init, through ClearAttackBuffs and UndoAttack. Hits may end or restart
 * the attack in the middle of a call, so the steps test IsStepOver before they go on.
 */
#include "battle/combat/AttackStateEx.h"

#include "battle/combat/FreeMovement.h"
#include "battle/combat/HitWindow.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/CharacterQueries.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/UtilExRandom.h"
#include "core/UtilExTools.h"
#include "engine/base/Log.h"
#include "lockstep/states/StateComponent.h"
#include "math/LMathExtension.h"

namespace battle {

void AttackStateEx::Describe(engine::TypeBuilder<AttackStateEx>& type) {
  using Self = AttackStateEx;
  type.Base<CharacterRecoverAmmoState>();
  type.Fields<&Self::attackInfos, &Self::attackBuffInfos, &Self::projectiles, &Self::batchProjectiles,
              &Self::enableFreeMove, &Self::freeMove, &Self::enableRecoil, &Self::recoil,
              &Self::overrideLayer, &Self::layerInfo, &Self::autoLockTarget, &Self::lockInfo,
              &Self::faceToTarget, &Self::fixDirOnLoop, &Self::stateLoopInfos, &Self::attackScopeType,
              &Self::lineInfos, &Self::lineInfo, &Self::sectorInfo, &Self::parabolaInfo, &Self::hideWeapon,
              &Self::hideWeaponStartFrame, &Self::hideWeaponEndFrame, &Self::collisionSize,
              &Self::overrideScale>()
      .InertFields<&Self::skillShow, &Self::assistSkillShow, &Self::puppets, &Self::battleCameraInfos>();
}

// ---- Entry

void AttackStateEx::Init(AIBehaviors& fsm, const InitParam* param) {
  // Forget the last hit of this attack: SpecifiedHitTrigger would take it for one of the new pass.
  auto* const attacker = fsm.GetComponent<FightableCharacter>();
  if (attacker && attacker->attackState == name) attacker->injuredCharacter = nullptr;
  // Undo the previous pass first: an attack that loops enters its state again without leaving it.
  // `UndoAttack` resolves queued hits, and these may already end or restart this attack: return if they did.
  const uint32_t course = GetCourse();
  ClearAttackBuffs();
  UndoAttack();
  // Both tests are needed: after a restart this state is current again, and only the changed
  // course tells that a newer pass has already been set up.
  if (GetCourse() != course || fsm.GetCurrentState() != this) return;
  CharacterRecoverAmmoState::Init(fsm, param);
  if (!fightableCharacter) {
    engine::Log::Error("{0} is needed for {1} of object {2}", "FightableCharacter", GetType().GetName(),
                       fsm.GetSceneObject().GetName());
    return;
  }
  attacking_ = true;
  attackController = fsm.GetComponent<CharacterAttackController>();
  // The name counts up to its first '0': "Skill01" gives "Skill" and is a skill, "Attack01" gives
  // "Attack" and isn't. "Skill1" has no '0', is compared whole and isn't one either.
  isSkill_ = std::string_view(name).substr(0, name.find('0')) == "Skill";
  if (!isSkill_) {
    fightableCharacter->OnCastSkill(name, false);
  } else if (player) {
    // Must come before MakeDoubleAttack below, which then makes no copies for a skill.
    player->doubleAttack = false;
  }
  fightableCharacter->SetMovable(false);
  if (fightableCharacter->interactive()) {
    context_.furyIncReqID = Battlefield::current->GenerateNextFuryIncReqID();
    Battlefield::current->GenerateNextHitsIncReqID();
  }
  // Without `fixDirOnLoop`, each pass chooses its direction anew. With it, only a pass with
  // `loopChangeState` set and `stateLoopedTimes` at 0 does; the others keep the direction fixed.
  const bool chooses = !fixDirOnLoop || (loopChangeState && stateLoopedTimes < 1);
  context_.dirMode = chooses ? PreAttackContext::DirMode::Auto : PreAttackContext::DirMode::Fixed;
  context_.firstLock = autoLockTarget ? &lockInfo : nullptr;
  // Otherwise GetAttackTarget could still return the target of the previous pass.
  context_.lockedTarget = nullptr;
  fightableCharacter->OnPreAttack(context_);
  for (AttackInfo& info : attackInfos) HitWindow::Reset(info, curAnimFrame);
  // Extra hit windows belong to a single pass of the loop; this resets those that
  // UpdateStateLoopInfo will run for the current `stateLoopedTimes`.
  if (StateLoopInfo* const pass = GetStateLoopInfo(stateLoopInfos)) {
    for (AttackInfo& info : pass->attackInfos) HitWindow::Reset(info, curAnimFrame);
  }
  ReadCharge();
  MakeDoubleAttack();
  // UndoAttack sets the scale back to one while `attacking_` is true.
  if (collisionSize && moveAgent()) moveAgent()->OverrideCollider(overrideScale);
  ChooseProjectileFollow();
}

// Reads the stored charge for melee hits and for shots. Both get the same charge value, but each
// has its own maximum multiple: melee that of the charged skill with this state's name, shots that
// of the weapon's storage attack. The values are reset first, so that an uncharged pass doesn't
// hit with an earlier charge.
void AttackStateEx::ReadCharge() {
  charge_ = maxStoreMultiple_ = LFloat::zero;
  shotCharge_ = {};
  const SkillInitiativeData* const skill =
      player && player->weapon ? player->weapon->GetChargedSkill(name) : nullptr;
  if (!skill) return;
  charge_ = player->GetInputManager().StorageValue();
  maxStoreMultiple_ = skill->maxStoreMultiple;
  if (const SkillInitiativeData* const shot = player->weapon->GetStorageAttackData())
    shotCharge_ = {charge_, shot->storagePowerType, shot->maxStoreMultiple};
}

// Prepares the second volley of a double attack as copies that start later: with `afterFrame` 5, a
// shot at frame 10 is repeated at 15. Only the fields set here are taken over; the rest, looping
// included, keep their defaults. Hit windows, effects and sounds aren't doubled.
void AttackStateEx::MakeDoubleAttack() {
  doubleProjectiles_.clear();
  doubleStateLoopInfos_.clear();
  if (!player || !player->doubleAttack || !player->weaponDoubleAttackData) return;
  const int32_t delay = player->weaponDoubleAttackData->afterFrame;
  for (const ProjectileInfo& info : projectiles) {
    ProjectileInfo& copy = doubleProjectiles_.emplace_back();
    copy.projectile = info.projectile;
    copy.startFrame = info.startFrame + delay;
  }
  for (const StateLoopInfo& info : stateLoopInfos) {
    StateLoopInfo& copy = doubleStateLoopInfos_.emplace_back();
    // Lets GetStateLoopInfo pick the copy in the same pass as its original.
    copy.stateLoopedTimes = info.stateLoopedTimes;
    for (const BatchProjectileInfo& batch : info.batchProjectiles) {
      BatchProjectileInfo& later = copy.batchProjectiles.emplace_back();
      later.projectile = batch.projectile;
      later.count = batch.count;
      later.startFrame = batch.startFrame + delay;
    }
  }
}

// Draws whether a status effect makes the projectiles of this attack home in on a target. If several effects
// succeed, the last one counts.
void AttackStateEx::ChooseProjectileFollow() {
  if (!player) return;
  player->projectileFollowData = nullptr;
  for (const ProjectileFollow* const logic : player->projectileFollowDatas) {
    if (!player->weapon) return;
    const int32_t ammo = player->weapon->ammo;
    // The limits are one above the ammo they are compared with: 1 to 3 admits 0, 1 and 2 rounds.
    if (logic->weaponMinAmmo - 1 > ammo || ammo > logic->weaponMaxAmmo - 1) continue;
    if (UtilEx::TestRatio(logic->followRatio)) player->projectileFollowData = logic;
  }
}

void AttackStateEx::InitLockInfo() {
  if (fightableCharacter && fightableCharacter->FindSkillData(name, skillData_)) {
    SetAutoLockTarget(skillData_.autoLockTarget);
  }
}

// Aiming by hand overrides the lock: while `faceToDirection_` is set there is no target, and
// projectiles and status effects for the target go without one.
FightableCharacter* AttackStateEx::GetAttackTarget() const {
  FightableCharacter* const target = context_.lockedTarget.Get();
  return !faceToDirection_ && UtilEx::IsValid(target) ? target : nullptr;
}

LVector3 AttackStateEx::GetAttackTargetInitPos() const {
  const FightableCharacter* const target = GetAttackTarget();
  return target ? target->transform3D()->position() : UtilEx::INVALID_POS;
}

// ---- Each tick

bool AttackStateEx::PreAction(AIBehaviors& fsm) {
  // The result is kept rather than returned at once, so that the weapon is still hidden or shown
  // in a tick in which the base stops. It is false without a fighter, which DoAction uses
  // untested.
  const bool goesOn = CharacterRecoverAmmoState::PreAction(fsm) && fightableCharacter;
  if (hideWeapon) {
    if (IsFrameJustMatched(hideWeaponStartFrame)) ShowWeapon(fsm, false);
    // With an end frame of 0 the weapon stays hidden until StateEnded shows it.
    if (hideWeaponEndFrame > 0 && IsFrameJustMatched(hideWeaponEndFrame)) ShowWeapon(fsm, true);
  }
  return goesOn;
}

// Checks IsStepOver between the parts: each may end or restart the state, and the rest must not run then.
void AttackStateEx::DoAction(AIBehaviors& fsm) {
  CharacterRecoverAmmoState::DoAction(fsm);
  if (IsStepOver()) return;
  UpdateLayer();
  if (enableFreeMove) FreeMovement::Update(freeMove, *fightableCharacter, GetRealTimeSpeed(), curAnimFrame);
  UpdateRecoil();
  // Must run before status effects and projectiles, as it decides for this tick whether
  // GetAttackTarget returns the locked target.
  UpdateFacing();
  UpdateSkillShows();
  if (IsStepOver()) return;
  fightableCharacter->GenerateStatusEffectByStateName(name, 0, prevAnimFrame, curAnimFrame,
                                                      *fightableCharacter);
  for (size_t i = 0; i < attackBuffInfos.size(); ++i) {
    if (IsStepOver()) return;
    HandleAttackBuffInfo(attackBuffInfos[i]);
  }
  if (IsStepOver()) return;
  DoMeleeAttack(attackInfos);
  CreateProjectile(projectiles);
  CreateProjectile(doubleProjectiles_);
  LaunchBatchProjectile(batchProjectiles);
  UpdateStateLoopInfo(stateLoopInfos);
  UpdateStateLoopInfo(doubleStateLoopInfos_);
}

void AttackStateEx::UpdateLayer() {
  if (!overrideLayer) return;
  if (IsFrameJustMatched(layerInfo.startFrame)) {
    character->OverrideLayer(layerInfo.layer == LayerInfo::Layer::Float ? GameLayer::ID::Float()
                                                                        : GameLayer::ID::Default());
  }
  // An end frame that isn't after the start frame means no end: with 5 and 0 the layer is
  // overridden at frame 5 and stays so until UndoAttack.
  if (layerInfo.startFrame < layerInfo.endFrame && IsFrameJustMatched(layerInfo.endFrame)) {
    character->OverrideLayer({});
  }
}

void AttackStateEx::UpdateRecoil() {
  // The delay is compared with the animation's time, not with its frames.
  if (enableRecoil && IsAnimTimeJustMatched(recoil.delay) && moveAgent()) {
    moveAgent()->Move(-character->transform3D()->forward() * recoil.distance, recoil.time, false);
  }
}

// Zero for skills, which are aimed by the skill stick.
LVector3 AttackStateEx::GetAim() const {
  return player && !isSkill_ ? player->GetInputManager().AttackAxis() : LVector3();
}

void AttackStateEx::UpdateFacing() {
  const LVector3 aim = GetAim();
  // Set even without a move agent, because GetAttackTarget reads it, too.
  faceToDirection_ = aim != LVector3();
  if (!moveAgent()) return;
  if (faceToDirection_) return moveAgent()->LookTo(aim);
  // The end frame is exclusive: 3 to 8 turns the fighter in frames 3 to 7. An end of 0 or less
  // leaves the window open.
  const bool inWindow = faceToTarget.enabled && curAnimFrame >= faceToTarget.startFrame &&
                        (faceToTarget.endFrame <= 0 || curAnimFrame < faceToTarget.endFrame);
  if (autoLockTarget && inWindow && UtilEx::IsValid(context_.lockedTarget.Get())) {
    moveAgent()->LookAt(context_.lockedTarget->transform3D()->position());
  }
}

void AttackStateEx::UpdateSkillShows() {
  if (skillShow.enabled && IsFrameJustMatched(skillShow.startFrame)) {
    fightableCharacter->OnStartSkillShow(skillShow.shadeDuration, skillShow.potraitDelay);
  }
  if (assistSkillShow.enabled && IsFrameJustMatched(assistSkillShow.startFrame)) {
    fightableCharacter->OnStartAssistSkillShow(name, assistSkillShow.potraitDelay);
  }
}

void AttackStateEx::HandleAttackBuffInfo(AttackBuffInfo& info) {
  using Target = AttackBuffInfo::Target;
  if (!IsFrameJustMatched(info.startFrame)) return;
  FightableCharacter* const target = info.targetType == Target::Self    ? fightableCharacter.Get()
                                     : info.targetType == Target::Owner ? fightableCharacter->GetOwner()
                                                                        : GetAttackTarget();
  // Remembers who got the effect, as the lock may have changed by the time ClearAttackBuffs
  // removes it.
  info.target = target;
  if (!target) return;
  engine::SceneObject* const maker = &fightableCharacter->GetSceneObject();
  // Effects configured for players take their level from this state's name; others are added by
  // name alone.
  if (info.loadPlayerEffectDataFromConfig) {
    target->AddBuff(info.effectName, fightableCharacter->GetBuffLevelByStateName(name), LFloat::zero,
                    BuffType::PlayerSkillBuff, maker, {}, false);
  } else {
    target->AddStatusEffect(info.effectName, maker);
  }
}

void AttackStateEx::DoMeleeAttack(std::span<AttackInfo> infos) {
  for (size_t i = 0; i < infos.size(); ++i) {
    // Tested for each window, since the hits of the one before may have ended the attack.
    if (IsStepOver() || !attackController) return;
    AttackInfo& info = infos[i];
    // These fields must be filled in before UpdateWindow passes `info` to HitWindow.
    info.attackIndex = static_cast<int32_t>(i);
    info.stateName = name;
    info.storageValue = charge_;
    info.maxStoreMultiple = maxStoreMultiple_;
    fightableCharacter->OnAttackCast(curAnimFrame, i == 0 ? info.startFrame : 0);
    UpdateWindow(info);
  }
}

// Opens or closes the hit window `info` by the animation's frame. An open window stays open until the next
// tick at least, as the animation may skip frames. A repeating window that is still open at its next start
// frame reopens one tick after it closes.
void AttackStateEx::UpdateWindow(AttackInfo& info) {
  const int32_t offset = info.loopedTimes * info.loopIntervalFrame;
  if (info.executing) {
    const int32_t end = info.endFrame + offset;
    // A window whose end isn't after its start has no closing frame; it stays open until
    // CloseWindows.
    if (info.startFrame >= info.endFrame || curAnimFrame < end) return;
    // Counted before Stop, because the hits resolved there may restart the attack, and a later
    // increment would fall into the new pass.
    if (info.loopedTimes < info.maxLoopTimes) ++info.loopedTimes;
    HitWindow::Stop(info, *attackController);
    return;
  }
  const int32_t begin = info.startFrame + offset;
  // Only repeats may start late. The first opening needs its start frame to match in this very
  // tick.
  const bool isLate = info.loopedTimes > 0 && info.loopIntervalFrame > 0 && curAnimFrame >= begin;
  if (info.begunTimes > info.loopedTimes || !(isLate || IsFrameJustMatched(begin))) return;
  info.begunTimes = info.loopedTimes + 1;
  fightableCharacter->OnAttack();
  HitWindow::Start(info, *attackController);
}

// ---- Projectiles

ProjectileController::Launch AttackStateEx::MakeLaunch() const {
  ProjectileController::Launch launch{fightableCharacter, GetAttackTarget(), GetAttackTargetInitPos(), name,
                                      0};
  // Shots use their own charge, not the melee values. `aimLength` is 0 for skills, as GetAim
  // returns zero for them.
  launch.charge = shotCharge_;
  launch.aimLength = GetAim().magnitude();
  return launch;
}

void AttackStateEx::CreateProjectile(std::span<const ProjectileInfo> infos) {
  for (size_t i = 0; i < infos.size(); ++i) {
    const ProjectileInfo& info = infos[i];
    if (IsStepOver()) return;
    fightableCharacter->OnAttackCast(curAnimFrame, i == 0 ? info.startFrame : 0);
    // Here `maxLoopTimes` is the number of shots, unlike for hit windows: start 10, interval 5 and
    // 3 times fires at 10, 15 and 20. A looping entry with 0 fires nothing.
    const int32_t shots = info.loop ? info.maxLoopTimes : 1;
    for (int32_t shot = 0; shot < shots; ++shot) {
      if (!IsFrameJustMatched(info.startFrame + shot * info.loopIntervalFrame)) continue;
      fightableCharacter->OnAttack();
      // Adds 2 for a launched projectile and 1 for a failed try, so one of each adds 3. Dump
      // writes out the sum.
      genProjectile_ += ProjectileLauncher::Generate(info, character->LaunchPoint(), MakeLaunch()) ? 2 : 1;
    }
  }
}

void AttackStateEx::LaunchBatchProjectile(std::span<const BatchProjectileInfo> infos) {
  for (size_t i = 0; i < infos.size(); ++i) {
    const BatchProjectileInfo& info = infos[i];
    if (IsStepOver()) return;
    fightableCharacter->OnAttackCast(curAnimFrame, i == 0 ? info.startFrame : 0);
    if (!IsFrameJustMatched(info.startFrame)) continue;
    fightableCharacter->OnAttack();
    genProjectile_ += ProjectileLauncher::GenerateBatch(info, character->LaunchPoint(), MakeLaunch());
  }
}

// ---- What each pass of a looping attack does

StateLoopInfo* AttackStateEx::GetStateLoopInfo(std::vector<StateLoopInfo>& infos) const {
  const auto found = std::ranges::find(infos, stateLoopedTimes, &StateLoopInfo::stateLoopedTimes);
  return allowLoop && found != infos.end() ? &*found : nullptr;
}

void AttackStateEx::UpdateStateLoopInfo(std::vector<StateLoopInfo>& infos) {
  // Tested here as well, because DoAction calls this right after steps that may have ended the
  // state.
  if (infos.empty() || IsStepOver()) return;
  StateLoopInfo* const info = GetStateLoopInfo(infos);
  if (!info) return;
  engine::SceneObject& object = character->GetSceneObject();
  StateComponent::PlayFX(object, curAnimFrame, stateTime.ToFloat(), info->stateFXs);
  StateComponent::PlayAudio(object, curAnimFrame, stateTime.ToFloat(), info->audioInfos, totalAnimFrame);
  DoMeleeAttack(info->attackInfos);
  LaunchBatchProjectile(info->batchProjectiles);
}

void AttackStateEx::UninitStateLoopInfo() {
  // The entry is found by `stateLoopedTimes`, so this must run while the count still names the
  // pass to be stopped. The doubled entries need no such step, as they hold neither effects nor
  // sounds.
  StateLoopInfo* const info = GetStateLoopInfo(stateLoopInfos);
  if (!info) return;
  StateComponent::StopFX(info->stateFXs, curAnimFrame);
  StateComponent::StopAudio(info->audioInfos, curAnimFrame);
}

// ---- Exit

void AttackStateEx::BeforeSwitchState(AIBehaviors& fsm, BaseState& newState) {
  CharacterRecoverAmmoState::BeforeSwitchState(fsm, newState);
  // An attack that loops into itself keeps its walk display, which would otherwise be switched off
  // between two passes.
  const bool loopsInPlace = allowLoop && &newState == this && fsm.GetPreviousState() == this;
  if (character && !loopsInPlace) FreeMovement::ShowWalk(freeMove, *character, false);
}

void AttackStateEx::StateEnded(AIBehaviors& fsm) {
  if (player) {
    player->GetInputManager().OnBattleKeyLocal(BattleKeyType::Skill, BattleKeyState::KeyNone);
    // With `leavesAim` the skill stick's direction outlasts this state.
    if (!leavesAim) player->GetInputManager().SetSkillAxis({});
  }
  // Test `isAttacking`, too: if `Init` returned early, `attacking_` is false although the attack's status
  // effects still run.
  if (fightableCharacter && (attacking_ || fightableCharacter->isAttacking)) {
    ClearAttackBuffs();
    fightableCharacter->RemoveStatusEffectByStateName(name, 0, curAnimFrame, *fightableCharacter);
    fightableCharacter->OnPostAttack(name, 0);
    if (skillShow.enabled && !skillShow.keepOnEnd) fightableCharacter->OnStopSkillShow();
    if (assistSkillShow.enabled && !assistSkillShow.keepOnEnd) fightableCharacter->OnStopAssistSkillShow();
  }
  UndoAttack();
  // Needed when the attack ends before `hideWeaponEndFrame`, or has no such frame.
  if (hideWeapon) ShowWeapon(fsm, true);
  if (player && player->IsInCloakGrass()) player->stealth.StartCloak();
  CharacterRecoverAmmoState::StateEnded(fsm);
}

// Takes back what a pass changed, and may be called repeatedly: from StateEnded, from the next
// Init and from hits resolved on the way.
void AttackStateEx::UndoAttack() {
  if (!character) return;
  // The flag is cleared before the work, so a nested call doesn't reset layer and collider a
  // second time.
  if (std::exchange(attacking_, false)) {
    if (overrideLayer) character->OverrideLayer({});
    if (collisionSize && moveAgent()) moveAgent()->OverrideCollider(LFloat::one);
  }
  UninitStateLoopInfo();
  // Comes last, since its hits may start a new pass, and any step after it would undo what that
  // pass has set up.
  CloseWindows();
}

// Closing a window resolves its hits. They may end this fighter, or call this function again while other
// windows are still open.
void AttackStateEx::CloseWindows() {
  const auto close = [this](std::vector<AttackInfo>& infos) {
    for (AttackInfo& info : infos) {
      // The controller is tested for every window, as the hits of the previous one may have ended
      // the fighter.
      if (attackController) HitWindow::Stop(info, *attackController);
    }
  };
  close(attackInfos);
  if (StateLoopInfo* const pass = GetStateLoopInfo(stateLoopInfos)) close(pass->attackInfos);
}

void AttackStateEx::ClearAttackBuffs() {
  for (AttackBuffInfo& info : attackBuffInfos) {
    // The target is forgotten before the effect is removed, so a second call finds nothing to
    // remove. Without `removeOnEnd` the effect runs on.
    const auto target = std::exchange(info.target, {});
    if (target && info.removeOnEnd) target->RemoveStatusEffect(info.effectName);
  }
}

void AttackStateEx::OnStateFinished(AIBehaviors& fsm) {
  CharacterRecoverAmmoState::OnStateFinished(fsm);
  if (fightableCharacter) fightableCharacter->isAttacking = false;
}

void AttackStateEx::ShowWeapon(AIBehaviors& fsm, bool active) {
  if (auto* const assembly = fsm.GetComponent<ModelAssembly>()) assembly->SetWeaponAvtice(active);
}

void AttackStateEx::Dump(engine::JsonObject& json) {
  CharacterRecoverAmmoState::Dump(json);
  json.Set("genProjectile", genProjectile_);
}

// ---- What to load ahead

void AttackStateEx::PreloadProjectileInfo() const {
  // The doubled shots need no preloading of their own, because they use the same templates.
  for (const ProjectileInfo& info : projectiles) Projectile::PreloadProjectilePrefab(info.projectile.Get());
  for (const BatchProjectileInfo& info : batchProjectiles) {
    Projectile::PreloadProjectilePrefab(info.projectile.Get());
  }
}

void AttackStateEx::CollectPreloadFXs(Character::FXNames& names) const {
  CharacterRecoverAmmoState::CollectPreloadFXs(names);
  for (const ProjectileInfo& info : projectiles) {
    Projectile::CollectPreloadFXInfos(info.projectile.Get(), names);
  }
  for (const BatchProjectileInfo& info : batchProjectiles) {
    Projectile::CollectPreloadFXInfos(info.projectile.Get(), names);
  }
  for (const AttackInfo& info : attackInfos) {
    CharacterUtils::PreloadHitOnFXs(names, info.hitOnEffectProvider.Get());
  }
}

void AttackStateEx::CollectPreloadPuppets(std::set<int32_t>& puppetIDs) const {
  // The set merges puppets that several attacks share.
  for (const PuppetInfo& info : puppets) puppetIDs.insert(info.puppetID);
}

}  // namespace battle

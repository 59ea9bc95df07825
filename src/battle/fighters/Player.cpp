/*
 * Carries a player through a battle: set-up from script tables, movement in each tick, bot
 * control, revival and what is shown of it. Initialize fills playerData first, because the health
 * values, skills, buffs and layer set up after it are read from there. From then on OnFixedUpdate
 * ends the tick of the keys, steps the bot and the cooldowns, and turns the held direction into
 * movement through moveAgent(). A bot's brain is added at once but gets its template in callbacks,
 * so aiEnabled_ and robotAI_ must both be tested before the brain is driven. isDead links this
 * code with the combat code: it stops movement until RelivePlayer clears it.
 */
#include "battle/fighters/Player.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/GameLayer.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/AIBehaviorManager.h"
#include "battle/fighters/CharacterBaseState.h"
#include "battle/fighters/CloakGrass.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/FighterEvents.h"
#include "battle/fighters/PlayerSkillRecords.h"
#include "battle/fighters/Weapon.h"
#include "battle/fighters/ports/Battlefield.h"
#include "battle/fighters/ports/LocalControls.h"
#include "battle/fighters/ports/MainCamera.h"
#include "core/FixedPointFields.h"
#include "core/MathHelper.h"
#include "core/SceneOperations.h"
#include "core/ScriptTableAccess.h"
#include "engine/As.h"
#include "engine/World.h"
#include "engine/base/Format.h"
#include "lockstep/loop/LockstepManager.h"

namespace battle {

using CommonExtern::GetBoolean;
using CommonExtern::GetInt;
using CommonExtern::GetString;
using core::Messenger;

void Player::Describe(engine::TypeBuilder<Player>& type) {
  type.Base<FightableCharacter>().Base<PlayerTraits>();
  type.Fields<&Player::statusEffectOnRelive, &Player::robotAIRes>();
}

Player::Player() : skills_(std::make_unique<PlayerSkillRecords>()) {
  // Faction 1 holds until the scripts name another one; a faction of 0 in the data leaves the
  // present one in place.
  faction(1);
}

// Defined where PlayerSkillRecords is a complete type, because the unique_ptr in skills_ needs
// that to delete it.
Player::~Player() = default;

bool Player::isSelf() const {
  return Battlefield::current->IsSelfPlayer(this);
}

bool Player::isBuilding() const {
  return FightableCharacter::isBuilding() || (customization_ && customization_->isBuilding());
}

// ---- Creation and end

void Player::OnCreated() {
  FightableCharacter::OnCreated();
  // Kept as a cosine, about 0.866, so that IsInLockingDegree can compare it with a dot product and
  // needs no arc cosine. A larger cosine means a smaller angle.
  lockingDegreeThreshold_ = Lockstep::Math::MathHelper::CosDegree(LFloat(30));
  customization_ = GetComponent<ModelAssembly>();
}

void Player::OnStarted() {
  FightableCharacter::OnStarted();
  if (isSelf()) Messenger::Broadcast(MessengerEvents::ON_ENTER_SCENE);
  ShowOnMiniMap();
  if (!CharacterView::current) return;
  // A click can come when the player is gone, so the callback holds a Ref and tests it. It reads
  // luaData at the time of the click and so passes on the newest data.
  CharacterView::current->ListenClick(GetSceneObject(), [self = engine::Ref<Player>(this)] {
    if (self) Messenger::Broadcast(MessengerEvents::ON_PICK_PLAYER, self->playerData.luaData);
  });
}

// Called when the object starts and again at the end of set-up, because the player's id may be
// known only then. An id of 0 or less gets no mark.
void Player::ShowOnMiniMap() {
  if (!CharacterView::current || !IsValidPlayer() || !interactive()) return;
  if (!Battlefield::current->isMinimapEnabled()) return;
  CharacterView::current->AddMiniMapMark(*this);
}

void Player::OnDespawned(engine::ObjectPool& pool) {
  FightableCharacter::OnDespawned(pool);
  // Set directly and not through EnableAI(false), which would also send the state machine back to
  // its initial state.
  aiEnabled_ = false;
  if (robotAI_) {
    robotAI_->Clear();
    robotAI_->OnBrainDespawned();
  }
  stealth.StartCloak(1);
  stealth.LeaveAllGrasses();
  Battlefield::current->RemoveCharacter(*this);
}

void Player::OnDestroyed() {
  // Here the base call comes last, so that the player leaves the grasses before the base class
  // ends its own part.
  stealth.LeaveAllGrasses();
  FightableCharacter::OnDestroyed();
}

void Player::IsCarried(bool carried) {
  FightableCharacter::IsCarried(carried);
  carried ? stealth.EndCloak() : stealth.Refresh();
}

void Player::OnEnterGrass(CloakGrass& grass) {
  FightableCharacter::OnEnterGrass(grass);
  stealth.OnEnterGrass(grass);
}

void Player::OnPlayExitGrass(CloakGrass& grass) {
  FightableCharacter::OnPlayExitGrass(grass);
  stealth.OnExitGrass(grass);
  // The brain is told after stealth has handled the exit, so that it doesn't act on the old grass
  // state.
  if (robotAI_ && aiEnabled_) robotAI_->OnPlayExitGrass(grass);
}

// ---- Set-up from the scripts

void Player::Initialize(const engine::ScriptTable& lt, const engine::ScriptTable& options) {
  // Must be read before AddCharacter, which makes the player known to the battlefield. It
  // separates a player who enters the match from one who only gets new data.
  const bool joins = !Battlefield::current->HasCharacter(*this);
  InitPlayerData(lt, options);
  // Initialize can run again on an object already in use, so input and lock from the time before
  // are dropped.
  inputManager_.ReleaseKeys();
  lockedOpponent(nullptr);
  // With the flag reset here, EnableAI(true) below counts as a change and loads the bot's skill
  // data again, while EnableAI(false) returns at once.
  aiEnabled_ = false;
  Battlefield::current->AddCharacter(*this);
  const bool isBot = playerData.aiEnabled && !IsOnlyShown();
  EnableAI(isBot);
  if (!isBot) {
    if (fsm()) fsm()->stateChangeHandler = {this, &Player::OnHandleStateChanged};
  } else if (!robotAI_) {
    // Reached only when there is no brain yet; the skill data are then loaded after the template
    // has been attached. A later Initialize finds the brain and goes through EnableAI alone.
    SetupRobotAI(robotAIRes, {});
  }
  // Must come before SetupSkillData, which registers each skill with the cooldowns.
  cooldown.Init(this);
  InitController();
  // The match hears nothing of an avatar on a page: some listeners know players by their ids.
  if (IsOnlyShown() && Battlefield::current->IsInBattleRoom()) return TakeLayer();
  stealth.AddEyesight();
  isFloatingCharInfoEnabled = true;
  InitUI();
  TakeLayer();
  ShowOnMiniMap();
  if (Battlefield::current->IsInBattleRoom()) {
    SetupSkillData();
    CreateFactionEffect();
    if (!isDead) GenerateInitialBuffs();
  }
  // New data don't revive a dead player of the match. Who joins a match begins alive.
  if (isDead && joins) RelivePlayer(false);
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_INIT, this);
}

void Player::InitPlayerData(const engine::ScriptTable& lt, const engine::ScriptTable& options) {
  // Must come first: maxHP(), maxTP() and the faction below are read from playerData.
  playerData.From(lt);
  if (options) isInTutorial = CommonExtern::GetBooleanLoosely(options, "isInTutorial");
  // Without options isMount becomes false, whereas isInTutorial above keeps its earlier value.
  isMount = options && GetBoolean(options, "isMount");
  if (playerData.faction != 0) faction(playerData.faction);
  networkID(playerData.playerID);
  // New data leave a dead player at 0 HP, so that health and isDead agree. If it joins the match,
  // Initialize revives it afterwards.
  curHP(isDead ? 0 : maxHP());
  curSP(0);
  curTP(maxTP());
  // Tests `IsPerson`, not `isSelf`, which differs between clients.
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  strategyLevel = playerData.IsPerson() && settings ? settings->playerAIOptions.selfPlayerStrategyLevel
                                                    : static_cast<int32_t>(playerData.strategyLevel);
}

// `ownLayer` is the layer in the template or, without one, the layer "Player". It is the same on all devices.
// Only the scene object of this device's own player is on another layer, for rendering.
void Player::TakeLayer() {
  // Remembered from the first call, because MoveToLayer below may change the object's layer. A
  // second call would otherwise take the rendering layer of the own player for that of the
  // template.
  if (!templateLayer_) templateLayer_ = GetSceneObject().GetLayer();
  const bool isNamed = *templateLayer_ != 0 || playerData.isMonster;
  // A template on layer 12 gives 12. A template on layer 0 gives the layer "Player", or 0 if that
  // has a negative id, but a monster on layer 0 keeps 0.
  ownLayer = isNamed ? *templateLayer_ : std::max(0, GameLayer::ID::Player());
  MoveToLayer(isSelf() ? GameLayer::ID::SelfPlayer() : *ownLayer);
  OverrideLayer({});
  ShareLayer(GetSceneObject());
}

void Player::UpdatePlayerData(const engine::ScriptTable& data) {
  playerData.RefreshData(data);
  Messenger::Broadcast(MessengerEvents::ON_CHARACTER_MAXHP_CHANGED, static_cast<FightableCharacter*>(this),
                       maxHP());
  Messenger::Broadcast(MessengerEvents::ON_CHANGE_HP_FLOATING_TEXT, static_cast<FightableCharacter*>(this),
                       *HPChangeArgs::Make(HPChangeEffect::None, HPChangeValueType::PlayerSP, 0));
}

void Player::InitCharSkillData(const engine::ScriptTable& lt) {
  rageValue = GetInt(lt, "rageValue");
  atkDis = GetInt(lt, "atkDis");
  castSkillLevel = GetInt(lt, "castSkillLevel");
}

// The keys "atkDis" and "cd" fill secretAtkDis and secretCd here. InitCharSkillData reads the same
// key "atkDis" into another field, so the two tables must not be mixed up.
void Player::InitSecretSkillData(const engine::ScriptTable& lt) {
  secretAtkDis = GetInt(lt, "atkDis");
  secretBuff = GetString(lt, "secretBuff");
  secretBuffLevel = GetInt(lt, "secretBuffLevel");
  useCount = GetInt(lt, "useCount");
  secretCd = GetInt(lt, "cd");
  if (!IsOnlyShown()) Battlefield::current->SetSecretData(*this);
}

void Player::SwitchTutorialPlayerInfo(const engine::ScriptTable& lt) {
  // The cached skills belong to the old data and must go before the buffs are generated from the
  // new table. For players other than this device's own, only the data change, because
  // RegenerateInitialBuffs returns early for them.
  SkillDataManager::ClearPlayerSkillCache();
  SetLuaData(lt);
  RegenerateInitialBuffs();
}

void Player::SetupComstomization(const CustomizationConfig& config, std::function<void()> completed) {
  if (customization_) {
    customization_->Setup(config, std::move(completed));
  } else if (completed) {
    // Without a model assembly there is nothing to wait for, so the callback runs before this
    // method returns. Callers must be ready for that.
    completed();
  }
}

void Player::SetPositionSafe(const LVector3& position) {
  if (moveAgent()) moveAgent()->Teleport(position);
}

LVector3 Player::lastGetRunePos() const {
  return Battlefield::current->GetRunePosition(playerID());
}

// ---- Skills

const SkillInitiativeData& Player::skillData() const {
  return skills_->skillData;
}

const SkillInitiativeData& Player::castSkillData() const {
  return skills_->castSkillData;
}

const SkillInitiativeData& Player::curAttackSkillData() const {
  return skills_->curAttackSkillData;
}

void Player::SetupSkillData() {
  // The shared record serves as the buffer of the loop, so skillData() afterwards returns what the
  // last look-up left in it.
  SkillInitiativeData& skill = skills_->skillData;
  for (const int32_t skillID : playerData.skillIDs) {
    // An id without data is skipped and gets neither a cooldown nor a lock setting.
    if (!SkillDataManager::GetSkillInitiativeData(skillID, 1, skill)) continue;
    cooldown.SetupSkillCoolDownData({skill.skillID, skill.level, skill.cdTime, skill.cdAdjustable});
    InitSkillLockInfo(skill);
  }
  if (isSelf() && LocalControls::current) LocalControls::current->OnSelfPlayerInitialize(*this, isInTutorial);
}

void Player::InitSkillLockInfo(const SkillInitiativeData& skill) {
  // The setting is stored in the state, not with the skill. If two skills name the same state, the
  // one set up later decides.
  if (auto* const state = engine::As<CharacterBaseState>(GetStateByName(skill.stateName))) {
    state->SetAutoLockTarget(skill.autoLockTarget);
  }
}

bool Player::FindSkillData(int32_t skillID, SkillInitiativeData& data) const {
  return SkillDataManager::GetSkillInitiativeData(skillID, playerData, data);
}

bool Player::FindSkillData(const std::string& stateName, SkillInitiativeData& data) const {
  return SkillDataManager::GetSkillInitiativeData(stateName, playerData, data);
}

void Player::RegenerateInitialBuffs() {
  if (!isSelf() || !playerData.luaData) return;
  // GenerateInitialBuffs only adds. Without this removal, effects of skills that the new data no
  // longer contain would stay.
  RemoveBuffs(BuffType::PlayerSkillBuff);
  GenerateInitialBuffs();
}

void Player::GenerateInitialBuffs() {
  // A mount gets no effects from passive skills, even if its data list some.
  if (playerData.luaData && !isMount) GenerateStatusEffectByPassiveSkills();
}

// Sorted by id and name, so that all clients add the effects in the same order.
void Player::GenerateStatusEffectByPassiveSkills() {
  auto skills = SkillDataManager::GetPassiveSkills(playerData);
  std::ranges::stable_sort(skills, {}, &SkillDataManager::SkillKey::skillID);
  for (const auto& skill : skills) {
    const SkillPassiveData* const data = SkillDataManager::GetSkillPassiveData(skill);
    if (!data) continue;
    // A copy, because the skill data are const and must keep their order. The stable sort leaves
    // effects of the same name in the order of the data.
    auto effects = data->statusEffects;
    std::ranges::stable_sort(effects, {},
                             [](const auto& effect) -> const std::string& { return effect.effectName; });
    for (const auto& effect : effects) {
      // The type PlayerSkillBuff marks these effects as the ones that RegenerateInitialBuffs takes
      // away again.
      AddBuff(effect.effectName, effect.level, LFloat::zero, BuffType::PlayerSkillBuff, &GetSceneObject(), {},
              false);
    }
  }
}

// ---- Bots

void Player::EnableAI(bool enabled) {
  // Calls that change nothing must stop here, or they would clear the brain or restart the state
  // machine in the middle of a fight.
  if (aiEnabled_ == enabled) return;
  aiEnabled_ = enabled;
  if (enabled) {
    // Without a brain the flag is enough: the callback in SetupRobotAI reads it and loads the
    // skill data then.
    if (!robotAI_) return;
    robotAI_->InitRobotSkillData();
    robotAI_->OnUnlocked();  // the bot may have stopped while disabled
    return;
  }
  if (robotAI_) robotAI_->Clear();
  if (!fsm()) return;
  // The bot may have left the state machine in any state, so it goes back to an initial one,
  // chosen by whether the player is alive.
  fsm()->InitStated = false;
  fsm()->ChangeInitState(!isDead);
}

std::string Player::GetRobotAIName(const std::string& aiResName) const {
  const std::string& ownName = GetSceneObject().GetName();
  // Looks for a part of the name, so an object "MC_Frog_2" gets "RobotAI_frog" even if another
  // template was requested.
  if (ownName.find("MC_Frog") != ownName.npos) return "RobotAI_frog";
  if (ownName.find("MC_Ballista") != ownName.npos) return "RobotAI_ballista";
  return aiResName.empty() ? "RobotAI" : aiResName;
}

// The callback runs only once a template has been attached. It is not called if brains or
// resources are unavailable, or if neither the wanted nor the common template can be loaded.
void Player::SetupRobotAI(const std::string& aiResName, std::function<void()> completed) {
  if (!BotBrain::add || !VTPackSystem::ResourceManager::isValid()) return;
  // From here on robotAI_ is set although its template may still be loading, so a brain that
  // exists is not yet a bot that is ready.
  robotAI_ = BotBrain::add(GetSceneObject());
  // Loading and attaching both end in callbacks. The LifeRef lets them do nothing if the player is
  // gone by then.
  const auto attach = [self = engine::LifeRef<Player>(this),
                       done = std::move(completed)](engine::SceneObject& ai) {
    if (!self || !self->aiBehaviorManager()) return;
    self->aiBehaviorManager()->AddCooperatedAi(&ai, false, 0, [self, done] {
      if (!self) return;
      // The flag is read now and not when the load was requested, because the bot may have been
      // disabled in between.
      if (self->aiEnabled_ && self->robotAI_) self->robotAI_->InitRobotSkillData();
      if (done) done();
      if (LockstepManager::Instance && LockstepManager::Instance->HasStarted()) self->StartRobotAI();
    });
    self->aiBehaviorManager()->GoRefresh();
  };
  const auto load = [](const std::string& name, const std::function<void(engine::SceneObject*)>& loaded) {
    VTPackSystem::ResourceManager::Instance->LoadForBattle(name, VTPackSystem::ResourceType::RobotAI, loaded);
  };
  // Both lambdas are captured by value, since the callbacks can run after this method has
  // returned. If the wanted template is missing, "RobotAI" is tried once.
  load(GetRobotAIName(aiResName), [attach, load](engine::SceneObject* ai) {
    if (ai) return attach(*ai);
    load("RobotAI", [attach](engine::SceneObject* common) {
      if (common) attach(*common);
    });
  });
}

void Player::StartRobotAI() {
  // Dead bots start when they are revived.
  if (robotAI_ && aiEnabled_ && !isDead) robotAI_->StartRobotAI();
}

// The state change handler of players that are no bots.
std::optional<BaseState*> Player::OnHandleStateChanged(BaseState*, BaseState& next) {
  const StateKind kind = KindOf(&next);
  // The mark of an own skill lasts through states of the kinds Attack and Other. Any other kind
  // ends it, so that the next attack counts as one of the weapon or scroll again.
  if (kind != StateKind::Attack && kind != StateKind::Other) usesOwnSkill = false;
  if (!hasWeapon() || !weapon) return std::nullopt;
  const bool castable = weapon->IsCastable();
  // The weapon is hidden only if it can't be cast, has data, and these ask for it. An empty weapon
  // without hideOnNoAmmo stays visible.
  weapon->Show(castable || !weapon->weaponData || !weapon->weaponData->hideOnNoAmmo);
  const bool isHeld = !isMount && equipObj == weapon.Get();
  // Past this line a weapon in hand can't be cast and the player is about to idle; the weapon's
  // own idle state then takes the place of the common one.
  if (castable || next.name != "Idle" || !isHeld || !weapon->aiDetail) return std::nullopt;
  // Not every weapon has an idle state of its own.
  BaseState* const idle = GetStateByName(weapon->aiDetail->idleStateName);
  return idle ? std::optional(idle) : std::nullopt;
}

void Player::OnUnlocked() {
  if (robotAI_ && aiEnabled_) robotAI_->OnUnlocked();
}

void Player::LockCharacterAI(bool lock) {
  FightableCharacter::LockCharacterAI(lock);
  if (lock) {
    inputManager_.ClearBattleKeys();
  } else {
    // Taps made during the lock must not set off attacks after it.
    inputManager_.DropTaps();
  }
}

// ---- A tick

void Player::OnFixedUpdate() {
  FightableCharacter::OnFixedUpdate();
  // Tested after the base tick, which may have ended this object.
  if (!Lives()) return;
  // Stands before the test for locked and dead players, so that the keys go through their tick in
  // those states, too.
  inputManager_.EndTick();
  if (robotAI_ && aiEnabled_) robotAI_->OnStepped();
  if (customization_) customization_->DoUpdate();
  // A locked or dead player stops here. Its cooldowns don't advance in that time either.
  if (locked || isDead) return;
  if (IsValidPlayer()) cooldown.OnFixedUpdate();
  // Each of the two returns at once if isMount doesn't suit it, so only one of them moves the
  // player.
  MoveMount();
  MovePlayer();
}

bool Player::IsSelfMoving() const {
  // Depends on the Move key alone and has nothing to do with isSelf(): it can be true for any
  // player on any device.
  return movable && inputManager_.IsBattleKeyDown(BattleKeyType::Move);
}

void Player::ResetMoveSpeed() {
  movementSpeed = GetAdjustedMoveSpeed(playerData.moveSpeed);
}

LFloat Player::GetAdjustedMoveSpeed(LFloat) const {
  // The argument is ignored. Starting from the speed in playerData each time keeps adjustments
  // from piling up on a speed that is already adjusted.
  return FightableCharacter::GetAdjustedMoveSpeed(playerData.moveSpeed);
}

void Player::MovePlayer() {
  if (isMount || !IsSelfMoving() || !moveAgent()) return;
  ResetMoveSpeed();
  const LVector3 direction = inputManager_.MoveDir();
  // During an attack the player walks without turning, so that the attack keeps its direction.
  if (!isAttacking) moveAgent()->LookTo(direction);
  Walk(direction);
}

// A mount turns while its state sets `rotable`, and then runs straight on.
void Player::MoveMount() {
  if (!isMount || !moveAgent()) return;
  if (rotable) {
    lastMoveDir = inputManager_.MoveDir();
    moveAgent()->LookTo(lastMoveDir);
  } else if (IsSelfMoving()) {
    ResetMoveSpeed();
    // The direction held now is ignored; the Move key only decides whether the mount runs.
    Walk(lastMoveDir);
  }
}

void Player::Walk(const LVector3& direction) {
  const LVector3 way = direction * (movementSpeed * kTick);
  // Taken before the move, so that AssistCamera can tell how far the player really got. Only this
  // device's player needs it.
  const engine::Vector3 shownAt = isSelf() ? GetTransform().GetPosition() : engine::Vector3::Zero();
  moveAgent()->Move(way);
  // The floats go to the camera only; the move itself was made in fixed-point numbers.
  AssistCamera(shownAt, engine::Vector3{way.x.ToFloat(), way.y.ToFloat(), way.z.ToFloat()});
}

void Player::AssistCamera(engine::Vector3 lastPos, engine::Vector3 deltaMove) {
  if (!MainCamera::current || !isSelf() || !movable) return;
  // Turning towards the locked opponent comes first. The stick turns the camera only if there is
  // no such opponent or DoRunRotOppo returns false.
  if (lockedOpponent() &&
      MainCamera::current->DoRunRotOppo(GetTransform(), lockedOpponent()->GetTransform(), false)) {
    return;
  }
  const engine::Vector2 axis = inputManager_.moveAxis;
  const float wanted = deltaMove.Length();
  // Also keeps the divisions below from dividing by zero: a nonzero x gives the axis a length.
  if (axis.x == 0 || wanted <= 0) return;
  const float moved = (lastPos - GetTransform().GetPosition()).Length();
  // The turn shrinks when something blocks the way. An axis of (3, 4) gives 3 / 5 = 0.6; if 0.3
  // was wanted but only 0.15 covered, the result is 0.6 * 0.5 = 0.3.
  MainCamera::current->DoRunRot(axis.x / axis.Length() * moved / wanted);
}

// ---- Revival

void Player::RelivePlayer(bool) {
  // Stands before the test of isDead, so that time runs normally again even if the player is
  // already alive.
  if (isSelf()) engine::Service<engine::World>().GetTime().scale = 1;
  if (!isDead) return;
  // OnDeadStateEnd may have switched the object off.
  GetSceneObject().SetActive(true);
  // Must be cleared before ChangeHP, because OnHPChanged removes all statuses and stops movement
  // while isDead is true.
  isDead = false;
  for (const KeyRelease& release : kKeyReleases) {
    if (release.isClearedOnRevival) inputManager_.SetBattleKey(release.key, BattleKeyState::KeyNone);
  }
  ChangeHP(maxHP(), nullptr, ChangeStatus::None);
  ChangeSP(maxSP(), ChangeStatus::None);
  ChangeTP(maxTP(), ChangeStatus::None);
  // The last state may have hidden the model and disabled the collider.
  EnableRender(true);
  EnableCollider(true);
  // Death removed all statuses, those of passive skills included, so they are generated anew.
  GenerateInitialBuffs();
  // If the change to "Relive" fails, the player must still leave its dead state, so it idles.
  if (!ChangeStateByName("Relive", true)) ChangeToIdleState(true);
  if (!statusEffectOnRelive.empty()) AddStatusEffect(statusEffectOnRelive, &GetSceneObject());
  if (robotAI_ && aiEnabled_) robotAI_->OnRelive();
  Messenger::Broadcast(MessengerEvents::ON_PLAYER_RELIVE, playerID());
}

// ---- What is shown

void Player::ShowWeaponPart(engine::SceneObject& part, bool visible) {
  visible = visible && weapon && equipObj == weapon.Get();
  // Only a real change goes on, so stealth hears of a weapon part when it appears and not on
  // repeated calls.
  if (part.IsActiveSelf() == visible) return;
  part.SetActive(visible);
  if (visible) stealth.OnChangeWeapon();
}

void Player::OnLevelUp() {
  if (headInfo()) headInfo()->SetLevel(level());
}

void Player::SetHeadInfo(engine::Transform* headInfoTR, bool ignoreLvFmt) {
  FightableCharacter::SetHeadInfo(headInfoTR, ignoreLvFmt);
  if (!headInfo()) return;
  headInfo()->SetName(playerData.name);
  headInfo()->SetLevel(playerData.level);
  headInfo()->SetTitleName(playerData.titleName);
}

void Player::InitUI() {
  FightableCharacter::InitUI();
  Messenger::Broadcast(MessengerEvents::ON_ADD_FLOATING_CHAR_GOLDTIPS, this,
                       &GetFloatingPivot("ExpTipsPivotOffset"));
  Messenger::Broadcast(MessengerEvents::ON_CHARACTER_MAXHP_CHANGED, static_cast<FightableCharacter*>(this),
                       maxHP());
}

void Player::UnintUI() {
  FightableCharacter::UnintUI();
  Messenger::Broadcast(MessengerEvents::ON_REMOVE_FLOATING_CHAR_GOLDTIPS, this);
}

void Player::Dump(engine::JsonObject& json) {
  FightableCharacter::Dump(json);
  if (!aiEnabled_) inputManager_.Dump(json);
  json.Set("canMove", IsSelfMoving());
  json.Set("movable", movable);
  if (moveAgent()) moveAgent()->Dump(json);
}

void Player::DumpBuffer(std::string& text) {
  FightableCharacter::DumpBuffer(text);
  // Reading lookTargetCount_ also sets it to 0, so "lc 0" means that no attack has aimed since the
  // last such dump.
  text += engine::Format(
      "moveDown {0} Attack {1} Skill {2} m {3} lc {4} ", inputManager_.IsBattleKeyDown(BattleKeyType::Move),
      inputManager_.IsBattleKeyDown(BattleKeyType::Attack),
      inputManager_.IsBattleKeyDown(BattleKeyType::Skill), movable, std::exchange(lookTargetCount_, 0));
}

}  // namespace battle

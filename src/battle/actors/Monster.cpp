/*
 * Runs a fighter from its spawn to its death: fills its values from the monster tables, raises or
 * lowers them in fury, and reports its hits and its end. A spawner calls Init, which ties the
 * bond, registers the monster, loads its data and starts its controller; InitLocally is the
 * shorter way without a spawner. Fury is kept as a status, which the value getters and the body's
 * material follow. `bond_` leads back to the spawner for rewards, drops and the choice to show no
 * head info. Despawning and destruction both pass through LeaveBattle, which takes the monster off
 * the battlefield.
 */
#include "battle/actors/Monster.h"

#include "battle/actors/ActorEvents.h"
#include "battle/data/GameGlobalSettings.h"
#include "battle/data/LandedHit.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/data/SkillDataManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/ScriptTableAccess.h"
#include "engine/As.h"
#include "engine/base/Log.h"

namespace battle {

using core::Messenger;

void Monster::FuryInfo::Describe(engine::TypeBuilder<FuryInfo>& type) {
  using Self = FuryInfo;
  type.Fields<&Self::timeFactor, &Self::attackFactor, &Self::moveSpeedFactor>();
}

void Monster::Describe(engine::TypeBuilder<Monster>& type) {
  using Self = Monster;
  type.Base<FightableCharacter>().Base<IMonster>();
  type.Fields<&Self::furyInfo, &Self::bodyMesh, &Self::destroyOnDead, &Self::showHeadInfoStates,
              &Self::baseAttackIdleTimeFactor>()
      .InertFields<&Self::monsterIcon, &Self::isMachine>();
}

// ---- Creation and end

void Monster::OnCreated() {
  FightableCharacter::OnCreated();
  isFloatingCharInfoEnabled = true;
  // A mesh set by designers wins over the one found among the children. Without either,
  // ShowFuryMaterial does nothing.
  if (!bodyMesh) bodyMesh = GetSceneObject().GetComponentInChildren<engine::SkinnedMeshRenderer>();
}

void Monster::OnSpawned(engine::ObjectPool& pool) {
  FightableCharacter::OnSpawned(pool);
  // Paired with StopListening in OnDespawned, so that copies waiting in the pool don't lock on to
  // a player.
  Listen(MessengerEvents::LOCK_PLAYER_AS_OPPONENT, &Monster::OnLockPlayerAsOpponent);
}

void Monster::OnDespawned(engine::ObjectPool& pool) {
  LeaveBattle();
  FightableCharacter::OnDespawned(pool);
  StopListening(MessengerEvents::LOCK_PLAYER_AS_OPPONENT, &Monster::OnLockPlayerAsOpponent);
}

void Monster::OnDestroyed() {
  LeaveBattle();
  FightableCharacter::OnDestroyed();
}

void Monster::LeaveBattle() {
  // The flag comes first because ShowHeadInfo(false) gives up the bar's `bearer` only once it is
  // set. The bond is cut after that, as ShowHeadInfo still asks the spawner for `noHeadInfo`. A
  // monster may pass through here on despawning and again on destruction, so each step has to bear
  // being repeated.
  deathTold_ = true;
  EnableFuryMode(false);
  ShowHeadInfo(false);
  baseFXInstances_.Clear();
  bond_.Cut(*this);
  Battlefield::current->RemoveCharacter(*this);
}

// ---- Set-up

bool Monster::Init(MonsterSource& source, const MonsterSpawnInfo& info, const MonsterBonusInfo& bonusInfo) {
  // Tie the bond before anything touches the head info: ShowHeadInfo and UpdateHeadInfo read
  // `noHeadInfo` through it.
  bond_.Tie(source, info);
  monsterID = info.monsterID;
  networkID(info.networkID);
  groupID = info.groupID;
  groupIndex = info.groupIndex;
  level(info.level);
  strategyLevel = info.strategyLevel;
  faction(info.faction);
  isBoss = info.isBoss == 1;
  // Register the monster only now that it has its name. Copies that only fill the pool are never registered.
  Battlefield::current->AddCharacter(*this);
  if (fsm()) fsm()->InitStated = false;
  InitUI();
  const MonsterData* const data = MonsterDataManager::GetMonsterData(monsterID, info.level);
  if (!data) {
    // Release the monster: without data it couldn't fight.
    engine::Log::Error("Cannot find config for monster [{0}] - level [{1}]", monsterID, info.level);
    Release();
    return false;
  }
  SetupMonsterData(*data, bonusInfo, nullptr);
  Messenger::Broadcast(MessengerEvents::ON_MONSTER_INIT, monsterID, GetSceneObject().GetName(), this);
  // Comes after SetupMonsterData, since the monster's own immunities and buff time bonuses are
  // read from `monsterData`.
  AddPassiveEffect(info.effects);
  CreateFactionEffect();
  ResetUIData();
  InitController();
  return true;
}

void Monster::InitLocally(const MonsterData& data, int32_t monsterLevel, int32_t strategy, int32_t netID) {
  // Leaves out what Init takes from the spawn info, such as faction, group and passive effects,
  // and doesn't start the controller. The faction stays what it was: `kFaction` from the
  // constructor, unless something has changed it.
  monsterID = data.monsterID;
  level(monsterLevel);
  strategyLevel = strategy;
  networkID(netID);
  Battlefield::current->AddCharacter(*this);
  InitUI();
  SetupMonsterData(data, {}, nullptr);
}

namespace {

// Raises the value by a share of itself and cuts off the fraction: a bonus of 0.5 turns 100 into
// 150 and 33 into 49. A bonus of 0 changes nothing.
int32_t AddBonus(int32_t value, LFloat bonus) {
  return static_cast<int32_t>(value * (LFloat::Precision + bonus.RawValue()) / LFloat::Precision);
}

}  // namespace

void Monster::SetupMonsterData(const MonsterData& data, const MonsterBonusInfo& bonusInfo,
                               IMonster* original) {
  // Keeps the address, not a copy, so the data must live as long as the monster uses it.
  monsterData = &data;
  attackIdleTimeFactor = baseAttackIdleTimeFactor;
  baseFXInstances_.Play(data.baseFXs, GetSceneObject(), shadow() ? &shadow()->GetSceneObject() : nullptr);
  monsterName = data.name;
  monsterHeadIcon = data.icon;
  attack(data.basicAttack);
  defence(data.basicDefence);
  crit = data.basicCrit;
  critResist = data.basicCritResist;
  maxSP(data.maxSP);
  if (const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get()) {
    flinchFactor = settings->GetWeightFlinchFactor(data.weight);
    floatFactor = settings->GetWeightFloatFactor(data.weight);
  }
  fxScale(data.fxScale);
  fxClass = data.fxClass;
  int32_t hp = data.basicHP;
  // The HP left to the original replace the table's, and the bonus then applies to them. With 40
  // left and a bonus of 0.5, the new monster gets 60 as both its maximum and its current HP.
  if (original) {
    hp = original->GetCharacter()->curHP();
    AddStatus(CharacterStatusMask::HasSplitted);
  }
  // At least 1: without HP it could never die, and its spawner would wait forever.
  maxHP(std::max(1, AddBonus(hp, bonusInfo.hpBonus)));
  // Reads back the table's value stored above. The getter applies the fury factor, so the monster
  // must not be furious here, or the factor would become part of the stored attack.
  attack(AddBonus(attack(), bonusInfo.attBonus));
  defence(AddBonus(defence(), bonusInfo.defBonus));
  curHP(maxHP());
  curSP(0);
  curTP(maxTP());
  TellHP();
}

// Takes the script's values as they are, without the spawner's bonuses, and fills the HP up to the
// new maximum.
void Monster::UpdateAttributes(const engine::ScriptTable& data) {
  maxHP(std::max(1, CommonExtern::GetInt(data, "maxHP")));
  attack(CommonExtern::GetInt(data, "attack"));
  defence(CommonExtern::GetInt(data, "defence"));
  curHP(maxHP());
  TellHP();
}

// Updates the health bar over the monster's head.
void Monster::TellHP() {
  Messenger::Broadcast(MessengerEvents::ON_CHANGE_HP_FLOATING_TEXT, static_cast<FightableCharacter*>(this),
                       *HPChangeArgs::Make(HPChangeEffect::None, HPChangeValueType::Ignore, 0));
}

void Monster::AddPassiveEffect(const std::vector<std::string>& effects) {
  if (!statusController()) return;
  for (const std::string& name : effects) {
    if (!name.empty()) AddBuff(name, 1, LFloat::zero, BuffType::None, &GetSceneObject(), {}, false);
  }
}

// ---- Values

int32_t Monster::attack() const {
  // The stored value stays unscaled, so nothing has to be restored when fury ends. A stored 33
  // with a factor of 1.5 gives 49.5, which is cut to 49.
  const int32_t stored = FightableCharacter::attack();
  if (!ContainsStatus(CharacterStatusMask::Furious)) return stored;
  return engine::TruncateTo<int32_t>(static_cast<float>(stored) * furyInfo.attackFactor);
}

CharacterGender Monster::gender() const {
  return monsterData ? monsterData->gender : FightableCharacter::gender();
}

LFloat Monster::ScaleAttackIdle(LFloat duration) const {
  // The two factors multiply: a pause of 2 with 0.5 here and 0.5 for fury becomes 0.5. An
  // `attackIdleTimeFactor` of 0 or less is ignored, so it can't remove the pause.
  if (attackIdleTimeFactor > 0) duration *= LFloat(attackIdleTimeFactor);
  if (ContainsStatus(CharacterStatusMask::Furious)) duration *= LFloat(furyInfo.timeFactor);
  return duration;
}

LFloat Monster::GetAdjustedMoveSpeed(LFloat moveSpeed) const {
  const LFloat adjusted = FightableCharacter::GetAdjustedMoveSpeed(moveSpeed);
  return ContainsStatus(CharacterStatusMask::Furious) ? adjusted * LFloat(furyInfo.moveSpeedFactor)
                                                      : adjusted;
}

LFloat Monster::GetBuffTimeBonus(const std::string& effectName) {
  if (!monsterData) return LFloat::zero;
  const auto found = std::ranges::find(monsterData->buffTimeBonuses, effectName, &BuffTimeBonus::buffName);
  return found == monsterData->buffTimeBonuses.end() ? LFloat::zero : found->timeBonus;
}

bool Monster::OnTestImmune(const CharacterEffect& buff) const {
  if (FightableCharacter::OnTestImmune(buff)) return true;
  // The list is a pointer that may be null; the monster then has just the immunities of the base
  // class.
  const auto* const immune = monsterData ? monsterData->immnueBuffs : nullptr;
  return immune && std::ranges::find(*immune, buff.name) != immune->end();
}

// ---- Skills

bool Monster::FindSkillData(int32_t skillID, SkillInitiativeData& data) const {
  return SkillDataManager::GetMonsterSkillData(skillID, data);
}

bool Monster::FindSkillData(const std::string& stateName, SkillInitiativeData& data) const {
  return monsterData && SkillDataManager::GetMonsterSkillData(stateName, *monsterData, data);
}

bool Monster::GenerateStatusEffectByStateName(const std::string& stateName, int32_t, int32_t prevFrame,
                                              int32_t curFrame, FightableCharacter& owner) {
  const MonsterSkillData* const skill = MonsterDataManager::GetMonsterSkillData(monsterID, stateName);
  if (!skill) return false;
  bool added = false;
  for (const StatusEffectInfo& effect : skill->statusEffects) {
    // An effect starts if its frame lies after `prevFrame` and up to `curFrame`. From 4 to 6,
    // effects of frames 5 and 6 start, but not one of frame 4, which belongs to the step before.
    // Steps that follow on from each other thus add no effect twice.
    if (effect.startFrame <= prevFrame || effect.startFrame > curFrame) continue;
    if (effect.effectName.empty()) {
      engine::Log::Error("Tring to generate status effect for [{0}] of [{1}] with empty status effect name.",
                         stateName, GetSceneObject().GetName());
      continue;
    }
    owner.AddStatusEffect(effect.effectName, &GetSceneObject());
    added = true;
  }
  return added;
}

void Monster::RemoveStatusEffectByStateName(const std::string& stateName, int32_t, int32_t curFrame,
                                            FightableCharacter& owner) {
  const MonsterSkillData* const skill = MonsterDataManager::GetMonsterSkillData(monsterID, stateName);
  if (!skill) return;
  for (const StatusEffectInfo& effect : skill->statusEffects) {
    // Takes back only what can have started: if the state ends at frame 5, an effect due at frame
    // 8 is left alone, as the owner may have it from elsewhere.
    if (effect.autoRemove && effect.startFrame <= curFrame && !effect.effectName.empty()) {
      owner.RemoveStatusEffect(effect.effectName);
    }
  }
}

// ---- Fights

// Picks the first living player, the same on every device.
void Monster::OnLockPlayerAsOpponent() {
  for (const auto& player : Battlefield::current->GetRealPlayers()) {
    if (player && !player->isDead) return lockedOpponent(player.Get());
  }
  // With no living player, the old lock is dropped instead of staying on a dead one.
  lockedOpponent(nullptr);
}

void Monster::OnAttacked(const LandedHit& hit) {
  FightableCharacter::OnAttacked(hit);
  auto* const player = engine::As<Player>(hit.attacker.GetOwner());
  if (!player) return;
  Messenger::Broadcast(MessengerEvents::ON_ATTACK_MONSTER, player, hit.damage);
  if (player->isSelf()) Messenger::Broadcast(MessengerEvents::ON_BATTLE_UI_MONSTER_ATTACKED, this, isDead);
}

void Monster::OnDamaged(FightableCharacter* attacker, int32_t value, ChangeStatus status,
                        const std::string& buffName, bool ignoreDeadState, int32_t lastHP) {
  // The base call may end this monster's existence, so `self` is tested before any member is read
  // again.
  const engine::Ref<Monster> self(this);
  FightableCharacter::OnDamaged(attacker, value, status, buffName, ignoreDeadState, lastHP);
  // The flag is set only once the monster is dead, as the tests before it stop the evaluation.
  // Damage to a body whose flag is set ends here, so reward, drops and report aren't repeated.
  if (!self || !isDead || std::exchange(deathTold_, true)) return;
  ShowHeadInfo(false);
  EnableFuryMode(false);
  bond_.RequestReward(SimulatedPosition());
  if (const MonsterSpawnInfo* const info = bond_.info()) {
    Battlefield::current->MonsterDropFood(*this, info->foodSpawnInfos, transform3D()->position());
    Battlefield::current->MonsterDropWeapon(*this, info->weaponSpawnInfos, transform3D()->position());
  }
  bond_.TellDeath(*this, attacker);
}

void Monster::OnDeadStateEnd() {
  if (destroyOnDead) Release();
}

void Monster::Clone(const LVector3&, const std::string&) {
  if (bond_.source()) AddStatus(CharacterStatusMask::HasSplitted);
}

// ---- Fury

void Monster::EnableFuryMode(bool enabled) {
  // Changes only the status. The getters look it up whenever they are asked, and
  // OnStatusMaskChanged brings the material into line.
  if (enabled) {
    AddStatus(CharacterStatusMask::Furious);
  } else {
    RemoveStatus(CharacterStatusMask::Furious);
  }
}

void Monster::OnStatusMaskChanged() {
  ShowFuryMaterial(ContainsStatus(CharacterStatusMask::Furious));
}

void Monster::ShowFuryMaterial(bool show) {
  const GameGlobalSettings* const settings = GameGlobalSettings::Instance.Get();
  engine::Material* const fury = settings ? settings->monsterOptions.monsterFuryMaterial.Get() : nullptr;
  if (!bodyMesh || !fury) return;
  const auto isFury = [&](const engine::Ref<engine::Material>& material) {
    // The renderer's own copies of a material add " (Instance)" to its name.
    return material && std::string_view(material->name).substr(0, material->name.find(" (Instance)")) ==
                           std::string_view(fury->name);
  };
  const auto& worn = bodyMesh->GetSharedMaterials();
  // Returns if the front material already fits. Other statuses change the mask, too, and without
  // this test each change during fury would add one more fury material. A front material named "X
  // (Instance)" counts as "X".
  if ((!worn.empty() && isFury(worn.front())) == show) return;
  // The result is held until the method ends, so the materials are both read and set during its
  // lifetime.
  const auto uncovered = CharacterView::Uncover(bodyMesh->GetSceneObject());
  auto materials = bodyMesh->GetSharedMaterials();
  if (show) {
    materials.insert(materials.begin(), fury);
  } else {
    // The test above found the fury material in front, so this erases that one and the list can't
    // be empty.
    materials.erase(materials.begin());
  }
  bodyMesh->SetMaterials(std::move(materials));
}

void Monster::EnableBaseFXs(bool enabled) {
  FightableCharacter::EnableBaseFXs(enabled);
  baseFXInstances_.Enable(enabled);
}

// ---- Head info

void Monster::OnStateChanged(BaseState* newState, BaseState* previousState) {
  FightableCharacter::OnStateChanged(newState, previousState);
  // Goes on only while the bar is hidden, so entering a further listed state doesn't restart its
  // opening animation.
  if (!newState || !headInfo() || headInfo()->GetSceneObject().IsActiveSelf()) return;
  if (std::ranges::find(showHeadInfoStates, newState->name) != showHeadInfoStates.end()) ShowHeadInfo(true);
}

void Monster::SetHeadInfo(engine::Transform* headInfoTR, bool ignoreLvFmt) {
  FightableCharacter::SetHeadInfo(headInfoTR, ignoreLvFmt);
  UpdateHeadInfo();
}

void Monster::ShowHeadInfo(bool show) {
  if (!headInfo() || (bond_.source() && bond_.source()->noHeadInfo)) return;
  if (!show) {
    headInfo()->GetSceneObject().SetActive(false);
    // A living monster stays the bearer of its hidden bar. One whose flag is set lets go, which
    // allows another monster to take the bar over.
    if (deathTold_) headInfo()->bearer = nullptr;
    return;
  }
  // Take over the bar of a boss that is gone.
  if (!headInfo()->bearer) SetHeadInfo(&headInfo()->GetTransform(), headInfo()->ignoreLvFmt);
  headInfo()->StartOpenAnimation(GetHpRatio(), "HP");
  // Without any maximum there is nothing to divide by, and the bar opens at 0.
  headInfo()->StartOpenAnimation(maxResilience > 0 ? resilience / maxResilience : 0, "Resilience");
}

void Monster::UpdateHeadInfo() {
  if (!headInfo()) return;
  if (bond_.source() && bond_.source()->noHeadInfo) return headInfo()->GetSceneObject().SetActive(false);
  headInfo()->SetName(monsterName);
  headInfo()->SetHeadIcon(monsterHeadIcon);
  headInfo()->SetHP(curHP(), maxHP(), *this);
  headInfo()->SetResilience(resilience, maxResilience);
  headInfo()->SetLevel(level());
}

void Monster::ResetUIData() {
  // With states listed, the message asks for the head info first and the bar is hidden second,
  // since ShowHeadInfo does nothing as long as there is no head info. OnStateChanged opens it
  // later.
  if (showHeadInfoStates.empty()) return;
  Messenger::Broadcast(MessengerEvents::ON_SET_MONSTER_HEAD_INFO, &GetSceneObject());
  ShowHeadInfo(false);
}

}  // namespace battle

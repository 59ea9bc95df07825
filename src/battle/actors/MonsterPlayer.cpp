/*
 * Each spawn ties the bond to its source, looks up the monster's data, subscribes to the player's
 * events and hands the scripts a table of values to set the player up from. After that the
 * player's events drive the monster: a death requests the reward and is reported to the source,
 * and the end of the dead state returns the object to its pool. Despawning takes back the
 * subscriptions, the effects and the bond, so that the next spawn starts clean on the same object.
 */
#include "battle/actors/MonsterPlayer.h"

#include "battle/actors/ActorEvents.h"
#include "battle/actors/Monster.h"
#include "battle/data/GameLayer.h"
#include "battle/data/MonsterDataManager.h"
#include "battle/fighters/ports/Battlefield.h"
#include "core/ScriptHost.h"
#include "engine/As.h"
#include "engine/ObjectPool.h"

namespace battle {

using core::Messenger;

void MonsterPlayer::Describe(engine::TypeBuilder<MonsterPlayer>& type) {
  type.Base<Component>().Base<IMonster>();
}

// ---- Set-up

bool MonsterPlayer::Init(MonsterSource& source, const MonsterSpawnInfo& info, const MonsterBonusInfo&) {
  // Tie before the checks that can fail. A monster without data is released below, and when it
  // despawns, `Cut` can report to the source only if the bond already knows it.
  bond_.Tie(source, info);
  networkID_ = info.networkID;
  monsterID_ = info.monsterID;
  level_ = info.level;
  const MonsterData* const data = MonsterDataManager::GetMonsterData(monsterID_, level_);
  if (!data || !player_) {
    OnDeadStateEnd();
    return false;
  }
  BindPlayerEvents();
  baseFXInstances_.Play(data->baseFXs, GetSceneObject());
  player_->fxClass = data->fxClass;
  BuildPlayerInfo(*data, info.faction, info.strategyLevel);
  // Set `fxScale` only now: `BuildPlayerInfo` has reset it, as the table that it gives to scripts has no
  // `fxScale`.
  player_->playerData.fxScale = data->fxScale;
  Messenger::Broadcast(MessengerEvents::ON_MONSTER_PLAYER_INIT, info.faction, GetSceneObject().GetName(),
                       this);
  return true;
}

// Sets the monster up without a source: no bond is tied, so after a despawn has cut the last one,
// a death here brings neither a reward nor a report.
void MonsterPlayer::InitLocally(const MonsterData& data, int32_t monsterLevel, int32_t strategyLevel,
                                int32_t netID) {
  if (!player_) return;
  BindPlayerEvents();
  monsterID_ = data.monsterID;
  // Set this before `BuildPlayerInfo`, which reads the level from the field and not from a
  // parameter.
  level_ = monsterLevel;
  networkID_ = netID;
  BuildPlayerInfo(data, Monster::kFaction, strategyLevel);
}

void MonsterPlayer::BuildPlayerInfo(const MonsterData& data, int32_t faction, int32_t strategyLevel) {
  // A missing list must still overwrite the old one, or a reused object would keep the immunities
  // of its previous monster.
  player_->immuneBuffs = data.immnueBuffs ? *data.immnueBuffs : std::vector<std::string>();
  if (!core::ScriptHost::current) return;
  const engine::ScriptTable info = core::ScriptHost::current->NewTable(0, 14);
  // `maxHP` and `attack` are raised to at least 1 below, so a `basicHP` of 0 gives 1.
  const auto set = [&](std::string_view key, const auto& value) { info->Set(key, engine::Value::Of(value)); };
  set("playerID", Battlefield::current->GenerateNextMonsterPlayerID());
  set("name", data.name);
  set("level", level_);
  set("faction", faction);
  set("strategyLevel", strategyLevel);
  set("maxHP", static_cast<double>(std::max(1, data.basicHP)));
  set("attack", std::max(1, data.basicAttack));
  set("isMonster", true);
  set("currentHeroID", data.heroID);
  set("moveSpeed", data.heroMoveSpeed);
  set("armor", data.basicArmor);
  set("armorRecoveryTime", data.armorRecoveryTime);
  set("armorDamageCoefficient", ARMOR_DAMAGE_COEFFICIENT);
  set("property", 0);
  MonsterDataManager::SetupMonsterPlayer(&GetSceneObject(), info);
}

void MonsterPlayer::BindPlayerEvents() {
  Listen(player_->onDead, &MonsterPlayer::OnDead);
  Listen(player_->onDeadStateEnd, &MonsterPlayer::OnDeadStateEnd);
  Listen(player_->onEnableBaseFXs, &MonsterPlayer::OnEnableBaseFXs);
  Listen(player_->onAttacked, &MonsterPlayer::OnAttacked);
}

// Has to mirror `BindPlayerEvents`: a handler left bound here would be bound a second time at the
// next spawn.
void MonsterPlayer::OnDespawned(engine::ObjectPool&) {
  if (player_) {
    StopListening(player_->onDead, &MonsterPlayer::OnDead);
    StopListening(player_->onDeadStateEnd, &MonsterPlayer::OnDeadStateEnd);
    StopListening(player_->onEnableBaseFXs, &MonsterPlayer::OnEnableBaseFXs);
    StopListening(player_->onAttacked, &MonsterPlayer::OnAttacked);
  }
  baseFXInstances_.Clear();
  bond_.Cut(*this);
}

// ---- Events of the player

void MonsterPlayer::OnDead(FightableCharacter* attacker, FightableCharacter&) {
  // Request the reward first: listeners to the death may end the monster, and `Cut` then drops the
  // spawn record that the reward is read from.
  bond_.RequestReward(player_->SimulatedPosition());
  bond_.TellDeath(*this, attacker);
}

void MonsterPlayer::OnDeadStateEnd() {
  engine::ObjectPool::Release(PoolKey::MONSTER, GetSceneObject());
}

void MonsterPlayer::OnAttacked(const FightContext& context) {
  const auto* const attacker = engine::As<Player>(context.character.Get());
  if (attacker && attacker->isSelf()) {
    Messenger::Broadcast(MessengerEvents::ON_BATTLE_UI_MONSTER_ATTACKED, player_.Get(), player_->isDead);
  }
}

}  // namespace battle

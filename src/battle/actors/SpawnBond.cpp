/*
 * `TellDeath` and `Cut` both report the monster to its source, and whichever comes first wins:
 * each takes `source_` out before it calls anything, so a later or nested call finds null. Only
 * `TellDeath` also broadcasts the death.
 */
#include "battle/actors/SpawnBond.h"

#include "battle/actors/ActorEvents.h"
#include "battle/fighters/FightableCharacter.h"
#include "battle/fighters/ports/Battlefield.h"

namespace battle {

using core::Messenger;

void SpawnBond::Tie(MonsterSource& source, const MonsterSpawnInfo& info) {
  source_ = &source;
  info_ = std::make_shared<const MonsterSpawnInfo>(info);
  rewardRequested_ = false;
}

void SpawnBond::Cut(IMonster& monster) {
  const auto source = std::exchange(source_, nullptr);
  // The record outlives the death report and is dropped only here, so it can still be read while
  // the monster lies dead.
  info_.reset();
  if (source && Battlefield::current->IsInBattleRoom()) source->OnMonsterDead(monster);
}

void SpawnBond::RequestReward(engine::Vector3 position) {
  if (!info_ || std::exchange(rewardRequested_, true)) return;
  Battlefield::current->DropRoomRewards(info_->rewardData, position);
}

void SpawnBond::TellDeath(IMonster& monster, FightableCharacter* attacker) {
  const auto source = std::exchange(source_, nullptr);
  if (!source) return;
  // Copy `info_`: a listener may end the monster, and this object with it.
  const auto info = info_;
  source->OnMonsterDead(monster);
  Messenger::Broadcast(MessengerEvents::ON_MONSTER_DEAD, source.Get(), attacker, info);
  Messenger::Broadcast(MessengerEvents::ON_MONSTER_DEAD_WITH_FACTION, info->faction);
}

}  // namespace battle

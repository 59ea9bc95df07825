// Ties a monster to its source: the record by which it was placed, its reward, and the news of its death.
#pragma once

#include "battle/actors/IMonster.h"
#include "battle/actors/ports/MonsterSource.h"

namespace battle {

class SpawnBond {
 public:
  void Tie(MonsterSource& source, const MonsterSpawnInfo& info);
  // The monster leaves the battle. The source counts it even if it never died.
  void Cut(IMonster& monster);

  // Null without a source; the source also once it has heard of the death.
  MonsterSource* source() const { return source_.Get(); }
  const MonsterSpawnInfo* info() const { return info_.get(); }

  // Once for each monster.
  void RequestReward(engine::Vector3 position);
  void TellDeath(IMonster& monster, FightableCharacter* attacker);

 private:
  engine::Ref<MonsterSource> source_;
  std::shared_ptr<const MonsterSpawnInfo> info_;
  bool rewardRequested_ = false;
};

}  // namespace battle

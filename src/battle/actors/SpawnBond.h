// Connects a monster with the spawner that placed it: holds its spawn record, requests its reward and reports
// its death.
#pragma once

#include "battle/actors/IMonster.h"
#include "battle/actors/ports/MonsterSource.h"

namespace battle {

class SpawnBond {
 public:
  void Tie(MonsterSource& source, const MonsterSpawnInfo& info);
  // Called when the monster leaves the battle. The spawner then counts it as dead, even if it wasn't.
  void Cut(IMonster& monster);

  // Null without a spawner, and after the death was reported.
  MonsterSource* source() const { return source_.Get(); }
  const MonsterSpawnInfo* info() const { return info_.get(); }

  // RequestReward and TellDeath each act at most once for each `Tie`.
  void RequestReward(engine::Vector3 position);
  void TellDeath(IMonster& monster, FightableCharacter* attacker);

 private:
  engine::Ref<MonsterSource> source_;
  std::shared_ptr<const MonsterSpawnInfo> info_;
  bool rewardRequested_ = false;
};

}  // namespace battle

// Spawns the monsters that the server chose for a place of the stage, and counts them until all are dead.
#pragma once

#include "battle/actors/IMonster.h"
#include "battle/actors/ports/MonsterSource.h"
#include "battle/stage/RoomCommandHandler.h"
#include "battle/stage/SpawnPoints.h"

namespace battle {

class MonsterSpawner final : public MonsterSource, public IRoomCommandImplementer {
 public:
  using MonsterRef = PartRef<IMonster>;
  static void Describe(engine::TypeBuilder<MonsterSpawner>& type);

  LFloat defaultSpawnHeightOffset = LFloat::FromRaw(1000);

  engine::Event<> onAllSpawned;
  engine::Event<> onMonsterDead;  // called after the death of each monster

  const std::vector<MonsterRef>& GetAliveMonsters() const { return aliveMonsters_; }
  // Includes monsters that could not be placed.
  int32_t GetDeathCount() const { return deathCount_; }
  // Number of server answers that the spawner has executed.
  int32_t GetRunCount() const { return runCount_; }
  int32_t GetMonsterCount() const { return static_cast<int32_t>(monsterInfos_.size()); }
  bool IsAllDead() const { return deathCount_ >= GetMonsterCount() && aliveMonsters_.empty(); }
  // Whether each living monster's HP ratio is below `part`. The ratio is rounded down to 0 or 1, and the
  // limits in the stages' data rely on that.
  bool AreAllBelow(float part) const;
  bool IsSpawnCompleted() const { return spawnedCount_ == GetMonsterCount(); }

  void Execute(const RoomCommandData& cmdData, RoomCommandHandler& handler) override;
  void Stop() override;
  bool IsFinished() const override { return IsAllDead(); }
  void Destroy() override;
  void OnMonsterDead(IMonster& monster) override;

  void OnDestroyed() override { Release(); }

 private:
  void Release();
  // False if the monster can't be placed; it then counts as dead.
  bool Spawn(const MonsterSpawnInfo& info);
  bool Place(const MonsterSpawnInfo& info, const engine::SceneObject* original);

  std::vector<MonsterSpawnInfo> monsterInfos_;
  std::vector<MonsterRef> aliveMonsters_;  // in the order of spawning
  int32_t deathCount_ = 0;
  int32_t runCount_ = 0;
  int32_t spawnedCount_ = 0;  // includes monsters that could not be placed
  SpawnPoints points_;
};

}  // namespace battle

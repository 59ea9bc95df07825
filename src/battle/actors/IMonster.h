// The interface through which a spawner uses the monsters that it places. Implemented by `Monster` and by
// `MonsterPlayer`, which makes a player's character a monster.
#pragma once

#include "battle/data/MonsterData.h"
#include "battle/data/SpawnInfo.h"
#include "engine/TypeBuilder.h"

namespace battle {

class FightableCharacter;
class MonsterSource;

class IMonster {
 public:
  static void Describe(engine::TypeBuilder<IMonster>&) {}
  virtual ~IMonster() = default;

  // False if the set-up fails; the monster has then returned to its pool.
  virtual bool Init(MonsterSource& source, const MonsterSpawnInfo& info,
                    const MonsterBonusInfo& bonusInfo) = 0;
  virtual FightableCharacter* GetCharacter() = 0;
  virtual int32_t GetNetworkID() const = 0;
  virtual int32_t GetMonsterID() const = 0;
  virtual int32_t GetLevel() const = 0;
  // Null without a spawner.
  virtual const MonsterSpawnInfo* GetSpawnInfo() const = 0;
  virtual void Release() = 0;
  // Sets the monster up without a spawner: it drops no reward, and its death is reported to none.
  virtual void InitLocally(const MonsterData& data, int32_t monsterLevel, int32_t strategyLevel,
                           int32_t networkID) = 0;
};

}  // namespace battle

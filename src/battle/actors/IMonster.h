// What those who place monsters need of one, whether it is a fighter of its own or acts through a player.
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

  // False when it can't be set up; it has then given itself back.
  virtual bool Init(MonsterSource& source, const MonsterSpawnInfo& info,
                    const MonsterBonusInfo& bonusInfo) = 0;
  virtual FightableCharacter* GetCharacter() = 0;
  virtual int32_t GetNetworkID() const = 0;
  virtual int32_t GetMonsterID() const = 0;
  virtual int32_t GetLevel() const = 0;
  virtual void Release() = 0;
  // Without a source: nobody is told of its death, and it leaves nothing behind.
  virtual void InitLocally(const MonsterData& data, int32_t monsterLevel, int32_t strategyLevel,
                           int32_t networkID) = 0;
};

}  // namespace battle

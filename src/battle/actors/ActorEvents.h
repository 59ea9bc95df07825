// Messages sent when a monster is set up or dies.
#pragma once

#include "battle/fighters/FighterEvents.h"

namespace battle {
class Monster;
class MonsterPlayer;
class MonsterSource;
struct MonsterSpawnInfo;
}  // namespace battle

namespace MessengerEvents {

using battle::FightableCharacter;
using battle::Monster;
using battle::MonsterPlayer;
using battle::MonsterSource;
using battle::MonsterSpawnInfo;

inline constexpr Message<MonsterSource*, FightableCharacter*, std::shared_ptr<const MonsterSpawnInfo>>
    ON_MONSTER_DEAD{"OnMonsterDead"};
inline constexpr Message<int32_t, std::string, Monster*> ON_MONSTER_INIT{"OnMonsterInit"};
inline constexpr Message<int32_t, std::string, MonsterPlayer*> ON_MONSTER_PLAYER_INIT{"OnMonsterPlayerInit"};

}  // namespace MessengerEvents

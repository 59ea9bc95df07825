#include "battle/actors/Types.h"

#include "battle/actors/Monster.h"
#include "battle/actors/MonsterPlayer.h"
#include "battle/actors/Puppet.h"
#include "battle/data/DataTypes.h"

namespace battle {

void RegisterActorTypes() {
  AddTypes<MonsterSource, Monster, MonsterPlayer, Puppet>();
}

}  // namespace battle

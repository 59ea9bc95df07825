// Base of spawners, which place monsters and count those that are still alive.
#pragma once

#include "engine/Component.h"

namespace battle {

class IMonster;

class MonsterSource : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<MonsterSource>& type);

  bool noHeadInfo = false;  // this spawner's monsters show no name and health bar over their heads

  // Also called for a monster removed without dying. Ignored for a monster that was already counted as dead.
  virtual void OnMonsterDead(IMonster& monster) = 0;

 protected:
  MonsterSource() = default;
};

}  // namespace battle

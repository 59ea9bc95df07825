// Base of spawners, which place monsters and count those that are left.
#pragma once

#include "engine/Component.h"

namespace battle {

class IMonster;

class MonsterSource : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<MonsterSource>& type);

  bool noHeadInfo = false;  // monsters of this source show no head info
  // Also called for a monster removed without dying. Ignored for a monster that has left before.
  virtual void OnMonsterDead(IMonster& monster) = 0;

 protected:
  MonsterSource() = default;
};

}  // namespace battle

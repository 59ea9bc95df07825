// Who placed a monster and counts those that are left.
#pragma once

#include "engine/Component.h"

namespace battle {

class IMonster;

class MonsterSource : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<MonsterSource>& type);

  bool noHeadInfo = false;  // its monsters show no bars
  // Also for one that went without dying; one that it doesn't have any more is ignored.
  virtual void OnMonsterDead(IMonster& monster) = 0;

 protected:
  MonsterSource() = default;
};

}  // namespace battle

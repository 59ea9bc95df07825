// A scroll: an item with which a player calls a mount to ride.
#pragma once

#include "battle/fighters/EquipObj.h"

namespace battle {

class Scroll final : public EquipObj {
 public:
  static void Describe(engine::TypeBuilder<Scroll>& type);

  int32_t scrollID = 0;
  const ScrollData* scrollData = nullptr;  // the scroll's table row; null until Init has found it

  void Init() override;
  void GetAILoadInfos(AILoadInfos& loadInfos, bool loadAsMainAI) override;
  void OnCastSkill(int32_t changeAmmo) override;
};

}  // namespace battle

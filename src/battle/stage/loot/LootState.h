// Base of the states of rewards and drop items: plays effects and sounds while the state lasts.
#pragma once

#include "lockstep/states/Effects.h"
#include "lockstep/states/GameObjectBaseState.h"

namespace battle {

class LootState : public GameObjectBaseState {
 public:
  static void Describe(engine::TypeBuilder<LootState>& type);

  std::vector<BaseFX> stateFXs;
  std::vector<BaseAudioInfo> audioInfos;

  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void StateEnded(AIBehaviors& fsm) override;

 protected:
  LootState() = default;
  virtual bool clearOtherFXs() const { return false; }
};

}  // namespace battle

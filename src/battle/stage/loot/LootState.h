// What the states of rewards and drop items share: effects and sounds while they last, and the bounces in
// which both fall out.
#pragma once

#include "battle/data/GameGlobalSettings.h"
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

class LootArc {
 public:
  using DropArgs = GameGlobalSettings::RewardOptions::DropArgs;
  static const GameGlobalSettings::RewardOptions& GetOptions();

  // With two draws of the simulation.
  void Begin();
  // One tick's way in the item's own space.
  LVector3 Step();
  // Off the ground again, slower.
  void Bounce();
  bool IsOver() const { return vSpeed_ <= args_.stopSpeedV; }

 private:
  DropArgs args_;
  LFloat hSpeed_;
  LFloat vSpeed_;  // after the last bounce
  LFloat moveTime_;
  bool barelyLeft_ = false;  // the ground, after the bounce before
};

}  // namespace battle

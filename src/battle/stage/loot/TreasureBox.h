// A box that plays its opening animation, then requests its content on the device of the player who opened
// it.
#pragma once

#include "battle/stage/loot/InteractiveObject.h"
#include "lockstep/states/AnimationBasedState.h"

namespace battle {

struct TreasureBoxInfo {
  static void Describe(engine::TypeBuilder<TreasureBoxInfo>& type);
  int32_t treasureBoxID = 0;
  int32_t treasureBoxGuid = 0;  // identifies this one box
};

// A box that players open in the state that `interactStateInfos` of GameGlobalSettings names for it; they
// need a PlayerInteractTrigger.
class TreasureBox final : public InteractiveObject {
 public:
  static void Describe(engine::TypeBuilder<TreasureBox>& type);

  std::string openStateName = "Open";
  std::function<void()> onOpenCompleted;
  TreasureBoxInfo treBoxInfo;

  std::string ClassName() const override { return "TreasureBox"; }
  void OnOpenCompleted();

  void OnFixedUpdate() override;
  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  void OnInteracted(Player& player) override;

 private:
  engine::Ref<AIBehaviors> fsm_;
  bool openedHere_ = false;
};

// The state of a closed treasure box.
class TreasureBoxIdleState final : public AnimationBasedState {
 public:
  static void Describe(engine::TypeBuilder<TreasureBoxIdleState>& type) { type.Base<AnimationBasedState>(); }
};

// The state in which a treasure box opens.
class TreasureBoxOpenState final : public AnimationBasedState {
 public:
  static void Describe(engine::TypeBuilder<TreasureBoxOpenState>& type) { type.Base<AnimationBasedState>(); }
  void Init(AIBehaviors& fsm, const InitParam* param) override;
  void OnStateFinished(AIBehaviors& fsm) override;

 private:
  engine::Ref<TreasureBox> treasureBox_;
};

}  // namespace battle

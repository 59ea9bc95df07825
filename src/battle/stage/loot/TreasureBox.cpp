/*
 * Takes a box from a player's interaction to the request for its content. The interaction switches
 * the box's state machine to the opening state, and the end of that state calls `OnOpenCompleted`.
 * The box then requests the reward only where its own player did the opening, and completes the
 * interaction on each device.
 */
#include "battle/stage/loot/TreasureBox.h"

#include "battle/data/LocalizationID.h"
#include "battle/room/ports/LocalClient.h"
#include "battle/stage/loot/RewardManager.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"
#include "lockstep/states/AIBehaviors.h"

namespace battle {

void TreasureBoxInfo::Describe(engine::TypeBuilder<TreasureBoxInfo>& type) {
  type.Properties<&TreasureBoxInfo::treasureBoxID, &TreasureBoxInfo::treasureBoxGuid>();
}

void TreasureBox::Describe(engine::TypeBuilder<TreasureBox>& type) {
  type.Base<InteractiveObject>().Fields<&TreasureBox::openStateName>();
}

void TreasureBox::OnCreated() {
  InteractiveObject::OnCreated();
  const char* const tip = LocalizationID::UIBattle_TreasureBoxTip_Openable;
  interactionTip = LocalClient::current->GetText(tip);
  fsm_ = GetComponent<AIBehaviors>();
}

void TreasureBox::OnDestroyed() {
  RewardManager::Forget(GetSceneObject());
  InteractiveObject::OnDestroyed();
}

void TreasureBox::OnFixedUpdate() {
  InteractiveObject::OnFixedUpdate();
  StepMachine(fsm_.Get());
}

void TreasureBox::OnInteracted(Player& player) {
  // Kept for later: the request is made only when the opening state has finished, and no player is
  // passed along then.
  openedHere_ = player.isSelf();
  // Without an opening state nothing else would call `Complete`, and the player would wait forever.
  if (!fsm_ || !fsm_->GetStateByName(openStateName)) return Complete();
  fsm_->ChangeActiveStateByName(openStateName, nullptr);
}

void TreasureBox::OnOpenCompleted() {
  if (openedHere_) {
    // If scripts fail here, the player must still go on as on other devices.
    GuardStep(*this, [&] {
      RewardManager::RequestTreasureBoxReward(GetSceneObject(), treBoxInfo.treasureBoxID,
                                              treBoxInfo.treasureBoxGuid);
    });
  }
  // Runs whether or not a reward was requested here. `onOpenCompleted` is called after it.
  Complete();
  if (onOpenCompleted) onOpenCompleted();
}

// ---- States

void TreasureBoxOpenState::Init(AIBehaviors& fsm, const InitParam* param) {
  AnimationBasedState::Init(fsm, param);
  // The box is looked up only while the reference is empty, so a later `Init` reuses it.
  if (!treasureBox_) treasureBox_ = fsm.GetComponent<TreasureBox>();
  if (treasureBox_) return;
  engine::Log::Error("{0} is needed for {1} of game object [{2}]", "TreasureBox", GetType().GetName(),
                     fsm.GetSceneObject().GetName());
}

void TreasureBoxOpenState::OnStateFinished(AIBehaviors& fsm) {
  AnimationBasedState::OnStateFinished(fsm);
  // A missing box was already logged in `Init`.
  if (treasureBox_) treasureBox_->OnOpenCompleted();
}

}  // namespace battle

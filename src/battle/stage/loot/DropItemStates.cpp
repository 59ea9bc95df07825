/*
 * States of a dropped item: it falls out in an arc, flies to a player and disappears. `PreAction`
 * reports whether a state can go on, and the flight does its movement there, too. On arrival the
 * flight marks the item as picked, which `IsDropItemPickedTrigger` reads for the state machine.
 */
#include "battle/stage/loot/DropItemStates.h"

#include "core/FixedPointFields.h"
#include "core/MathHelper.h"
#include "engine/base/Log.h"
#include "lockstep/states/StateComponent.h"

namespace battle {

using Lockstep::Math::MathHelper;

// Without a `DropItem` the loot part of the setup is skipped and `PreAction` returns false from
// then on. Derived states must test `dropItem` after calling this.
void DropItemBaseState::Init(AIBehaviors& fsm, const InitParam* param) {
  dropItem = fsm.GetComponent<DropItem>();
  if (dropItem) return LootState::Init(fsm, param);
  GameObjectBaseState::Init(fsm, param);
  engine::Log::Error("{0} is needed for {1}", "DropItem", GetType().GetName());
}

bool DropItemBaseState::PreAction(AIBehaviors& fsm) {
  return LootState::PreAction(fsm) && dropItem;
}

void DropItemBaseState::Describe(engine::TypeBuilder<DropItemBaseState>& type) {
  type.Base<LootState>().Fields<&DropItemBaseState::duration>();
}

// ---- Falling out

void DropItemBornState::Init(AIBehaviors& fsm, const InitParam* param) {
  DropItemBaseState::Init(fsm, param);
  if (!dropItem) return;
  VTTransform& pose = *dropItem->transform3D();
  // The arc's steps are in the item's own space, so this random heading decides which way it
  // falls.
  pose.LookRotation(MathHelper::LRandomForward());
  pose.position(pose.TransformPoint(LVector3::up * LootArc::GetOptions().dropArgs.bornHeight));
  y_ = pose.position().y;
  arc_.Begin();
  if (!dropItem->moveAgent() || dropItem->moveAgent()->IsEnabled()) return;
  // An item whose move agent is disabled is still hidden.
  dropItem->EnableRender(true);
  dropItem->EnableCollider(false);
  dropItem->moveAgent()->SetEnabled(true);
}

bool DropItemBornState::PreAction(AIBehaviors& fsm) {
  return DropItemBaseState::PreAction(fsm) && !arc_.IsOver();
}

void DropItemBornState::DoAction(AIBehaviors&) {
  const LVector3 way = arc_.Step();
  dropItem->Displace(dropItem->transform3D()->TransformDirection(way));
  y_ += way.y;
  // `y_` adds up the arc's own steps instead of reading the position, which the move agent may
  // have changed. The ground is at 0: from 0.2, a step of -0.3 gives -0.1 and the item bounces.
  if (y_ <= LFloat::zero) arc_.Bounce();
}

// ---- Flight to a player

void DropItemPickingState::Init(AIBehaviors& fsm, const InitParam* param) {
  DropItemBaseState::Init(fsm, param);
  flight_.Begin();
  if (dropItem) dropItem->EnableCollider(false);
}

bool DropItemPickingState::PreAction(AIBehaviors& fsm) {
  if (!DropItemBaseState::PreAction(fsm)) return false;
  const Player* const target = dropItem->GetPickingTarget();
  // Without a target the item stays where it is, and the search runs again on the next call.
  if (!target) return true;
  dropItem->Displace(flight_.Step(dropItem->transform3D()->position(), *target));
  // Tested after the step, so the item counts as picked in the same call in which it arrives.
  if (!flight_.HasArrived(dropItem->transform3D()->position(), *target)) return true;
  dropItem->OnPicked();
  return false;
}

// ---- End

void DropItemDisappearState::Init(AIBehaviors& fsm, const InitParam* param) {
  DropItemBaseState::Init(fsm, param);
  if (!dropItem) return;
  dropItem->EnableRender(false);
  dropItem->EnableCollider(false);
  dropItem->DisableUIInfo();
  if (dropItem->moveAgent()) dropItem->moveAgent()->SetEnabled(false);
  // If no player has been chosen yet, this call searches for one; without any in reach, the
  // effects play on the item itself.
  const Player* const target = dropItem->GetPickingTarget();
  StateComponent::PlayFX(target ? target->GetSceneObject() : fsm.GetSceneObject(), stateFXsOnTarget);
}

bool DropItemDisappearState::PreAction(AIBehaviors& fsm) {
  // The item is already hidden; the state lasts for `duration` so that the effects have time to
  // play.
  return DropItemBaseState::PreAction(fsm) && stateTime <= duration;
}

void DropItemDisappearState::StateEnded(AIBehaviors& fsm) {
  StateComponent::StopFX(stateFXsOnTarget);
  DropItemBaseState::StateEnded(fsm);
}

void DropItemDisappearState::OnStateFinished(AIBehaviors& fsm) {
  DropItemBaseState::OnStateFinished(fsm);
  if (!dropItem) return;
  dropItem->ClearFXs();
  // Comes last, after the item's effects are cleared, and runs whether or not `isPicked` is set.
  dropItem->PickedDisappeared();
}

void DropItemDisappearState::Describe(engine::TypeBuilder<DropItemDisappearState>& type) {
  type.Base<DropItemBaseState>();
  type.Fields<&DropItemDisappearState::stateFXsOnTarget>();
}

bool IsDropItemPickedTrigger::Evaluate(AIBehaviors& fsm) {
  const auto* const item = fsm.GetComponent<DropItem>();
  return item && item->isPicked();
}

}  // namespace battle

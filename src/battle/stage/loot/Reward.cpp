/*
 * Turns the rewards of a defeated monster into scene objects and keeps what their states need.
 * Drop looks up each table row, draws the random birth, gets an object from the pool or a new
 * copy, and passes all this to Setup, which starts the state machine. From then on OnFixedStep
 * drives the states, which read birth, ask GetPickingTarget for the player and call OnPicked on
 * arrival. A pooled object goes through OnSpawned and OnDespawned, while OnCreated prepares its
 * components.
 */
#include "battle/stage/loot/Reward.h"

#include "VTPackSystem/ResourceManager.h"
#include "battle/data/GameLayer.h"
#include "battle/fighters/CharacterQueries.h"
#include "battle/room/Room.h"
#include "battle/stage/StageEvents.h"
#include "collision/ColliderLookup.h"
#include "core/MathHelper.h"
#include "engine/Instantiate.h"
#include "engine/ObjectPool.h"
#include "engine/base/Log.h"
#include "lockstep/loop/StepGuard.h"

namespace battle {

using core::Messenger;

void Reward::Describe(engine::TypeBuilder<Reward>& type) {
  using Self = Reward;
  type.Base<GameplayObject>().Fields<&Self::pickingRadius, &Self::uiInfoEnabled, &Self::uiInfoHeight>();
  type.Properties<&Self::itemID>();
}

// ---- Creation

void Reward::Drop(const RoomRewardData& rewards, engine::Vector3 position) {
  for (const RewardItemInfo& item : rewards.rewardItemInfos) {
    const RewardData* const data = RewardManager::GetRewardData(item.rewardID);
    if (!data) {
      engine::Log::Error("No reward config match with rewardID: [{0}]", item.rewardID);
      continue;
    }
    const Birth birth = Birth::Pick();
    // Showing may fail on this device, but the random draws of the other rewards must still happen.
    GuardStep("a reward", [&] {
      // Null means that Spawn found no template or no Reward component; the loop then goes on with
      // the next item.
      if (Reward* const reward = Spawn(data->prefab, position)) reward->Setup(*data, item.rewardGuid, birth);
    });
  }
}

Reward* Reward::Spawn(const std::string& prefab, engine::Vector3 position) {
  using VTPackSystem::ResourceManager;
  // Only looks up a template that was loaded earlier; RewardManager::PreloadRewardPrefabs requests
  // that loading.
  const engine::SceneObject* const original =
      ResourceManager::isValid()
          ? ResourceManager::Instance->GetPreloaded(prefab, VTPackSystem::ResourceType::Reward)
          : nullptr;
  if (!original) {
    engine::Log::Error("Failed to load reawrd prefab: [{0}]", prefab);
    return nullptr;
  }
  // The pool takes the position itself. Without a pool, the copy must be placed and attached to
  // the battle scene by hand.
  if (engine::ObjectPool* const pool = engine::ObjectPool::Find(PoolKey::REWARD)) {
    const engine::SceneObject* const object = pool->Spawn(original, position, engine::Quaternion());
    return object ? object->GetComponent<Reward>() : nullptr;
  }
  engine::SceneObject& object = engine::Instantiate(*original);
  object.GetTransform().SetPosition(position);
  Battlefield::current->AttachToScene(object);
  return object.GetComponent<Reward>();
}

void Reward::OnCreated() {
  // Devices create different numbers of rewards, which must not use up the ids of simulated objects.
  const int32_t nextID = battleValues.globalObjID;
  GameplayObject::OnCreated();
  battleValues.globalObjID = nextID;
  // Engine physics moves the reward, so its simulated transform stays off.
  transform3D()->SetEnabled(false);
  moveAgent_ = GetComponent<CharacterMoveAgent>();
}

Reward::Birth Reward::Birth::Pick() {
  // Both draws belong to the simulation's random sequence, so their number and order must be the
  // same on every client.
  Birth drawn;
  drawn.forward = Lockstep::Math::MathHelper::LRandomForward();
  drawn.arc.Begin();
  return drawn;
}

void Reward::Setup(const RewardData& data, int32_t guid, const Birth& drawn) {
  birth = drawn;
  rewardData_ = data;
  // Replaces the guid in this reward's own copy; the table row, which other drops share, stays as
  // it is.
  rewardData_.guid = guid;
  // Comes after birth is set, because RewardBornState::Init reads its direction and arc.
  if (fsm()) fsm()->ChangeInitState();
  if (!uiInfoEnabled) return;
  Messenger::Broadcast(MessengerEvents::ON_ADD_DROP_ITEM_INFO, this,
                       &UtilEx::GetFloatingPivot(GetTransform(), "FloatingTextPivot", uiInfoHeight));
}

void Reward::OnFixedStep() {
  if (fsm() && fsm()->InitStated) fsm()->OnFixedUpdate();
}

void Reward::OnSpawned(engine::ObjectPool&) {
  EnableRender(true);
  EnableCollider(true);
  if (moveAgent_) moveAgent_->SetEnabled(true);
}

void Reward::OnDespawned(engine::ObjectPool& pool) {
  // A pooled object would otherwise fly to the target of its previous use.
  pickingTarget_ = nullptr;
  GameplayObject::OnDespawned(pool);
  DisableUIInfo();
}

void Reward::OnDestroyed() {
  GameplayObject::OnDestroyed();
  DisableUIInfo();
}

// ---- Picking

Player* Reward::GetPickingTarget() {
  // Once chosen, the target is kept even if the player moves out of the radius again.
  if (pickingTarget_) return pickingTarget_.Get();
  Player* const self = Battlefield::current->GetSelfPlayer();
  if (!UtilEx::IsValid(self)) return nullptr;
  const engine::Vector3 way = self->GetTransform().GetPosition() - GetTransform().GetPosition();
  // Compares squares to save a root, with height included. For a radius of 10, a player 6 and 8
  // units away along two axes gives 100, which is not below 100 and so not near.
  const bool isNear = way.SquaredLength() < pickingRadius * pickingRadius;
  // The room's freePicking drops the distance limit.
  if (isNear || (Room::current && Room::current->status.freePicking)) pickingTarget_ = self;
  return pickingTarget_.Get();
}

void Reward::OnPicked() {
  if (std::exchange(isPicked_, true)) return;
  RewardManager::PickReward(rewardData_);
}

void Reward::DisableUIInfo() {
  if (uiInfoEnabled) Messenger::Broadcast(MessengerEvents::ON_REMOVE_DROP_ITEM_INFO, this);
}

}  // namespace battle

/*
 * Makes its object a trigger capsule and tells the owner which other players enter and leave it.
 * `InitPlayerEyeSight` must come first: without an owner, both trigger handlers do nothing.
 */
#include "view/looks/EyeSight.h"

#include "battle/data/GameLayer.h"

namespace battle {

void EyeSight::InitPlayerEyeSight(Player& owner) {
  owner_ = &owner;
  engine::SceneObject& object = GetSceneObject();
  object.SetLayer(engine::Layers::Find(GameLayer::Name::CloakGrass));
  object.SetTag(GameTag::EyeSight);
  object.GetOrAddComponent<engine::Rigidbody>().isKinematic = true;
  auto& volume = object.GetOrAddComponent<engine::CapsuleCollider>();
  volume.isTrigger = true;
  volume.center = {0, 1, 0};
  const auto distance = static_cast<float>(owner.playerData.eyeSightDis);
  // A distance of 0 leaves the collider's present radius and height as they are.
  if (distance == 0) return;
  volume.radius = distance;
  volume.height = 2;
}

Player* EyeSight::FindOther(const engine::EngineCollider& collider) const {
  auto* const player = collider.GetSceneObject().GetComponentInParent<Player>(true);
  // Null for a collider without a player and for the owner's own colliders. As it is also null
  // without an owner, callers may use `owner_` after testing the result.
  return owner_ && player != owner_.Get() ? player : nullptr;
}

void EyeSight::OnTriggerEnter(engine::EngineCollider& other) {
  Player* const player = FindOther(other);
  if (!player) return;
  owner_->OtherPlayerInEyeSight(player->networkID());
  if (owner_->isSelf()) player->OnCloakBeFound();
}

void EyeSight::OnTriggerExit(engine::EngineCollider& other) {
  Player* const player = FindOther(other);
  if (!player) return;
  owner_->OtherPlayerOutOfEyeSight(player->networkID());
  if (owner_->isSelf()) player->OnReCloak();
}

}  // namespace battle

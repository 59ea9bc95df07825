/*
 * Turns the contacts of a trigger capsule around a player into stealth changes. InitPlayerEyeSight
 * finds the owner and sizes the capsule; until then, contacts are ignored. Each contact goes
 * through FindOtherPlayer, then the owner's stealth records the other's network id.
 */
#include "battle/fighters/EyeSight.h"

#include "battle/data/GameLayer.h"
#include "core/MessengerEvents.h"

namespace battle {

void EyeSight::OnCreated() {
  Listen(MessengerEvents::ON_REMOVE_CHARACTER, &EyeSight::OnRemoveCharacter);
}

void EyeSight::InitPlayerEyeSight() {
  engine::SceneObject& object = GetSceneObject();
  owner_ = object.GetComponentInParent<Player>(true);
  object.SetLayer(engine::Layers::Find(GameLayer::Name::CloakGrass));
  object.SetTag(GameTag::EyeSight);
  auto& volume = object.GetOrAddComponent<engine::CapsuleCollider>();
  volume.isTrigger = true;
  volume.center = engine::Vector3::Up();
  // Stored only once, because later calls would read a size set here: after a sight distance of 8,
  // a distance of 0 must bring back the template's radius.
  if (!templateSize_) templateSize_ = {volume.radius, volume.height};
  const float distance = owner_ ? owner_->playerData.eyeSightDis : 0;
  std::tie(volume.radius, volume.height) = distance != 0 ? std::pair(distance, 2.0f) : *templateSize_;
  // The engine reports contacts only to objects with a Rigidbody.
  auto& body = object.GetOrAddComponent<engine::Rigidbody>();
  body.useGravity = false;
  body.isKinematic = true;
}

Player* EyeSight::FindOtherPlayer(const engine::EngineCollider& collider) const {
  const engine::SceneObject& object = collider.GetSceneObject();
  if (!owner_ || (object.GetTag() != GameTag::Player && object.GetTag() != GameTag::Monster)) return nullptr;
  auto* const other = object.GetComponent<Player>();
  return other == owner_ || (other && other->IsOnlyShown()) ? nullptr : other;
}

void EyeSight::OnTriggerEnter(engine::EngineCollider& collider) {
  Player* const other = FindOtherPlayer(collider);
  if (!other) return;
  owner_->stealth.OtherPlayerInEyeSight(other->networkID());
  // Only the sight of the own player reveals others on this screen.
  if (owner_->isSelf()) other->stealth.OnCloakBeFound();
}

void EyeSight::OnTriggerExit(engine::EngineCollider& collider) {
  Player* const other = FindOtherPlayer(collider);
  if (!other) return;
  owner_->stealth.OtherPlayerOutOfEyeSight(other->networkID());
  if (owner_->isSelf()) other->stealth.OnReCloak();
}

void EyeSight::OnRemoveCharacter(int32_t networkID) {
  // Repeats until the id is no longer in sight, as one call may not undo several contacts.
  while (owner_ && owner_->stealth.IsOtherInEyesight(networkID))
    owner_->stealth.OtherPlayerOutOfEyeSight(networkID);
}

}  // namespace battle

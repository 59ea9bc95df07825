#include "battle/fighters/EyeSight.h"

#include "battle/data/GameLayer.h"
#include "core/Messenger.h"
#include "core/MessengerEvents.h"

namespace battle {

void EyeSight::OnCreated() {
  Listen(core::MessengerEvents::ON_REMOVE_CHARACTER, &EyeSight::OnRemoveCharacter);
}

void EyeSight::InitPlayerEyeSight() {
  engine::SceneObject& object = GetSceneObject();
  owner = object.GetComponentInParent<Player>(true);
  object.SetLayer(engine::Layers::Find(GameLayer::Name::CloakGrass));
  object.SetTag(GameTag::EyeSight);
  auto& volume = object.GetOrAddComponent<engine::CapsuleCollider>();
  volume.isTrigger = true;
  volume.center = engine::Vector3::Up();
  if (owner && owner->playerData.eyeSightDis != 0) {
    volume.radius = owner->playerData.eyeSightDis;
    volume.height = 2;
  }
  // Contacts are reported to bodies only.
  auto& body = object.GetOrAddComponent<engine::Rigidbody>();
  body.useGravity = false;
  body.isKinematic = true;
}

Player* EyeSight::FindOther(const engine::EngineCollider& collider) const {
  const engine::SceneObject& object = collider.GetSceneObject();
  if (!owner || (object.GetTag() != GameTag::Player && object.GetTag() != GameTag::Monster)) return nullptr;
  auto* const other = object.GetComponent<Player>();
  return other == owner ? nullptr : other;
}

void EyeSight::OnTriggerEnter(engine::EngineCollider& collider) {
  Player* const other = FindOther(collider);
  if (!other) return;
  owner->OtherPlayerInEyeSight(other->networkID());
  if (owner->isSelf()) other->OnCloakBeFound();
}

void EyeSight::OnTriggerExit(engine::EngineCollider& collider) {
  Player* const other = FindOther(collider);
  if (!other) return;
  owner->OtherPlayerOutOfEyeSight(other->networkID());
  if (owner->isSelf()) other->OnReCloak();
}

void EyeSight::OnRemoveCharacter(int32_t networkID) {
  while (owner && owner->IsOtherInEyesight(networkID)) owner->OtherPlayerOutOfEyeSight(networkID);
}

}  // namespace battle

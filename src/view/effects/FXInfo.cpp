/*
 * Turns an effect record and its owner into a description that can outlive the call, and moves the
 * playing effect by it. Export finds the target through GetRoot and translates the bind type into
 * one follow mode each for position and rotation. Follow then applies these modes in each call and
 * uses up those that count only once.
 */
#include "view/effects/FXInfo.h"

#include "battle/fighters/Character.h"
#include "core/UtilExTools.h"
#include "engine/base/Log.h"

namespace battle {

using FollowMode = FXInfo::FollowMode;

engine::Transform* FXInfo::GetRoot(const BaseFX& fx, engine::SceneObject& owner) {
  engine::Transform& transform = owner.GetTransform();
  switch (fx.bindType) {
    case FXBindType::Actor:
    case FXBindType::ActorOnce:
    case FXBindType::ActorRotateOnce:
      return &transform;
    case FXBindType::Bone:
    case FXBindType::BoneOnce:
    case FXBindType::BoneRotateOnce:
      break;
    default:
      // Other bind types follow nothing. The effect is then placed by its own position and
      // rotation.
      return nullptr;
  }
  // Without a name, the bone that the record refers to directly is used. It may be null, and no
  // error is logged.
  if (fx.bindBoneName.empty()) return fx.bindBone.Get();
  engine::Transform* bone = transform.Find(fx.bindBoneName);
  if (!bone && !fx.bindBoneName2.empty()) bone = transform.Find(fx.bindBoneName2);
  if (!bone) {
    engine::Log::Error("Cannot find bone [{0}] and [{1}] in game object [{2}]", fx.bindBoneName,
                       fx.bindBoneName2, owner.GetName());
  }
  return bone;
}

FXInfo FXInfo::Export(const BaseFX& fx, engine::SceneObject& owner) {
  FXInfo info;
  info.name = fx.stateFXName;
  info.root = GetRoot(fx, owner);
  info.asker = &owner;
  info.position = fx.translate;
  info.rotation = fx.rotation;
  info.scale = fx.scale;
  info.showForEnemy = fx.showForEnemy;
  info.placeOnGround = fx.placeOnGround;
  const auto* const character = owner.GetComponent<Character>();
  // An invalid scale of the character is ignored, and the record's own scale stays.
  if (character && UtilEx::IsValidScale(character->fxScale())) {
    info.scale = info.scale.Scale(character->fxScale());
  }
  const auto follow = [&](FollowMode position, FollowMode rotation) {
    info.posMode = position;
    // Without `bindRotation` the effect never takes its target's rotation, whatever the bind type.
    // The position mode isn't affected.
    info.rotMode = fx.bindRotation ? rotation : FollowMode::None;
  };
  switch (fx.bindType) {
    case FXBindType::Actor:
    case FXBindType::Bone:
      follow(FollowMode::Awalys, FollowMode::Awalys);
      break;
    case FXBindType::ActorOnce:
    case FXBindType::BoneOnce:
      follow(FollowMode::Once, FollowMode::Once);
      break;
    case FXBindType::ActorRotateOnce:
    case FXBindType::BoneRotateOnce:
      follow(FollowMode::Awalys, FollowMode::Once);
      break;
  }
  return info;
}

ResourceOwner* FXInfo::GetOwner() const {
  const engine::SceneObject* const object = root ? &root->GetSceneObject() : asker.Get();
  if (!object) return nullptr;
  auto* const below = object->GetComponentInChildren<ResourceOwner>();
  return below ? below : object->GetComponentInParent<ResourceOwner>(true);
}

void FXInfo::Follow(engine::Transform& effect) {
  // Reports whether a mode applies now. `Once` answers true a single time and becomes `None`.
  const auto due = [](FollowMode& mode) {
    const bool isDue = mode != FollowMode::None;
    if (mode == FollowMode::Once) mode = FollowMode::None;
    return isDue;
  };
  // Must come before the position, whose offset is turned by the effect's new rotation. `root`
  // must be set here; FXManager checks it before the call.
  if (due(rotMode)) effect.SetRotation(root->GetRotation() * engine::Quaternion::Euler(rotation));
  if (due(posMode)) effect.SetPosition(root->GetPosition() + effect.GetRotation() * position);
}

}  // namespace battle

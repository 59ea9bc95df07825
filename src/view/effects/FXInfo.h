// A request to play an effect.
#pragma once

#include "lockstep/objects/ResourceOwner.h"
#include "lockstep/states/Effects.h"

namespace battle {

struct FXInfo {
  enum class FollowMode : uint8_t { None, Awalys, Once };

  // As designers attach it to a state; the effect grows with its owner.
  static FXInfo Export(const BaseFX& fx, engine::SceneObject& owner);
  // What the effect hangs on; null, with a word in the log, when the owner has no such bone.
  static engine::Transform* GetRoot(const BaseFX& fx, engine::SceneObject& owner);
  // Whoever it ends with. Without a root that is who asked for it.
  ResourceOwner* GetOwner() const;
  void Follow(engine::Transform& effect);
  // It was meant to hang on something that has gone.
  bool IsOrphan() const { return root.WasSet() && !root; }

  std::string name;
  engine::Ref<engine::Transform> root;
  engine::Ref<engine::SceneObject> asker;
  // In the world without a root, else in the effect's own axes after it took the root's pose.
  engine::Vector3 position;
  engine::Vector3 rotation;
  engine::Vector3 scale = engine::Vector3::One();
  FollowMode posMode = FollowMode::Awalys;
  FollowMode rotMode = FollowMode::Awalys;
  bool showForEnemy = false;  // only for those who are not the owner's friends
  bool placeOnGround = false;
};

}  // namespace battle

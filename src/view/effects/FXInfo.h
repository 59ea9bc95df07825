// A request to play an effect.
#pragma once

#include "lockstep/objects/ResourceOwner.h"
#include "lockstep/states/Effects.h"

namespace battle {

struct FXInfo {
  enum class FollowMode : uint8_t { None, Awalys, Once };

  // Converts the designers' record. The effect's scale follows its owner's.
  static FXInfo Export(const BaseFX& fx, engine::SceneObject& owner);
  // The object or bone that the effect follows. Logs and returns null if the owner lacks the bone.
  static engine::Transform* GetRoot(const BaseFX& fx, engine::SceneObject& owner);
  // The owner with which the effect ends. Without `root` that is `asker`.
  ResourceOwner* GetOwner() const;
  void Follow(engine::Transform& effect);
  // Whether `root` was set but no longer exists.
  bool IsOrphan() const { return root.WasSet() && !root; }

  std::string name;
  engine::Ref<engine::Transform> root;
  engine::Ref<engine::SceneObject> asker;
  // World values without a root; else relative to the root.
  engine::Vector3 position;
  engine::Vector3 rotation;
  engine::Vector3 scale = engine::Vector3::One();
  FollowMode posMode = FollowMode::Awalys;
  FollowMode rotMode = FollowMode::Awalys;
  bool showForEnemy = false;  // hidden from friends of the owner
  bool placeOnGround = false;
};

}  // namespace battle

// Describes which effect to play, where, and on what object.
#pragma once

#include "lockstep/objects/ResourceOwner.h"
#include "lockstep/states/Effects.h"

namespace battle {

struct FXInfo {
  enum class FollowMode : uint8_t { None, Awalys, Once };

  // Converts the record that designers have written for `owner`. The scale of the effect is multiplied by
  // that of its owner.
  static FXInfo Export(const BaseFX& fx, engine::SceneObject& owner);
  // Returns the object or bone that the effect follows; null if it follows none. If the owner lacks the bone,
  // logs an error and returns null.
  static engine::Transform* GetRoot(const BaseFX& fx, engine::SceneObject& owner);
  // Returns the component that stops the effect when its owner ends. Searches `root` and its children, then
  // its parents. Begins at `asker` instead if the effect follows nothing.
  ResourceOwner* GetOwner() const;
  void Follow(engine::Transform& effect);
  // Returns whether the object that the effect followed was destroyed.
  bool IsOrphan() const { return root.WasSet() && !root; }

  std::string name;
  engine::Ref<engine::Transform> root;
  engine::Ref<engine::SceneObject> asker;
  // Relative to `root`; in the world if `root` isn't set.
  engine::Vector3 position;
  engine::Vector3 rotation;
  engine::Vector3 scale = engine::Vector3::One();
  FollowMode posMode = FollowMode::Awalys;
  FollowMode rotMode = FollowMode::Awalys;
  bool showForEnemy = false;  // only opponents of the owner see the effect
  bool placeOnGround = false;
};

}  // namespace battle

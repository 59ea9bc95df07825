// Gives access to the battle's collision world. Created once at start-up; Clear empties it between stages.
#pragma once

#include <functional>

#include "collision/VTCollisionSystem.h"

namespace collision {

class VTPhysicsManager {
 public:
  // Returns the instance; creates it at the first call.
  static VTPhysicsManager& New();
  // Null before the first call of `New`.
  static inline VTPhysicsManager* instance = nullptr;

  using VTColliderProxy = Lockstep::Collision::VTColliderProxy;
  using LFloat = Lockstep::Math::LFloat;
  using LVector3 = Lockstep::Math::LVector3;

  using Filter = std::function<bool(const VTColliderProxy&)>;
  // Adds the colliders of the loaded scenes that pass the filter, sorted by name. They keep their layers.
  void Init(const Filter& isWanted = {}) { AddColliders(isWanted); }
  void AddColliders(const Filter& isWanted = {});
  // Builds the collider's shapes if needed.
  void AddCollider(VTColliderProxy& collider);
  void RemoveCollider(VTColliderProxy& collider) { collisionSystem.RemoveCollider(collider); }
  // Renumbers all colliders by their names.
  void SortColliders() { collisionSystem.SortColliders({}); }
  void Clear() { collisionSystem.Clear(); }

  void DoUpdate() { collisionSystem.DoUpdate(); }

  // These queries are passed to the collision world; VTCollisionSystem.h describes them.
  void QueryRegion(const VTColliderProxy& a, std::vector<engine::Ref<VTColliderProxy>>& proxyList) const {
    collisionSystem.QueryRegion(a, proxyList);
  }
  bool Raycast(const LVector3& o, const LVector3& d, LVector3& p, LFloat maxDistance, int32_t layerID) const {
    LFloat t;
    int32_t id;
    return collisionSystem.Raycast(o, d, p, t, id, maxDistance, layerID);
  }
  bool Raycast(const LVector3& o, const LVector3& d, LFloat maxDistance, int32_t layerID) const {
    LVector3 p;
    return Raycast(o, d, p, maxDistance, layerID);
  }
  void DumpBuffer(std::string& sb) { collisionSystem.DumpBuffer(sb); }

  Lockstep::Collision::VTCollisionSystem collisionSystem;
};

}  // namespace collision

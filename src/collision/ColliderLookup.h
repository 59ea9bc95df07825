// Finds the collider that represents an object, and positions anchors for texts and effects above it.
#pragma once

#include "collision/VTColliderProxy.h"
#include "engine/scene/physics/EngineCollider.h"

namespace UtilEx {

using Lockstep::Collision::VTColliderProxy;
using Lockstep::Math::LFloat;

// The object's own collider if it is solid, or else the first solid one below the object. Without any solid
// one its own trigger; null if it has none.
VTColliderProxy* GetVTCollider(const engine::SceneObject& go);
inline LFloat GetVTColliderHeight(const VTColliderProxy& col) {
  return col.Height();
}

// The root's child of that name. If missing, it is created above the root's collider; the offset is in world
// units.
engine::Transform& GetFloatingPivot(engine::Transform& root, const std::string& name,
                                    engine::Vector3 posOffset);
engine::Transform& GetFloatingPivot(engine::Transform& root, const std::string& name, float heightOffset);
// Moves the pivot above its parent's collider.
void ResetFloatingPivot(engine::Transform& pivot, engine::Vector3 posOffset);

}  // namespace UtilEx

namespace CommonExtern {

// 0 without a collider.
Lockstep::Math::LFloat GetVTColliderRadius(const engine::SceneObject& go);
// Reach of an engine collider (EngineCollider::GetReach) times its x scale: the simulated one, if any, as the
// rendered scale follows only in the next frame. 0 for null.
float GetColliderRadius(const engine::EngineCollider* collider);
// The same for the first collider on the object and its active children, without what cameras show and what
// pages have hung below an object of the stage.
float GetColliderRadius(const engine::SceneObject& go);

}  // namespace CommonExtern

// Finds the collider that stands for an object, and places anchors for texts and effects above it.
#pragma once

#include "collision/VTColliderProxy.h"

namespace UtilEx {

using Lockstep::Collision::VTColliderProxy;
using Lockstep::Math::LFloat;

// The object's own one when it is solid, else the first solid one of the hierarchy, else its own; or null.
VTColliderProxy* GetVTCollider(const engine::SceneObject& go);
inline LFloat GetVTColliderHeight(const VTColliderProxy& col) {
  return col.Height();
}

// The root's child of that name; a new one stands above the root's collider by the offset, in world units.
engine::Transform& GetFloatingPivot(engine::Transform& root, const std::string& name,
                                    engine::Vector3 posOffset);
engine::Transform& GetFloatingPivot(engine::Transform& root, const std::string& name, float heightOffset);
// Places it anew. It has a parent.
void ResetFloatingPivot(engine::Transform& pivot, engine::Vector3 posOffset);

}  // namespace UtilEx

namespace CommonExtern {

// 0 without a collider.
Lockstep::Math::LFloat GetVTColliderRadius(const engine::SceneObject& go);

}  // namespace CommonExtern

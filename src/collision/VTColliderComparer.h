// Sorts the colliders of a scene by the names of their objects, so that every client numbers them alike.
#pragma once

#include "collision/VTColliderProxy.h"
#include "core/NameOrder.h"

namespace Lockstep::Collision {

struct VTColliderComparer {
  static int Compare(const VTColliderProxy& x, const VTColliderProxy& y) {
    return core::CompareNames(x.GetSceneObject().GetName(), y.GetSceneObject().GetName());
  }
};

}  // namespace Lockstep::Collision

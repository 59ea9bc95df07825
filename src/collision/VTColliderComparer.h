// The order in which every client numbers the colliders of a scene: by the names of their objects.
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

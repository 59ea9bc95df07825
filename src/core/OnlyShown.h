// Marks an object that is only looked at, such as an avatar on a page. The object and everything below it
// take no part in a match.
#pragma once

#include "engine/SceneObject.h"

namespace core {

class OnlyShown final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<OnlyShown>& type) { type.Base<Component>(); }

  // Whether the part is on a marked object or below one.
  static bool Covers(const engine::Component& part) {
    return part.GetSceneObject().GetComponentInParent<OnlyShown>(true) != nullptr;
  }
};

}  // namespace core

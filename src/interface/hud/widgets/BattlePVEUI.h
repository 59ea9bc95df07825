// Marks the interface of a battle against monsters, for scripts.
#pragma once

#include "engine/SceneObject.h"

namespace interface {

class BattlePVEUI final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BattlePVEUI>& type) { type.Base<Component>(); }
};

}  // namespace interface

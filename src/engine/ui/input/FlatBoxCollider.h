// A rectangle in its object's plane that only touches can hit.
#pragma once

#include "engine/scene/physics/EngineCollider.h"

namespace engine::ui {

class FlatBoxCollider final : public EngineCollider {
 public:
  static void Describe(TypeBuilder<FlatBoxCollider>& type);
  Vector2 offset;
  Vector2 size{1, 1};
};

}  // namespace engine::ui

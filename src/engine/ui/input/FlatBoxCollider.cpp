/*
 * Registers the collider's offset and size, both as fields and as properties, on top of
 * EngineCollider.
 */
#include "engine/ui/input/FlatBoxCollider.h"

namespace engine::ui {

void FlatBoxCollider::Describe(TypeBuilder<FlatBoxCollider>& type) {
  using Self = FlatBoxCollider;
  type.In("Engine.UI").Base<EngineCollider>();
  type.Fields<&Self::offset, &Self::size>();
  type.Properties<&Self::offset, &Self::size>();
}

}  // namespace engine::ui

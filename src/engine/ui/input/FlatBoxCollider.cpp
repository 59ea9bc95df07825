#include "engine/ui/input/FlatBoxCollider.h"

namespace engine::ui {

void FlatBoxCollider::Describe(TypeBuilder<FlatBoxCollider>& type) {
  type.Name("Engine.UI.FlatBoxCollider").Base<EngineCollider>();
  type.Field("offset", &FlatBoxCollider::offset).Field("size", &FlatBoxCollider::size);
  type.Property("offset", &FlatBoxCollider::offset).Property("size", &FlatBoxCollider::size);
}

}  // namespace engine::ui

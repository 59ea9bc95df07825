#include "engine/Component.h"

#include "engine/World.h"

namespace engine {

void Component::Describe(TypeBuilder<Component>& type) {
  type.Name("Engine.Component").Base<Object>();
  type.Field("enabled", &Component::enabled_);
  type.Property("enabled", &Component::IsEnabled, &Component::SetEnabled);
  type.Property(
      "gameObject", +[](Component& self) { return &self.GetSceneObject(); });
  type.Property(
      "transform", +[](Component& self) { return &self.GetTransform(); });
}

Transform& Component::GetTransform() const {
  return object_->GetTransform();
}

void Component::SetEnabled(bool enabled) {
  if (enabled_ == enabled) return;
  enabled_ = enabled;
  if (!object_->IsActiveInHierarchy()) return;
  const Ref<Component> self(this);
  World::Get().Run({&self, 1}, enabled);
}

bool Component::IsActiveAndEnabled() const {
  return enabled_ && object_->IsActiveInHierarchy();
}

}  // namespace engine

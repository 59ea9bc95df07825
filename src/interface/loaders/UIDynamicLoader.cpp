/*
 * Creates one copy of `prefab` below its own object and fits it into the drawing order. `LoadUI`
 * keeps the copy in `instance_` and returns the same one until it is gone or `RevertOnSave`
 * forgets it. `Stack` runs once for each new copy, since it adds to depths and a second run would
 * add again.
 */
#include "interface/loaders/UIDynamicLoader.h"

#include "core/SceneOperations.h"
#include "engine/Instantiate.h"
#include "engine/World.h"
#include "engine/base/Log.h"
#include "engine/ui/Panel.h"
#include "interface/toolkit/UIAutoFit.h"

namespace interface {

using engine::SceneObject;
using engine::Transform;
using engine::ui::Panel;
using engine::ui::Widget;

void UIDynamicLoader::Describe(engine::TypeBuilder<UIDynamicLoader>& type) {
  using Self = UIDynamicLoader;
  type.Base<Component>();
  type.Fields<&Self::prefab, &Self::depth, &Self::syncLayer>();
  type.Properties<&Self::prefab, &Self::depth, &Self::syncLayer>();
  type.Methods<&Self::LoadUI, &Self::Execute>();
}

Transform* UIDynamicLoader::LoadUI() {
  if (!prefab) {
    engine::Log::Error("No prefab to load for dynamic UI.");
    return nullptr;
  }
  if (instance_) return &instance_->GetTransform();
  SceneObject& copy = engine::Instantiate(*prefab);
  instance_ = &copy;
  CommonExtern::AttachToParent(copy.GetTransform(), GetTransform(), core::AttachScaleMode::Identify);
  copy.SetName(prefab->GetName());
  if (syncLayer) CommonExtern::SetLayerIncludeChildren(copy, GetSceneObject().GetLayer());
  Stack(copy);
  return &copy.GetTransform();
}

void UIDynamicLoader::Stack(SceneObject& copy) const {
  if (const auto* const root = copy.GetComponent<Panel>()) {
    // Shifts all panels by the same amount, which keeps their order. With `depth` 1000, a root
    // panel at 3 and an inner one at 5, the shift is 997 and they get 1000 and 1002.
    const int32_t shift = depth - root->GetDepth();
    for (Panel* const panel : copy.GetComponentsInChildren<Panel>(true))
      panel->SetDepth(panel->GetDepth() + shift);
    if (copy.GetTransform().Find("Frame")) {
      copy.GetOrAddComponent<UIAutoFit>();
      copy.GetOrAddComponent<engine::ui::SafeArea>();
    }
  } else {
    for (Widget* const widget : copy.GetComponentsInChildren<Widget>(true))
      widget->SetDepth(widget->GetDepth() + depth);
  }
  // Loaders inside the copy load later and on their own, so they need the offset in advance: one
  // with depth 10 in a copy at 1000 will load at 1010.
  for (auto* const loader : copy.GetComponentsInChildren<UIDynamicLoader>(true)) loader->depth += depth;
}

void UIDynamicLoader::RevertOnSave(SceneObject* prefabInstance) {
  if (prefabInstance) engine::Service<engine::World>().Destroy(*prefabInstance);
  instance_ = nullptr;
}

}  // namespace interface

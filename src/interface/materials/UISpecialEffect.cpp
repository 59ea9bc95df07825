/*
 * Keeps the render queue of the effect's materials next to that of the widget's batch.
 * `OnWillRender` compares the two at each call, and the materials are touched only when the wanted
 * queue has changed.
 */
#include "interface/materials/UISpecialEffect.h"

#include "engine/SceneObject.h"

namespace interface {

using engine::Renderer;

void UISpecialEffect::Describe(engine::TypeBuilder<UISpecialEffect>& type) {
  type.Base<Component>().Base<engine::RenderWatcher>();
  type.Fields<&UISpecialEffect::refUI, &UISpecialEffect::depthMode>();
}

// Adds an empty renderer if the object has none: `OnWillRender` is only called for objects with a renderer.
void UISpecialEffect::OnCreated() {
  if (GetComponent<Renderer>()) return;
  auto& watched = GetSceneObject().AddComponent<engine::MeshRenderer>();
  watched.useLightProbes = watched.castShadows = watched.receiveShadows = false;
}

void UISpecialEffect::OnWillRender(engine::Camera&) {
  UpdateQueue(false);
}

void UISpecialEffect::UpdateQueue(bool preview) {
  const engine::QuadBatch* const batch = refUI ? refUI->GetBatch() : nullptr;
  // Without a batch `targetQueue_` stays as it is, so a later call tries again.
  if (!batch) return;
  // For a batch in queue 3000 the effect gets 3001 in front of the widget, or 2999 behind it.
  const int32_t queue = batch->renderQueue + (depthMode == DepthMode::InFrontOfUI ? 1 : -1);
  if (queue == targetQueue_) return;
  targetQueue_ = queue;
  // Gathered at the first change of the queue and kept from then on.
  if (renderers_.empty()) {
    for (Renderer* const renderer : GetSceneObject().GetComponentsInChildren<Renderer>(true))
      renderers_.emplace_back(renderer);
  }
  for (const auto& renderer : renderers_) {
    engine::Material* const material = !renderer ? nullptr
                                       : preview ? renderer->GetSharedMaterial()
                                                 : renderer->GetMaterial();
    if (material) material->SetRenderQueue(queue);
  }
}

}  // namespace interface

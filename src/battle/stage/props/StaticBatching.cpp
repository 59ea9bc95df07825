/*
 * Replaces the meshes of the direct children by one combined mesh and can take it away again.
 * `Combine` records a child's own mesh when it first meets the child, and puts the recorded meshes
 * back before it combines anew. The combined mesh belongs to this component.
 */
#include "battle/stage/props/StaticBatching.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/scene/rendering/StaticBatch.h"

namespace battle {

void StaticBatching::Describe(engine::TypeBuilder<StaticBatching>& type) {
  type.Base<Component>();
  type.Methods<&StaticBatching::Combine, &StaticBatching::UnCombine>();
}

StaticBatching::Renderers StaticBatching::FindChildren() const {
  Renderers found;
  for (size_t i = 0; i < GetTransform().GetChildCount(); ++i) {
    if (auto* const renderer = GetTransform().GetChild(i).GetComponent<engine::MeshRenderer>())
      found.push_back(renderer);
  }
  return found;
}

void StaticBatching::RestoreMeshes(const Renderers& children) {
  for (engine::MeshRenderer* const child : children) {
    const auto known = std::ranges::find(meshes_, &child->GetSceneObject(),
                                         [](const Original& original) { return original.child.Get(); });
    if (known != meshes_.end()) child->sharedMesh = known->mesh;
  }
}

void StaticBatching::Combine() {
  const Renderers children = FindChildren();
  // Must come first: children may still show the previous combined mesh, which is freed when
  // `combined_` is assigned below.
  RestoreMeshes(children);
  std::erase_if(meshes_, [](const Original& original) { return !original.child; });
  for (const engine::MeshRenderer* const child : children) {
    const bool known = std::ranges::any_of(
        meshes_, [&](const Original& original) { return original.child == &child->GetSceneObject(); });
    if (!known) meshes_.push_back({&child->GetSceneObject(), child->sharedMesh});
  }
  combined_ = engine::CombineMeshes(children);
}

void StaticBatching::UnCombine() {
  for (engine::MeshRenderer* const child : FindChildren()) {
    // Must happen before `combined_` is freed. Children that were given another mesh meanwhile
    // keep it.
    if (combined_ && child->sharedMesh == combined_.get()) child->sharedMesh = nullptr;
  }
  combined_ = nullptr;
}

void StaticBatching::OnDestroyed() {
  // The combined mesh goes with this component, so the children need their own again. After
  // `UnCombine` there is nothing to put back.
  if (combined_) RestoreMeshes(FindChildren());
}

}  // namespace battle

/*
 * Describes the renderer components, hands out their materials and measures lines. Each renderer
 * has a single list of materials. The shared getters return it as it is, while GetMaterials and
 * GetMaterial first replace its entries with copies of the renderer's own. From then on the shared
 * getters return those copies too, until a setter puts in other materials.
 */
#include "engine/scene/rendering/Renderer.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/Unowned.h"

namespace engine {

void Renderer::Describe(TypeBuilder<Renderer>& type) {
  using Self = Renderer;
  AddTypes<Material, Bounds>();
  type.Base<Component>();
  type.Fields<&Self::materials_, &Self::castShadows, &Self::receiveShadows, &Self::useLightProbes,
              &Self::lightmapIndex, &Self::lightmapScaleOffset>();
  // Each pair of properties has the same setter. Only reading differs: "material" and "materials"
  // make copies, the shared ones don't.
  type.Property("material", &Self::GetMaterial, &Self::SetMaterial);
  type.Property("sharedMaterial", &Self::GetSharedMaterial, &Self::SetMaterial);
  type.Property("materials", &Self::GetMaterials, &Self::SetMaterials);
  type.Property("sharedMaterials", &Self::GetSharedMaterials, &Self::SetMaterials);
  type.Property("bounds", &Self::GetBounds).Property("isVisible", &Self::IsVisible);
  type.Properties<&Self::castShadows, &Self::receiveShadows>();
}

// Replaces only the first entry and keeps the others. An empty list grows to one entry first, so
// that index 0 exists.
void Renderer::SetMaterial(Material* material) {
  if (materials_.empty()) materials_.resize(1);
  materials_[0] = material;
}

// `user_` holds the ID of the renderer that a copy was made for, so a second call finds its own
// copies and leaves them. A copy that was made for another renderer has a different ID and is
// copied again. Null entries stay null.
const std::vector<Ref<Material>>& Renderer::GetMaterials() {
  for (Ref<Material>& material : materials_) {
    if (!material || material->user_ == GetInstanceID()) continue;
    std::unique_ptr<Material> copy = material->Copy();
    copy->name += " (Instance)";
    copy->user_ = GetInstanceID();
    // The handle has to be set before the move below, which leaves `copy` empty.
    material = copy.get();
    // The renderer doesn't own the copied material: copies of the object or other code may use it for longer.
    KeepWhileHeld(std::move(copy));
  }
  return materials_;
}

Material* Renderer::GetMaterial() {
  // The call also turns the entries into copies, so `materials_[0]` is the renderer's own by the
  // time it is read. This copies all materials, not just the first.
  return GetMaterials().empty() ? nullptr : materials_[0].Get();
}

void MeshRenderer::Describe(TypeBuilder<MeshRenderer>& type) {
  type.In("Engine").Base<Renderer>().Fields<&MeshRenderer::sharedMesh>();
  type.Properties<&MeshRenderer::sharedMesh>();
}

void SkinnedMeshRenderer::Describe(TypeBuilder<SkinnedMeshRenderer>& type) {
  using Self = SkinnedMeshRenderer;
  type.In("Engine").Base<Renderer>();
  type.Fields<&Self::sharedMesh, &Self::bones, &Self::rootBone, &Self::localBounds>();
  type.Properties<&Self::sharedMesh, &Self::bones>();
}

void LineRenderer::Describe(TypeBuilder<LineRenderer>& type) {
  using Self = LineRenderer;
  type.In("Engine").Base<Renderer>();
  type.Fields<&Self::positions, &Self::useWorldSpace, &Self::loop, &Self::startWidth, &Self::endWidth,
              &Self::startColor, &Self::endColor>();
  type.Properties<&Self::startWidth, &Self::endWidth, &Self::startColor, &Self::endColor, &Self::positions>();
}

// The wider end counts for the whole line: with widths 1 and 3, the size grows by 3 on every axis.
// The result is in the space of `positions`, which GetBounds takes as world space if
// `useWorldSpace` is set.
Bounds LineRenderer::GetLocalBounds() const {
  Bounds bounds = Bounds::Around(positions);
  const float width = std::max(startWidth, endWidth);
  bounds.size += Vector3{width, width, width};
  return bounds;
}

}  // namespace engine

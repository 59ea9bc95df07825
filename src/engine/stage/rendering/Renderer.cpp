/*
 * Describes the renderer components and gives a renderer materials of its own on demand.
 * materials_ holds handles to materials that may be shared; GetMaterials replaces those with
 * copies marked with this renderer's instance id, and GetMaterial goes through it. The copies
 * belong to a list in KeepWhileUsed, which now and then drops those without other handles.
 */
#include "engine/stage/rendering/Renderer.h"

#include <algorithm>

#include "engine/SceneObject.h"

namespace engine {
namespace {

// Renderers' own materials may pass to copies of the object or to whoever swaps them for a while. Now and
// then those that nobody holds any more end.
void KeepWhileUsed(std::unique_ptr<Material> material) {
  static std::vector<std::unique_ptr<Material>> all;
  // Length of the list at which the next sweep runs. A sweep that leaves 10 materials sets it to
  // 84, so the cost of counting handles stays small for each copy added.
  static size_t most = 64;
  all.push_back(std::move(material));
  if (all.size() < most) return;
  // Its own handle and the one that asks are left.
  std::erase_if(all, [](const auto& own) { return Ref<Material>(own.get()).Identity()->handles == 2; });
  most = all.size() * 2 + 64;
}

}  // namespace

void Renderer::Describe(TypeBuilder<Renderer>& type) {
  using Self = Renderer;
  Registry::Add<Material>();
  Registry::Add<Bounds>();
  type.Name("Renderer").Base<Component>();
  type.Field("materials", &Self::materials_).Field("castShadows", &Self::castShadows);
  type.Field("receiveShadows", &Self::receiveShadows)
      .Field("useLightProbes", &Self::useLightProbes)
      .Field("lightmapIndex", &Self::lightmapIndex);
  type.Field("lightmapScaleOffset", &Self::lightmapScaleOffset);
  // The plain and the shared name use the same setter and differ in the getter: reading this one
  // may replace materials by copies.
  type.Property("material", &Self::GetMaterial, &Self::SetMaterial);
  type.Property("sharedMaterial", &Self::GetSharedMaterial, &Self::SetMaterial);
  type.Property("materials", &Self::GetMaterials, &Self::SetMaterials);
  type.Property("sharedMaterials", &Self::GetSharedMaterials, &Self::SetMaterials);
  type.Property("bounds", &Self::GetBounds).Property("isVisible", &Self::IsVisible);
  type.Property("castShadows", &Self::castShadows).Property("receiveShadows", &Self::receiveShadows);
}

// Stores the given material itself, without a copy, in the first slot. An empty list grows to one
// slot; further slots keep what they have.
void Renderer::SetMaterial(Material* material) {
  if (materials_.empty()) materials_.resize(1);
  materials_[0] = material;
}

const std::vector<Ref<Material>>& Renderer::GetMaterials() {
  for (Ref<Material>& material : materials_) {
    // A copy made for another renderer has a different user_, so it is copied again here. Repeated
    // calls on one renderer find its own id and change nothing.
    if (!material || material->user_ == GetInstanceId()) continue;
    std::unique_ptr<Material> copy = material->Copy();
    copy->name += " (Instance)";
    copy->user_ = GetInstanceId();
    // The slot must take its handle before the copy is handed over: a sweep would otherwise find
    // the new material unused and end it, and the moved pointer would be null.
    material = copy.get();
    KeepWhileUsed(std::move(copy));
  }
  return materials_;
}

// Makes copies for every filled slot, not just the first. Null when there are no slots or the
// first is empty.
Material* Renderer::GetMaterial() {
  return GetMaterials().empty() ? nullptr : materials_[0].Get();
}

void MeshRenderer::Describe(TypeBuilder<MeshRenderer>& type) {
  type.Name("Engine.MeshRenderer").Base<Renderer>().Field("sharedMesh", &MeshRenderer::sharedMesh);
  type.Property("sharedMesh", &MeshRenderer::sharedMesh);
}

void SkinnedMeshRenderer::Describe(TypeBuilder<SkinnedMeshRenderer>& type) {
  using Self = SkinnedMeshRenderer;
  type.Name("Engine.SkinnedMeshRenderer").Base<Renderer>();
  type.Field("sharedMesh", &Self::sharedMesh).Field("bones", &Self::bones);
  type.Field("rootBone", &Self::rootBone).Field("localBounds", &Self::localBounds);
  type.Property("sharedMesh", &Self::sharedMesh).Property("bones", &Self::bones);
}

void LineRenderer::Describe(TypeBuilder<LineRenderer>& type) {
  using Self = LineRenderer;
  type.Name("Engine.LineRenderer").Base<Renderer>();
  type.Field("positions", &Self::positions).Field("useWorldSpace", &Self::useWorldSpace);
  type.Field("loop", &Self::loop).Field("startWidth", &Self::startWidth).Field("endWidth", &Self::endWidth);
  type.Field("startColor", &Self::startColor).Field("endColor", &Self::endColor);
  type.Property("startWidth", &Self::startWidth).Property("endWidth", &Self::endWidth);
  type.Property("startColor", &Self::startColor).Property("endColor", &Self::endColor);
  type.Property("positions", &Self::positions);
}

// Grows the box around the points by the larger width on each axis: widths of 1 and 3 add 3 to the
// size, so even a flat line gets some thickness.
Bounds LineRenderer::GetLocalBounds() const {
  Bounds bounds = Bounds::Around(positions);
  const float width = std::max(startWidth, endWidth);
  bounds.size += Vector3{width, width, width};
  return bounds;
}

}  // namespace engine

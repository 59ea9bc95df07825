// Passes its object's position to the materials of grass, so that blades bend away.
#pragma once

#include "engine/scene/rendering/Renderer.h"

namespace battle {

class Grass final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Grass>& type) { type.Base<Component>().Fields<&Grass::grasses>(); }

  std::vector<engine::Ref<engine::Transform>> grasses;

  // Without a renderer on every object in `grasses`, none of them is updated.
  void OnStarted() override {
    for (const auto& grass : grasses) {
      const auto* const renderer = grass ? grass->GetComponent<engine::MeshRenderer>() : nullptr;
      if (!renderer) return materials_.clear();
      materials_.emplace_back(renderer->GetSharedMaterial());
    }
  }
  void OnFrame() override {
    const engine::Vector3 at = GetTransform().GetPosition();
    for (const auto& material : materials_) {
      if (material) material->SetVector("_Position", {at.x, at.y, at.z, 0});
    }
  }

 private:
  std::vector<engine::Ref<engine::Material>> materials_;
};

// Marks the grass of a scene for its authors.
class GrassBrush final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<GrassBrush>& type) {
    type.Base<Component>().Fields<&GrassBrush::grasses>();
  }
  std::vector<engine::Ref<engine::SceneObject>> grasses;
};

}  // namespace battle

// Bends blades of grass away from its object. For this it writes the object's position to the materials of
// the grass.
#pragma once

#include "engine/scene/rendering/Renderer.h"

namespace battle {

class Grass final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<Grass>& type) { type.Base<Component>().Fields<&Grass::grasses>(); }

  std::vector<engine::Ref<engine::Transform>> grasses;

  // Collects the materials of all `grasses`. If one of them has no renderer, no grass bends.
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

// Lists the grass of a scene for the people who edit it. Does nothing in the game.
class GrassBrush final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<GrassBrush>& type) {
    type.Base<Component>().Fields<&GrassBrush::grasses>();
  }
  std::vector<engine::Ref<engine::SceneObject>> grasses;
};

}  // namespace battle

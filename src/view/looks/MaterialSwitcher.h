// Replaces the materials of all meshes below its object by others, and can restore them.
#pragma once

#include "engine/scene/rendering/Renderer.h"

namespace battle {

class MaterialSwitcher final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<MaterialSwitcher>& type);

  std::vector<engine::Ref<engine::Material>> materials;

  void Toggle(bool turnOn);

 private:
  struct Origin {
    engine::Ref<engine::MeshRenderer> renderer;
    std::vector<engine::Ref<engine::Material>> materials;
  };
  // Materials of the meshes before they were replaced; empty while they have their own.
  std::vector<Origin> originMats_;
};

}  // namespace battle

// Joins the meshes of its object's children into one, which is faster to draw. Not simulated.
#pragma once

#include <memory>

#include "engine/Component.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

class StaticBatching final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<StaticBatching>& type);

  void Combine();
  // The children stay invisible until the next `Combine`.
  void UnCombine();

  void OnDestroyed() override;

 private:
  using Renderers = std::vector<engine::MeshRenderer*>;
  Renderers FindChildren() const;
  // Gives each child the mesh that it had before the first `Combine`.
  void RestoreMeshes(const Renderers& children);

  struct Original {
    engine::Ref<engine::SceneObject> child;
    engine::Ref<engine::Mesh> mesh;
  };
  std::vector<Original> meshes_;
  std::unique_ptr<engine::Mesh> combined_;
};

}  // namespace battle

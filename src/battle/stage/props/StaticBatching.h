// Joins the meshes of its object's children into one, so that the painter needn't change between them. Only
// seen.
#pragma once

#include <memory>

#include "engine/Component.h"
#include "engine/stage/rendering/Renderer.h"

namespace battle {

class StaticBatching final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<StaticBatching>& type);

  void Combine();
  // The children show nothing until they are combined again.
  void UnCombine();

  void OnDestroyed() override;

 private:
  using Renderers = std::vector<engine::MeshRenderer*>;
  Renderers FindChildren() const;
  // Gives each child back what it had before it was first combined.
  void RestoreMeshes(const Renderers& children);

  struct Original {
    engine::Ref<engine::SceneObject> child;
    engine::Ref<engine::Mesh> mesh;
  };
  std::vector<Original> meshes_;
  std::unique_ptr<engine::Mesh> combined_;
};

}  // namespace battle

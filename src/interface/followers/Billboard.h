// Components that turn towards the camera.
#pragma once

#include "engine/SceneObject.h"
#include "engine/scene/rendering/RenderHooks.h"

namespace interface {

// Turns upright towards the scene's camera before each drawing.
class Billboard final : public engine::Component, public engine::RenderWatcher {
 public:
  static void Describe(engine::TypeBuilder<Billboard>& type);
  void OnWillRender(engine::Camera& drawing) override;
};

// Turns towards the camera that draws its layer, in every frame.
class BillboardUI final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BillboardUI>& type);
  void OnFrame() override;

 private:
  engine::Ref<engine::Transform> camTr_;
};

}  // namespace interface

// Components that turn their object towards the camera.
#pragma once

#include "engine/SceneObject.h"
#include "engine/scene/rendering/RenderHooks.h"

namespace interface {

// Turns its object towards the main camera, around the vertical axis only. While the main camera is off, the
// object turns towards each camera that draws it.
class Billboard final : public engine::Component, public engine::RenderWatcher {
 public:
  static void Describe(engine::TypeBuilder<Billboard>& type);
  void OnWillRender(engine::Camera& drawing) override;
};

// Turns its object in each frame towards the camera that draws the object's layer.
class BillboardUI final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<BillboardUI>& type);
  void OnFrame() override;

 private:
  engine::Ref<engine::Transform> camTr_;
};

}  // namespace interface

// A mirror. Draws its reflection just before a camera draws the mirror itself.
#pragma once

#include <optional>

#include "engine/scene/rendering/Renderer.h"
#include "view/screen/PostEffectsBase.h"

namespace battle {

class PlanarReflection final : public engine::Component, public engine::RenderWatcher {
 public:
  static void Describe(engine::TypeBuilder<PlanarReflection>& type) {
    type.Base<Component>().Base<engine::RenderWatcher>();
    type.Fields<&PlanarReflection::downSampling>();
  }

  // The reflected picture has 1024 pixels in width and height, divided by this number.
  int32_t downSampling = 1;

  void OnWillRender(engine::Camera& drawing) override;
  void OnDisabled() override;

 private:
  void SetUp(const engine::Camera& like);

  engine::Ref<engine::Camera> reflectionCamera_;
  engine::Ref<engine::Material> reflectionMaterial_;
  std::optional<Temporary> reflectionRT_;
  int64_t frame_ = -1;  // number of the frame in which the reflection was drawn last
};

}  // namespace battle

// Makes scenery transparent that hides players of this device's team from the camera.
#pragma once

#include "view/looks/RendererHolder.h"

namespace battle {

class CameraObstacleHider final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<CameraObstacleHider>& type) { type.Base<Component>(); }

  void OnFrame() override;
  void OnDisabled() override { hidden_.clear(); }

 private:
  struct Hidden {
    engine::Ref<engine::SceneObject> object;
    std::shared_ptr<RendererHolder::RendererOperator> look;
  };
  void FindObstacles(engine::Vector3 from, std::vector<engine::SceneObject*>& found) const;

  std::vector<Hidden> hidden_;
};

}  // namespace battle

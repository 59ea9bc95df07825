// Water that reflects the main camera's view, clipped at the surface. Only at high quality and near the
// camera.
#pragma once

#include <optional>

#include "engine/scene/rendering/Renderer.h"
#include "view/screen/PostEffectsBase.h"

namespace battle {

class PlaneReflection final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<PlaneReflection>& type);

  bool m_DisablePixelLights = true;
  float m_TextureSizeRate = 0.8f;                                // factor on the screen's size
  float m_ClipPlaneOffset = 0.07f;                               // height of the clipping above the surface
  engine::LayerMask m_ReflectLayers = engine::LayerMask::All();  // combined with the camera's own layers
  engine::Ref<engine::Camera> cam;                               // if unset, the main camera

  void OnCreated() override;
  void OnStarted() override;
  void OnDisabled() override;
  // Runs late, when the main camera has its final position.
  void OnLateFrame() override;

 private:
  void OnGameQualityChanged();
  // Removes all mirror cameras and this surface's picture.
  void Clear();
  bool IsNear() const;  // Whether the surface is near the present camera and visible.
  bool FindCamera();
  void SetUp();
  void TakePicture();
  void Render();

  std::vector<engine::Ref<engine::Material>> materials_;
  engine::Ref<engine::Camera> reflectionCamera_;
  engine::Ref<engine::Camera> reflected_;  // the camera that `reflectionCamera_` mirrors
  std::optional<Temporary> reflectionTexture_;
  float oldReflectionTextureSize_ = 0;
};

}  // namespace battle

// Water that reflects what the main camera sees above the surface. Works only at high graphics quality and
// near the camera.
#pragma once

#include <optional>

#include "engine/scene/rendering/Renderer.h"
#include "view/screen/PostEffectsBase.h"

namespace battle {

class PlaneReflection final : public engine::Component, public engine::RenderWatcher {
 public:
  static void Describe(engine::TypeBuilder<PlaneReflection>& type);

  bool m_DisablePixelLights = true;
  float m_TextureSizeRate = 0.8f;   // size of the reflected picture; 1 for the screen's size
  float m_ClipPlaneOffset = 0.07f;  // objects less than this above the water aren't reflected
  // A layer is only reflected if the camera draws it, too.
  engine::LayerMask m_ReflectLayers = engine::LayerMask::All();
  engine::Ref<engine::Camera> cam;  // the camera whose view is reflected; if unset, the main camera

  void OnCreated() override;
  void OnStarted() override;
  void OnDisabled() override;
  // Draws the reflection if the water was visible in the last frame. Runs late in the frame, when the main
  // camera has moved to its place.
  void OnLateFrame() override;
  // Draws the reflection if this frame has none yet: the water has just come into view, or another camera has
  // taken over since `OnLateFrame`.
  void OnWillRender(engine::Camera& drawing) override;

 private:
  void OnGameQualityChanged();
  // Destroys the mirror cameras of all surfaces, and releases this surface's picture.
  void Clear();
  void Refresh();
  bool IsNear() const;  // Returns whether the water is near the camera.
  bool FindCamera();
  void SetUp();
  void TakePicture();
  bool Render();

  std::vector<engine::Ref<engine::Material>> materials_;
  engine::Ref<engine::Camera> reflectionCamera_;
  engine::Ref<engine::Camera> reflected_;  // the camera that `reflectionCamera_` mirrors
  std::optional<Temporary> reflectionTexture_;
  float oldReflectionTextureSize_ = 0;
  int64_t frame_ = -1;  // number of the frame in which the reflection was drawn last
};

}  // namespace battle

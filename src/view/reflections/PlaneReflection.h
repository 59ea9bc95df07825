// Water that reflects the main camera's view, cut off at its surface: for those who play with the highest
// quality, and only near by.
#pragma once

#include <optional>

#include "engine/stage/rendering/Renderer.h"
#include "view/screen/PostEffectsBase.h"

namespace battle {

class PlaneReflection final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<PlaneReflection>& type);

  bool m_DisablePixelLights = true;
  float m_TextureSizeRate = 0.8f;                                // of the screen
  float m_ClipPlaneOffset = 0.07f;                               // above the surface
  engine::LayerMask m_ReflectLayers = engine::LayerMask::All();  // of those that the camera shows
  engine::Ref<engine::Camera> cam;                               // else the main one

  void OnCreated() override;
  void OnStarted() override;
  void OnDisabled() override;
  // Once the main camera stands where it will draw from.
  void OnLateFrame() override;

 private:
  void OnGameQualityChanged();
  // All mirror cameras, and the own picture.
  void Clear();
  bool IsNear() const;  // to the camera in use
  bool FindCamera();
  void SetUp();
  void TakePicture();
  void Render();

  std::vector<engine::Ref<engine::Material>> materials_;
  engine::Ref<engine::Camera> reflectionCamera_;
  engine::Ref<engine::Camera> reflected_;  // whose view that one mirrors
  std::optional<Temporary> reflectionTexture_;
  float oldReflectionTextureSize_ = 0;
};

}  // namespace battle

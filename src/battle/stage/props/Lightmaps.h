// Baked light that scenes and templates bring along. Only seen.
#pragma once

#include "engine/Component.h"
#include "engine/stage/rendering/RenderSettings.h"
#include "engine/stage/rendering/Renderer.h"

namespace battle {

// Puts a set of lightmaps into the scene for as long as its object is there.
class LightMappingManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<LightMappingManager>& type);

  engine::Ref<engine::LightmapSet> lightMappingSetting;
  bool defaultLightmap = false;           // as soon as it is enabled
  bool restoreLightmapOnDisable = false;  // what was there before comes back

  void ChangeLightmapSetting();
  void RestoreLightmapSetting();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  // Another may have taken its place since, also with the same set.
  bool IsInstalled() const;
  // Whose lights the scene has.
  static inline engine::Ref<LightMappingManager> installed_;
  engine::Ref<LightMappingManager> oldInstalled_;
  std::vector<engine::RenderSettings::Lightmap> oldLightmapData_;
  engine::Ref<engine::LightProbes> oldLightProbes_;
  engine::RenderSettings::LightmapsMode oldLightmapsMode_ =
      engine::RenderSettings::LightmapsMode::NonDirectional;
  engine::RenderSettings::ColorSpace oldBakedColorSpace_ = engine::RenderSettings::ColorSpace::Gamma;
};

// The lightmaps that a template was baked with.
class PrefabLightmapData final : public engine::Component {
 public:
  struct RendererInfo {
    static void Describe(engine::TypeBuilder<RendererInfo>& type);
    engine::Ref<engine::Renderer> renderer;
    int32_t lightmapIndex = 0;
    engine::Vector4 lightmapOffsetScale;
  };
  static void Describe(engine::TypeBuilder<PrefabLightmapData>& type);

  std::vector<engine::Ref<engine::Texture>> m_Lightmaps;
  std::vector<RendererInfo> m_RendererInfo;
  bool initFirstMap = true;

  // In place of the scene's.
  void UseLightMap() const;
  void LoadLightmapInfo() const;

  void OnCreated() override;
};

}  // namespace battle

// Baked lightmaps of scenes and templates. Not simulated.
#pragma once

#include "engine/Component.h"
#include "engine/scene/rendering/RenderSettings.h"
#include "engine/scene/rendering/Renderer.h"

namespace battle {

// The scenes whose objects installed the lightmaps and the light probes that are shown. Each flag turns true
// when that scene is unloaded; null for the persistent scene.
struct LightingOwners {
  std::shared_ptr<const bool> lightmapsEnded;
  std::shared_ptr<const bool> probesEnded;
};

// Applies a set of lightmaps to the scene.
class LightMappingManager final : public engine::Component {
 public:
  static void Describe(engine::TypeBuilder<LightMappingManager>& type);

  engine::Ref<engine::LightmapSet> lightMappingSetting;
  bool defaultLightmap = false;           // applies the set when enabled
  bool restoreLightmapOnDisable = false;  // restores the previous lightmaps when disabled

  void ChangeLightmapSetting();
  void RestoreLightmapSetting();

  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  // Whether the scene still shows this component's lightmaps. Another component may have replaced them, even
  // by equal ones.
  bool IsInstalled() const;
  // the component whose lightmaps the scene shows
  static inline engine::Ref<LightMappingManager> installed_;
  engine::Ref<LightMappingManager> oldInstalled_;
  LightingOwners oldOwners_;
  std::vector<engine::RenderSettings::Lightmap> oldLightmapData_;
  engine::Ref<engine::LightProbes> oldLightProbes_;
  engine::RenderSettings::LightmapsMode oldLightmapsMode_ =
      engine::RenderSettings::LightmapsMode::NonDirectional;
  engine::RenderSettings::ColorSpace oldBakedColorSpace_ = engine::RenderSettings::ColorSpace::Gamma;
};

// The lightmaps baked for a template.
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

  // Replaces the scene's lightmaps.
  void UseLightMap() const;
  void LoadLightmapInfo() const;

  void OnCreated() override;
};

}  // namespace battle

#include "battle/stage/props/Lightmaps.h"

#include <algorithm>

#include "engine/Service.h"

namespace battle {

using engine::RenderSettings;

namespace {

bool AreSame(const std::vector<RenderSettings::Lightmap>& a, const std::vector<RenderSettings::Lightmap>& b) {
  return std::ranges::equal(a, b, [](const auto& one, const auto& other) {
    return one.color == other.color && one.direction == other.direction;
  });
}

}  // namespace

// ---- A scene's set

void LightMappingManager::OnEnabled() {
  if (defaultLightmap) ChangeLightmapSetting();
}

void LightMappingManager::OnDisabled() {
  if (restoreLightmapOnDisable) RestoreLightmapSetting();
}

void LightMappingManager::OnDestroyed() {
  if (IsInstalled()) engine::Service<RenderSettings>().lightmaps.clear();
}

bool LightMappingManager::IsInstalled() const {
  return lightMappingSetting &&
         AreSame(engine::Service<RenderSettings>().lightmaps, lightMappingSetting->lightmaps);
}

void LightMappingManager::ChangeLightmapSetting() {
  if (!lightMappingSetting || IsInstalled()) return;
  auto& scene = engine::Service<RenderSettings>();
  if (restoreLightmapOnDisable) {
    oldLightmapData = scene.lightmaps;
    oldLightmapsMode = scene.lightmapsMode;
    oldLightProbes = scene.lightProbes;
  }
  scene.lightmaps = lightMappingSetting->lightmaps;
  scene.lightmapsMode = lightMappingSetting->mode;
  scene.lightProbes = lightMappingSetting->lightProbes;
}

void LightMappingManager::RestoreLightmapSetting() {
  if (!IsInstalled()) return;
  auto& scene = engine::Service<RenderSettings>();
  scene.lightmaps = oldLightmapData;
  scene.lightmapsMode = oldLightmapsMode;
  scene.lightProbes = oldLightProbes;
}

void LightMappingManager::Describe(engine::TypeBuilder<LightMappingManager>& type) {
  using Self = LightMappingManager;
  type.Name("LightMappingManager").Base<Component>().Field("lightMappingSetting", &Self::lightMappingSetting);
  type.Field("defaultLightmap", &Self::defaultLightmap);
  type.Field("restoreLightmapOnDisable", &Self::restoreLightmapOnDisable);
}

// ---- A template's own

void PrefabLightmapData::OnCreated() {
  if (initFirstMap) UseLightMap();
  LoadLightmapInfo();
}

void PrefabLightmapData::UseLightMap() const {
  if (m_Lightmaps.empty()) return;
  auto& scene = engine::Service<RenderSettings>();
  scene.lightmapsMode = RenderSettings::LightmapsMode::NonDirectional;
  scene.lightmaps.clear();
  for (const auto& texture : m_Lightmaps) scene.lightmaps.push_back({texture, {}});
}

void PrefabLightmapData::LoadLightmapInfo() const {
  for (const RendererInfo& info : m_RendererInfo) {
    if (!info.renderer) continue;
    info.renderer->lightmapIndex = info.lightmapIndex;
    info.renderer->lightmapScaleOffset = info.lightmapOffsetScale;
  }
}

void PrefabLightmapData::RendererInfo::Describe(engine::TypeBuilder<RendererInfo>& type) {
  type.Name("PrefabLightmapData.RendererInfo").Field("renderer", &RendererInfo::renderer);
  type.Field("lightmapIndex", &RendererInfo::lightmapIndex);
  type.Field("lightmapOffsetScale", &RendererInfo::lightmapOffsetScale);
}

void PrefabLightmapData::Describe(engine::TypeBuilder<PrefabLightmapData>& type) {
  using Self = PrefabLightmapData;
  type.Name("PrefabLightmapData").Base<Component>().Field("m_Lightmaps", &Self::m_Lightmaps);
  type.Field("m_RendererInfo", &Self::m_RendererInfo).Field("initFirstMap", &Self::initFirstMap);
}

}  // namespace battle

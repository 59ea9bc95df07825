/*
 * Swaps the lightmaps and light probes in the engine's global render settings, either for a whole
 * set that can be taken back later or for a template's own textures. Both ways record in the
 * shared `lightingOwners` which scene the shown data came from, so that unloading this scene
 * removes only what is still its own. A manager that is to restore saves the earlier settings
 * together with their owners before it installs its set.
 */
#include "battle/stage/props/Lightmaps.h"

#include <algorithm>

#include "engine/Service.h"
#include "engine/World.h"

namespace battle {

using engine::RenderSettings;

namespace {

// Order and count matter too, because renderers refer to a lightmap by its index.
bool AreSame(const std::vector<RenderSettings::Lightmap>& a, const std::vector<RenderSettings::Lightmap>& b) {
  return std::ranges::equal(a, b, [](const auto& one, const auto& other) {
    return one.color == other.color && one.direction == other.direction;
  });
}

LightingOwners lightingOwners;

// Returns a flag that turns true when the object's scene is unloaded. If the scene's lightmaps or probes are
// still shown then, they are removed.
std::shared_ptr<const bool> OwnLighting(const engine::SceneObject& installer) {
  auto ended = std::make_shared<bool>(false);
  if (engine::Scene* const scene = installer.GetScene()) {
    scene->WhenUnloaded([ended] {
      *ended = true;
      auto& settings = engine::Service<RenderSettings>();
      // The flags are compared as pointers. Each installation makes its own, so lightmaps that
      // were installed later, even from the same scene, stay.
      if (lightingOwners.lightmapsEnded == ended) settings.lightmaps.clear();
      if (lightingOwners.probesEnded == ended) settings.lightProbes = {};
    });
  }
  return ended;
}

bool HasEnded(const std::shared_ptr<const bool>& flag) {
  return flag && *flag;
}

}  // namespace

// ---- LightMappingManager

void LightMappingManager::OnEnabled() {
  if (defaultLightmap) ChangeLightmapSetting();
}

void LightMappingManager::OnDisabled() {
  if (restoreLightmapOnDisable) RestoreLightmapSetting();
}

void LightMappingManager::OnDestroyed() {
  // A set that was taken back no longer counts as installed, so this clears only one that was left
  // in place.
  if (IsInstalled()) engine::Service<RenderSettings>().lightmaps.clear();
}

bool LightMappingManager::IsInstalled() const {
  // The pointer alone isn't enough: `PrefabLightmapData::UseLightMap` replaces the lightmaps
  // without changing `installed_`, and only the comparison shows that.
  return installed_ == this && lightMappingSetting &&
         AreSame(engine::Service<RenderSettings>().lightmaps, lightMappingSetting->lightmaps);
}

void LightMappingManager::ChangeLightmapSetting() {
  // Installing twice would save this set as its own predecessor, and a restore would then bring
  // back the same set.
  if (!lightMappingSetting || IsInstalled()) return;
  auto& scene = engine::Service<RenderSettings>();
  if (restoreLightmapOnDisable) {
    oldInstalled_ = installed_;
    oldOwners_ = lightingOwners;
    oldLightmapData_ = scene.lightmaps;
    oldLightmapsMode_ = scene.lightmapsMode;
    oldBakedColorSpace_ = scene.bakedColorSpace;
    oldLightProbes_ = scene.lightProbes;
  }
  installed_ = this;
  scene.lightmaps = lightMappingSetting->lightmaps;
  scene.lightmapsMode = lightMappingSetting->mode;
  scene.bakedColorSpace = lightMappingSetting->bakedColorSpace;
  scene.lightProbes = lightMappingSetting->lightProbes;
  const auto ended = OwnLighting(GetSceneObject());
  // One flag serves for both, since the set brings lightmaps and probes together.
  lightingOwners = {ended, ended};
}

void LightMappingManager::RestoreLightmapSetting() {
  // If others have replaced the lightmaps since, the saved ones are outdated and must not
  // overwrite them.
  if (!IsInstalled()) return;
  auto& scene = engine::Service<RenderSettings>();
  installed_ = oldInstalled_;
  lightingOwners = oldOwners_;
  // Restore nothing of a scene that was unloaded meanwhile.
  if (HasEnded(oldOwners_.lightmapsEnded)) oldLightmapData_.clear();
  if (HasEnded(oldOwners_.probesEnded)) oldLightProbes_ = {};
  scene.lightmaps = oldLightmapData_;
  scene.lightmapsMode = oldLightmapsMode_;
  scene.bakedColorSpace = oldBakedColorSpace_;
  scene.lightProbes = oldLightProbes_;
}

void LightMappingManager::Describe(engine::TypeBuilder<LightMappingManager>& type) {
  using Self = LightMappingManager;
  type.Base<Component>()
      .Fields<&Self::lightMappingSetting, &Self::defaultLightmap, &Self::restoreLightmapOnDisable>();
}

// ---- PrefabLightmapData

void PrefabLightmapData::OnCreated() {
  if (initFirstMap) UseLightMap();
  // Renderers get their index and offset even if the textures aren't installed here, so that a
  // later `UseLightMap` is enough to show them.
  LoadLightmapInfo();
}

void PrefabLightmapData::UseLightMap() const {
  if (m_Lightmaps.empty()) return;
  auto& scene = engine::Service<RenderSettings>();
  scene.lightmapsMode = RenderSettings::LightmapsMode::NonDirectional;
  scene.lightmaps.clear();
  for (const auto& texture : m_Lightmaps) scene.lightmaps.push_back({texture, {}});
  // Only the lightmaps change owner. The probes weren't touched and stay with the scene that
  // installed them.
  lightingOwners.lightmapsEnded = OwnLighting(GetSceneObject());
}

void PrefabLightmapData::LoadLightmapInfo() const {
  for (const RendererInfo& info : m_RendererInfo) {
    if (!info.renderer) continue;
    info.renderer->lightmapIndex = info.lightmapIndex;
    info.renderer->lightmapScaleOffset = info.lightmapOffsetScale;
  }
}

void PrefabLightmapData::RendererInfo::Describe(engine::TypeBuilder<RendererInfo>& type) {
  using Self = RendererInfo;
  type.Copied().Fields<&Self::renderer, &Self::lightmapIndex, &Self::lightmapOffsetScale>();
}

void PrefabLightmapData::Describe(engine::TypeBuilder<PrefabLightmapData>& type) {
  using Self = PrefabLightmapData;
  type.Base<Component>().Fields<&Self::m_Lightmaps, &Self::m_RendererInfo, &Self::initFirstMap>();
}

}  // namespace battle

/*
 * Describes the scene-wide render settings, their enums and the lightmap asset to the type
 * registry. Where a string is given, the registered name is independent of the C++ one, so
 * renaming the member doesn't change it.
 */
#include "engine/scene/rendering/RenderSettings.h"

namespace engine {

void DescribeType(TypeBuilder<RenderSettings::FogMode>& type) {
  type.Name("Engine.FogMode");
}

void DescribeType(TypeBuilder<RenderSettings::LightmapsMode>& type) {
  type.Name("Engine.LightmapsMode");
}

void DescribeType(TypeBuilder<RenderSettings::ColorSpace>& type) {
  type.Name("Engine.ColorSpace");
}

void RenderSettings::Lightmap::Describe(TypeBuilder<Lightmap>& type) {
  Registry::Add<Texture>();
  // The registered names don't follow the members: `color` is known as "lightmapFar" and
  // `direction` as "lightmapNear".
  type.Name("LightmapDataHolder");
  type.Field("lightmapFar", &Lightmap::color).Field("lightmapNear", &Lightmap::direction);
}

void RenderSettings::Describe(TypeBuilder<RenderSettings>& type) {
  using Self = RenderSettings;
  AddTypes<FogMode, LightmapsMode, ColorSpace, Lightmap, Material, LightProbes>();
  // `globals`, `pixelLightCount` and `invertCulling` aren't listed, because they belong to the
  // program and not to a scene.
  type.In("Engine")
      .Fields<&Self::fog, &Self::fogColor, &Self::fogMode, &Self::fogDensity, &Self::fogStartDistance,
              &Self::fogEndDistance, &Self::ambientLight, &Self::skybox, &Self::lightmaps,
              &Self::lightmapsMode, &Self::bakedColorSpace, &Self::lightProbes>();
  type.Properties<&Self::fog, &Self::fogColor, &Self::ambientLight>();
}

void LightmapSet::Describe(TypeBuilder<LightmapSet>& type) {
  using Self = LightmapSet;
  // The description of RenderSettings adds Lightmap, the enums and LightProbes, which the fields
  // below use.
  Registry::Add<RenderSettings>();
  type.Name("LightmapSettingsHolder").Base<Object>().Field("lightmapsMode", &Self::mode);
  type.Fields<&Self::lightmaps, &Self::bakedColorSpace, &Self::lightProbes>();
}

}  // namespace engine

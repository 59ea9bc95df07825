/*
 * Registers the render settings, their enums, a lightmap entry and the lightmap set with the type
 * system under fixed names. Where a description relies on further types, it adds them to the
 * registry first and then chains the names of its members. Fields and properties are separate
 * lists, and a member may stand in both. The names are string literals, so renaming a C++ member
 * leaves the registered name as it was.
 */
#include "engine/stage/rendering/RenderSettings.h"

namespace engine {

void DescribeType(TypeBuilder<RenderSettings::FogMode>& type) {
  using T = RenderSettings::FogMode;
  type.Name("Engine.FogMode").Enumerator("Linear", T::Linear).Enumerator("Exponential", T::Exponential);
  type.Enumerator("ExponentialSquared", T::ExponentialSquared);
}

void DescribeType(TypeBuilder<RenderSettings::LightmapsMode>& type) {
  using T = RenderSettings::LightmapsMode;
  type.Name("Engine.LightmapsMode").Enumerator("NonDirectional", T::NonDirectional);
  type.Enumerator("CombinedDirectional", T::CombinedDirectional);
}

void RenderSettings::Lightmap::Describe(TypeBuilder<Lightmap>& type) {
  Registry::Add<Texture>();
  type.Name("Engine.Lightmap").Field("color", &Lightmap::color).Field("direction", &Lightmap::direction);
}

void RenderSettings::Describe(TypeBuilder<RenderSettings>& type) {
  using Self = RenderSettings;
  Registry::Add<FogMode>();
  Registry::Add<LightmapsMode>();
  Registry::Add<Lightmap>();
  Registry::Add<Material>();
  Registry::Add<LightProbes>();
  type.Name("Engine.RenderSettings").Field("fog", &Self::fog).Field("fogColor", &Self::fogColor);
  type.Field("fogMode", &Self::fogMode).Field("fogDensity", &Self::fogDensity);
  type.Field("fogStartDistance", &Self::fogStartDistance).Field("fogEndDistance", &Self::fogEndDistance);
  type.Field("ambientLight", &Self::ambientLight).Field("skybox", &Self::skybox);
  type.Field("lightmaps", &Self::lightmaps).Field("lightmapsMode", &Self::lightmapsMode);
  type.Field("lightProbes", &Self::lightProbes);
  // Only these three settings are properties as well as fields; the other fog values, the skybox,
  // the lightmaps and the light probes are fields alone.
  type.Property("fog", &Self::fog).Property("fogColor", &Self::fogColor);
  type.Property("ambientLight", &Self::ambientLight);
}

void LightmapSet::Describe(TypeBuilder<LightmapSet>& type) {
  Registry::Add<RenderSettings>();
  type.Name("Engine.LightmapSet").Base<Object>();
  type.Field("lightmaps", &LightmapSet::lightmaps).Field("mode", &LightmapSet::mode);
  type.Field("lightProbes", &LightmapSet::lightProbes);
}

}  // namespace engine

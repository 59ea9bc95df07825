// The look of the scene as a whole: fog, sky, ambient light, lightmaps, and what all shaders share. One for
// the program, reached as Service<RenderSettings>().
#pragma once

#include <memory>

#include "engine/scene/rendering/LightProbes.h"
#include "engine/scene/rendering/Material.h"

namespace engine {

struct RenderSettings {
  enum class FogMode : int32_t { Linear = 1, Exponential = 2, ExponentialSquared = 3 };
  enum class LightmapsMode : int32_t { NonDirectional, CombinedDirectional };
  enum class ColorSpace : int32_t { Gamma, Linear };

  struct Lightmap {
    static void Describe(TypeBuilder<Lightmap>& type);
    Ref<Texture> color;
    Ref<Texture> direction;
  };

  static std::unique_ptr<RenderSettings> Make() { return std::make_unique<RenderSettings>(); }
  static void Describe(TypeBuilder<RenderSettings>& type);

  bool fog = false;
  Color fogColor{0.5f, 0.5f, 0.5f, 1};
  FogMode fogMode = FogMode::ExponentialSquared;
  float fogDensity = 0.01f;
  float fogStartDistance = 0;
  float fogEndDistance = 300;
  Color ambientLight{0.2f, 0.2f, 0.2f, 1};
  Ref<Material> skybox;
  std::vector<Lightmap> lightmaps;
  LightmapsMode lightmapsMode = LightmapsMode::NonDirectional;
  ColorSpace bakedColorSpace = ColorSpace::Gamma;
  Ref<LightProbes> lightProbes;  // replaces the ambient light for objects without a lightmap

  // The members from here on don't belong to the scene: they stay the same when another one is loaded.
  MaterialProperties globals;
  int32_t pixelLightCount = 4;
  bool invertCulling = false;
};
void DescribeType(TypeBuilder<RenderSettings::FogMode>& type);
void DescribeType(TypeBuilder<RenderSettings::LightmapsMode>& type);
void DescribeType(TypeBuilder<RenderSettings::ColorSpace>& type);

// A set of lightmaps as an asset, for components that replace those of the scene.
class LightmapSet final : public Object {
 public:
  static void Describe(TypeBuilder<LightmapSet>& type);
  std::vector<RenderSettings::Lightmap> lightmaps;
  RenderSettings::LightmapsMode mode = RenderSettings::LightmapsMode::NonDirectional;
  RenderSettings::ColorSpace bakedColorSpace = RenderSettings::ColorSpace::Gamma;
  Ref<LightProbes> lightProbes;
};

}  // namespace engine

// Draws items, the sky and whole pictures into the target that is bound.
#pragma once

#include "engine/draw/DrawItem.h"
#include "engine/draw/GpuObjects.h"
#include "engine/draw/Lamps.h"
#include "engine/scene/rendering/Camera.h"
#include "engine/scene/rendering/RenderSettings.h"

namespace engine::draw {

// A part of the screen or of a texture, in pixels from its bottom left.
struct Area {
  int32_t x = 0, y = 0, width = 0, height = 0;
};

// A camera's place and directions in the world.
struct Viewpoint {
  static Viewpoint Of(const Camera& camera);
  float DistanceOf(const Bounds& bounds) const {
    return depthRow.Dot({bounds.center.x, bounds.center.y, bounds.center.z, 1});
  }
  Matrix4 toScreen;
  Vector4 depthRow;  // its dot product with a point is the point's distance along the view
  Vector3 eye, right, up;
};

// A shader that is drawn instead of the items' own ones; none if `shader` is null.
struct StandIn {
  // Whether `pass` of the stand-in draws objects whose own shader is `own`.
  bool Draws(const ShaderFile::Pass& pass, const ShaderFile& own) const;
  DrawnShader* shader = nullptr;
  std::string_view tag;
};

class ItemPainter {
 public:
  // Sets the camera, lights and fog for the shaders.
  void LoadView(const Camera& camera, const Viewpoint& from, const Area& area, GpuObjects& gpu);
  // Call `LoadView` first. Draws the items in their order. Draws the sky of the camera `sky`, if not null,
  // after all opaque items, as they hide most of it.
  void Draw(std::span<const DrawItem> items, const StandIn& standIn, const Camera* sky, GpuObjects& gpu);
  // Draws the items with the programs for objects that spot and point lights shine on.
  void DrawLamplit(std::span<const DrawItem> items, const StandIn& standIn, GpuObjects& gpu);
  // Fills the bound target with the picture `source`, drawn by one pass of the material, or by all its passes
  // if `pass` is -1. Without a material, copies the picture.
  static void Fill(const Area& area, const Texture* source, const Material* material, int32_t pass,
                   GpuObjects& gpu);

 private:
  struct Drawing;  // state that is set on the graphics card

  void DrawOne(const DrawItem& item, const StandIn& standIn, Drawing& drawing, GpuObjects& gpu);
  static void DrawSky(const Camera& camera, Drawing& drawing, GpuObjects& gpu);
  static void DrawWhole(const ShaderFile::Pass& pass, uint32_t form, DrawnShader& shader,
                        const Material* material, const Texture* main, Drawing& drawing, GpuObjects& gpu);

  const Light* light_ = nullptr;  // the brightest directional light
  Lamps lamps_;
};

}  // namespace engine::draw

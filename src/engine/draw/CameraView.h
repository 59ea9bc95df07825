// Finds what one camera sees, sorts it and draws it into the target that is bound.
#pragma once

#include <memory>
#include <vector>

#include "engine/draw/GpuObjects.h"
#include "engine/draw/Lamps.h"
#include "engine/draw/Particles.h"
#include "engine/scene/rendering/Camera.h"
#include "engine/scene/rendering/Projector.h"
#include "engine/scene/rendering/RenderSettings.h"

namespace engine::draw {

// A shader that replaces all others; see Graphics::RenderWith.
struct Replacement {
  const Shader* shader = nullptr;
  std::string_view tag;
};

// Renderers and shaders that Painter::Prepare makes ready for their first drawing.
struct Prepared {
  struct Look {
    std::unique_ptr<Material> material;
    int32_t layer;
    bool isFlat;
  };
  std::vector<Renderer*> renderers;
  std::vector<Look> looks;
};

// A part of the screen or of a texture, in pixels from its bottom left.
struct Area {
  int32_t x = 0, y = 0, width = 0, height = 0;
};

class CameraView {
 public:
  // Finds the renderers in view, which Draw draws later. Renderers that were disabled in between are left
  // out.
  std::span<Renderer* const> Find(const Camera& camera, const Particles& particles);
  void Draw(const Camera& camera, const Particles& particles, const Area& area,
            const Replacement* replacement, GpuObjects& gpu);
  // Called after Draw: also draws everything in `all`, even disabled renderers and those out of view.
  void Prepare(const Prepared& all, const Camera& camera, const Replacement* replacement, GpuObjects& gpu);
  // Fills the bound target with the picture `source`, drawn by one pass of the material, or by all its passes
  // if `pass` is -1. Without a material, copies the picture.
  static void Fill(const Area& area, const Texture* source, const Material* material, int32_t pass,
                   GpuObjects& gpu);

 private:
  // An active projector.
  struct Projection {
    const Material* material;
    LayerMask ignored;
    Matrix4 map;
    std::array<Vector4, 6> sides;
  };
  // One draw call.
  struct Item {
    uint64_t order;
    int32_t id;  // sorts items of equal `order`
    int32_t queue;
    const Material* material;
    DrawnShader* shader;
    const Renderer* renderer;  // null for a batch
    const QuadBatch* batch;    // null for a renderer
    const GpuMesh* mesh;       // null for rectangles
    size_t first;              // index of the mesh's part, or of the first rectangle
    size_t count;              // number of rectangles
    Skins::Skin skin;
    const Projection* thrown;  // the projector that draws on the object; null when the object itself is drawn
    bool isFlat = false;       // drawn without fog; set when Prepare draws an interface shader to compile it
  };
  struct Drawing;  // state that is set on the graphics card

  void FindProjectors();
  void AddRenderer(Renderer& renderer, const Particles& particles, GpuObjects& gpu);
  void AddMesh(const Renderer& renderer, const MeshRenderer::Part& drawn, GpuObjects& gpu);
  void AddQuads(const Renderer& renderer, size_t firstCorner, GpuObjects& gpu);
  void AddBatches(const Camera& camera, GpuObjects& gpu);
  void Add(Item item, DrawnShader& plain, GpuObjects& gpu);
  // Drops items that are only drawn to hide others (see ShaderFile::Pass::hides) and have no others near them
  // on the screen.
  void KeepWhatMatters(const Camera& camera, const DrawnShader& replacing, std::string_view tag);
  float DistanceOf(const Bounds& bounds) const {
    return depthRow_.Dot({bounds.center.x, bounds.center.y, bounds.center.z, 1});
  }
  void LoadView(const Camera& camera, const Area& area, GpuObjects& gpu);
  static Color GetSurroundings(const Item& item, const RenderSettings& settings);
  // Draws with `replacing`, when set, instead of the item's own shader.
  void DrawItem(const Item& item, DrawnShader* replacing, std::string_view tag, Drawing& drawing,
                GpuObjects& gpu);
  static void DrawSky(const Camera& camera, Drawing& drawing, GpuObjects& gpu);
  static void DrawWhole(const ShaderFile::Pass& pass, uint32_t form, DrawnShader& shader,
                        const Material* material, const Texture* main, Drawing& drawing, GpuObjects& gpu);

  std::vector<Renderer*> seen_;
  std::vector<Item> items_;
  std::vector<QuadBatch::Corner> corners_;
  Vector4 depthRow_;  // its dot product with a point is the point's distance along the view
  Vector3 eye_, right_, up_;
  const Light* light_ = nullptr;  // the brightest directional light
  Lamps lamps_;
  std::vector<Projection> projections_;
};

}  // namespace engine::draw

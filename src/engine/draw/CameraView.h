// Finds what one camera sees, sorts it and draws it into the target that is bound.
#pragma once

#include <memory>
#include <vector>

#include "engine/draw/ItemPainter.h"
#include "engine/draw/Particles.h"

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
  bool hasLamps = false;  // spot or point lights may come up
};

class CameraView {
 public:
  // Finds the renderers in view, which Draw draws later. Renderers that were disabled in between are left
  // out.
  std::span<Renderer* const> Find(const Camera& camera, const Particles& particles);
  // Whether `Draw` has drawn something.
  bool HasItems() const { return !items_.empty(); }
  void Draw(const Camera& camera, const Particles& particles, const Area& area,
            const Replacement* replacement, GpuObjects& gpu);
  // Called after Draw: also draws everything in `all`, even disabled renderers and those out of view.
  void Prepare(const Prepared& all, const Camera& camera, const Replacement* replacement, GpuObjects& gpu);

 private:
  void FindProjectors();
  void AddRenderer(Renderer& renderer, const Particles& particles, GpuObjects& gpu);
  void AddMesh(const Renderer& renderer, const MeshRenderer::Part& drawn, GpuObjects& gpu);
  void AddQuads(const Renderer& renderer, size_t firstCorner, GpuObjects& gpu);
  void AddBatches(const Camera& camera, GpuObjects& gpu);
  void Add(DrawItem item, DrawnShader& plain, GpuObjects& gpu);
  // Drops items that are only drawn to hide others (see ShaderFile::Pass::hides) and have no others near them
  // on the screen.
  void KeepWhatMatters(const StandIn& standIn);

  std::vector<Renderer*> seen_;
  std::vector<DrawItem> items_;
  std::vector<QuadBatch::Corner> corners_;
  Viewpoint from_;
  std::vector<Projection> projections_;
  ItemPainter painter_;
};

}  // namespace engine::draw

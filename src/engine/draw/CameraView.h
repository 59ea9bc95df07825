// What one camera sees: found, put in order and drawn into the target that is bound.
#pragma once

#include <memory>
#include <vector>

#include "engine/draw/Card.h"
#include "engine/draw/Lamps.h"
#include "engine/draw/Particles.h"
#include "engine/stage/rendering/Camera.h"
#include "engine/stage/rendering/Projector.h"
#include "engine/stage/rendering/RenderSettings.h"

namespace engine::draw {

// One shader in place of all others.
struct Replacement {
  const Shader* shader = nullptr;
  std::string_view tag;
};

// What is only made ready.
struct Prepared {
  struct Look {
    std::unique_ptr<Material> material;
    int32_t layer;
    bool isFlat;
  };
  std::vector<Renderer*> renderers;
  std::vector<Look> looks;
};

// Pixels from the bottom left.
struct Area {
  int32_t x = 0, y = 0, width = 0, height = 0;
};

class CameraView {
 public:
  // The renderers in view. Hooks may run between this and Draw; who left by then is left out.
  std::span<Renderer* const> Find(const Camera& camera, const Particles& particles);
  void Draw(const Camera& camera, const Particles& particles, const Area& area,
            const Replacement* replacement, Card& card);
  // After Draw: the same with these, wherever they are and whether or not they are switched on.
  void Prepare(const Prepared& all, const Camera& camera, const Replacement* replacement, Card& card);
  // Fills the bound target with the source, through a pass of the material or all (-1), or plainly.
  static void Fill(const Area& area, const Texture* source, const Material* material, int32_t pass,
                   Card& card);

 private:
  // A projector at work.
  struct Throw {
    const Material* material;
    LayerMask ignored;
    Matrix4 map;
    std::array<Vector4, 6> sides;
  };
  // A stretch of the list that is drawn at once.
  struct Item {
    uint64_t order;
    int32_t id;  // decides between equal ones
    int32_t queue;
    const Material* material;
    DrawnShader* shader;
    const Renderer* renderer;  // null for a batch
    const QuadBatch* batch;    // null for a renderer
    const GpuMesh* mesh;       // null for rectangles
    size_t first;              // part of the mesh, or rectangle
    size_t count;              // of rectangles
    Skins::Skin skin;
    const Throw* thrown;  // null for the thing itself
    bool isFlat = false;  // a rectangle of the interface without a batch
  };
  struct Drawing;  // what is set on the card

  void FindProjectors();
  void AddRenderer(Renderer& renderer, const Particles& particles, Card& card);
  void AddMesh(const Renderer& renderer, const MeshRenderer::Part& drawn, Card& card);
  void AddQuads(const Renderer& renderer, size_t firstCorner, Card& card);
  void AddBatches(const Camera& camera, Card& card);
  void Add(Item item, DrawnShader& plain, Card& card);
  // Drops things that would only hide what isn't there.
  void KeepWhatMatters(const Camera& camera, const DrawnShader& replacing, std::string_view tag);
  float DistanceOf(const Bounds& bounds) const {
    return depthRow_.Dot({bounds.center.x, bounds.center.y, bounds.center.z, 1});
  }
  void LoadView(const Camera& camera, const Area& area, Card& card);
  static Color GetSurroundings(const Item& item, const RenderSettings& settings);
  // `replacing` stands in for the item's own shader.
  void DrawItem(const Item& item, DrawnShader* replacing, std::string_view tag, Drawing& drawing, Card& card);
  static void DrawSky(const Camera& camera, Drawing& drawing, Card& card);
  static void DrawWhole(const ShaderFile::Pass& pass, uint32_t form, DrawnShader& shader,
                        const Material* material, const Texture* main, Drawing& drawing, Card& card);

  std::vector<Renderer*> seen_;
  std::vector<Item> items_;
  std::vector<QuadBatch::Corner> corners_;
  Vector4 depthRow_;  // of the distance along the view
  Vector3 eye_, right_, up_;
  const Light* light_ = nullptr;  // the sun
  Lamps lamps_;
  std::vector<Throw> throws_;
};

}  // namespace engine::draw

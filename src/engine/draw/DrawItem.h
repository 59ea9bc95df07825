// A draw call: a part of a mesh, or rectangles.
#pragma once

#include "engine/draw/GpuMeshes.h"
#include "engine/draw/Programs.h"
#include "engine/draw/Skins.h"
#include "engine/scene/rendering/Matrix4.h"
#include "engine/scene/rendering/QuadBatch.h"
#include "engine/scene/rendering/Renderer.h"

namespace engine::draw {

constexpr int32_t kLastOpaqueQueue = 2500;

// An active projector.
struct Projection {
  const Material* material;
  LayerMask ignored;
  Matrix4 map;
  std::array<Vector4, 6> sides;
};

struct DrawItem {
  uint64_t order = 0;
  int32_t id = 0;  // sorts items of equal `order`
  int32_t queue = 0;
  const Material* material = nullptr;
  DrawnShader* shader = nullptr;
  const Renderer* renderer = nullptr;  // null for a batch
  const QuadBatch* batch = nullptr;    // null for a renderer
  const GpuMesh* mesh = nullptr;       // null for rectangles
  size_t first = 0;                    // index of the mesh's part, or of the first rectangle
  size_t count = 0;                    // number of rectangles
  Skins::Skin skin{};
  const Projection* thrown =
      nullptr;          // the projector that draws on the object; null when the object itself is drawn
  bool isFlat = false;  // drawn without fog; set when Prepare draws an interface shader to compile it
};

}  // namespace engine::draw

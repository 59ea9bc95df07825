// Rectangles that share a material and are drawn together, as a panel of the interface makes them for its
// widgets. A batch is drawn as long as it exists and its object is active.
#pragma once

#include <cmath>

#include "engine/Transform.h"
#include "engine/scene/rendering/ActiveList.h"
#include "engine/scene/rendering/Material.h"

namespace engine {

class QuadBatch final : public ActiveList<QuadBatch> {
 public:
  struct Corner {
    Vector3 position;
    Vector2 uv;  // position in the texture, from the bottom left
    uint32_t color = 0xffffffff;
  };
  // Packs a colour into four bytes, with red in the lowest.
  static uint32_t Pack(Color color) {
    const auto byte = [](float part) { return static_cast<uint32_t>(std::lround(Clamp01(part) * 255)); };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
  }
  // A rectangle outside which nothing of the batch shows. Towards its edges the batch fades over the distance
  // `softness`.
  struct Clip {
    Matrix into;  // maps the batch's `corners` into the space of `center` and `halfSize`
    Vector2 center;
    Vector2 halfSize;
    Vector2 softness;
  };
  static constexpr size_t kMaxClips = 4;

  // The corners are in the space of the object `space`. The layer of that object decides which cameras draw
  // the batch.
  explicit QuadBatch(Transform& space) : space_(&space) { Join(*this); }
  ~QuadBatch() = default;
  QuadBatch(const QuadBatch&) = delete;
  QuadBatch& operator=(const QuadBatch&) = delete;

  Transform* GetSpace() const { return space_.Get(); }

  // Four corners for each rectangle: bottom left, top left, top right, bottom right.
  std::vector<Corner> corners;

  Ref<Material> material;
  Ref<Texture> texture;  // replaces the material's "_MainTex" when set
  // Batches are drawn by queue, then by order.
  int32_t renderQueue = 3000;
  int32_t order = 0;
  std::vector<Clip> clips;  // the batch shows only inside all of these; at most kMaxClips

 private:
  Ref<Transform> space_;
};

}  // namespace engine

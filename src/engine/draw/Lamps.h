// Spot and point lights: which of them shine on a thing. The sun is not among them.
#pragma once

#include <array>

#include "engine/stage/rendering/Light.h"
#include "engine/stage/rendering/Renderer.h"

namespace engine::draw {

class Lamps {
 public:
  // On one thing; the shaders have room for so many.
  static constexpr size_t kMost = 4;

  // Those that are lit now, if any are wanted.
  void Collect(bool wanted);
  // The strongest ones that reach it, in three rows each, as the shaders take them. They last until the next
  // call.
  std::span<const Vector4> Choose(const Renderer& renderer);

 private:
  struct Lamp {
    const Light* light;
    Vector3 position;
    std::array<Vector4, 3> rows;
  };
  std::vector<Lamp> lit_;
  std::vector<std::pair<float, const Lamp*>> reaching_;
  std::vector<Vector4> rows_;
};

}  // namespace engine::draw

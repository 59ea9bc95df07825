// Chooses the spot and point lights that shine on an object. Directional lights are not among them.
#pragma once

#include <array>

#include "engine/scene/rendering/Light.h"
#include "engine/scene/rendering/Renderer.h"

namespace engine::draw {

class Lamps {
 public:
  // Most lamps for one object, as the shaders hold no more.
  static constexpr size_t kMost = 4;

  // Collects the spot and point lights that are lit now, or none if `wanted` is false.
  void Collect(bool wanted);
  // Returns the strongest lamps that reach the renderer, each as three vectors for the shaders. The result is
  // valid until the next call.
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

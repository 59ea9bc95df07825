// Ambient light that was baked at some places of a scene, for objects that move between them.
#pragma once

#include "engine/TypeBuilder.h"

namespace engine {

class LightProbes final : public Object {
 public:
  struct Probe {
    static void Describe(TypeBuilder<Probe>& type);
    Vector3 position;
    Color color;
  };
  static void Describe(TypeBuilder<LightProbes>& type);
  // Light at `place`, mixed from all probes, mostly the nearest. Needs at least one probe.
  Color At(Vector3 place) const {
    Vector3 sum;
    float weights = 0;
    for (const Probe& probe : probes) {
      const float distance = (probe.position - place).SquaredLength() + 0.01f;
      const float weight = 1 / (distance * distance);
      sum += Vector3{probe.color.r, probe.color.g, probe.color.b} * weight;
      weights += weight;
    }
    return {sum.x / weights, sum.y / weights, sum.z / weights, 1};
  }

  std::vector<Probe> probes;
};

}  // namespace engine

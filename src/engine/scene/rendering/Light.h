// A light source: a lamp, or the sun.
#pragma once

#include "engine/Component.h"
#include "engine/LayerMask.h"
#include "engine/scene/rendering/ActiveList.h"

namespace engine {

class Light final : public Component, public ActiveList<Light> {
 public:
  enum class Kind : int32_t { Spot, Directional, Point };
  static void Describe(TypeBuilder<Light>& type);

  Kind type = Kind::Point;
  Color color;
  float intensity = 1;
  float range = 10;
  float spotAngle = 30;  // full angle of a spot light's cone, in degrees
  LayerMask cullingMask = LayerMask::All();

  void OnEnabled() override { Join(*this); }
  void OnDisabled() override { Leave(); }
};
void DescribeType(TypeBuilder<Light::Kind>& type);

}  // namespace engine

/*
 * Describes lights to the type registry: the kinds as a type of their own, and six fields, of
 * which three are also properties.
 */
#include "engine/scene/rendering/Light.h"

namespace engine {

void DescribeType(TypeBuilder<Light::Kind>& type) {
  type.Name("Engine.LightType");
}

void Light::Describe(TypeBuilder<Light>& type) {
  using Self = Light;
  Registry::Add<Kind>();
  type.In("Engine")
      .Base<Component>()
      .Fields<&Self::type, &Self::color, &Self::intensity, &Self::range, &Self::spotAngle,
              &Self::cullingMask>();
  type.Properties<&Self::color, &Self::intensity, &Self::range>();
}

}  // namespace engine

/*
 * Describes the light and its kinds. All the settings listed are fields, but just colour,
 * intensity and range are properties too.
 */
#include "engine/stage/rendering/Light.h"

namespace engine {

void DescribeType(TypeBuilder<Light::Kind>& type) {
  using T = Light::Kind;
  // The described name differs from the C++ name Kind; the enumerators keep theirs.
  type.Name("Engine.LightType").Enumerator("Spot", T::Spot).Enumerator("Directional", T::Directional);
  type.Enumerator("Point", T::Point);
}

void Light::Describe(TypeBuilder<Light>& type) {
  using Self = Light;
  Registry::Add<Kind>();
  type.Name("Engine.Light").Base<Component>().Field("type", &Self::type).Field("color", &Self::color);
  type.Field("intensity", &Self::intensity).Field("range", &Self::range);
  type.Field("spotAngle", &Self::spotAngle).Field("shadows", &Self::shadows);
  type.Field("cullingMask", &Self::cullingMask);
  type.Property("color", &Self::color).Property("intensity", &Self::intensity);
  type.Property("range", &Self::range);
}

}  // namespace engine

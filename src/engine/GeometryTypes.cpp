/*
 * Registers the engine's small maths types with their properties, constructors and operators. Each
 * type has a DescribeType overload that puts it in "Engine" and marks it Copied, and
 * RegisterGeometry passes all six to AddTypes in one call. Members listed as template arguments
 * are given without a text name; a property whose name differs from its member is added with the
 * name spelled out.
 */
#include "engine/GeometryTypes.h"

namespace engine {
namespace {

// Vector2 and Vector3 use this. T needs +, binary and unary -, * and / with a float on the right,
// and a ToText overload; a type that lacks one of them doesn't compile here.
template <class T>
void DescribeOperators(TypeBuilder<T>& type) {
  type.StaticMethod("__add", [](T a, T b) { return a + b; });
  type.StaticMethod("__sub", [](T a, T b) { return a - b; });
  type.StaticMethod("__mul", [](T a, float b) { return a * b; });
  // Serves a number on the left: 0.5 * v is computed as v * 0.5, so T needs no operator of its own
  // for that order.
  type.StaticMethod("__mul", [](float a, T b) { return b * a; });
  type.StaticMethod("__div", [](T a, float b) { return a / b; });
  type.StaticMethod("__unm", [](T a) { return -a; });
  type.StaticMethod("__tostring", [](T a) { return ToText(a); });
}

}  // namespace

void DescribeType(TypeBuilder<Vector2>& type) {
  using Self = Vector2;
  type.In("Engine").Copied().Constructor([](float x, float y) { return Vector2{x, y}; });
  type.Properties<&Self::x, &Self::y>();
  type.Property("magnitude", &Self::Length).Property("normalized", &Self::Normalized);
  DescribeOperators(type);
}

void DescribeType(TypeBuilder<Vector3>& type) {
  using Self = Vector3;
  type.In("Engine").Copied().Constructor([](float x, float y, float z) { return Vector3{x, y, z}; });
  type.Properties<&Self::x, &Self::y, &Self::z>();
  type.Property("magnitude", &Self::Length).Property("normalized", &Self::Normalized);
  type.StaticMethods<&Distance>();
  DescribeOperators(type);
}

void DescribeType(TypeBuilder<Vector4>& type) {
  using Self = Vector4;
  type.In("Engine").Copied();
  type.Constructor([](float x, float y, float z, float w) { return Vector4{x, y, z, w}; });
  type.Properties<&Self::x, &Self::y, &Self::z, &Self::w>();
}

void DescribeType(TypeBuilder<Quaternion>& type) {
  using Self = Quaternion;
  type.In("Engine").Copied();
  // The scalar part w comes last, and the values are stored without normalising.
  type.Constructor([](float x, float y, float z, float w) { return Quaternion{x, y, z, w}; });
  type.Properties<&Self::x, &Self::y, &Self::z, &Self::w>().Property("eulerAngles", &Self::EulerAngles);
  type.StaticMethods<&Self::Euler, &Self::AngleAxis>();
}

void DescribeType(TypeBuilder<Color>& type) {
  using Self = Color;
  type.In("Engine").Copied().Constructor([](float r, float g, float b, float a) {
    // The channels are stored as given; nothing here clamps them to a range.
    return Color{r, g, b, a};
  });
  type.Properties<&Self::r, &Self::g, &Self::b, &Self::a>();
}

void DescribeType(TypeBuilder<Rect>& type) {
  type.In("Engine").Copied();
  // No constructor is described for Rect, only its four properties.
  type.Properties<&Rect::x, &Rect::y, &Rect::width, &Rect::height>();
}

void RegisterGeometry() {
  AddTypes<Vector2, Vector3, Vector4, Quaternion, Color, Rect>();
}

}  // namespace engine

/*
 * Describes the vector, quaternion, colour and rectangle types to the type registry: names,
 * constructors, properties and static methods. The builder's type parameter selects the
 * DescribeType overload, and RegisterGeometry adds the six types. Vector2 and Vector3 share one
 * set of operators from DescribeOperators; the other types register none.
 */
#include "engine/Geometry.h"

namespace engine {
namespace {

// Registers the operators under the names of Lua's metamethods. Each lambda takes its operands by
// value, and the unary plus turns it into a plain function pointer.
template <class T>
void DescribeOperators(TypeBuilder<T>& type) {
  type.StaticMethod(
      "__add", +[](T a, T b) { return a + b; });
  type.StaticMethod(
      "__sub", +[](T a, T b) { return a - b; });
  type.StaticMethod(
      "__mul", +[](T a, float b) { return a * b; });
  // The same name is registered twice with the operands swapped: 2 * v belongs here and is
  // computed as v * 2. Division has no such twin.
  type.StaticMethod(
      "__mul", +[](float a, T b) { return b * a; });
  type.StaticMethod(
      "__div", +[](T a, float b) { return a / b; });
  type.StaticMethod(
      "__unm", +[](T a) { return -a; });
  type.StaticMethod(
      "__tostring", +[](T a) { return ToText(a); });
}

}  // namespace

void DescribeType(TypeBuilder<Vector2>& type) {
  type.Name("Engine.Vector2").Constructor(+[](float x, float y) { return Vector2{x, y}; });
  type.Property("x", &Vector2::x).Property("y", &Vector2::y);
  // These two names differ from the C++ members behind them, Length and Normalized.
  type.Property("magnitude", &Vector2::Length).Property("normalized", &Vector2::Normalized);
  DescribeOperators(type);
}

void DescribeType(TypeBuilder<Vector3>& type) {
  type.Name("Engine.Vector3").Constructor(+[](float x, float y, float z) { return Vector3{x, y, z}; });
  type.Property("x", &Vector3::x).Property("y", &Vector3::y).Property("z", &Vector3::z);
  type.Property("magnitude", &Vector3::Length).Property("normalized", &Vector3::Normalized);
  // Distance is a free function in C++ and becomes a static method of Vector3 alone.
  type.StaticMethod("Distance", &Distance);
  DescribeOperators(type);
}

void DescribeType(TypeBuilder<Vector4>& type) {
  type.Name("Engine.Vector4");
  type.Constructor(+[](float x, float y, float z, float w) { return Vector4{x, y, z, w}; });
  type.Property("x", &Vector4::x).Property("y", &Vector4::y).Property("z", &Vector4::z);
  type.Property("w", &Vector4::w);
}

void DescribeType(TypeBuilder<Quaternion>& type) {
  type.Name("Engine.Quaternion");
  // Takes the four components as given and doesn't normalise them.
  type.Constructor(+[](float x, float y, float z, float w) { return Quaternion{x, y, z, w}; });
  type.Property("x", &Quaternion::x).Property("y", &Quaternion::y).Property("z", &Quaternion::z);
  type.Property("w", &Quaternion::w).Property("eulerAngles", &Quaternion::EulerAngles);
  type.StaticMethod("Euler", &Quaternion::Euler).StaticMethod("AngleAxis", &Quaternion::AngleAxis);
}

void DescribeType(TypeBuilder<Color>& type) {
  type.Name("Engine.Color").Constructor(+[](float r, float g, float b, float a) {
    return Color{r, g, b, a};
  });
  type.Property("r", &Color::r).Property("g", &Color::g).Property("b", &Color::b).Property("a", &Color::a);
}

void DescribeType(TypeBuilder<Rect>& type) {
  // Rect gets no constructor here, unlike the other five types.
  type.Name("Engine.Rect");
  type.Property("x", &Rect::x)
      .Property("y", &Rect::y)
      .Property("width", &Rect::width)
      .Property("height", &Rect::height);
}

void RegisterGeometry() {
  Registry::Add<Vector2>();
  Registry::Add<Vector3>();
  Registry::Add<Vector4>();
  Registry::Add<Quaternion>();
  Registry::Add<Color>();
  Registry::Add<Rect>();
}

}  // namespace engine

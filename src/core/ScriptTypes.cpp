/*
 * Makes the fixed-point number, the vectors and the rotation usable from scripts, and registers
 * them with the other types of this layer. Each `DescribeType` fills a builder with constructors,
 * operators, methods and properties. The vectors share `DescribeVector`, which starts with
 * `DescribeComponents`; the rotation uses the latter directly. Plain script numbers enter fixed
 * point through `Apply`, either straight from an operator or by way of `ToLFloat`. Names with two
 * leading underscores are Lua metamethods, which the script runtime calls for operators, indexing
 * and text conversion.
 */
#include "core/ScriptTypes.h"

#include "core/CustomQueue.h"
#include "core/DispatcherComponent.h"
#include "core/MessengerHelper.h"
#include "core/TimeInfoManager.h"
#include "core/VisibilitySynchronizer.h"
#include "engine/Results.h"

namespace Lockstep::Math {
namespace {

// Script numbers are doubles. Whole numbers use the integer operation, others are converted to fixed point
// first.
template <class Operation>
LFloat Apply(double number, Operation&& operation) {
  // The round trip through an integer tells whole numbers from others. 3.0 truncates to 3,
  // compares equal and reaches the operation as int64_t 3. 2.5 truncates to 2, differs, and is
  // passed as an LFloat made from 2.5f. That path narrows to float, so digits beyond float
  // precision are lost. The operation must therefore accept both argument types, which is why
  // callers pass generic lambdas.
  const auto whole = engine::TruncateTo<int64_t>(number);
  return static_cast<double>(whole) == number ? operation(whole)
                                              : operation(LFloat(static_cast<float>(number)));
}

// A coordinate that a script gives as LFloat or as number.
LFloat ToLFloat(const engine::Value& value) {
  // Anything that isn't a number has to be an LFloat exactly; `As` doesn't convert other types.
  if (!value.IsNumber()) return value.As<LFloat>();
  return Apply(value.ToDouble(), [](auto number) { return LFloat(number); });
}

// Members of both vectors and rotations.
template <class T>
void DescribeComponents(engine::TypeBuilder<T>& type) {
  using engine::Value;
  type.Copied();
  // A numeric key goes to the C++ index operator unchanged, without a shift for Lua's habit of
  // counting from 1. Other keys give an empty value instead of an error.
  type.Method("__index", [](T& self, const Value& key) {
    return key.IsNumber() ? Value::Of(self[key.ToInt32()]) : Value();
  });
  // The component may be a plain number or an LFloat, as in the constructors that use `ToLFloat`.
  type.Method("__newindex",
              [](T& self, int32_t index, const Value& component) { self[index] = ToLFloat(component); });
  type.StaticMethod("__eq", [](const T& a, const T& b) { return a == b; });
  type.StaticMethod("__tostring", [](const T& a) { return a.ToString(); });
  // The check for an empty value comes first because `As` needs an object of type T. Only then are
  // the two compared.
  type.Method("Equals", [](T& self, const Value& other) { return !other.IsNone() && self == other.As<T>(); });
  type.template Methods<&T::GetHashCode, &T::ToString>();
}

// Adds arithmetic and length to the shared members. The scalar stands to the right of the vector
// here; the reverse order, LFloat times vector, is registered with LFloat, since Lua asks the left
// operand for its metamethod first.
template <class T>
void DescribeVector(engine::TypeBuilder<T>& type) {
  DescribeComponents(type);
  type.StaticMethod("__add", [](const T& a, const T& b) { return a + b; });
  type.StaticMethod("__sub", [](const T& a, const T& b) { return a - b; });
  type.StaticMethod("__unm", [](const T& a) { return -a; });
  type.StaticMethod("__mul", [](const T& a, const LFloat& b) { return a * b; });
  type.StaticMethod("__div", [](const T& a, const LFloat& b) { return a / b; });
  // Registered with a getter alone and computed on each read, so a script that needs the length
  // repeatedly should keep it in a local variable.
  type.Property("magnitude", [](T& self) { return self.magnitude(); });
  type.Property("normalized", [](T& self) { return self.normalized(); });
}

}  // namespace

void DescribeType(engine::TypeBuilder<LFloat>& type) {
  using Self = LFloat;
  type.Copied();
  // Uses the same split as the operators: a script's 3 is built from an integer, 0.5 by way of
  // float.
  type.Constructor([](double value) { return Apply(value, [](auto n) { return LFloat(n); }); });
  type.Constructor([](bool raw, int64_t rawVal) { return LFloat(raw, rawVal); });
  type.Constructor([](std::string raw1000, int64_t rawVal) { return LFloat(raw1000.c_str(), rawVal); });
  type.StaticMethod("FromRaw", [](int64_t raw) { return LFloat::FromRaw(raw); });

  type.StaticMethod("__add", [](const LFloat& a, const LFloat& b) { return a + b; });
  type.StaticMethod("__add",
                    [](const LFloat& a, double b) { return Apply(b, [a](auto n) { return a + n; }); });
  // A plain number has no `__add` of its own, so for `2 + x` Lua falls back to the right operand's
  // and still passes the operands in their written order. Each mixed operator therefore needs a
  // second form with the number first.
  type.StaticMethod("__add",
                    [](double a, const LFloat& b) { return Apply(a, [b](auto n) { return n + b; }); });
  type.StaticMethod("__sub", [](const LFloat& a, const LFloat& b) { return a - b; });
  type.StaticMethod("__sub",
                    [](const LFloat& a, double b) { return Apply(b, [a](auto n) { return a - n; }); });
  // Subtraction isn't symmetric, so the captured operand must stay on the right: `10 - b` runs
  // with n = 10 as an integer, `0.5 - b` with n as an LFloat.
  type.StaticMethod("__sub",
                    [](double a, const LFloat& b) { return Apply(a, [b](auto n) { return n - b; }); });
  type.StaticMethod("__mul", [](const LFloat& a, const LFloat& b) { return a * b; });
  type.StaticMethod("__mul",
                    [](const LFloat& a, double b) { return Apply(b, [a](auto n) { return a * n; }); });
  type.StaticMethod("__mul",
                    [](double a, const LFloat& b) { return Apply(a, [b](auto n) { return n * b; }); });
  // Serves scripts that write the factor before the vector. The vectors' own `__mul` takes it
  // after the vector.
  type.StaticMethod("__mul", [](const LFloat& a, const LVector2& b) { return a * b; });
  type.StaticMethod("__mul", [](const LFloat& a, const LVector3& b) { return a * b; });
  type.StaticMethod("__div", [](const LFloat& a, const LFloat& b) { return a / b; });
  type.StaticMethod("__div",
                    [](const LFloat& a, double b) { return Apply(b, [a](auto n) { return a / n; }); });
  type.StaticMethod("__div",
                    [](double a, const LFloat& b) { return Apply(a, [b](auto n) { return n / b; }); });
  type.StaticMethod("__unm", [](const LFloat& a) { return -a; });
  // Lua calls `__eq` only when both operands are tables or both are userdata. Comparing an LFloat
  // with a plain number by `==` gives false without getting here.
  type.StaticMethod("__eq", [](const LFloat& a, const LFloat& b) { return a == b; });
  // Less-than and less-or-equal are enough: Lua evaluates `a > b` as `b < a` and `a >= b` as `b <=
  // a`.
  type.StaticMethod("__lt", [](const LFloat& a, const LFloat& b) { return a < b; });
  type.StaticMethod("__le", [](const LFloat& a, const LFloat& b) { return a <= b; });
  type.StaticMethod("__tostring", [](const LFloat& a) { return a.ToString(); });

  // `Find` gives null for an empty value or another type, so such arguments compare as unequal
  // instead of raising an error.
  type.Method("Equals", [](LFloat& self, const engine::Value& other) {
    const auto* const number = other.Find<LFloat>();
    return number && self == *number;
  });
  type.Methods<&Self::CompareTo, &Self::GetHashCode, &Self::ToString, &Self::ToInt, &Self::ToLong,
               &Self::ToFloat, &Self::ToDouble, &Self::Floor, &Self::Ceil>();
  type.Properties<&Self::RawValue, &Self::_val>();

  type.StaticProperties<&Self::zero, &Self::one, &Self::two, &Self::three, &Self::four, &Self::five,
                        &Self::f10, &Self::f100, &Self::f1000, &Self::f45, &Self::f90, &Self::f180,
                        &Self::f360, &Self::negOne, &Self::half, &Self::FLT_MAX, &Self::FLT_MIN,
                        &Self::MaxValue, &Self::MinValue, &Self::EPSILON, &Self::INTERVAL_EPSI_LON,
                        &Self::EN1, &Self::EN2, &Self::EN3>();
}

void DescribeType(engine::TypeBuilder<LVector2>& type) {
  // Takes LFloat coordinates, whereas the constructor of LVector3 also accepts plain numbers.
  type.Constructor([](const LFloat& x, const LFloat& y) { return LVector2(x, y); });
  type.Properties<&LVector2::x, &LVector2::y>();
  DescribeVector(type);
}

void DescribeType(engine::TypeBuilder<LVector3>& type) {
  using Self = LVector3;
  using engine::Value;
  // Each coordinate is converted on its own, so a script may mix both kinds, as in (1, 0.5, x)
  // with an LFloat x. Taking `Value` covers all eight combinations with one constructor.
  type.Constructor([](const Value& x, const Value& y, const Value& z) {
    return LVector3(ToLFloat(x), ToLFloat(y), ToLFloat(z));
  });
  type.Constructor([](bool raw, int64_t x, int64_t y, int64_t z) { return LVector3(raw, x, y, z); });
  type.Properties<&Self::x, &Self::y, &Self::z>();
  type.StaticProperties<&Self::zero, &Self::one, &Self::half, &Self::up, &Self::down, &Self::forward,
                        &Self::back, &Self::right, &Self::left>();
  DescribeVector(type);
  // Adds a vector as right operand to the `__mul` that `DescribeVector` has just registered for
  // LFloat.
  type.StaticMethod("__mul", [](const Self& a, const Self& b) { return a * b; });
  type.StaticMethods<&Self::FromRaw, &Self::Lerp, &Self::Dot, &Self::Cross, &Self::Distance>();
  // Scale exists in C++ both as a static function and as a member, so `&Self::Scale` would be
  // ambiguous as a template argument. The lambdas pick one each: the static form returns a result,
  // the method works on the vector itself and returns nothing.
  type.StaticMethod("Scale", [](const Self& a, const Self& b) { return Self::Scale(a, b); });
  type.Method("Scale", [](Self& self, const Self& other) { self.Scale(other); });
  type.Method("Normalize", [](Self& self) { return self.Normalize(); });
  type.Method("Normalize", [](Self& self, const LFloat& newMagn) { return self.Normalize(newMagn); });
  type.Property("sqrMagnitude", &Self::sqrMagnitude).Property("abs", &Self::abs);
  type.Methods<&Self::RawSqrMagnitude>();
}

void DescribeType(engine::TypeBuilder<LQuaternion>& type) {
  using Self = LQuaternion;
  using engine::Value;
  type.Constructor([](const Value& x, const Value& y, const Value& z, const Value& w) {
    return LQuaternion(ToLFloat(x), ToLFloat(y), ToLFloat(z), ToLFloat(w));
  });
  type.Properties<&Self::x, &Self::y, &Self::z, &Self::w>();
  // The getter returns a separate vector. Changing a component of it in a script leaves the
  // rotation as it was; the whole vector has to be assigned to reach the setter.
  type.Property(
      "eulerAngles", [](Self& self) { return self.eulerAngles(); },
      [](Self& self, const LVector3& angles) { self.eulerAngles(angles); });
  type.StaticProperties<&Self::identity>();
  // Only the shared members: sums, negation and scaling by a factor are not offered for rotations.
  DescribeComponents(type);
  type.StaticMethod("__mul", [](const Self& a, const Self& b) { return a * b; });
  type.StaticMethod("__mul", [](const Self& a, const LVector3& b) { return a * b; });

  type.StaticMethod("Euler",
                    [](const LFloat& x, const LFloat& y, const LFloat& z) { return Self::Euler(x, y, z); });
  type.StaticMethod("Euler", [](const LVector3& euler) { return Self::Euler(euler); });
  // One entry per argument count, because a function pointer carries no default arguments and
  // can't stand for several overloads. Without `upwards`, the C++ side settles the up direction.
  type.StaticMethod("LookRotation", [](const LVector3& forward) { return Self::LookRotation(forward); });
  type.StaticMethod("LookRotation", [](const LVector3& forward, const LVector3& upwards) {
    return Self::LookRotation(forward, upwards);
  });
  type.Method("SetLookRotation", [](Self& self, const LVector3& view) { self.SetLookRotation(view); });
  type.Method("SetLookRotation",
              [](Self& self, const LVector3& view, const LVector3& up) { self.SetLookRotation(view, up); });
  type.StaticMethods<&Self::AngleAxis, &Self::LookAt, &Self::Angle, &Self::Dot, &Self::Inverse, &Self::Lerp,
                     &Self::LerpUnclamped, &Self::Slerp, &Self::SlerpUnclamped, &Self::RotateTowards>();
  type.Methods<&Self::Normalize, &Self::Set>();
  // Returns the angle and the axis.
  type.Method("ToAngleAxis", [](Self& self) {
    // C++ hands both back through reference parameters, which scripts lack, so they become two
    // results in this order: `local angle, axis = q:ToAngleAxis()`.
    LFloat angle;
    LVector3 axis;
    self.ToAngleAxis(angle, axis);
    return engine::Results{{Value::Of(angle), Value::Of(axis)}};
  });
}

}  // namespace Lockstep::Math

namespace core {

// A new type of this layer has to be added to this list as well as described. The math types are
// described by the functions above, `VisibilitySynchronizer` by a static `Describe` of its own.
void RegisterScriptTypes() {
  engine::AddTypes<Lockstep::Math::LFloat, Lockstep::Math::LVector2, Lockstep::Math::LVector3,
                   Lockstep::Math::LQuaternion, TimeInfoManager, CustomQueue, QueueHelper,
                   DispatcherComponent, MessengerHelper, VisibilitySynchronizer>();
}

}  // namespace core

#include "core/ScriptTypes.h"

#include "core/CustomQueue.h"
#include "core/DispatcherComponent.h"
#include "core/MessengerHelper.h"
#include "core/TimeInfoManager.h"
#include "core/VisibilitySynchronizer.h"

namespace Lockstep::Math {
namespace {

// Script numbers are doubles. Whole numbers use the integer operation, others are converted to fixed point
// first.
template <class Operation>
LFloat Apply(double number, Operation&& operation) {
  const auto whole = engine::TruncateTo<int64_t>(number);
  return static_cast<double>(whole) == number ? operation(whole)
                                              : operation(LFloat(static_cast<float>(number)));
}

template <class T>
void DescribeVector(engine::TypeBuilder<T>& type) {
  type.StaticMethod("__add", [](const T& a, const T& b) { return a + b; });
  type.StaticMethod("__sub", [](const T& a, const T& b) { return a - b; });
  type.StaticMethod("__unm", [](const T& a) { return -a; });
  type.StaticMethod("__mul", [](const T& a, const LFloat& b) { return a * b; });
  type.StaticMethod("__div", [](const T& a, const LFloat& b) { return a / b; });
  type.StaticMethod("__eq", [](const T& a, const T& b) { return a == b; });
  type.Property("magnitude", [](T& self) { return self.magnitude(); });
  type.Property("normalized", [](T& self) { return self.normalized(); });
}

}  // namespace

void DescribeType(engine::TypeBuilder<LFloat>& type) {
  using Self = LFloat;
  type.Constructor([](double value) { return Apply(value, [](auto n) { return LFloat(n); }); });
  type.Constructor([](bool raw, int64_t rawVal) { return LFloat(raw, rawVal); });
  type.Constructor([](std::string raw1000, int64_t rawVal) { return LFloat(raw1000.c_str(), rawVal); });
  type.StaticMethod("FromRaw", [](int64_t raw) { return LFloat::FromRaw(raw); });

  type.StaticMethod("__add", [](const LFloat& a, const LFloat& b) { return a + b; });
  type.StaticMethod("__add",
                    [](const LFloat& a, double b) { return Apply(b, [a](auto n) { return a + n; }); });
  type.StaticMethod("__add",
                    [](double a, const LFloat& b) { return Apply(a, [b](auto n) { return n + b; }); });
  type.StaticMethod("__sub", [](const LFloat& a, const LFloat& b) { return a - b; });
  type.StaticMethod("__sub",
                    [](const LFloat& a, double b) { return Apply(b, [a](auto n) { return a - n; }); });
  type.StaticMethod("__sub",
                    [](double a, const LFloat& b) { return Apply(a, [b](auto n) { return n - b; }); });
  type.StaticMethod("__mul", [](const LFloat& a, const LFloat& b) { return a * b; });
  type.StaticMethod("__mul",
                    [](const LFloat& a, double b) { return Apply(b, [a](auto n) { return a * n; }); });
  type.StaticMethod("__mul",
                    [](double a, const LFloat& b) { return Apply(a, [b](auto n) { return n * b; }); });
  type.StaticMethod("__div", [](const LFloat& a, const LFloat& b) { return a / b; });
  type.StaticMethod("__div",
                    [](const LFloat& a, double b) { return Apply(b, [a](auto n) { return a / n; }); });
  type.StaticMethod("__div",
                    [](double a, const LFloat& b) { return Apply(a, [b](auto n) { return n / b; }); });
  type.StaticMethod("__unm", [](const LFloat& a) { return -a; });
  type.StaticMethod("__eq", [](const LFloat& a, const LFloat& b) { return a == b; });
  type.StaticMethod("__lt", [](const LFloat& a, const LFloat& b) { return a < b; });
  type.StaticMethod("__le", [](const LFloat& a, const LFloat& b) { return a <= b; });
  type.StaticMethod("__tostring", [](const LFloat& a) { return a.ToString(); });

  type.Methods<&Self::Equals, &Self::CompareTo, &Self::GetHashCode, &Self::ToString, &Self::ToInt,
               &Self::ToLong, &Self::ToFloat, &Self::ToDouble, &Self::Floor, &Self::Ceil>();
  type.Properties<&Self::RawValue, &Self::_val>();

  type.StaticProperties<&Self::zero, &Self::one, &Self::two, &Self::three, &Self::four, &Self::five,
                        &Self::f10, &Self::f100, &Self::f1000, &Self::f45, &Self::f90, &Self::f180,
                        &Self::f360, &Self::negOne, &Self::half, &Self::FLT_MAX, &Self::FLT_MIN,
                        &Self::MaxValue, &Self::MinValue, &Self::EPSILON, &Self::INTERVAL_EPSI_LON,
                        &Self::EN1, &Self::EN2, &Self::EN3>();
}

void DescribeType(engine::TypeBuilder<LVector2>& type) {
  type.Constructor([](const LFloat& x, const LFloat& y) { return LVector2(x, y); });
  type.Properties<&LVector2::x, &LVector2::y>();
  DescribeVector(type);
}

void DescribeType(engine::TypeBuilder<LVector3>& type) {
  using Self = LVector3;
  type.Constructor([](const LFloat& x, const LFloat& y, const LFloat& z) { return LVector3(x, y, z); });
  type.Properties<&Self::x, &Self::y, &Self::z>();
  type.StaticProperties<&Self::zero, &Self::one, &Self::up, &Self::forward, &Self::right>();
  DescribeVector(type);
}

void DescribeType(engine::TypeBuilder<LQuaternion>& type) {
  using Self = LQuaternion;
  type.Constructor([](const LFloat& x, const LFloat& y, const LFloat& z, const LFloat& w) {
    return LQuaternion(x, y, z, w);
  });
  type.Properties<&Self::x, &Self::y, &Self::z, &Self::w>();
  type.StaticProperties<&Self::identity>();
  type.StaticMethods<&Self::AngleAxis>();
  type.StaticMethod("__mul", [](const LQuaternion& a, const LQuaternion& b) { return a * b; });
  type.StaticMethod("__mul", [](const LQuaternion& a, const LVector3& b) { return a * b; });
  type.StaticMethod("__eq", [](const LQuaternion& a, const LQuaternion& b) { return a == b; });
}

}  // namespace Lockstep::Math

namespace core {

void RegisterScriptTypes() {
  engine::Registry::Add<Lockstep::Math::LFloat>();
  engine::Registry::Add<Lockstep::Math::LVector2>();
  engine::Registry::Add<Lockstep::Math::LVector3>();
  engine::Registry::Add<Lockstep::Math::LQuaternion>();
  engine::Registry::Add<TimeInfoManager>();
  engine::Registry::Add<CustomQueue>();
  engine::Registry::Add<QueueHelper>();
  engine::Registry::Add<DispatcherComponent>();
  engine::Registry::Add<MessengerHelper>();
  engine::Registry::Add<VisibilitySynchronizer>();
}

}  // namespace core

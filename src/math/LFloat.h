// The number type of the simulation: a decimal fixed-point value with four fractional digits in 64 bits.
// Every operation gives the same bits on every device. Whole numbers as operands must be signed 32- or
// 64-bit integers; unsigned, bool and character operands don't compile.
#pragma once

#include <cfloat>
#include <compare>
#include <concepts>
#include <cstdint>
#include <limits>
#include <string>

#include "engine/base/Convert.h"
#include "math/Wrap.h"

// The C macros conflict with members of LFloat, so constants replace them.
#undef FLT_MAX
#undef FLT_MIN
inline constexpr float FLT_MAX = std::numeric_limits<float>::max();
inline constexpr float FLT_MIN = std::numeric_limits<float>::min();

namespace Lockstep::Math {

template <class T>
concept WholeNumber = std::same_as<T, int> || std::same_as<T, long> || std::same_as<T, long long>;

struct LFloat {
  static constexpr int64_t Precision = 10000;
  static constexpr int64_t HalfPrecision = Precision / 2;
  // Factor from raw values of an older format to those of this type.
  static constexpr int64_t RateOfOldPrecision = 1000;
  static constexpr float PrecisionFactor = 0.0001f;

  static const LFloat zero, one, two, three, four, five, f10, f100, f1000, f45, f90, f180, f360, negOne, half;
  // FLT_MIN is the most negative value.
  static const LFloat FLT_MAX, FLT_MIN, MaxValue, MinValue;
  static const LFloat EPSILON, INTERVAL_EPSI_LON;
  // 0.001, 0.01 and 0.1.
  static const LFloat EN1, EN2, EN3;

  int64_t _val = 0;

  constexpr LFloat() = default;
  constexpr LFloat(std::same_as<bool> auto /*isUseRawVal*/, int64_t rawVal) : _val(rawVal) {}
  constexpr LFloat(const char* /*isUseRawVal1000*/, int64_t rawVal1000)
      : _val(Wrap::Multiply(rawVal1000, RateOfOldPrecision)) {}

  // Converting a 32-bit integer must be explicit; 16- and 64-bit integers and floats convert implicitly.
  template <class T>
  requires(WholeNumber<T> || std::same_as<T, int16_t>) constexpr explicit(sizeof(T) == 4) LFloat(T value)
      : _val(Wrap::Multiply<int64_t>(value, Precision)) {}
  template <class T>
  requires(std::same_as<T, float> || std::same_as<T, double>) constexpr LFloat(T value)
      : _val(engine::TruncateTo<int64_t>(value * static_cast<T>(Precision))) {}

  static constexpr LFloat FromRaw(int64_t rawValue) { return {true, rawValue}; }
  static LFloat FromRaw(std::floating_point auto) = delete;
  constexpr int64_t RawValue() const { return _val; }

  constexpr explicit operator int16_t() const { return static_cast<int16_t>(ToLong()); }
  constexpr explicit operator int32_t() const { return ToInt(); }
  constexpr explicit operator int64_t() const { return ToLong(); }
  constexpr explicit operator float() const { return ToFloat(); }
  // Keeps more digits than ToDouble, which goes through single precision.
  constexpr explicit operator double() const {
    return static_cast<double>(_val) * static_cast<double>(PrecisionFactor);
  }

  // Rounds towards zero, like all conversions to integers except Floor and Ceil.
  constexpr int32_t ToInt() const { return static_cast<int32_t>(ToLong()); }
  constexpr int64_t ToLong() const { return _val / Precision; }
  constexpr float ToFloat() const { return static_cast<float>(_val) * PrecisionFactor; }
  constexpr double ToDouble() const { return ToFloat(); }
  constexpr int32_t Floor() const {
    return static_cast<int32_t>(ToLong() - (_val < 0 && _val % Precision != 0 ? 1 : 0));
  }
  constexpr int32_t Ceil() const {
    return static_cast<int32_t>(ToLong() + (_val > 0 && _val % Precision != 0 ? 1 : 0));
  }

  friend constexpr LFloat operator-(LFloat a) { return FromRaw(Wrap::Negate(a._val)); }
  friend constexpr LFloat operator+(LFloat a, LFloat b) { return FromRaw(Wrap::Add(a._val, b._val)); }
  friend constexpr LFloat operator-(LFloat a, LFloat b) { return FromRaw(Wrap::Subtract(a._val, b._val)); }
  friend constexpr LFloat operator*(LFloat a, LFloat b) {
    return FromRaw(Wrap::Multiply(a._val, b._val) / Precision);
  }
  friend constexpr LFloat operator/(LFloat a, LFloat b) {
    return FromRaw(Wrap::Divide(Wrap::Multiply(a._val, Precision), b._val));
  }

  // A whole number is scaled for sums but multiplies and divides the raw value directly.
  template <WholeNumber N>
  friend constexpr LFloat operator+(LFloat a, N n) {
    return a + LFloat(n);
  }
  template <WholeNumber N>
  friend constexpr LFloat operator+(N n, LFloat a) {
    return LFloat(n) + a;
  }
  template <WholeNumber N>
  friend constexpr LFloat operator-(LFloat a, N n) {
    return a - LFloat(n);
  }
  template <WholeNumber N>
  friend constexpr LFloat operator-(N n, LFloat a) {
    return LFloat(n) - a;
  }
  template <WholeNumber N>
  friend constexpr LFloat operator*(LFloat a, N n) {
    return FromRaw(Wrap::Multiply<int64_t>(a._val, n));
  }
  template <WholeNumber N>
  friend constexpr LFloat operator*(N n, LFloat a) {
    return a * n;
  }
  template <WholeNumber N>
  friend constexpr LFloat operator/(LFloat a, N n) {
    return FromRaw(Wrap::Divide<int64_t>(a._val, n));
  }
  template <WholeNumber N>
  friend constexpr LFloat operator/(N n, LFloat a) {
    return FromRaw(Wrap::Divide(Wrap::Multiply<int64_t>(n, Precision * Precision), a._val));
  }

  template <class T>
  constexpr LFloat& operator+=(T other) {
    return *this = *this + other;
  }
  template <class T>
  constexpr LFloat& operator-=(T other) {
    return *this = *this - other;
  }
  template <class T>
  constexpr LFloat& operator*=(T other) {
    return *this = *this * other;
  }
  template <class T>
  constexpr LFloat& operator/=(T other) {
    return *this = *this / other;
  }

  friend constexpr bool operator==(LFloat a, LFloat b) = default;
  friend constexpr std::strong_ordering operator<=>(LFloat a, LFloat b) = default;
  template <WholeNumber N>
  friend constexpr bool operator==(LFloat a, N n) {
    return a == LFloat(n);
  }
  template <WholeNumber N>
  friend constexpr std::strong_ordering operator<=>(LFloat a, N n) {
    return a <=> LFloat(n);
  }

  constexpr bool Equals(LFloat other) const { return *this == other; }
  constexpr int32_t CompareTo(LFloat other) const { return (_val > other._val) - (_val < other._val); }
  constexpr int32_t GetHashCode() const { return static_cast<int32_t>(_val); }
  std::string ToString() const { return engine::ToText(ToFloat()); }
};

inline constexpr LFloat LFloat::zero{true, 0};
inline constexpr LFloat LFloat::one{1};
inline constexpr LFloat LFloat::two{2};
inline constexpr LFloat LFloat::three{3};
inline constexpr LFloat LFloat::four{4};
inline constexpr LFloat LFloat::five{5};
inline constexpr LFloat LFloat::f10{10};
inline constexpr LFloat LFloat::f100{100};
inline constexpr LFloat LFloat::f1000{1000};
inline constexpr LFloat LFloat::f45{45};
inline constexpr LFloat LFloat::f90{90};
inline constexpr LFloat LFloat::f180{180};
inline constexpr LFloat LFloat::f360{360};
inline constexpr LFloat LFloat::negOne{-1};
inline constexpr LFloat LFloat::half{true, HalfPrecision};
inline constexpr LFloat LFloat::FLT_MAX{true, INT64_MAX};
inline constexpr LFloat LFloat::FLT_MIN{true, INT64_MIN};
inline constexpr LFloat LFloat::MaxValue{true, INT64_MAX};
inline constexpr LFloat LFloat::MinValue{true, INT64_MIN};
inline constexpr LFloat LFloat::EPSILON{true, 1};
inline constexpr LFloat LFloat::INTERVAL_EPSI_LON{true, 1};
inline constexpr LFloat LFloat::EN1{true, 10};
inline constexpr LFloat LFloat::EN2{true, 100};
inline constexpr LFloat LFloat::EN3{true, 1000};

inline std::string ToText(LFloat value) {
  return value.ToString();
}

// For a sum of products with a single division at the end: Rescale(RawProduct(a, b) + RawProduct(c, d)).
// Unsigned, so that overflow is defined.
constexpr uint64_t RawProduct(LFloat a, LFloat b) {
  return static_cast<uint64_t>(a._val) * static_cast<uint64_t>(b._val);
}
constexpr LFloat Rescale(uint64_t sum) {
  return LFloat::FromRaw(static_cast<int64_t>(sum) / LFloat::Precision);
}

// Keeps the low 32 bits of the raw value, with their sign, as scaled vector components do.
constexpr LFloat Narrow(LFloat value) {
  return LFloat::FromRaw(static_cast<int32_t>(value._val));
}

}  // namespace Lockstep::Math

// Functions of LMath for plain numbers: trigonometry by tables, exact roots, rounding and interpolation.
// Angles are in radians. Include math/LMath.h to use it.
#pragma once

#include <span>

#include "math/LFloat.h"
#include "math/LookupTables.h"
#include "math/SquareRoot.h"

namespace Lockstep::Math {

// Maps the arctangent of a ratio of at least 1 to one of the eight octants.
struct LutAtan2Helper {
  int64_t sign;
  int64_t offset;
};

struct LScalarMath {
  static constexpr int64_t LPIQuad = 7854;
  static constexpr int64_t LPIHalf = 15708;
  static constexpr int64_t LPI = 31416;
  static constexpr int64_t LPI2 = 62832;
  static constexpr int64_t LRad2Deg = 572958;
  static constexpr int64_t LDeg2Rad = 175;
  static constexpr int64_t LDeg2Rad360 = 87;

  static constexpr LFloat PIQuad{true, LPIQuad};
  static constexpr LFloat PIHalf{true, LPIHalf};
  static constexpr LFloat PI{true, LPI};
  static constexpr LFloat PI2{true, LPI2};
  static constexpr LFloat Rad2Deg{true, LRad2Deg};
  static constexpr LFloat Deg2Rad{true, LDeg2Rad};
  // Converts degrees to half the angle in radians.
  static constexpr LFloat Deg2Rad360{true, LDeg2Rad360};
  static constexpr LFloat Pi() { return PI; }

  static constexpr LutAtan2Helper idx2LutInfo[8] = {
      {-1, LPIQuad},    {1, LPIQuad},      {1, -LPIQuad},      {-1, -LPIQuad},
      {1, 3 * LPIQuad}, {-1, 3 * LPIQuad}, {-1, -3 * LPIQuad}, {1, -3 * LPIQuad},
  };

  static LFloat Sin(LFloat radians) { return LFloat::FromRaw(LUTSin::table[_GetIdx(radians)]); }
  static LFloat Cos(LFloat radians) { return LFloat::FromRaw(LUTCos::table[_GetIdx(radians)]); }
  static void SinCos(LFloat& s, LFloat& c, LFloat radians) {
    const int32_t idx = _GetIdx(radians);
    s = LFloat::FromRaw(LUTSin::table[idx]);
    c = LFloat::FromRaw(LUTCos::table[idx]);
  }
  // Rounds twice: to 1/10000 of a turn, then to a table entry.
  static constexpr int32_t _GetIdx(LFloat radians) {
    const int32_t rest = static_cast<int32_t>(radians._val % LPI2);
    const uint32_t angle = static_cast<uint32_t>(rest < 0 ? rest + LPI2 : rest);
    const uint32_t turn = angle * 10000u / static_cast<uint32_t>(LPI2);
    return static_cast<int32_t>(turn * static_cast<uint32_t>(LUTCos::COUNT) / 10000u);
  }

  // Arguments are clamped to -1..1.
  static LFloat Asin(LFloat val) { return LFloat::FromRaw(LUTAsin::table[ArcIndex(val)]); }
  static LFloat Acos(LFloat val) { return LFloat::FromRaw(LUTAcos::table[ArcIndex(val)]); }

  static LFloat Atan2(LFloat y, LFloat x) { return _Atan2(y._val, x._val); }
  static LFloat Atan2(WholeNumber auto rawY, WholeNumber auto rawX) { return _Atan2(rawY, rawX); }
  static LFloat _Atan2(int64_t y, int64_t x);
  // `ydx` is the raw value of a ratio of at least 1.
  static int32_t _LutATan(int64_t ydx);

  // Roots are rounded down; those of negative values are 0.
  static uint32_t Sqrt32(uint32_t a) { return SquareRoot(a); }
  static uint32_t Sqrt64(uint64_t a) { return SquareRoot(a); }
  static int32_t Sqrt(int32_t a) {
    return a <= 0 ? 0 : static_cast<int32_t>(SquareRoot(static_cast<uint64_t>(a)));
  }
  static int64_t Sqrt(int64_t a) { return a <= 0 ? 0 : SquareRoot(static_cast<uint64_t>(a)); }
  static LFloat Sqrt(LFloat a) {
    return LFloat::FromRaw(a._val <= 0 ? 0 : Sqrt(Wrap::Multiply(a._val, LFloat::Precision)));
  }
  static constexpr LFloat Sqr(LFloat a) { return a * a; }

  // The smallest power of two that isn't below x; 0 if the type can't represent it.
  static constexpr uint32_t RoundPowOfTwo(uint32_t x) { return RoundUpToPower(x); }
  static constexpr uint64_t RoundPowOfTwo(uint64_t x) { return RoundUpToPower(x); }
  // True for 0 as well.
  static constexpr bool IsPowerOfTwo(int32_t x) { return (x & Wrap::Subtract(x, 1)) == 0; }
  // Returns 0 if x is 0 or less.
  static constexpr int32_t CeilPowerOfTwo(int32_t x) {
    int32_t bits = Wrap::Subtract(x, 1);
    for (int shift = 1; shift <= 16; shift *= 2) bits |= bits >> shift;
    return Wrap::Add(bits, 1);
  }

  static constexpr int32_t Clamp(int32_t value, int32_t min, int32_t max) { return Limit(value, min, max); }
  static constexpr int64_t Clamp(int64_t a, int64_t min, int64_t max) { return Limit(a, min, max); }
  static constexpr LFloat Clamp(LFloat a, LFloat min, LFloat max) { return Limit(a, min, max); }
  static constexpr LFloat Clamp01(LFloat a) { return Limit(a, LFloat::zero, LFloat::one); }

  // The smallest value of the type is returned unchanged.
  static constexpr int32_t Abs(int32_t val) { return Wrap::Abs(val); }
  static constexpr int64_t Abs(int64_t val) { return Wrap::Abs(val); }
  static constexpr LFloat Abs(LFloat val) { return LFloat::FromRaw(Wrap::Abs(val._val)); }
  static constexpr int32_t Sign(LFloat val) { return val.CompareTo(LFloat::zero); }
  static constexpr bool SameSign(LFloat a, LFloat b) { return Wrap::Multiply(a._val, b._val) > 0; }

  static constexpr int32_t Max(int32_t a, int32_t b) { return a > b ? a : b; }
  static constexpr int64_t Max(int64_t a, int64_t b) { return a > b ? a : b; }
  static constexpr LFloat Max(LFloat a, LFloat b) { return a > b ? a : b; }
  static constexpr int32_t Min(int32_t a, int32_t b) { return a < b ? a : b; }
  static constexpr int64_t Min(int64_t a, int64_t b) { return a < b ? a : b; }
  static constexpr LFloat Min(LFloat a, LFloat b) { return a < b ? a : b; }
  // 0 for an empty list.
  static constexpr int32_t Max(std::span<const int32_t> values) { return Greatest(values); }
  static constexpr LFloat Max(std::span<const LFloat> values) { return Greatest(values); }
  static constexpr int32_t Min(std::span<const int32_t> values) { return Least(values); }
  static constexpr LFloat Min(std::span<const LFloat> values) { return Least(values); }

  static constexpr int32_t FloorToInt(LFloat a) {
    const int64_t raw = a._val < 0 ? Wrap::Subtract(a._val, LFloat::Precision - 1) : a._val;
    return static_cast<int32_t>(raw / LFloat::Precision);
  }
  // Rounds to the nearest integer, and halves towards zero.
  static constexpr LFloat Round(LFloat val) {
    const int64_t whole = val._val / LFloat::Precision;
    const int64_t rest = val._val % LFloat::Precision;
    const int64_t step = rest > LFloat::HalfPrecision ? 1 : rest < -LFloat::HalfPrecision ? -1 : 0;
    return LFloat(whole + step);
  }

  template <class T>
  requires(WholeNumber<T> || std::same_as<T, float>) static constexpr LFloat ToLFloat(T value) {
    return LFloat(value);
  }

  // `f` is not clamped. The offset from `a` is truncated to 32 bits.
  static constexpr LFloat Lerp(LFloat a, LFloat b, LFloat f) { return a + Narrow((b - a) * f); }
  static constexpr LFloat InverseLerp(LFloat a, LFloat b, LFloat value) {
    return a == b ? LFloat::zero : Clamp01((value - a) / (b - a));
  }
  // Adds `f` to `a`, up to `b`; returns `b` if `a` is greater.
  static constexpr LFloat MoveTowardsAngle(LFloat a, LFloat b, LFloat f) { return a + f < b ? a + f : b; }

 private:
  static constexpr int64_t ArcIndex(LFloat val) {
    const int64_t offset = Wrap::Multiply<int64_t>(val._val, LUTAsin::HALF_COUNT) / LFloat::Precision;
    return Limit<int64_t>(offset + LUTAsin::HALF_COUNT, 0, LUTAsin::COUNT);
  }
  template <class T>
  static constexpr T Limit(T value, T min, T max) {
    return value < min ? min : value > max ? max : value;
  }
  template <class T>
  static constexpr T RoundUpToPower(T x) {
    T power = 1;
    while (power != 0 && power < x) power = static_cast<T>(power << 1);
    return power;
  }
  template <class T>
  static constexpr T Greatest(std::span<const T> values) {
    if (values.empty()) return T{};
    T result = values[0];
    for (T value : values) result = value > result ? value : result;
    return result;
  }
  template <class T>
  static constexpr T Least(std::span<const T> values) {
    if (values.empty()) return T{};
    T result = values[0];
    for (T value : values) result = value < result ? value : result;
    return result;
  }
};

}  // namespace Lockstep::Math

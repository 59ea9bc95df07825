// Two-dimensional vector of the simulation. Multiplying or dividing by an LFloat keeps only 32 bits of each
// raw component; sums, dot products and lengths keep all 64.
#pragma once

#include <stdexcept>

#include "math/LScalarMath.h"

namespace Lockstep::Math {

struct LVector3;

// Integer types that LVector2 rejects as a factor or divisor, as they might be whole numbers or raw values.
template <class T>
concept AmbiguousScale = std::integral<T> && !std::same_as<T, int32_t>;

// Throws for an invalid component index.
[[noreturn]] void ThrowVectorIndex(int32_t index);

struct LVector2 {
  static const LVector2 zero, one, half, up, down, right, left;

  // Quarter turns clockwise, for Rotate.
  static constexpr int32_t Rotate90 = 1, Rotate180 = 2, Rotate270 = 3, Rotate360 = 4;
  // A 2 x 2 matrix for 0 to 3 quarter turns.
  static constexpr int32_t Rotations[16] = {1, 0, 0, 1, 0, 1, -1, 0, -1, 0, 0, -1, 0, -1, 1, 0};

  LFloat x, y;

  constexpr LVector2() = default;
  constexpr LVector2(LFloat px, LFloat py) : x(px), y(py) {}
  constexpr LVector2(std::same_as<bool> auto /*isUseRawVal*/, int64_t rawX, int64_t rawY)
      : x(true, rawX), y(true, rawY) {}
  static constexpr LVector2 FromRaw(int64_t rawX, int64_t rawY) { return {true, rawX, rawY}; }

  constexpr LFloat& operator[](int32_t index) {
    if (index == 0) return x;
    if (index == 1) return y;
    ThrowVectorIndex(index);
  }
  constexpr LFloat operator[](int32_t index) const { return LVector2(*this)[index]; }

  friend constexpr bool operator==(const LVector2&, const LVector2&) = default;
  friend constexpr LVector2 operator+(LVector2 a, LVector2 b) { return {a.x + b.x, a.y + b.y}; }
  friend constexpr LVector2 operator-(LVector2 a, LVector2 b) { return {a.x - b.x, a.y - b.y}; }
  friend constexpr LVector2 operator-(LVector2 a) { return {-a.x, -a.y}; }
  friend constexpr LVector2 operator*(LVector2 a, LFloat s) { return {Narrow(a.x * s), Narrow(a.y * s)}; }
  friend constexpr LVector2 operator*(LFloat s, LVector2 a) { return a * s; }
  friend constexpr LVector2 operator/(LVector2 a, LFloat s) { return {Narrow(a.x / s), Narrow(a.y / s)}; }

  // Multiplying by a 32-bit integer keeps all 64 bits. Other integers must be converted explicitly.
  friend constexpr LVector2 operator*(LVector2 a, std::same_as<int32_t> auto n) { return {a.x * n, a.y * n}; }
  friend constexpr LVector2 operator*(std::same_as<int32_t> auto n, LVector2 a) { return a * n; }
  friend constexpr LVector2 operator/(LVector2 a, std::same_as<int32_t> auto n) { return {a.x / n, a.y / n}; }
  friend LVector2 operator*(LVector2, AmbiguousScale auto) = delete;
  friend LVector2 operator*(AmbiguousScale auto, LVector2) = delete;
  friend LVector2 operator/(LVector2, AmbiguousScale auto) = delete;

  template <class T>
  constexpr LVector2& operator*=(T scale) {
    return *this = *this * scale;
  }
  template <class T>
  constexpr LVector2& operator/=(T scale) {
    return *this = *this / scale;
  }
  constexpr LVector2& operator+=(LVector2 other) { return *this = *this + other; }
  constexpr LVector2& operator-=(LVector2 other) { return *this = *this - other; }

  constexpr LFloat sqrMagnitude() const { return Dot(*this, *this); }
  constexpr int64_t rawSqrMagnitude() const {
    return static_cast<int64_t>(RawProduct(x, x) + RawProduct(y, y));
  }
  LFloat magnitude() const { return LFloat::FromRaw(LScalarMath::Sqrt(rawSqrMagnitude())); }

  // Leaves a zero vector unchanged.
  void Normalize() {
    if (rawSqrMagnitude() == 0) return;
    const LFloat length = magnitude();
    x = x / length;
    y = y / length;
  }
  LVector2 normalized() const {
    LVector2 result = *this;
    result.Normalize();
    return result;
  }

  static constexpr LVector2 Min(LVector2 a, LVector2 b) {
    return {LScalarMath::Min(a.x, b.x), LScalarMath::Min(a.y, b.y)};
  }
  static constexpr LVector2 Max(LVector2 a, LVector2 b) {
    return {LScalarMath::Max(a.x, b.x), LScalarMath::Max(a.y, b.y)};
  }
  constexpr void Min(const LVector2& r) { *this = Min(*this, r); }
  constexpr void Max(const LVector2& r) { *this = Max(*this, r); }

  static constexpr LFloat Dot(LVector2 u, LVector2 v) {
    return Rescale(RawProduct(u.x, v.x) + RawProduct(u.y, v.y));
  }
  static constexpr LFloat Cross(LVector2 a, LVector2 b) {
    return Rescale(RawProduct(a.x, b.y) - RawProduct(a.y, b.x));
  }
  static constexpr LVector2 Cross(LVector2 a, LFloat s) { return {s * a.y, -(s * a.x)}; }
  static constexpr LVector2 Cross(LFloat s, LVector2 a) { return {-(s * a.y), s * a.x}; }

  // `f` is not clamped. The offset from `a` is truncated to 32 bits.
  static constexpr LVector2 Lerp(LVector2 a, LVector2 b, LFloat f) {
    return {LScalarMath::Lerp(a.x, b.x, f), LScalarMath::Lerp(a.y, b.y, f)};
  }

  // `deg` is in degrees, counterclockwise.
  LVector2 Rotate(LFloat deg) const {
    LFloat s, c;
    LScalarMath::SinCos(s, c, deg * LScalarMath::Deg2Rad);
    return {c * x - s * y, s * x + c * y};
  }
  // `r` is the number of quarter turns clockwise, at least 0.
  static constexpr LVector2 Rotate(LVector2 v, int32_t r) {
    const int32_t row = r % 4 * 4;
    if (row < 0) throw std::out_of_range("Rotate takes no negative number of quarter turns");
    return {v.x * Rotations[row] + v.y * Rotations[row + 1],
            v.x * Rotations[row + 2] + v.y * Rotations[row + 3]};
  }

  // The point on the ground plane: (x, 0, y).
  constexpr LVector3 ToInt3() const;

  constexpr int32_t GetHashCode() const {
    return Wrap::Add(Wrap::Multiply(x.GetHashCode(), 49157), Wrap::Multiply(y.GetHashCode(), 98317));
  }
  std::string ToString() const;
};

inline constexpr LVector2 LVector2::zero{};
inline constexpr LVector2 LVector2::one{LFloat::one, LFloat::one};
inline constexpr LVector2 LVector2::half{LFloat::half, LFloat::half};
inline constexpr LVector2 LVector2::up{LFloat::zero, LFloat::one};
inline constexpr LVector2 LVector2::down{LFloat::zero, LFloat::negOne};
inline constexpr LVector2 LVector2::right{LFloat::one, LFloat::zero};
inline constexpr LVector2 LVector2::left{LFloat::negOne, LFloat::zero};

inline std::string ToText(const LVector2& value) {
  return value.ToString();
}

}  // namespace Lockstep::Math

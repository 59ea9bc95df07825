// Integer grid vectors; their arithmetic wraps around at 32 bits.
#pragma once

#include "math/LVector3.h"

namespace Lockstep::Math {

// Needed for the conversion operator below, whose body has to wait until LVector3Int is complete.
struct LVector3Int;

// A plain pair of integers that starts at zero. Equality is exact, and conversion to three
// dimensions must be written out.
struct LVector2Int {
  static const LVector2Int zero, one, up, down, left, right;

  int32_t x = 0, y = 0;

  constexpr LVector2Int() = default;
  constexpr LVector2Int(int32_t px, int32_t py) : x(px), y(py) {}
  constexpr void Set(int32_t px, int32_t py) { *this = {px, py}; }
  constexpr explicit operator LVector3Int() const;

  int32_t& operator[](int32_t index);
  // Indexes a copy, so both versions share one range check, and a const vector stays unchanged.
  int32_t operator[](int32_t index) const { return LVector2Int(*this)[index]; }

  friend constexpr bool operator==(const LVector2Int&, const LVector2Int&) = default;
  friend constexpr LVector2Int operator+(LVector2Int a, LVector2Int b) {
    return {Wrap::Add(a.x, b.x), Wrap::Add(a.y, b.y)};
  }
  friend constexpr LVector2Int operator-(LVector2Int a, LVector2Int b) {
    return {Wrap::Subtract(a.x, b.x), Wrap::Subtract(a.y, b.y)};
  }
  friend constexpr LVector2Int operator*(LVector2Int a, LVector2Int b) {
    return {Wrap::Multiply(a.x, b.x), Wrap::Multiply(a.y, b.y)};
  }
  // Repeats the factor in both components, so the product wraps in the same way as the one above.
  friend constexpr LVector2Int operator*(LVector2Int a, int32_t b) { return a * LVector2Int(b, b); }

  // Squares and sum wrap at 32 bits. The result is exact while the sum stays below 2^31, which
  // holds if no component exceeds 32767 in size.
  constexpr int32_t sqrMagnitude() const {
    const LVector2Int squares = *this * *this;
    return Wrap::Add(squares.x, squares.y);
  }
  // Converts the whole number to LFloat before taking the root, so the length can have a fraction:
  // (3, 4) gives 5, and (1, 1) about 1.414.
  LFloat magnitude() const { return LScalarMath::Sqrt(LFloat(sqrMagnitude())); }
  static LFloat Distance(LVector2Int a, LVector2Int b) { return (a - b).magnitude(); }

  static constexpr LVector2Int Min(LVector2Int lhs, LVector2Int rhs) {
    return {LScalarMath::Min(lhs.x, rhs.x), LScalarMath::Min(lhs.y, rhs.y)};
  }
  static constexpr LVector2Int Max(LVector2Int lhs, LVector2Int rhs) {
    return {LScalarMath::Max(lhs.x, rhs.x), LScalarMath::Max(lhs.y, rhs.y)};
  }
  static constexpr LVector2Int Scale(LVector2Int a, LVector2Int b) { return a * b; }
  // Changes this vector in place, whereas the static Scale returns a new one.
  constexpr void Scale(LVector2Int scale) { *this = *this * scale; }
  // The upper limit is applied last and wins if the limits are reversed: 5 with min 8 and max 3
  // becomes 8 and then 3.
  constexpr void Clamp(LVector2Int min, LVector2Int max) { *this = Min(Max(*this, min), max); }

  constexpr bool Equals(LVector2Int other) const { return *this == other; }
  // Different vectors can share a hash, as (4, 0) and (0, 1) both give 4, so a match still needs a
  // comparison.
  constexpr int32_t GetHashCode() const { return x ^ (y << 2); }
  std::string ToString() const;
};

// The counterpart with three components, following the same rules for wrapping, indexing and
// limits.
struct LVector3Int {
  static const LVector3Int zero, one, up, down, left, right;

  int32_t x = 0, y = 0, z = 0;

  constexpr LVector3Int() = default;
  constexpr LVector3Int(int32_t px, int32_t py, int32_t pz) : x(px), y(py), z(pz) {}
  constexpr void Set(int32_t px, int32_t py, int32_t pz) { *this = {px, py, pz}; }
  // Drops z, so converting to two dimensions and back loses it.
  constexpr explicit operator LVector2Int() const { return {x, y}; }

  int32_t& operator[](int32_t index);
  int32_t operator[](int32_t index) const { return LVector3Int(*this)[index]; }

  friend constexpr bool operator==(const LVector3Int&, const LVector3Int&) = default;
  friend constexpr LVector3Int operator+(const LVector3Int& a, const LVector3Int& b) {
    return {Wrap::Add(a.x, b.x), Wrap::Add(a.y, b.y), Wrap::Add(a.z, b.z)};
  }
  friend constexpr LVector3Int operator-(const LVector3Int& a, const LVector3Int& b) {
    return {Wrap::Subtract(a.x, b.x), Wrap::Subtract(a.y, b.y), Wrap::Subtract(a.z, b.z)};
  }
  friend constexpr LVector3Int operator*(const LVector3Int& a, const LVector3Int& b) {
    return {Wrap::Multiply(a.x, b.x), Wrap::Multiply(a.y, b.y), Wrap::Multiply(a.z, b.z)};
  }
  friend constexpr LVector3Int operator*(const LVector3Int& a, int32_t b) { return a * LVector3Int(b, b, b); }

  // Exact while the sum of the three squares stays below 2^31, which holds if no component exceeds
  // 26754 in size.
  constexpr int32_t sqrMagnitude() const {
    const LVector3Int squares = *this * *this;
    return Wrap::Add(Wrap::Add(squares.x, squares.y), squares.z);
  }
  LFloat magnitude() const { return LScalarMath::Sqrt(LFloat(sqrMagnitude())); }
  // The difference wraps before it is squared, so the points must be near enough for both steps to
  // fit.
  static LFloat Distance(const LVector3Int& a, const LVector3Int& b) { return (a - b).magnitude(); }

  static constexpr LVector3Int Min(const LVector3Int& lhs, const LVector3Int& rhs) {
    return {LScalarMath::Min(lhs.x, rhs.x), LScalarMath::Min(lhs.y, rhs.y), LScalarMath::Min(lhs.z, rhs.z)};
  }
  static constexpr LVector3Int Max(const LVector3Int& lhs, const LVector3Int& rhs) {
    return {LScalarMath::Max(lhs.x, rhs.x), LScalarMath::Max(lhs.y, rhs.y), LScalarMath::Max(lhs.z, rhs.z)};
  }
  static constexpr LVector3Int Scale(const LVector3Int& a, const LVector3Int& b) { return a * b; }
  constexpr void Scale(const LVector3Int& scale) { *this = *this * scale; }
  // Limits each component on its own; as in two dimensions, max wins over min.
  constexpr void Clamp(const LVector3Int& min, const LVector3Int& max) { *this = Min(Max(*this, min), max); }

  constexpr bool Equals(const LVector3Int& other) const { return *this == other; }
  // Shifts y and z to different bits before mixing: (1, 1, 0) gives 1 ^ 16 = 17. The right shifts
  // copy the sign, so a negative y or z also changes the high bits.
  constexpr int32_t GetHashCode() const { return x ^ (y << 4) ^ (y >> 28) ^ (z >> 4) ^ (z << 28); }
  std::string ToString() const;
  // Writes each component with a specifier such as D3.
  std::string ToString(std::string_view format) const;
};

// Keeps y as y and sets z to zero, unlike LVector2::ToInt3, which moves y to z.
constexpr LVector2Int::operator LVector3Int() const {
  return {x, y, 0};
}

// Defined once both types are complete, as constexpr objects require.
inline constexpr LVector2Int LVector2Int::zero{0, 0};
inline constexpr LVector2Int LVector2Int::one{1, 1};
inline constexpr LVector2Int LVector2Int::up{0, 1};
inline constexpr LVector2Int LVector2Int::down{0, -1};
inline constexpr LVector2Int LVector2Int::left{-1, 0};
inline constexpr LVector2Int LVector2Int::right{1, 0};
inline constexpr LVector3Int LVector3Int::zero{0, 0, 0};
inline constexpr LVector3Int LVector3Int::one{1, 1, 1};
inline constexpr LVector3Int LVector3Int::up{0, 1, 0};
inline constexpr LVector3Int LVector3Int::down{0, -1, 0};
inline constexpr LVector3Int LVector3Int::left{-1, 0, 0};
inline constexpr LVector3Int LVector3Int::right{1, 0, 0};

inline std::string ToText(const LVector2Int& value) {
  return value.ToString();
}
inline std::string ToText(const LVector3Int& value) {
  return value.ToString();
}

}  // namespace Lockstep::Math

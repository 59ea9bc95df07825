// Three-dimensional vector of the simulation: y up, z forward, x right. The operators * and / keep only 32
// bits of each raw component; everything else, such as `Scale`, keeps all 64.
#pragma once

#include "math/LVector2.h"

namespace Lockstep::Math {

// Declared only, as Transform takes the matrix by reference and needs no complete type here.
struct LMatrix33;

struct LVector3 {
  static const LVector3 zero, one, half, forward, up, right, back, down, left;

  LFloat x, y, z;

  constexpr LVector3() = default;
  constexpr LVector3(LFloat px, LFloat py, LFloat pz) : x(px), y(py), z(pz) {}
  // Only a real bool selects this constructor, so a whole number as first argument is not mistaken
  // for the raw flag.
  constexpr LVector3(std::same_as<bool> auto /*isUseRawVal*/, int64_t rawX, int64_t rawY, int64_t rawZ)
      : x(true, rawX), y(true, rawY), z(true, rawZ) {}
  // Passes each number through LFloat's constructor for whole numbers, so {0, 1, 0} means one unit
  // and not one raw step as in FromRaw.
  constexpr LVector3(WholeNumber auto px, WholeNumber auto py, WholeNumber auto pz) : x(px), y(py), z(pz) {}
  static constexpr LVector3 FromRaw(int64_t rawX, int64_t rawY, int64_t rawZ) {
    return {true, rawX, rawY, rawZ};
  }

  constexpr LFloat& operator[](int32_t index) {
    if (index == 0) return x;
    if (index == 1) return y;
    if (index == 2) return z;
    ThrowVectorIndex(index);
  }
  // Reads through a copy to reuse the checks above. It returns a value, so a const vector cannot
  // be changed through it.
  constexpr LFloat operator[](int32_t index) const { return LVector3(*this)[index]; }

  friend constexpr bool operator==(const LVector3&, const LVector3&) = default;
  friend constexpr LVector3 operator+(const LVector3& a, const LVector3& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
  }
  friend constexpr LVector3 operator-(const LVector3& a, const LVector3& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
  }
  friend constexpr LVector3 operator-(const LVector3& a) { return {-a.x, -a.y, -a.z}; }
  friend constexpr LVector3 operator*(const LVector3& a, LFloat s) {
    return {Narrow(a.x * s), Narrow(a.y * s), Narrow(a.z * s)};
  }
  friend constexpr LVector3 operator*(LFloat s, const LVector3& a) { return a * s; }
  friend constexpr LVector3 operator/(const LVector3& a, LFloat s) {
    return {Narrow(a.x / s), Narrow(a.y / s), Narrow(a.z / s)};
  }
  // Component by component, not a dot or cross product. Use Scale where a product may not fit in
  // 32 raw bits.
  friend constexpr LVector3 operator*(const LVector3& a, const LVector3& b) {
    return {Narrow(a.x * b.x), Narrow(a.y * b.y), Narrow(a.z * b.z)};
  }

  constexpr LVector3& operator+=(const LVector3& other) { return *this = *this + other; }
  constexpr LVector3& operator-=(const LVector3& other) { return *this = *this - other; }
  constexpr LVector3& operator*=(LFloat s) { return *this = *this * s; }
  constexpr LVector3& operator/=(LFloat s) { return *this = *this / s; }

  // Multiplies the components and keeps all 64 bits.
  constexpr void Scale(const LVector3& other) { *this = Scale(*this, other); }
  static constexpr LVector3 Scale(const LVector3& vecA, const LVector3& vecB) {
    return {vecA.x * vecB.x, vecA.y * vecB.y, vecA.z * vecB.z};
  }
  // `f` is not clamped. LMath::Lerp keeps only 32 bits of the offset, this function all 64.
  static constexpr LVector3 Lerp(const LVector3& a, const LVector3& b, LFloat f) {
    return {a.x + (b.x - a.x) * f, a.y + (b.y - a.y) * f, a.z + (b.z - a.z) * f};
  }

  // Dot adds the full raw products and rescales once, so small components are not rounded away one
  // by one as in Distance.
  constexpr LFloat sqrMagnitude() const { return Dot(*this, *this); }
  // Like sqrMagnitude, without the division by the precision.
  constexpr int64_t RawSqrMagnitude() const {
    return static_cast<int64_t>(RawProduct(x, x) + RawProduct(y, y) + RawProduct(z, z));
  }
  // The root of a sum of squared raw values is already a raw length, so it needs no rescaling: raw
  // (3, 4, 12) gives 169 and then 13.
  LFloat magnitude() const { return LFloat::FromRaw(LScalarMath::Sqrt(RawSqrMagnitude())); }
  constexpr LVector3 abs() const { return {LScalarMath::Abs(x), LScalarMath::Abs(y), LScalarMath::Abs(z)}; }

  // Sets the length; leaves a zero vector unchanged.
  LVector3 Normalize(LFloat newMagn = LFloat::one) {
    // Without this exit the length would be zero and there would be no direction to keep.
    if (RawSqrMagnitude() == 0) return {};
    const int64_t length = magnitude()._val;
    const auto rescale = [&](LFloat component) {
      // Multiplies before dividing to keep the digits: raw 3 with length 5 and a new length of raw
      // 1000 gives 3000 / 5 = 600, whereas 3 / 5 first would give 0. The quotient is truncated
      // toward zero, so the result can be slightly short.
      return LFloat::FromRaw(Wrap::Divide(Wrap::Multiply(component._val, newMagn._val), length));
    };
    return *this = {rescale(x), rescale(y), rescale(z)};
  }
  // Normalizes a copy to length one; Normalize itself changes the vector it is called on.
  LVector3 normalized() const { return LVector3(*this).Normalize(); }

  static constexpr LFloat Dot(const LVector3& lhs, const LVector3& rhs) {
    return Rescale(RawProduct(lhs.x, rhs.x) + RawProduct(lhs.y, rhs.y) + RawProduct(lhs.z, rhs.z));
  }
  // The order of the arguments sets the direction: right x up gives (0, 0, 1), which is forward,
  // and up x right gives back.
  static constexpr LVector3 Cross(const LVector3& lhs, const LVector3& rhs) {
    return {Rescale(RawProduct(lhs.y, rhs.z) - RawProduct(lhs.z, rhs.y)),
            Rescale(RawProduct(lhs.z, rhs.x) - RawProduct(lhs.x, rhs.z)),
            Rescale(RawProduct(lhs.x, rhs.y) - RawProduct(lhs.y, rhs.x))};
  }
  // Rounds each square; may differ in the last digit from the magnitude of the difference.
  static LFloat Distance(const LVector3& v1, const LVector3& v2) {
    const LVector3 d = v1 - v2;
    return LScalarMath::Sqrt(d.x * d.x + d.y * d.y + d.z * d.z);
  }
  // Defined in LMatrix33.h.
  static constexpr LVector3 Transform(const LVector3& position, const LMatrix33& matrix);

  constexpr bool Equals(const LVector3& other) const { return *this == other; }
  // The different factors make the hash depend on the order of the components. Products wrap at 32
  // bits, so large coordinates cause no undefined overflow.
  constexpr int32_t GetHashCode() const {
    return Wrap::Multiply(x.GetHashCode(), 73856093) ^ Wrap::Multiply(y.GetHashCode(), 19349663) ^
           Wrap::Multiply(z.GetHashCode(), 83492791);
  }
  std::string ToString() const;
};

// The constants are defined after the class, because a constexpr object needs its complete type.
inline constexpr LVector3 LVector3::zero{};
inline constexpr LVector3 LVector3::one{1, 1, 1};
inline constexpr LVector3 LVector3::half{LFloat::half, LFloat::half, LFloat::half};
inline constexpr LVector3 LVector3::forward{0, 0, 1};
inline constexpr LVector3 LVector3::up{0, 1, 0};
inline constexpr LVector3 LVector3::right{1, 0, 0};
inline constexpr LVector3 LVector3::back{0, 0, -1};
inline constexpr LVector3 LVector3::down{0, -1, 0};
inline constexpr LVector3 LVector3::left{-1, 0, 0};

inline std::string ToText(const LVector3& value) {
  return value.ToString();
}

// Defined here because LVector2.h only declares LVector3. The second component becomes z, not y.
constexpr LVector3 LVector2::ToInt3() const {
  return {x, LFloat::zero, y};
}

}  // namespace Lockstep::Math

// 3 x 3 matrix of the simulation, stored by columns: the linear index is row + column * 3.
#pragma once

#include "math/LVector3.h"

namespace Lockstep::Math {

struct LMatrix33 {
  static const LMatrix33 zero, identity;

  LFloat m00, m10, m20, m01, m11, m21, m02, m12, m22;

  constexpr LMatrix33() = default;
  constexpr LMatrix33(const LVector3& column0, const LVector3& column1, const LVector3& column2)
      : m00(column0.x),
        m10(column0.y),
        m20(column0.z),
        m01(column1.x),
        m11(column1.y),
        m21(column1.z),
        m02(column2.x),
        m12(column2.y),
        m22(column2.z) {}

  // Index 7 is row 1 of column 2, as 1 + 2 * 3 = 7, and so gives m12.
  constexpr LFloat& operator[](int32_t index) {
    if (index < 0 || index > 8) throw std::out_of_range("Invalid matrix index!");
    // The order of this table must match the formula row + column * 3 in operator().
    constexpr LFloat LMatrix33::*elements[] = {&LMatrix33::m00, &LMatrix33::m10, &LMatrix33::m20,
                                               &LMatrix33::m01, &LMatrix33::m11, &LMatrix33::m21,
                                               &LMatrix33::m02, &LMatrix33::m12, &LMatrix33::m22};
    return this->*elements[index];
  }
  // Works on a copy to reuse the check and table above, so it must return a value: a reference
  // would outlive the copy.
  constexpr LFloat operator[](int32_t index) const { return LMatrix33(*this)[index]; }
  // Both arguments must be from 0 to 2, since only the combined index is checked.
  constexpr LFloat& operator()(int32_t row, int32_t column) { return (*this)[row + column * 3]; }
  constexpr LFloat operator()(int32_t row, int32_t column) const { return (*this)[row + column * 3]; }

  constexpr LVector3 GetColumn(int32_t index) const {
    if (index < 0 || index > 2) throw std::out_of_range("Invalid column index!");
    return {(*this)(0, index), (*this)(1, index), (*this)(2, index)};
  }
  constexpr LVector3 GetRow(int32_t index) const {
    // Without this check, row 3 of column 0 would give the linear index 3, which is valid but
    // belongs to m01.
    if (index < 0 || index > 2) throw std::out_of_range("Invalid row index!");
    return {(*this)(index, 0), (*this)(index, 1), (*this)(index, 2)};
  }
  constexpr void SetColumn(int32_t index, const LVector3& column) {
    for (int32_t row = 0; row < 3; ++row) (*this)(row, index) = column[row];
  }
  constexpr void SetRow(int32_t index, const LVector3& row) {
    for (int32_t column = 0; column < 3; ++column) (*this)(index, column) = row[column];
  }

  friend constexpr bool operator==(const LMatrix33&, const LMatrix33&) = default;
  // Each element is a sum of raw products with a single division.
  friend constexpr LVector3 operator*(const LMatrix33& m, const LVector3& v) {
    return {Rescale(RawProduct(m.m00, v.x) + RawProduct(m.m01, v.y) + RawProduct(m.m02, v.z)),
            Rescale(RawProduct(m.m10, v.x) + RawProduct(m.m11, v.y) + RawProduct(m.m12, v.z)),
            Rescale(RawProduct(m.m20, v.x) + RawProduct(m.m21, v.y) + RawProduct(m.m22, v.z))};
  }
  // Each column of the result is lhs applied to that column of rhs, so the product applies rhs
  // first and then lhs, apart from rounding.
  friend constexpr LMatrix33 operator*(const LMatrix33& lhs, const LMatrix33& rhs) {
    return {lhs * LVector3(rhs.m00, rhs.m10, rhs.m20), lhs * LVector3(rhs.m01, rhs.m11, rhs.m21),
            lhs * LVector3(rhs.m02, rhs.m12, rhs.m22)};
  }

  constexpr bool Equals(const LMatrix33& other) const { return *this == other; }
  // The shifts make the order of the columns count; a plain XOR would give the same hash after two
  // columns are swapped.
  constexpr int32_t GetHashCode() const {
    return GetColumn(0).GetHashCode() ^ (GetColumn(1).GetHashCode() << 2) ^ (GetColumn(2).GetHashCode() >> 2);
  }
};

// Defined after the struct because a constexpr object needs a complete type.
inline constexpr LMatrix33 LMatrix33::zero{};
inline constexpr LMatrix33 LMatrix33::identity{LVector3::right, LVector3::up, LVector3::forward};

// Defined here because the body needs the complete matrix type, and LVector3.h can't include this
// header, which includes it.
constexpr LVector3 LVector3::Transform(const LVector3& position, const LMatrix33& matrix) {
  return matrix * position;
}

}  // namespace Lockstep::Math

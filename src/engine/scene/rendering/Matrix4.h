// A 4x4 matrix for projections, stored by rows.
#pragma once

#include <array>

#include "engine/base/Geometry.h"

namespace engine {

// Vectors are multiplied as columns, so in a product the right matrix acts first. A new matrix is
// the identity.
struct Matrix4 {
  std::array<Vector4, 4> rows{Vector4{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};

  constexpr Vector4 operator*(Vector4 v) const {
    return {rows[0].Dot(v), rows[1].Dot(v), rows[2].Dot(v), rows[3].Dot(v)};
  }
  constexpr Matrix4 Transposed() const {
    const auto& [a, b, c, d] = rows;
    return {{Vector4{a.x, b.x, c.x, d.x}, {a.y, b.y, c.y, d.y}, {a.z, b.z, c.z, d.z}, {a.w, b.w, c.w, d.w}}};
  }
  constexpr Matrix4 operator*(const Matrix4& o) const {
    // With `o` transposed, multiplying it by a row of this matrix gives the four sums of that row
    // in the product.
    const Matrix4 columns = o.Transposed();
    Matrix4 result;
    for (size_t i = 0; i < 4; ++i) result.rows[i] = columns * rows[i];
    return result;
  }
  // The vectors of `m` become columns. The last row keeps w, so a vector with w = 0 ignores the
  // fourth column.
  static constexpr Matrix4 Of(const Matrix& m) {
    return {{Vector4{m.x.x, m.y.x, m.z.x, m.t.x},
             {m.x.y, m.y.y, m.z.y, m.t.y},
             {m.x.z, m.y.z, m.z.z, m.t.z},
             {0, 0, 0, 1}}};
  }
  // All zero for a matrix without an inverse.
  Matrix4 Inverse() const;
};

}  // namespace engine

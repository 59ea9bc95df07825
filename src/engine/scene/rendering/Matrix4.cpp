/*
 * Inverts a matrix by row steps that turn it into the identity, while the same steps turn an
 * identity beside it into the inverse.
 */
#include "engine/scene/rendering/Matrix4.h"

#include <algorithm>

namespace engine {

Matrix4 Matrix4::Inverse() const {
  // Gauss-Jordan elimination in double precision, as near and far planes may differ a lot.
  double m[4][8] = {};
  for (size_t i = 0; i < 4; ++i) {
    const Vector4 row = rows[i];
    const double values[] = {row.x, row.y, row.z, row.w};
    std::copy(values, values + 4, m[i]);
    m[i][4 + i] = 1;
  }
  for (size_t column = 0; column < 4; ++column) {
    size_t pivot = column;
    for (size_t i = column + 1; i < 4; ++i) {
      // Takes the largest remaining entry as the pivot, which limits rounding errors and avoids a
      // zero where another row can help: with 0 and 2 in the first column, the row with 2 moves
      // up.
      if (std::abs(m[i][column]) > std::abs(m[pivot][column])) pivot = i;
    }
    if (m[pivot][column] == 0) return {{Vector4{}, Vector4{}, Vector4{}, Vector4{}}};
    std::swap(m[pivot], m[column]);
    const double scale = 1 / m[column][column];
    for (double& value : m[column]) value *= scale;
    for (size_t i = 0; i < 4; ++i) {
      const double factor = m[i][column];
      // The pivot row must be left out, or it would subtract itself to zero.
      if (i == column || factor == 0) continue;
      for (size_t k = 0; k < 8; ++k) m[i][k] -= factor * m[column][k];
    }
  }
  Matrix4 inverse;
  for (size_t i = 0; i < 4; ++i) {
    const auto at = [&](size_t k) { return static_cast<float>(m[i][4 + k]); };
    inverse.rows[i] = {at(0), at(1), at(2), at(3)};
  }
  return inverse;
}

}  // namespace engine

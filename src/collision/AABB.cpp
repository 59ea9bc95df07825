/*
 * Computes the bounds of a turned and moved box, its surface area and its longest axis.
 */
#include "collision/AABB.h"

namespace Lockstep::Collision {

void AABB::UpdateAABB(const LMatrix33& m, const LVector3& t) {
  // Both are read before min and max are overwritten.
  const LVector3 half = r();
  const LVector3 center = c() + t;
  min = max = center;
  for (int32_t i = 0; i < 3; ++i) {
    for (int32_t j = 0; j < 3; ++j) {
      // Absolute values give the farthest corner: a quarter turn about y makes half sizes (2, 1,
      // 3) into (3, 1, 2).
      const LFloat reach = LMath::Abs(m(i, j) * half[j]);
      min[i] -= reach;
      max[i] += reach;
    }
  }
}

LFloat AABB::SurfaceArea() const {
  const LVector3 d = max - min;
  return (d.x * d.y + d.x * d.z + d.y * d.z) * 2;
}

int32_t AABB::MaximumExtent() const {
  const LVector3 d = max - min;
  if (d.x > d.y && d.x > d.z) return 0;
  return d.y > d.z ? 1 : 2;
}

}  // namespace Lockstep::Collision

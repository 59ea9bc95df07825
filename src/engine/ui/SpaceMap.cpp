#include "engine/ui/SpaceMap.h"

#include "engine/ScaleWithoutZeros.h"

namespace engine::ui {
namespace {

// Maps points from the space of `from` to that of its parent `above`, or to the world if `above` is null.
// With `grown`, scales of 0 count as 1.
Matrix MapUpTo(const Transform* above, const Transform& from, bool grown = false) {
  Matrix map;
  for (const Transform* at = &from; at != above; at = at->GetParent()) {
    const Vector3 scale = grown ? ScaleWithoutZeros(at->GetLocalScale()) : at->GetLocalScale();
    map = Matrix::Pose(at->GetLocalPosition(), at->GetLocalRotation(), scale) * map;
  }
  return map;
}

}  // namespace

Matrix MapSpace(const Transform& from, const Transform& into) {
  const Transform* shared = &into;
  while (shared && !from.IsChildOf(*shared)) shared = shared->GetParent();
  const Matrix up = MapUpTo(shared, from);
  return shared == &into ? up : MapUpTo(shared, into, true).Inverse() * up;
}

void PlaceAt(Transform& object, const Transform& space, Vector3 point) {
  const Transform* const parent = object.GetParent();
  const Matrix map = parent ? MapSpace(space, *parent) : space.GetLocalToWorld();
  object.SetLocalPosition(map.Point(point));
}

}  // namespace engine::ui

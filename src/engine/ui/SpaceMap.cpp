#include "engine/ui/SpaceMap.h"

#include "engine/ScaleWithoutZeros.h"

namespace engine::ui {
namespace {

// From the space of `from` into that of `above`, or into the world when it is null. `grown` counts scales of
// 0 as 1.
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

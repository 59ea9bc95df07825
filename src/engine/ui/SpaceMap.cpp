#include "engine/ui/SpaceMap.h"

namespace engine::ui {
namespace {

// None stands for the world.
Matrix MapUpTo(const Transform* above, const Transform& from) {
  Matrix map;
  for (const Transform* at = &from; at != above; at = at->GetParent())
    map = Matrix::Pose(at->GetLocalPosition(), at->GetLocalRotation(), at->GetLocalScale()) * map;
  return map;
}

}  // namespace

Matrix MapSpace(const Transform& from, const Transform& into) {
  const Transform* shared = &into;
  while (shared && !from.IsChildOf(*shared)) shared = shared->GetParent();
  const Matrix up = MapUpTo(shared, from);
  return shared == &into ? up : MapUpTo(shared, into).Inverse() * up;
}

void PlaceAt(Transform& object, const Transform& space, Vector3 point) {
  const Transform* const parent = object.GetParent();
  const Matrix map = parent ? MapSpace(space, *parent) : space.GetLocalToWorld();
  object.SetLocalPosition(map.Point(point));
}

}  // namespace engine::ui

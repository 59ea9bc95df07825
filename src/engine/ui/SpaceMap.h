// Maps the space of one object into that of another without going through the world, so that it also works
// below a parent that is scaled to 0, such as a page that is opening.
#pragma once

#include "engine/Transform.h"

namespace engine::ui {

// Maps points in the space of `from` to the space of `into`. A scale of 0 in `into` or its parents counts as
// 1, the scale that an opening page will reach.
Matrix MapSpace(const Transform& from, const Transform& into);
// Moves `object` to `point`, which is given in the space of `space`.
void PlaceAt(Transform& object, const Transform& space, Vector3 point);

}  // namespace engine::ui

// Maps the space of one object into that of another without a way over the world. So it also holds below what
// has no size yet, as a page that grows out of nothing.
#pragma once

#include "engine/Transform.h"

namespace engine::ui {

// While `into` or what it stands in has no size, into the space that it grows to.
Matrix MapSpace(const Transform& from, const Transform& into);
// Puts an object at a point of that space.
void PlaceAt(Transform& object, const Transform& space, Vector3 point);

}  // namespace engine::ui

// Objects that nobody owns, such as a renderer's own materials: they pass from hand to hand and end when no
// handle leads to them any more. Main thread only.
#pragma once

#include <memory>

#include "engine/Object.h"

namespace engine {

// Whoever calls holds it already. It ends some time after its last handle, at the latest with EndUnheld.
void KeepWhileHeld(std::unique_ptr<Object> object);
void EndUnheld();

}  // namespace engine

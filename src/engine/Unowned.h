// Objects without an owner, such as a renderer's own materials: they are deleted when no handle refers to
// them any more. Main thread only.
#pragma once

#include <memory>

#include "engine/Object.h"

namespace engine {

// The caller must already hold a handle to `object`. It is deleted some time after its last handle is gone,
// at the latest by EndUnheld.
void KeepWhileHeld(std::unique_ptr<Object> object);
void EndUnheld();

}  // namespace engine

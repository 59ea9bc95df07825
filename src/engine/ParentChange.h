// Tells higher layers that an object changes its parent. Looks of a parent, for example, cover all below it.
#pragma once

#include <memory>

namespace engine {

class SceneObject;

// Called before an object leaves its parent. The result is released when the object has its new parent. Null
// while nothing listens.
inline std::shared_ptr<void> (*onParentChange)(SceneObject& object) = nullptr;

}  // namespace engine

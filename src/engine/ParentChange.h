// Announces that an object changes its parent, for those who treat an object and all below it alike.
#pragma once

#include <memory>

namespace engine {

class SceneObject;

// Called before an object leaves its parent. The result is released when the object has its new parent. Null
// while nothing listens.
inline std::shared_ptr<void> (*onParentChange)(SceneObject& object) = nullptr;

}  // namespace engine

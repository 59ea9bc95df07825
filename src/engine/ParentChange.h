// Tells higher layers that an object changes its parent. Looks of a parent, for example, cover all below it.
#pragma once

#include <memory>

namespace engine {

class SceneObject;
class Transform;

// Called before an object leaves its parent for `parent`, which may be null. The result is released when the
// object is there. Null while nothing listens.
inline std::shared_ptr<void> (*onParentChange)(SceneObject& object, const Transform* parent) = nullptr;

}  // namespace engine

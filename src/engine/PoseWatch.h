// A hook that reports who reads the poses of objects; see app/PoseWatch.h.
#pragma once

namespace engine {

class Transform;

// Called in debug builds when the world position or rotation of `read` is used; null when nobody watches.
inline void (*onPoseRead)(const Transform& read) = nullptr;

}  // namespace engine

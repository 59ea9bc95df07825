// A hook for debugging that reports code which reads the poses of rendered objects, as the simulation must
// not; see app/PoseWatch.h.
#pragma once

namespace engine {

class Transform;

// Called in debug builds when the world position or rotation of `read` is used; null when nobody watches.
inline void (*onPoseRead)(const Transform& read) = nullptr;

}  // namespace engine

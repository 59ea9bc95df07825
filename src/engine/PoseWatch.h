// A debugging hook that reports reads of a rendered object's pose, which the simulation must not make; see
// app/PoseWatch.h.
#pragma once

namespace engine {

class Transform;

// Called in debug builds when the world position or rotation of `read` is used. Null while no reads are
// reported.
inline void (*onPoseRead)(const Transform& read) = nullptr;

}  // namespace engine

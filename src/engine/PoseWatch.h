// Tells who reads poses; see app/PoseWatch.h.
#pragma once

namespace engine {

class Transform;

// Called in builds with asserts when the place or rotation of an object in the world is read; null for
// nobody.
inline void (*onPoseRead)(const Transform& read) = nullptr;

}  // namespace engine

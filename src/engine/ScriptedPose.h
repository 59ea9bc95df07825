// The pose that a script gives an object. Whoever simulates the object listens, as the simulation doesn't
// read where objects are drawn.
#pragma once

#include <optional>

#include "engine/Transform.h"

namespace engine {

struct ScriptedPose {
  bool inWorld = false;  // relative to the parent otherwise, as the scale always is
  std::optional<Vector3> position = {};
  std::optional<Quaternion> rotation = {};
  std::optional<Vector3> scale = {};

  // Relative to the present pose, which ticks know as another one than is drawn.
  std::optional<Quaternion> turn = {};  // about the object's own axes
  std::optional<float> growth = {};     // factor of the scale
  std::optional<Vector3> target = {};   // a point in the world to look at
};

// Called after each `PlaceByScript`. Null while nothing listens.
inline void (*onPlacedByScript)(const Transform& object, const ScriptedPose& pose) = nullptr;

// Sets those parts of the pose that have a value.
void PlaceByScript(Transform& object, const ScriptedPose& pose);

}  // namespace engine

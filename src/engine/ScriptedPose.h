// Poses and parents as scripts read and set them: those that are drawn, but while a tick runs the simulated
// ones, as each device draws objects elsewhere.
#pragma once

#include <optional>

#include "engine/Transform.h"

namespace engine {

// A change of an object's pose.
struct ScriptedPose {
  bool inWorld = false;  // relative to the parent otherwise, as the scale always is
  std::optional<Vector3> position = {};
  std::optional<Quaternion> rotation = {};
  std::optional<Vector3> scale = {};

  // Relative to the present pose.
  std::optional<Quaternion> turn = {};  // about the object's own axes
  std::optional<float> growth = {};     // factor of the scale
  std::optional<Vector3> target = {};   // a point in the world to look at
};

// Pose relative to the parent.
struct LocalPose {
  Vector3 position;
  Quaternion rotation;
  Vector3 scale = Vector3::One();

  // As the object is drawn.
  static LocalPose Of(const Transform& object) {
    return {object.GetLocalPosition(), object.GetLocalRotation(), object.GetLocalScale()};
  }
};

struct WorldPose {
  Matrix toWorld;
  Quaternion rotation;
  Vector3 scale = Vector3::One();
};

WorldPose GetPoseForScripts(const Transform& object);
LocalPose GetLocalPoseForScripts(const Transform& object);
// Sets those parts of the pose that have a value.
void PlaceByScript(Transform& object, const ScriptedPose& pose);
// See `Transform::SetParent`.
void SetParentByScript(Transform& object, Transform* parent, bool keepWorldPose = true);

// Implemented by the simulation. Each function returns false or nullopt, and does nothing, for an object that
// scripts find where it is drawn.
class SimulatedPoses {
 public:
  virtual ~SimulatedPoses() = default;
  virtual std::optional<WorldPose> GetInWorld(const Transform& object) const = 0;
  virtual std::optional<LocalPose> GetLocal(const Transform& object) const = 0;
  virtual bool Place(Transform& object, const ScriptedPose& pose) const = 0;
  virtual bool SetParent(Transform& object, Transform* parent, bool keepWorldPose) const = 0;
};

// Null unless a tick runs.
inline const SimulatedPoses* simulatedPoses = nullptr;

// Called after scripts have placed an object where it is drawn, or changed its parent. Null while nothing
// listens.
inline void (*onPlacedByScript)(const Transform& object, const ScriptedPose& pose) = nullptr;

}  // namespace engine

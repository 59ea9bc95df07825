// Mixes the poses of playing clips and moves the bones to the result. Only made for objects whose bones are
// drawn or read.
#pragma once

#include <map>

#include "engine/SceneObject.h"
#include "engine/scene/animation/AnimationClip.h"
#include "engine/scene/animation/AvatarMask.h"

namespace engine {

// A clip at a certain time, in seconds, and its share in the pose.
struct ClipSample {
  const AnimationClip* clip;
  float time;
  float weight;
};

// Called before animations first move an object. Null while nothing listens.
inline void (*onFirstAnimated)(const Transform& object) = nullptr;

class PoseBlend {
 public:
  explicit PoseBlend(Transform& root) : root_(&root) {}

  // Adds a layer on top of the others. With `weight` 1 it replaces them on all bones that the mask covers.
  // Bones that no clip moves keep their pose; if the clips have no weight, all bones do.
  void AddLayer(std::span<const ClipSample> samples, float weight, const AvatarMask* mask);
  // Moves the bones to the mixed pose. Returns false if no layer had any.
  bool Apply();

 private:
  struct Bone {
    std::string path;
    Ref<Transform> transform;
    Vector3 position, scale;  // result of all layers so far
    Quaternion rotation;
    bool hasPosition = false, hasRotation = false, hasScale = false;
    // Weighted sums of the values in the layer that is being added.
    Vector3 positionSum, scaleSum;
    Quaternion rotationSum{0, 0, 0, 0};
    float positionWeight = 0, rotationWeight = 0, scaleWeight = 0;
  };

  // Returns, for each track of the clip, the index of its bone in `bones_`.
  const std::vector<size_t>& BonesOf(const AnimationClip& clip);
  size_t FindBone(const std::string& path);
  bool IsCovered(const AvatarMask& mask, size_t bone);
  static void Merge(Bone& bone, float weight);

  Ref<Transform> root_;
  std::vector<Bone> bones_;
  std::map<int32_t, std::vector<size_t>> clips_;  // for each clip, by its id: the bones that its tracks move
  // For each mask, by its id: whether it covers each bone; -1 if not tested yet.
  std::map<int32_t, std::vector<int8_t>> masks_;
};

}  // namespace engine

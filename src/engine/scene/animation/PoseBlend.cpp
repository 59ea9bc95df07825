/*
 * Mixes clip samples into one local pose per bone and writes it to the transforms. AddLayer is
 * called for each layer from the lowest up: it sums the weighted samples per bone, and Merge
 * blends their average over what the layers below gave. Apply then writes the pose and clears it
 * for the next frame. The bones, the tracks' bone indices and the mask results are kept between
 * frames, so paths are searched only once.
 */
#include "engine/scene/animation/PoseBlend.h"

#include <algorithm>

#include "engine/scene/animation/ClipCurves.h"

namespace engine {
namespace {

Vector3 Between(Vector3 a, Vector3 b, float t) {
  return a + (b - a) * t;
}

Quaternion Between(Quaternion a, Quaternion b, float t) {
  return Quaternion::Lerp(a, b, t);
}

template <class T>
T ValueAt(const ClipCurves::Keys<T>& keys, float time) {
  // Finds the first key later than `time`; keys must be sorted and not empty. With keys at 0, 1
  // and 3 and a time of 2, the index is 2 and the blend (2 - 1) / (3 - 1) = 0.5. Of two keys at
  // the same time the later one counts, so the division is never by 0.
  const auto next = std::ranges::upper_bound(keys.times, time);
  const auto index = static_cast<size_t>(next - keys.times.begin());
  if (index == 0) return keys.values.front();
  if (index == keys.times.size()) return keys.values.back();
  const float from = keys.times[index - 1];
  return Between(keys.values[index - 1], keys.values[index], (time - from) / (keys.times[index] - from));
}

// Also finds bones that are deeper below `root` than `path` says.
Transform* FindTransform(Transform& root, std::string_view path) {
  if (path.empty()) return &root;
  if (Transform* const found = root.Find(path)) return found;
  // If "Hips/Spine" isn't directly below the root, this looks for "Hips" in the whole tree and
  // then for "Spine" from there.
  const size_t slash = path.find('/');
  Transform* const top = root.FindInTree(path.substr(0, slash));
  return slash == path.npos || !top ? top : top->Find(path.substr(slash + 1));
}

// Returns the path from `root` to `bone`; empty for `root` itself.
std::string GetPath(const Transform& root, const Transform& bone) {
  std::string path;
  for (const Transform* at = &bone; at && at != &root; at = at->GetParent())
    path = at->GetSceneObject().GetName() + (path.empty() ? "" : "/") + path;
  return path;
}

}  // namespace

size_t PoseBlend::FindBone(const std::string& path) {
  const auto known = std::ranges::find(bones_, path, &Bone::path);
  if (known != bones_.end()) return static_cast<size_t>(known - bones_.begin());
  Bone& bone = bones_.emplace_back();
  // A path without a transform gets a bone too, so that it isn't searched again and each track has
  // an index.
  bone.path = path;
  bone.transform = FindTransform(*root_, path);
  if (bone.transform && onFirstAnimated) onFirstAnimated(*bone.transform);
  return bones_.size() - 1;
}

// The index at place i belongs to the clip's track i. Indices stay right when later clips add
// bones.
const std::vector<size_t>& PoseBlend::BonesOf(const AnimationClip& clip) {
  const auto [entry, is_new] = clips_.try_emplace(clip.GetInstanceID());
  if (is_new) {
    for (const auto& track : clip.GetCurves().tracks) entry->second.push_back(FindBone(track.path));
  }
  return entry->second;
}

bool PoseBlend::IsCovered(const AvatarMask& mask, size_t bone) {
  std::vector<int8_t>& known = masks_[mask.GetInstanceID()];
  // -1 means not asked yet. Bones added since the last call get it here, while known results stay.
  if (known.size() <= bone) known.resize(bones_.size(), -1);
  // Clips may leave out the upper part of a bone's path; a mask may name either path.
  if (known[bone] < 0) {
    const Transform* const transform = bones_[bone].transform.Get();
    known[bone] = mask.Covers(bones_[bone].path) || (transform && mask.Covers(GetPath(*root_, *transform)));
  }
  return known[bone] != 0;
}

void PoseBlend::AddLayer(std::span<const ClipSample> samples, float weight, const AvatarMask* mask) {
  if (!root_ || weight <= 0) return;
  for (const ClipSample& sample : samples) {
    if (sample.weight <= 0) continue;
    // Can add bones, so it has to come before references into `bones_` are taken.
    const std::vector<size_t>& bones = BonesOf(*sample.clip);
    const auto& tracks = sample.clip->GetCurves().tracks;
    for (size_t i = 0; i < tracks.size(); ++i) {
      Bone& bone = bones_[bones[i]];
      if (!tracks[i].position.times.empty()) {
        bone.positionSum += ValueAt(tracks[i].position, sample.time) * sample.weight;
        bone.positionWeight += sample.weight;
      }
      if (!tracks[i].rotation.times.empty()) {
        const Quaternion r = ValueAt(tracks[i].rotation, sample.time);
        Quaternion& sum = bone.rotationSum;
        // A quaternion and its negative are the same rotation. Turning the sign towards the sum
        // keeps two similar rotations from cancelling each other out.
        const float w = sum.Dot(r) < 0 ? -sample.weight : sample.weight;
        sum = {sum.x + r.x * w, sum.y + r.y * w, sum.z + r.z * w, sum.w + r.w * w};
        bone.rotationWeight += sample.weight;
      }
      if (!tracks[i].scale.times.empty()) {
        bone.scaleSum += ValueAt(tracks[i].scale, sample.time) * sample.weight;
        bone.scaleWeight += sample.weight;
      }
    }
  }
  // Bones outside the mask are merged with weight 0 and not skipped, because Merge also empties
  // their sums; otherwise these samples would leak into the next layer.
  for (size_t i = 0; i < bones_.size(); ++i) Merge(bones_[i], mask && !IsCovered(*mask, i) ? 0 : weight);
}

void PoseBlend::Merge(Bone& bone, float weight) {
  if (const Transform* const now = bone.transform.Get(); now && weight > 0) {
    if (bone.positionWeight > 0) {
      // The first layer to reach a bone blends with the transform's present position, later ones
      // with the result so far: 2 from below and 4 from this layer at weight 0.5 give 3. Dividing
      // by the summed weight means that a lone sample counts fully, however small its weight.
      const Vector3 below = bone.hasPosition ? bone.position : now->GetLocalPosition();
      bone.position = Between(below, bone.positionSum / bone.positionWeight, weight);
      bone.hasPosition = true;
    }
    if (bone.rotationWeight > 0) {
      const Quaternion below = bone.hasRotation ? bone.rotation : now->GetLocalRotation();
      bone.rotation = Between(below, bone.rotationSum.Normalized(), weight);
      bone.hasRotation = true;
    }
    if (bone.scaleWeight > 0) {
      const Vector3 below = bone.hasScale ? bone.scale : now->GetLocalScale();
      bone.scale = Between(below, bone.scaleSum / bone.scaleWeight, weight);
      bone.hasScale = true;
    }
  }
  bone.positionSum = bone.scaleSum = {};
  // All four parts must be 0, or the next layer's sum would start with a rotation of its own.
  bone.rotationSum = {0, 0, 0, 0};
  bone.positionWeight = bone.rotationWeight = bone.scaleWeight = 0;
}

bool PoseBlend::Apply() {
  bool moves = false;
  for (Bone& bone : bones_) {
    if (Transform* const transform = bone.transform.Get()) {
      if (bone.hasPosition) transform->SetLocalPosition(bone.position);
      if (bone.hasRotation) transform->SetLocalRotation(bone.rotation);
      if (bone.hasScale) transform->SetLocalScale(bone.scale);
    }
    moves |= bone.hasPosition || bone.hasRotation || bone.hasScale;
    // Otherwise the next frame would blend over this pose and go on writing bones that no clip
    // moves any more.
    bone.hasPosition = bone.hasRotation = bone.hasScale = false;
  }
  return moves;
}

}  // namespace engine

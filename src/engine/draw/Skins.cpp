#include "engine/draw/Skins.h"

#include <algorithm>

#include "engine/draw/ShaderCode.h"

namespace engine::draw {
namespace {

// The rows of each skin begin at a multiple of 16 rows (256 bytes), as every graphics card accepts such
// offsets.
constexpr size_t kAlignment = 16;

// Returns the world pose of `bone`. `poses` has the poses of the first `bones`. The parent's pose is mostly
// among them, which saves computing it again.
Matrix FindPose(std::span<const Ref<Transform>> bones, std::span<const Matrix> poses, const Transform& bone) {
  const Transform* const parent = bone.GetParent();
  for (size_t i = poses.size(); parent && i-- > 0;) {
    if (bones[i].Get() == parent)
      return poses[i] * Matrix::Pose(bone.GetLocalPosition(), bone.GetLocalRotation(), bone.GetLocalScale());
  }
  return bone.GetLocalToWorld();
}

}  // namespace

Skins::Skin Skins::Place(const SkinnedMeshRenderer& renderer, const Mesh& mesh) {
  const auto known = std::ranges::find(places_, &renderer, [](const auto& entry) { return entry.first; });
  if (known != places_.end()) return known->second;
  const size_t place = (rows_.size() + kAlignment - 1) / kAlignment * kAlignment;
  rows_.resize(place);

  const std::vector<Matrix>& rest = mesh.GetData().bindPoses;
  const std::span<const Ref<Transform>> bones = renderer.bones;
  poses_.clear();
  for (size_t i = 0; i < std::min(rest.size(), kMostBones); ++i) {
    const Transform* const bone = i < bones.size() ? bones[i].Get() : nullptr;
    poses_.push_back(bone ? FindPose(bones, poses_, *bone) : renderer.GetTransform().GetLocalToWorld());
    const Matrix m = poses_.back() * rest[i];
    rows_.push_back({m.x.x, m.y.x, m.z.x, m.t.x});
    rows_.push_back({m.x.y, m.y.y, m.z.y, m.t.y});
    rows_.push_back({m.x.z, m.y.z, m.z.z, m.t.z});
  }
  const Skin skin{place, !poses_.empty() && IsMirrored(poses_[0] * rest[0])};
  places_.emplace_back(&renderer, skin);
  return skin;
}

void Skins::Load() {
  if (rows_.size() == loaded_) return;
  if (buffer_ == 0) glGenBuffers(1, &buffer_);
  loaded_ = rows_.size();
  // Bind always passes the rows of kMostBones bones, so add enough rows behind the last skin.
  rows_.resize(loaded_ + kMostBones * 3);
  glBindBuffer(GL_UNIFORM_BUFFER, buffer_);
  glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(rows_.size() * sizeof(Vector4)), rows_.data(),
               GL_STREAM_DRAW);
  rows_.resize(loaded_);
}

void Skins::Bind(size_t place) const {
  glBindBufferRange(GL_UNIFORM_BUFFER, 1, buffer_, static_cast<GLintptr>(place * sizeof(Vector4)),
                    kMostBones * kBoneBytes);
}

}  // namespace engine::draw

#include "battle/stage/SpawnPoints.h"

#include "engine/base/Log.h"

namespace battle {

void SpawnPoints::Reset(engine::Transform& root) {
  points_.clear();
  next_ = 0;
  const auto add = [this](const engine::Transform& point) {
    if (auto* const pose = point.GetComponent<VTTransform>()) {
      points_.emplace_back(pose);
    } else {
      engine::Log::Error("spawner point [{0}] has not VTTransform component",
                         point.GetSceneObject().GetName());
    }
  };
  for (const engine::Transform* const child : root.GetChildren()) add(*child);
  if (root.GetChildCount() == 0) add(root);
}

const SpawnPoints::VTTransform* SpawnPoints::Take() {
  if (points_.empty()) return nullptr;
  return points_[next_++ % points_.size()].Get();
}

}  // namespace battle

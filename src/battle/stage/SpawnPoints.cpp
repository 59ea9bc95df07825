/*
 * Collects the usable places below a root object and hands them out in a circle; Reset has to run
 * before Take can return any.
 */
#include "battle/stage/SpawnPoints.h"

#include "collision/DesignedPose.h"
#include "engine/base/Log.h"

namespace battle {

void SpawnPoints::Reset(engine::Transform& root, Kind kind) {
  points_.clear();
  next_ = 0;
  const auto add = [&](const engine::Transform& point, std::string_view where) {
    if (auto* const pose = point.GetComponent<VTTransform>()) {
      points_.emplace_back(pose);
    } else {
      engine::Log::Error("{0} has not VTTransform component", where);
    }
  };
  const bool isMonster = kind == Kind::Monster;
  for (const engine::Transform* const child : Lockstep::Collision::DesignedPose::GetPlaces(root)) {
    add(*child, isMonster ? "monter spawner point" : "food spawner point");
  }
  // The root itself serves only if no child has the component.
  if (points_.empty()) add(root, isMonster ? "root monter spawner point" : "food spawner root point");
}

const SpawnPoints::VTTransform* SpawnPoints::Take() {
  if (points_.empty()) return nullptr;
  // With three points the indices run 0, 1, 2, 0; the check above prevents a division by zero.
  return points_[next_++ % points_.size()].Get();
}

}  // namespace battle

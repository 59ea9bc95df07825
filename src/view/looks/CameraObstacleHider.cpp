/*
 * Casts a ray from each teammate to the camera in each frame and compares the scenery found with
 * `hidden_`. An entry there owns its look, so erasing the entry releases the operator, which gives
 * the object its own materials back.
 */
#include "view/looks/CameraObstacleHider.h"

#include <algorithm>

#include "battle/data/GameGlobalSettings.h"
#include "battle/fighters/FactionManager.h"
#include "battle/fighters/Player.h"
#include "battle/fighters/ports/Battlefield.h"
#include "engine/scene/physics/Physics.h"
#include "view/camera/IsAsleep.h"

namespace battle {
namespace {

constexpr float kObstacleAlpha = 0.5f;

}  // namespace

void CameraObstacleHider::OnFrame() {
  if (IsAsleep(*this)) return hidden_.clear();
  std::vector<engine::SceneObject*> obstacles;
  for (const auto& player : Battlefield::current->GetRealPlayers()) {
    if (player && FactionManager::IsSelfTeamFriend(*player)) {
      FindObstacles(player->GetTransform().GetPosition(), obstacles);
    }
  }
  // Comes before the check of the settings, so that objects which no longer hide anyone turn solid
  // even without settings.
  std::erase_if(hidden_, [&](const Hidden& hidden) {
    return std::ranges::find(obstacles, hidden.object.Get()) == obstacles.end();
  });
  const auto* const settings = GameGlobalSettings::Instance.Get();
  if (!settings) return;
  for (engine::SceneObject* const obstacle : obstacles) {
    // An entry without a look doesn't count as known. `BuildOperator` gave null because a look of
    // equal or higher priority was there, so it is asked again in each frame until it succeeds.
    const auto known = std::ranges::find_if(
        hidden_, [&](const Hidden& hidden) { return hidden.object == obstacle && hidden.look; });
    if (known != hidden_.end()) continue;
    // Drops the entry of the failed attempt; otherwise each new attempt would add another one for
    // the same object.
    std::erase_if(hidden_, [&](const Hidden& hidden) { return hidden.object == obstacle; });
    hidden_.push_back({obstacle, RendererHolder::BuildOperator(
                                     *obstacle, settings->rendererOperatorPriority.occlusionOperator,
                                     {settings->cloakLogicSetting.shader, kObstacleAlpha, true})});
  }
}

// Finds the scenery between the camera and `from`. Scenery has no tag; objects with a tag are left out.
void CameraObstacleHider::FindObstacles(engine::Vector3 from,
                                        std::vector<engine::SceneObject*>& found) const {
  const engine::Vector3 way = GetTransform().GetPosition() - from;
  for (const auto& hit : engine::Physics::RaycastAll({from, way.Normalized()}, way.Length())) {
    if (hit.collider && hit.collider->GetSceneObject().GetTag() == engine::kUntagged) {
      found.push_back(&hit.collider->GetSceneObject());
    }
  }
}

}  // namespace battle

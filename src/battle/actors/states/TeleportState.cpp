#include "battle/actors/states/TeleportState.h"

#include "battle/fighters/CharacterQueries.h"
#include "core/FixedPointFields.h"
#include "core/MathHelper.h"
#include "core/UtilExRandom.h"
#include "navigation/NavMeshManager.h"

namespace battle {

void TeleportState::Describe(engine::TypeBuilder<TeleportState>& type) {
  using Self = TeleportState;
  type.Base<CharacterBaseState>()
      .Fields<&Self::preTime, &Self::postTime, &Self::radiusToCenterMin, &Self::radiusToCenterMax>();
}

void TeleportState::Init(AIBehaviors& fsm, const InitParam* param) {
  CharacterBaseState::Init(fsm, param);
  target_ = FindLOpponent({}, {}, CharacterFindMode::Closest);
  teleportFinished_ = false;
}

bool TeleportState::PreAction(AIBehaviors& fsm) {
  const bool goesOn = CharacterBaseState::PreAction(fsm);
  if (!goesOn || !UtilEx::IsValid(target_.Get())) return false;
  if (teleportFinished_) return stateTime < preTime + postTime;
  if (stateTime >= preTime) Teleport();
  return true;
}

namespace {

// Moves a place beside the navigation mesh onto it: there may be a fence between them. Hills are no part of
// the mesh, and neither are places farther away than `reach`.
LVector3 KeepWithinFence(const LVector3& place, LFloat reach) {
  LVector3 onMesh;
  LVector3 ground;
  LFloat squaredDistance;
  const bool isNear = place.y < LFloat::one &&
                      navigation::NavMeshManager::GetClosetNode(place, onMesh, squaredDistance) >= 0 &&
                      squaredDistance <= reach * reach;
  return isNear && VTCharacterMoveAgent::CalcValidPosition(onMesh, ground) ? ground : place;
}

}  // namespace

// Tries to teleport once. If no valid place is found, the state still waits for `postTime`.
void TeleportState::Teleport() {
  teleportFinished_ = true;
  constexpr int32_t maxCalcCount = 10;
  const LFloat radius = UtilEx::RandomRange(radiusToCenterMin, radiusToCenterMax);
  const LVector3 direction = Lockstep::Math::MathHelper::LRandomForward();
  const LVector3 center = target_->transform3D()->position();
  LVector3 place;
  if (!moveAgent() ||
      !VTCharacterMoveAgent::CalcValidPosition(center, radius, direction, maxCalcCount, place)) {
    return;
  }
  moveAgent()->TeleportSimple(KeepWithinFence(place, radius));
  moveAgent()->LookAt(center);
}

}  // namespace battle

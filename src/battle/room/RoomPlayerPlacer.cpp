/*
 * Chooses birthplaces and sets players on them. Execute picks a child place by the player's slot,
 * or the placer's own transform if there are no places, then teleports and turns the player.
 * RandomBornPoint only reports a place, which CheckCollisonPlayer has tested against the players
 * of the current room, and leaves the move to its caller. Both hand back position and forward
 * direction as one BornPose, and null means that this placer has nothing to offer.
 */
#include "battle/room/RoomPlayerPlacer.h"

#include "battle/room/Room.h"
#include "collision/DesignedPose.h"
#include "collision/SimulatedPose.h"
#include "core/UtilExRandom.h"
#include "engine/base/Log.h"

namespace battle {

using Lockstep::Collision::DesignedPose;
using Lockstep::Collision::SimulatedPose;

void RoomPlayerPlacer::Describe(engine::TypeBuilder<RoomPlayerPlacer>& type) {
  type.Base<Component>();
  type.Fields<&RoomPlayerPlacer::limitedFaction, &RoomPlayerPlacer::randomBornPoint>();
}

std::optional<RoomPlayerPlacer::BornPose> RoomPlayerPlacer::Execute(Player& player) const {
  if (!Serves(player)) return std::nullopt;
  const engine::Transform* point = &GetTransform();
  if (const auto places = DesignedPose::GetPlaces(*point); !places.empty()) {
    const int32_t slot = randomBornPoint ? player.playerData.randomSlotIndex : player.playerData.slotIndex;
    // Slots beyond the list are clamped to its ends: with 4 places, slot 6 takes index 3 and slot
    // -1 takes index 0. Players may therefore share a place.
    point = places[static_cast<size_t>(std::clamp(slot, 0, static_cast<int32_t>(places.size()) - 1))];
  }
  const SimulatedPose pose(*point);
  const BornPose born{pose.GetPosition(), pose.GetForward()};
  if (!point->GetComponent<VTTransform>())
    engine::Log::Error("player born point has not VTTransform component");
  if (!player.moveAgent()) {
    engine::Log::Error("player born point has not VTMoveAgent component");
    return born;
  }
  player.moveAgent()->TeleportAnyway(born.position);
  player.moveAgent()->LookTo(born.forward);
  return born;
}

std::optional<RoomPlayerPlacer::BornPose> RoomPlayerPlacer::RandomBornPoint(int32_t playerID) const {
  std::vector<const VTTransform*> canBornPoints;
  for (const engine::Transform* const place : DesignedPose::GetPlaces(GetTransform())) {
    const auto* const pose = place->GetComponent<VTTransform>();
    auto* const collider = place->GetComponent<VTColliderProxy>();
    // A place below a camera may never have started.
    if (pose && collider) collider->DoInit();
    // A place without a collider counts as free, as there is nothing to test. One without a
    // VTTransform is left out, since the pose is read from it below.
    if (pose && !(collider && CheckCollisonPlayer(*collider, playerID))) canBornPoints.push_back(pose);
  }
  // Drawn before the check for an empty list, so that the random sequence advances equally whether
  // or not a place is free.
  const int32_t index = UtilEx::RandomRange(0, static_cast<int32_t>(canBornPoints.size()) - 1);
  if (canBornPoints.empty()) return std::nullopt;
  const VTTransform& pose = *canBornPoints[static_cast<size_t>(index)];
  return BornPose{pose.position(), pose.forward()};
}

bool RoomPlayerPlacer::CheckCollisonPlayer(const VTColliderProxy& place, int32_t playerID) {
  if (!Room::current) return false;
  std::vector<BattleObjectRef> players;
  Room::current->GetObjects(BattleList::Players, players);
  return std::ranges::any_of(players, [&](const BattleObjectRef& ref) {
    const auto& player = static_cast<const Player&>(*ref.component);
    const auto* const body = player.GetComponent<VTColliderProxy>();
    return player.playerID() != playerID && body && VTColliderProxy::TestColliderProxy(place, *body);
  });
}

}  // namespace battle

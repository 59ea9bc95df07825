/*
 * Enters a dropped item in the room's stage objects, moves it and chooses the player it goes to.
 * The item's states call `Displace` for their steps and `GetPickingTarget` for the goal, which is
 * stored so that the flight doesn't switch between players.
 */
#include "battle/stage/loot/DropItem.h"

#include "battle/fighters/CharacterQueries.h"
#include "battle/room/Room.h"
#include "core/FixedPointFields.h"

namespace battle {

void DropItem::Describe(engine::TypeBuilder<DropItem>& type) {
  type.Base<GameplayObject>().Fields<&DropItem::pickingRadius>();
}

void DropItem::OnCreated() {
  GameplayObject::OnCreated();
  moveAgent_ = GetComponent<VTCharacterMoveAgent>();
}

void DropItem::OnEnabled() {
  if (Room::current) Room::current->AddStageObject(BattleObjectRef(*this));
}

void DropItem::Displace(const LVector3& way) {
  if (moveAgent_ && moveAgent_->controller()) {
    moveAgent_->MoveDirectly(way);
  } else {
    transform3D()->position(transform3D()->position() + way);
  }
}

Player* DropItem::GetPickingTarget() {
  if (pickingTarget_) return pickingTarget_.Get();
  const bool isFree = Room::current && Room::current->status.freePicking;
  LFloat least = LFloat::MaxValue;
  for (const auto& player : Battlefield::current->GetRealPlayers()) {
    if (!UtilEx::IsValid(player.Get())) continue;
    const LFloat distance = (player->transform3D()->position() - transform3D()->position()).sqrMagnitude();
    const LFloat radius = player->GetAdjustedFoodPickRadius(pickingRadius);
    // An effect may make `radius` negative; its square must not count.
    const bool reaches = radius > LFloat::zero && distance < radius * radius;
    // With free picking the radius doesn't matter, only who is nearest. Both values are squares:
    // players 2 and 3 away compare as 4 and 9, and the first wins. At equal distance the player
    // earlier in the list stays chosen.
    if ((!reaches && !isFree) || distance >= least) continue;
    pickingTarget_ = player;
    least = distance;
  }
  return pickingTarget_.Get();
}

}  // namespace battle
